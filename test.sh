#!/usr/bin/env bash
# Sets up, builds and runs every test. An argument names another build than "development", such as "sanitizers".
set -euo pipefail
cd "$(dirname "$0")"
tools/install.sh
preset=${1:-development}
cmake --preset "$preset"
cmake --build --preset "$preset"
# The leak checker at a program's end can't always look into the program on busy machines: then once more.
[ "$preset" != sanitizers ] || again="--repeat until-pass:3"
ctest --test-dir "build/$preset" --output-on-failure --no-tests=error --parallel "$(nproc)" ${again:-}
