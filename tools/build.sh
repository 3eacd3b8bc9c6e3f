# Sourced by the project's scripts: builds a preset, installing and configuring only what is not there yet.

root=$(realpath "$(dirname "${BASH_SOURCE[0]}")/..")
. "$root/tools/debian.sh"

# configure PRESET
configure() {
    local packages=(cmake ninja-build)
    case $1 in
    release) packages+=(g++ liblua5.4-dev) ;;
    bench) packages+=(g++ liblua5.4-dev libbenchmark-dev libpugixml-dev zlib1g-dev) ;;
    check | threads) packages+=(g++ liblua5.4-dev libgmock-dev) ;;
    clang) packages+=(clang liblua5.4-dev libgmock-dev libbenchmark-dev libpugixml-dev zlib1g-dev) ;;
    windows) packages+=(g++-mingw-w64-x86-64-posix googletest) ;;
    esac
    # A build folder remembers where its project lay, and is of no use once that has moved.
    if [ ! "$root/build/$1/build.ninja" -nt "$root/CMakePresets.json" ] ||
        ! grep -qsxF "CMAKE_HOME_DIRECTORY:INTERNAL=$root" "$root/build/$1/CMakeCache.txt"; then
        needPackages "${packages[@]}"
        quietly cmake -S "$root" --preset "$1" --fresh
    fi
}

# Passes ninja's output on, and keeps its latest step in one line of the terminal.
showSteps() {
    local line
    while IFS= read -r line; do
        echo "$line"
        if [[ $line == \[[1-9]* ]]; then printf '\r\e[K%s %.60s' "${line%% *}" "${line##*[/ ]}" >&2; fi
    done
    printf '\r\e[K' >&2
}

# build PRESET [TARGET...]
build() {
    local output filter=cat
    configure "$1"
    if [ -t 2 ]; then filter=showSteps; fi
    output=$(cmake --build "$root/build/$1" -- "${@:2}" 2>&1 </dev/null | $filter) || fail "$output"
}
