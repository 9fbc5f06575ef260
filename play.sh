#!/usr/bin/env bash
# Sets up, builds and starts the game.
set -euo pipefail
cd "$(dirname "$0")"
tools/install.sh
[ -f build/release/build.ninja ] || cmake --preset release >/dev/null
ninja -C build/release quib check-content
exec build/release/quib "$@"
