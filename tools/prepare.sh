# Sourced by ./play, ./test and .ci/run: goes to the project's folder and installs what is missing.

cd "$(dirname "$(readlink -f "${BASH_SOURCE[0]}")")/.." || exit 1

say() { printf '\033[1m%s\033[0m\n' "$*"; }

# install_missing play|test: the Debian packages of tools/packages.txt that this machine lacks.
install_missing() {
    local purposes=play missing=() package
    [ "$1" = test ] && purposes='play|test'
    if ! command -v dpkg-query >/dev/null; then
        say "This is no Debian system: please install what tools/packages.txt names."
        return 0
    fi
    while read -r package; do
        [ "$(dpkg-query -W -f='${db:Status-Status}' "$package" 2>/dev/null)" = installed ] || missing+=("$package")
    done < <(sed -nE "s/^($purposes): //p" tools/packages.txt)
    [ ${#missing[@]} -eq 0 ] && return 0

    say "Installing ${#missing[@]} packages: ${missing[*]}"
    local root=()
    if [ "$(id -u)" -ne 0 ]; then
        if ! command -v sudo >/dev/null; then
            say "That needs the administrator. Please run: apt-get install ${missing[*]}"
            exit 1
        fi
        root=(sudo)
    fi
    if ! { "${root[@]}" apt-get update -qq &&
        "${root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "${missing[@]}" \
            >/dev/null; }; then
        say "The packages could not be installed. Please run: apt-get install ${missing[*]}"
        exit 1
    fi
}

# build PRESET [TARGET…]: configures when needed and builds; its output only shows when it takes part in a problem.
build() {
    local preset=$1 log
    shift
    log=$(mktemp)
    [ -f "build/$preset/build.ninja" ] || say "Preparing the build in build/$preset"
    if ! cmake --preset "$preset" >"$log" 2>&1; then
        cat "$log"
        say "The build could not be prepared."
        exit 1
    fi
    rm -f "$log"
    if ! cmake --build "build/$preset" ${1:+--target "$@"}; then
        say "The build failed."
        exit 1
    fi
}
