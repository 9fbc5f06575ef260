#!/usr/bin/env bash
# Sets up, builds and runs every test. An argument names another build than "development", such as "sanitizers".
set -euo pipefail
cd "$(dirname "$0")"
tools/install.sh
preset=${1:-development}
cmake --preset "$preset"
cmake --build --preset "$preset"
ctest --test-dir "build/$preset" --output-on-failure --no-tests=error --parallel "$(nproc)"
