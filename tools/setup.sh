# Read by run.sh, test.sh and .ci/run: installs the packages that are missing.

packages=(
  g++ cmake ninja-build pkg-config ccache
  libsdl2-dev libepoxy-dev libpng-dev libopenal-dev libbullet-dev
  libavformat-dev libavcodec-dev libavutil-dev libswscale-dev libswresample-dev
  libgtest-dev libbenchmark-dev fonts-dejavu-core
)

missing=()
for package in "${packages[@]}"; do
  dpkg-query -W -f='${db:Status-Abbrev}' "$package" 2>/dev/null | grep -q '^ii' || missing+=("$package")
done

if [ ${#missing[@]} -gt 0 ]; then
  echo "Installing ${missing[*]}"
  command -v apt-get >/dev/null || { echo "There is no apt-get here: install these packages by hand." >&2; exit 1; }
  root=()
  if [ "$(id -u)" != 0 ]; then
    command -v sudo >/dev/null || { echo "That takes root or sudo." >&2; exit 1; }
    root=(sudo)
  fi
  "${root[@]}" apt-get update -qq
  "${root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "${missing[@]}"
fi
