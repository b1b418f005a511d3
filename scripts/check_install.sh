#!/bin/bash
# Installs the release build, moves the folder, and checks that it loads no library of the checkout
# and passes the report's self-test there.
set -euo pipefail
cd "$(dirname "$0")/.."
checkout=$(pwd -P)

fail() {
  echo "$1" >&2
  exit 1
}

scripts/build.sh release kavel-host kavel sample_catalogue_file
scratch=$(mktemp -d)
trap 'rm -rf "$scratch"' EXIT
cmake --install build/release --prefix "$scratch/installed" >/dev/null
mv "$scratch/installed" "$scratch/moved"
cd "$scratch"

[ -z "$(find moved -type l)" ] || fail "The installed folder has links."
if ldd moved/kavel-host moved/plugins/kavel/kavel.so | grep -F -e "$checkout/" -e "not found"; then
  fail "The installed programs need libraries that were not installed."
fi
moved/kavel-host -bc_report_test results | tee console
grep -q 'bc_report_test: [1-9][0-9]* passed, 0 failed' console || fail "The self-test failed."
