# What a bare Debian or Ubuntu lacks for the game, read by ./play and ./test.

# These are patterns, for some names change with the system: since Debian 13 and Ubuntu 24.04 libasound2 is called libasound2t64.
for_playing=(ca-certificates 'libicu[0-9]+' 'libssl3(t64)?' libgl1 libgl1-mesa-dri libglx-mesa0 'libasound2(t64)?')
for_virtual_screen=(xvfb xauth)
for_testing=("${for_playing[@]}" "${for_virtual_screen[@]}" xdotool fonts-dejavu-core fonts-droid-fallback tzdata)

install_missing() {
  command -v dpkg-query >/dev/null || return 0 # not a Debian: the README says what is needed
  local installed pattern missing=()
  installed=$(dpkg-query -W -f='${db:Status-Status} ${Package}\n')
  for pattern in "$@"; do
    grep -qxE "installed $pattern" <<<"$installed" || missing+=("$pattern")
  done
  [ ${#missing[@]} -eq 0 ] && return 0

  echo "The game needs some packages of this system: $(names_of "${missing[@]}")" >&2
  local root=()
  [ "$(id -u)" -eq 0 ] || root=(sudo)
  if [ ${#root[@]} -eq 0 ] || { command -v sudo >/dev/null && sudo -v; }; then
    "${root[@]}" apt-get update -qq >&2 || true # one broken source needn't matter
    DEBIAN_FRONTEND=noninteractive "${root[@]}" apt-get install -y -qq --no-install-recommends $(names_of "${missing[@]}") >&2 && return 0
  fi
  echo "Ask somebody with root rights to run: apt-get update; apt-get install $(names_of "${missing[@]}")" >&2
  exit 1
}

# What this system calls them, as far as it knows: that takes the lists which "apt-get update" fetches.
names_of() {
  local pattern names=()
  for pattern in "$@"; do
    names+=("$(apt-cache search --names-only "^$pattern\$" | cut -d' ' -f1 | grep -xE "$pattern" | tail -n 1 || echo "${pattern%%[([]*}")")
  done
  echo "${names[*]}"
}

lacks_screen() { [ -z "${DISPLAY:-}" ]; }

# Runs a command on the player's screen, or on a virtual one where there is none.
with_screen() {
  if lacks_screen; then
    # Without -noreset the screen restarts whenever its last window closes, and refuses the next one meanwhile.
    xvfb-run -a -s '-screen 0 1920x1920x24 -noreset' "$@"
  else
    "$@"
  fi
}
