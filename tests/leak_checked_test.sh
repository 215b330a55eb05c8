#!/usr/bin/env bash
# Test programs run again only when nothing but their leak check has crashed.
set -euo pipefail
here=$(dirname "$(readlink -f "$0")")
folder=$(mktemp -d)
trap 'rm -rf "$folder"' EXIT
cd "$folder"

# expect RUNS STATUS WORDS…: of a program that says something else in each run, and fails unless that is "fine".
cat >program <<'END'
#!/bin/sh
echo run >>runs
line=$(sed -n "$(wc -l <runs)p" lines)
printf '%b\n' "$line"
[ "$line" = fine ]
END
chmod +x program
expect() {
    local runs=$1 status=$2 found=0
    shift 2
    : >runs
    printf '%s\n' "$@" >lines
    "$here/leak_checked.sh" ./program >said || found=$?
    if [ "$found $(wc -l <runs)" != "$status $runs" ]; then
        echo "Status $found after $(wc -l <runs) runs, not $status after $runs: $*"
        exit 1
    fi
}
crash='Tracer caught signal 11: addr=0x0'
expect 1 0 fine
expect 2 0 "$crash" fine
expect 2 1 "$crash" 'ERROR: LeakSanitizer: detected memory leaks' fine
expect 1 1 "[  FAILED  ] 1 test\\n$crash" fine
expect 1 1 'ERROR: LeakSanitizer: detected memory leaks' fine
expect 3 1 "$crash" "$crash" "$crash" fine
