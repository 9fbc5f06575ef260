#!/usr/bin/env bash
# Sets up, builds and starts the game.
set -euo pipefail
cd "$(dirname "$0")"
tools/install.sh
tools/configure release
ninja -C build/release quib check-content
exec build/release/quib "$@"
