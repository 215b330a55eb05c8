# Sourced by ./play, ./test and .ci/run: goes to the project's folder and installs what is missing.

cd "$(dirname "$(readlink -f "${BASH_SOURCE[0]}")")/.." || exit 1

say() { printf '\033[1m%s\033[0m\n' "$*"; }

# missing_packages PURPOSES: those of tools/packages.txt that this machine lacks; purposes are parted by "|".
missing_packages() {
    local package
    while read -r package; do
        [ "$(dpkg-query -W -f='${db:Status-Status}' "$package" 2>/dev/null)" = installed ] || echo "$package"
    done < <(sed -nE "s/^($1): //p" tools/packages.txt)
}

# install_packages PACKAGE…: false when they can't be had.
install_packages() {
    local root=()
    if [ "$(id -u)" -ne 0 ]; then
        command -v sudo >/dev/null || return 1
        root=(sudo)
    fi
    "${root[@]}" apt-get update -qq &&
        "${root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "$@" >/dev/null
}

# install_missing play|test: what playing, or testing too, needs.
install_missing() {
    local purposes=play missing
    [ "$1" = test ] && purposes='play|test'
    if ! command -v dpkg-query >/dev/null; then
        say "This is no Debian system: please install what tools/packages.txt names."
        return 0
    fi
    mapfile -t missing < <(missing_packages "$purposes")
    if [ ${#missing[@]} -gt 0 ]; then
        say "Installing ${#missing[@]} packages: ${missing[*]}"
        if ! install_packages "${missing[@]}"; then
            say "The packages could not be installed. Please run, as the administrator: apt-get install ${missing[*]}"
            exit 1
        fi
    fi

    # The game does without these. Where they can't be had they are asked for once.
    mapfile -t missing < <(missing_packages pages)
    if [ ${#missing[@]} -eq 0 ] || [ -e build/without_pages ]; then return 0; fi
    say "Installing what shows pages of the web: ${missing[*]}"
    if ! install_packages "${missing[@]}"; then
        mkdir -p build
        touch build/without_pages
        say "That can't be had here: pages of the web will open in the browser."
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
