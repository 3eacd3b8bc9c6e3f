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
    needPackages "${packages[@]}"
    # A build folder remembers where its project lay, and is of no use once that has moved.
    if [ ! "$root/build/$1/build.ninja" -nt "$root/CMakePresets.json" ] ||
        ! grep -qsxF "CMAKE_HOME_DIRECTORY:INTERNAL=$root" "$root/build/$1/CMakeCache.txt"; then
        quietly cmake -S "$root" --preset "$1" --fresh
    fi
}

# build PRESET [TARGET...]
build() {
    configure "$1"
    quietly cmake --build "$root/build/$1" -- "${@:2}"
}
