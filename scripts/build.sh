#!/bin/bash
# build.sh KIND [NINJA ARGUMENT...] [TARGET...]: sets the machine up and builds the targets, or
# everything, into build/KIND. The kinds:
#   test      clang, assertions, the address and undefined-behaviour sanitizers
#   threads   clang, assertions, the thread sanitizer
#   release   clang, optimised
#   plain     g++, optimised, without precompiled headers: what CMake does by itself
set -euo pipefail
cd "$(dirname "$0")/.."

kind=${1:-}
case $kind in
  test) options=(-DCMAKE_CXX_COMPILER=clang++-19 -DKAVEL_SANITIZE=address,undefined) ;;
  threads) options=(-DCMAKE_CXX_COMPILER=clang++-19 -DKAVEL_SANITIZE=thread) ;;
  release) options=(-DCMAKE_CXX_COMPILER=clang++-19) ;;
  plain) options=(-DCMAKE_CXX_COMPILER=g++) ;;
  *)
    echo "Usage: $0 test|threads|release|plain [NINJA ARGUMENT...] [TARGET...]" >&2
    exit 2
    ;;
esac
shift
folder=build/$kind

scripts/setup.sh
quiet=()
if [ ! -t 1 ]; then  # only a terminal shows the progress
  echo "Building in $folder. The first build takes several minutes."
  quiet=(--quiet)
fi
# Once configured, ninja runs CMake again by itself when a CMake file or the set of sources changes,
# but not when the checkout was moved or copied.
configured="$PWD ${options[*]}"
if [ "$(cat "$folder/options" 2>/dev/null)" != "$configured" ]; then
  mkdir -p "$folder"
  cmake --fresh -S . -B "$folder" -G Ninja "${options[@]}" >"$folder.log" 2>&1 || {
    cat "$folder.log"
    exit 1
  }
  echo "$configured" >"$folder/options"
fi
# A system update brings headers that are older than the build, so ninja misses them. Clang then
# refuses what was precompiled from the old ones.
updated=$(find /usr/include /usr/lib/llvm-19 -cnewer "$folder/libraries.pch" 2>/dev/null || true)
[ -z "$updated" ] || rm -f "$folder"/*.pch
ninja -C "$folder" "${quiet[@]}" "$@"
