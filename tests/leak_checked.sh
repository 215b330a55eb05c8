#!/usr/bin/env bash
# leak_checked.sh PROGRAM…: runs a test program. The leak check at its end stops all threads to look at their memory, and
# crashes now and then where one of them was just ending. Nobody knows about leaks then, so the program runs again.
set -uo pipefail
log=$(mktemp)
trap 'rm -f "$log"' EXIT
for _ in 1 2 3; do
    "$@" 2>&1 | tee "$log"
    status=${PIPESTATUS[0]}
    if [ "$status" -eq 0 ] || ! grep -q '^Tracer caught signal' "$log" || grep -qF '[  FAILED  ]' "$log"; then break; fi
done
exit "$status"
