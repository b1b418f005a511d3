#!/bin/bash
# build.sh KIND [NINJA ARGUMENT...] [TARGET...]: sets the machine up and builds the targets, or
# everything, into build/KIND. The kinds:
#   test      clang, assertions, the address and undefined-behaviour sanitizers
#   threads   clang, assertions, the thread sanitizer
#   release   g++, optimised
set -euo pipefail
cd "$(dirname "$0")/.."

kind=${1:-}
case $kind in
  test) options=(-DCMAKE_CXX_COMPILER=clang++-19 -DKAVEL_SANITIZE=address,undefined) ;;
  threads) options=(-DCMAKE_CXX_COMPILER=clang++-19 -DKAVEL_SANITIZE=thread) ;;
  release) options=(-DCMAKE_CXX_COMPILER=g++) ;;
  *)
    echo "Usage: $0 test|threads|release [NINJA ARGUMENT...] [TARGET...]" >&2
    exit 2
    ;;
esac
shift
folder=build/$kind

scripts/setup.sh
# Once configured, ninja runs CMake again by itself when a CMake file or the set of sources changes.
if [ "$(cat "$folder/options" 2>/dev/null)" != "${options[*]}" ]; then
  mkdir -p "$folder"
  cmake --fresh -S . -B "$folder" -G Ninja "${options[@]}" >"$folder.log" 2>&1 || {
    cat "$folder.log"
    exit 1
  }
  echo "${options[*]}" >"$folder/options"
fi
quiet=(--quiet)
[ -t 1 ] && quiet=()  # show progress in a terminal
ninja -C "$folder" "${quiet[@]}" "$@"
