#!/usr/bin/env bash
# Sets up, builds and runs every test. An argument names another build than "development", such as "sanitizers".
set -euo pipefail
cd "$(dirname "$0")"
preset=${1:-development}
tools/install.sh "$preset"
tools/configure "$preset"
cmake --build --preset "$preset"
# The leak checker takes some threads' storage for an older libc's, and reads where nothing is.
export ASAN_OPTIONS=intercept_tls_get_addr=0
ctest --test-dir "build/$preset" --output-on-failure --no-tests=error --parallel "$(nproc)"
