#!/bin/sh
# Scripts and pictures change nothing of the player's and leave nothing behind.   passing_device.sh SEACARDS
set -e
rm -rf passing-device
mkdir -p passing-device/home passing-device/tmp
cd passing-device
export HOME="$PWD/home" XDG_DATA_HOME= TMPDIR="$PWD/tmp"
echo newcomer >short.pilot
echo 'expect nothing 1' >failing.pilot
"$1" --shot MainPanel main.png
"$1" --pilot short.pilot
"$1" --pilot failing.pilot && exit 1
left=$(find home tmp -mindepth 1)
echo "left: $left"
[ -z "$left" ]
