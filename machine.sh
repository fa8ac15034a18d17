# What a bare Debian machine lacks for the game, read by ./play and ./test.

packages=(xvfb xauth xdotool libgl1 libgl1-mesa-dri libglx-mesa0 libasound2 fonts-dejavu-core fonts-droid-fallback tzdata)

install_missing() {
  command -v dpkg-query >/dev/null || return 0 # not a Debian: the README says what is needed
  local missing=() package
  for package in "${packages[@]}"; do
    dpkg-query -W -f='${Status}' "$package" 2>/dev/null | grep -q 'ok installed' || missing+=("$package")
  done
  [ ${#missing[@]} -eq 0 ] && return 0
  local root=()
  [ "$(id -u)" -eq 0 ] || root=(sudo)
  echo "Installing ${missing[*]}" >&2
  "${root[@]}" apt-get update -qq >&2
  DEBIAN_FRONTEND=noninteractive "${root[@]}" apt-get install -y -qq --no-install-recommends "${missing[@]}" >&2
}

# Runs a command on the player's screen, or on a virtual one where there is none.
with_screen() {
  if [ -n "${DISPLAY:-}" ]; then
    "$@"
  else
    # Without -noreset the screen restarts whenever its last window closes, and refuses the next one meanwhile.
    xvfb-run -a -s '-screen 0 1920x1920x24 -noreset' "$@"
  fi
}
