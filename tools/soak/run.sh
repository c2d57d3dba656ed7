#!/usr/bin/env bash
# A long run of the sample world on a screen and a sound server of its own. It fails when a sanitizer reports, the game
# ends or memory grows.
#
#   tools/soak/run.sh PRESET play SECONDS [rough]     laps of the level; tells what the frames cost
#   tools/soak/run.sh PRESET change COUNT [rough]     level changes, while sectors are read and pads come and go
#   tools/soak/run.sh PRESET friends SECONDS [rough]  two players play the whole game at random, one level after the
#                                                     other. It also fails when they are stuck, and then says what they
#                                                     did last. With SEED=number it goes by frames, and can be repeated;
#                                                     with RATE=number there are so many a second, and not 30
#   tools/soak/run.sh PRESET contests GAMES           an average player plays each contest so often against the computer;
#                                                     tells how often he has won, with how many points
#   tools/soak/run.sh PRESET rivals GAMES             two who are equally good play each contest so often; fails when one
#                                                     side wins too often, or something has got lost
#   tools/soak/run.sh PRESET court SECONDS [rough]    the same among the mechanisms of the practice green, whose sector
#                                                     comes and goes
#   tools/soak/run.sh PRESET view ROUNDS [valleys|hill|road [PLAYERS [SEED [FROM TO]]]]
#                                                     one or two players go the story's whole road, or the metres FROM to
#                                                     TO. Tells how often somebody can't see his hero, the view whips
#                                                     round or walls fill it, and where. Every other round they are
#                                                     careless. With PICTURES=folder it takes some of what goes wrong.
#                                                     `road` is the valleys' alone, with one behind the other: seeds 0 to
#                                                     23 are 6, 10 and 14 m, there and back, with either one ahead, in one
#                                                     go or by turns
#
# PRESET is release, sanitize or threads. With `rough` the window is resized, minimised and left all the while, and the
# sound server ends and comes back.
set -euo pipefail
cd "$(dirname "$0")/../.."
preset=$1 run=$2 length=$3 rough=${4:-} order=(${SEED:-} ${SEED:+${RATE:-}})
[ "$run" != view ] || rough='' order=("${@:4}")

if [ -z "${SOAK_FOLDER:-}" ]; then
  more_packages=(xvfb xauth openbox xdotool wmctrl x11-utils pulseaudio pulseaudio-utils)
  source tools/setup.sh
  cmake --preset release
  cmake --build --preset release --target sample_data
  cmake --preset "$preset"
  cmake --build --preset "$preset" --target soak
  export SOAK_FOLDER=$(mktemp -d)
  trap 'rm -rf "$SOAK_FOLDER"' EXIT
  xvfb-run -a -s '-screen 0 480x270x24' tools/soak/run.sh "$@"
  exit
fi

export XDG_RUNTIME_DIR=$SOAK_FOLDER GAME_DOCUMENTS=$SOAK_FOLDER
export SDL_VIDEODRIVER=x11 ALSOFT_DRIVERS=pulse ALSOFT_LOGLEVEL=0 PULSE_SERVER=unix:$SOAK_FOLDER/sound
# With threads of its own, Mesa 22.3's software renderer now and then frees a fence that one of them has yet to unlock.
# That corrupts the heap of any program, and waiting with glFinish doesn't prevent it.
export LP_NUM_THREADS=${LP_NUM_THREADS:-0}
trap 'kill $(jobs -p) 2>/dev/null || true' EXIT

start_sound() {
  HOME=$SOAK_FOLDER pulseaudio -n --exit-idle-time=-1 --use-pid-file=no -L module-null-sink \
    -L "module-native-protocol-unix socket=$SOAK_FOLDER/sound" 2>/dev/null &
  sound=$!
}

# Does one thing to the window, which may be gone already, and lets some frames pass.
act() {
  timeout 5 "$@" 2>/dev/null || true
  sleep "0.$((RANDOM % 5))5"
}

be_rough() {
  xmessage -geometry 40x20+0+0 -title elsewhere . 2>/dev/null &
  local window rounds=0 heard=0
  # A search fails when some window closes under it.
  until window=$(xdotool search --onlyvisible --pid $game 2>/dev/null); do
    kill -0 $game 2>/dev/null || return 0
    sleep 0.2
  done
  while kill -0 $game 2>/dev/null; do
    act xdotool windowsize "$window" $((RANDOM % 400 + 1)) $((RANDOM % 240 + 1))
    act xdotool windowminimize "$window"
    act xdotool windowactivate "$window"
    act wmctrl -a elsewhere
    act xdotool windowsize "$window" $((RANDOM % 400 + 1)) $((RANDOM % 240 + 1))
    act xdotool windowactivate "$window"
    act wmctrl -i -r "$window" -b toggle,fullscreen
    act wmctrl -i -r "$window" -b toggle,fullscreen
    sleep 1
    case $((++rounds % 4)) in
      0)
        [ -z "$(pactl list short sink-inputs)" ] || heard=$((heard + 1))
        kill -KILL $sound
        wait $sound 2>/dev/null || true
        ;;
      1) kill -0 $sound 2>/dev/null || start_sound ;;
    esac
  done
  echo "$rounds rounds with the window; the game played on $heard of $((rounds / 4)) sound servers"
}

openbox &>/dev/null &
start_sound
until wmctrl -m &>/dev/null && pactl info &>/dev/null; do sleep 0.2; done
data=$PWD/build/data
[ "$run" != court ] || data=$SOAK_FOLDER/court
"build/$preset/soak" "$data" "$run" "$length" "${order[@]}" &
game=$!
[ -z "$rough" ] || be_rough
wait $game || {
  tail -n 40 "$SOAK_FOLDER/diary.txt" 2>/dev/null
  exit 1
}
