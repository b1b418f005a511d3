#!/bin/bash
# build.sh KIND [TARGET...]: sets the machine up and builds the targets, or everything, into
# build/KIND. The kind "test" has the sanitizers on, "release" has not.
set -euo pipefail
cd "$(dirname "$0")/.."

kind=$1
shift
sanitize=OFF
[ "$kind" = test ] && sanitize=ON
scripts/setup.sh
mkdir -p build
cmake -S . -B "build/$kind" -G Ninja -DKAVEL_SANITIZE=$sanitize >"build/$kind.log" 2>&1 || {
  cat "build/$kind.log"
  exit 1
}
quiet=(--quiet)
[ -t 1 ] && quiet=()  # a person sees how far it is
ninja -C "build/$kind" "${quiet[@]}" "$@"
