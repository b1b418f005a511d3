#!/bin/bash
# soak.sh test|threads MINUTES [FIRST_SEED]: lets the careless user of tests/module/careless loose
# for that long, one seed after the other, under the sanitizers of that build. The log of each seed
# that fails is kept in the build folder. Exits with 1 if one did.
set -euo pipefail
cd "$(dirname "$0")/.."

if [ $# -lt 2 ]; then
  echo "Usage: $0 test|threads MINUTES [FIRST_SEED]" >&2
  exit 2
fi
kind=$1
first=${3:-100}
scripts/build.sh "$kind" module_careless_test
source scripts/sanitizer_options.sh

end=$((SECONDS + $2 * 60))
seed=$first
failed=0
while [ $SECONDS -lt $end ]; do
  log=build/$kind/soak-$seed.log
  if KAVEL_SEED=$seed timeout 600 "build/$kind/tests/module_careless_test" >"$log" 2>&1; then
    rm "$log"
  else
    echo "Seed $seed failed: $log"
    failed=$((failed + 1))
  fi
  seed=$((seed + 1))
done
echo "$((seed - first)) seeds, $failed failed."
[ $failed -eq 0 ]
