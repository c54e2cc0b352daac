#!/bin/sh
# Scripts and pictures change nothing of the player's and leave nothing behind, however they end.   passing_device.sh SEACARDS
set -e
rm -rf passing-device
mkdir -p passing-device/home passing-device/tmp
cd passing-device
export HOME="$PWD/home" XDG_DATA_HOME= TMPDIR="$PWD/tmp"
echo newcomer >short.pilot
printf 'newcomer\npass 10000000\n' >long.pilot
# A pipe ends with the last that writes into it: by then all is cleared up.
"$1" --shot MainPanel main.png 2>&1 | cat
[ -s main.png ]
"$1" --pilot short.pilot 2>&1 | cat
timeout -s KILL 10 "$1" --pilot long.pilot 2>&1 | cat
left=$(find home tmp -mindepth 1)
echo "left: $left"
[ -z "$left" ]
