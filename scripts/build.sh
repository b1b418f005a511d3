#!/bin/bash
# build.sh FOLDER [CMAKE OPTIONS]: sets the machine up and builds everything into build/FOLDER.
set -euo pipefail
cd "$(dirname "$0")/.."

folder=$1
shift
scripts/setup.sh
mkdir -p build
cmake -S . -B "build/$folder" -G Ninja "$@" >"build/$folder.log" 2>&1 || {
  cat "build/$folder.log"
  exit 1
}
quiet=(--quiet)
[ -t 1 ] && quiet=()  # a person sees how far it is
ninja -C "build/$folder" "${quiet[@]}"
