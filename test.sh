#!/usr/bin/env bash
# Installs what is missing, builds everything with the sanitizers and runs all tests. Arguments go to ctest.
set -euo pipefail
cd "$(dirname "$0")"
source tools/setup.sh

cmake --preset sanitize
cmake --build --preset sanitize
ctest --test-dir build/sanitize --output-on-failure -j "$(nproc)" "$@"
