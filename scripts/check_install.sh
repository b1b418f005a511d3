#!/bin/bash
# Installs the release build, moves the folder, and checks that it loads no library of the checkout
# and passes the report's self-test there, with the checkout hidden.
set -euo pipefail
cd "$(dirname "$0")/.."
checkout=$(pwd -P)

fail() {
  echo "$1" >&2
  exit 1
}

# The module falls back on the checkout's catalogue, icons and fonts, which would conceal a file
# that was not installed. An empty folder covers the checkout in a private mount namespace.
without_checkout() {
  local hide=(unshare --map-root-user --mount sh -c 'mount -t tmpfs none "$0" && exec "$@"')
  if "${hide[@]}" "$checkout" true 2>/dev/null; then
    "${hide[@]}" "$checkout" "$@"
  else
    echo "This system allows no mount namespace, so the checkout stays visible." >&2
    "$@"
  fi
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
without_checkout moved/kavel-host -bc_report_test results
