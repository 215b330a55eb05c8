#!/usr/bin/env bash
# What installs packages: the game starts where the one for web pages can't be had, and says what else is missing.
set -euo pipefail
project=$(dirname "$(dirname "$(readlink -f "$0")")")
folder=$(mktemp -d)
trap 'rm -rf "$folder"' EXIT
mkdir -p "$folder/tools" "$folder/bin"
cp "$project/tools/prepare.sh" "$folder/tools"
printf 'play: compiler\npages: browser\ntest: checker\n' >"$folder/tools/packages.txt"
export PATH=$folder/bin:$PATH

# A machine that has the packages of the file "installed", and can get those of "available".
cat >"$folder/bin/dpkg-query" <<'END'
#!/bin/sh
grep -qx "$3" "$(dirname "$0")/../installed" && printf installed
END
cat >"$folder/bin/apt-get" <<'END'
#!/bin/sh
cd "$(dirname "$0")/.." && echo "$1" >>asked
[ "$1" = install ] || exit 0
shift
for name; do
    case $name in -*) continue ;; esac
    grep -qx "$name" available || exit 100
    echo "$name" >>installed
done
END
printf '#!/bin/sh\nexec "$@"\n' >"$folder/bin/sudo"
chmod +x "$folder"/bin/*

# start PURPOSE: what ./play and ./test do first. Counts how often packages were asked for.
start() {
    : >"$folder/asked"
    bash -euo pipefail -c '. "$0/tools/prepare.sh"; install_missing "$1"' "$folder" "$1" >"$folder/said"
}
fail() {
    echo "$*"
    cat "$folder/said"
    exit 1
}

printf 'compiler\n' >"$folder/available"
: >"$folder/installed"
start play || fail "It doesn't start without web pages."
grep -qx compiler "$folder/installed" || fail "What it needs isn't installed."
start play || fail "It doesn't start a second time."
[ ! -s "$folder/asked" ] || fail "It asks again for what can't be had."
if start test; then fail "It goes on without what the tests need."; fi
grep -q checker "$folder/said" || fail "It doesn't say what is missing."

rm -r "$folder/build"
printf 'browser\nchecker\n' >"$folder/available"
start test || fail "It doesn't install what can be had."
[ "$(sort "$folder/installed" | xargs)" = "browser checker compiler" ] || fail "Something is missing."
