# Sourced by the project's scripts: gets what they need from Debian's archive.

cache=${XDG_CACHE_HOME:-~/.cache}
PATH=$PATH:/usr/sbin

# The exit code of `fail` is $failureCode, so that a script can tell its own failure from that of the program it runs.
fail() {
    echo "$*" >&2
    exit "${failureCode:-1}"
}

asRoot() {
    if [ "$(id -u)" = 0 ]; then "$@"; else sudo "$@"; fi
}

# needPackages PACKAGE...
needPackages() {
    local package missing=()
    for package in "$@"; do
        [[ $(dpkg-query -Wf '${db:Status-Status}' "$package" 2>/dev/null) == installed* ]] || missing+=("$package")
    done
    [ ${#missing[@]} != 0 ] || return 0

    # They may be there in another way; if not, whatever uses them will say so.
    if ! command -v apt-get >/dev/null || ! asRoot true 2>/dev/null; then
        echo "Cannot install packages here; going on. Needed, by Debian's names: ${missing[*]}" >&2
        return 0
    fi
    echo "Installing ${missing[*]}" >&2
    quietly asRoot apt-get update
    quietly asRoot env DEBIAN_FRONTEND=noninteractive \
        apt-get install --yes --no-install-recommends -o DPkg::Lock::Timeout=600 "${missing[@]}"
}

# The address under which this machine's apt knows the archive.
debianArchive() {
    apt-get indextargets --no-release-info --format '$(REPO_URI)' 'Release: bookworm' 'Component: main' | sed -n 1p
}

# quietly COMMAND...: shows the command's output only if it fails, and then ends the script.
quietly() {
    local output
    output=$("$@" 2>&1 </dev/null) || fail "$output"
}
