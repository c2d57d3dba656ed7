# Read by the scripts that build: installs the packages that are missing, those in more_packages too.

packages=(
  g++ make cmake ninja-build pkg-config ccache git
  libgl1 libegl1 libglx-mesa0 libegl-mesa0 libgl1-mesa-dri # OpenGL, also without a screen or a graphics card
  libsdl2-dev libepoxy-dev libpng-dev libopenal-dev libbullet-dev
  libavformat-dev libavcodec-dev libavutil-dev libswscale-dev libswresample-dev
  libfreetype-dev fonts-dosis # for the letters in the sample data
  libgtest-dev libbenchmark-dev
  "${more_packages[@]}"
)

missing=()
for package in "${packages[@]}"; do
  dpkg-query -W -f='${db:Status-Abbrev}' "$package" 2>/dev/null | grep -q '^.i' || missing+=("$package")
done

if ! command -v apt-get >/dev/null; then
  echo "There is no apt-get here. The build needs what Debian calls ${packages[*]}" >&2
elif [ ${#missing[@]} -gt 0 ]; then
  echo "Installing ${missing[*]}"
  as_root=()
  if [ "$(id -u)" != 0 ]; then
    command -v sudo >/dev/null || { echo "That takes root or sudo." >&2; exit 1; }
    as_root=(sudo)
  fi
  "${as_root[@]}" apt-get update -qq
  "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "${missing[@]}"
fi
