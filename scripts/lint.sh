#!/bin/bash
# Formats and lints C++ files.
#   lint.sh [BASE]         the files that differ from commit BASE (by default, from where this
#                          branch left main), new and uncommitted ones included
#   lint.sh --all          every file
#   lint.sh --format-only  checks the format of every file and changes nothing
# A header is linted through the sources beside it that include it.
set -euo pipefail
cd "$(dirname "$0")/.."

all_files() {
  find . \( -path ./build -o -path './.*' \) -prune -o \( -name '*.cpp' -o -name '*.h' \) \
    -printf '%P\n'
}

changed_files() {
  git diff --name-only --diff-filter=d "$1" -- '*.cpp' '*.h'
  git ls-files --others --exclude-standard -- '*.cpp' '*.h'
}

sources_of() {
  for file in "$@"; do
    case $file in
      *.cpp) echo "$file" ;;
      *.h) grep -lsF "#include \"$file\"" "$(dirname "$file")"/*.cpp || true ;;
    esac
  done | sort -u
}

scripts/setup.sh
case ${1:-} in
  --format-only)
    all_files | xargs clang-format-19 --dry-run --Werror
    exit
    ;;
  --all) list=$(all_files) ;;
  -*)
    echo "Usage: $0 [BASE | --all | --format-only]" >&2
    exit 2
    ;;
  *)
    base=$(git merge-base HEAD "${1:-main}")
    list=$(changed_files "$base")
    ;;
esac
[ -n "$list" ] || exit 0
mapfile -t files <<<"$list"

clang-format-19 -i "${files[@]}"
# clang-tidy takes the test build's flags, without the precompiled headers: it would walk all of
# them for every file. -w leaves the compiler's own warnings to the build.
scripts/build.sh test build.ninja >/dev/null
mkdir -p build/lint
sed 's/ -include-pch [^ ]*//' build/test/compile_commands.json >build/lint/compile_commands.json
sources_of "${files[@]}" | xargs -r -n 1 -P "$(nproc)" \
  clang-tidy-19 -p build/lint --quiet --extra-arg=-w --extra-arg=-fno-caret-diagnostics
