#!/usr/bin/env bash
# fuzz/run.sh [game|level|sector|texts|sound|film|save|all] [SECONDS] [libFuzzer options] damages that kind of file for so
# long; `profiles` are saves of the real game, not of a small world. What does harm lands in build/fuzz/findings;
# fuzz/run.sh FILE plays one again. Once it is mended, it goes into tests/data/hostile under a name that says what is
# wrong with it.
set -euo pipefail
root=$(realpath "$(dirname "$0")/..")
more_packages=(clang-16 libclang-rt-16-dev llvm-16)
source "$root/tools/setup.sh"

cmake -S "$root" --preset fuzz >/dev/null
cmake --build "$root/build/fuzz" --target game_fuzz
fuzzer=$root/build/fuzz/fuzz/game_fuzz
limits=(-timeout=20 -rss_limit_mb=2048 -malloc_limit_mb=512)
export SDL_VIDEODRIVER=offscreen ALSOFT_DRIVERS=null ALSOFT_CONF=$root/fuzz/alsoft.conf LP_NUM_THREADS=0 TMPDIR=/dev/shm
export UBSAN_OPTIONS=print_stacktrace=1

if [ -f "${1:-}" ]; then
  "$fuzzer" "${limits[@]}" "$1"
  FUZZ_WORKERS=1 exec "$fuzzer" "${limits[@]}" "$1"
fi

export FUZZ_TARGET=${1:-all}
if [ "$FUZZ_TARGET" = profiles ]; then
  cmake -S "$root" --preset release >/dev/null
  cmake --build "$root/build/release" --target sample_data
  export FUZZ_DATA=$root/build/data
fi
corpus=$root/build/fuzz/corpus/$FUZZ_TARGET
findings=$root/build/fuzz/findings/
mkdir -p "$findings"
options=("${limits[@]}" -max_len=100000 -close_fd_mask=2 -print_funcs=0 -detect_leaks=0 -artifact_prefix="$findings")
export ASAN_OPTIONS=detect_leaks=0:quarantine_size_mb=32
FUZZ_SEEDS=$corpus "$fuzzer"

# First in a hurry (see Shortcuts.h), then all that was worth keeping once more: with pictures, workers and a
# look for leaks.
log=$corpus.log
FUZZ_HURRY=1 ASAN_OPTIONS=$ASAN_OPTIONS:malloc_context_size=0:allocator_release_to_os_interval_ms=-1 \
  nice "$fuzzer" "${options[@]}" -max_total_time="${2:-600}" -mutate_depth=2 -reduce_inputs=0 \
  -entropic_scale_per_exec_time=1 -entropic_feature_frequency_threshold=32 "${@:3}" "$corpus" 2>&1 |
  while IFS= read -r line; do printf '%(%s)T %s\n' -1 "$line"; done | tee "$log"
FUZZ_WORKERS=1 ASAN_OPTIONS=quarantine_size_mb=64 nice "$fuzzer" "${options[@]}" -runs=0 "$corpus"

awk -v kind="$FUZZ_TARGET" '
  $3 == "INITED" { first = $5 }
  first && $4 == "cov:" { runs = substr($2, 2); now = $1; if ($5 > edges) { edges = $5; newRuns = runs; newTime = now } }
  END { printf "%s: %d runs, from %d to %d edges; the last new one came %d runs and %d seconds before the end\n",
               kind, runs, first, edges, runs - newRuns, now - newTime }' "$log"
