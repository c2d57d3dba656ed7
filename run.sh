#!/usr/bin/env bash
# Installs what is missing, builds the game, writes its sample data and starts it. Arguments go to the game.
set -euo pipefail
cd "$(dirname "$0")"
source tools/setup.sh

cmake --preset release
cmake --build --preset release --target game sample_data
exec build/release/game "$@" -Path "$PWD/build/data" # of two paths the first counts
