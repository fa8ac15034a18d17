# What ./play, ./serve and ./test need of this machine, and how they build.

here=$(cd "$(dirname "${BASH_SOURCE[0]}")" && pwd)

# These are patterns, for some names change with the system: since Debian 13 and Ubuntu 24.04 libasound2 is called libasound2t64.
for_serving=(ca-certificates 'libicu[0-9]+' 'libssl3(t64)?')
for_playing=("${for_serving[@]}" libgl1 libgl1-mesa-dri libglx-mesa0 'libasound2(t64)?')
for_virtual_screen=(xvfb xauth)
for_testing=("${for_playing[@]}" "${for_virtual_screen[@]}" xdotool fonts-dejavu-core fonts-droid-fallback tzdata)

# At its first start dotnet would greet at length, make a certificate for web servers and report home.
export DOTNET_NOLOGO=1 DOTNET_GENERATE_ASPNET_CERTIFICATE=false DOTNET_CLI_TELEMETRY_OPTOUT=1 DOTNET_SKIP_WORKLOAD_INTEGRITY_CHECK=1

has_sdk() { grep -q '^10\.' <<<"$(dotnet --list-sdks 2>/dev/null)"; }

find_sdk() {
  has_sdk && return
  PATH=~/.dotnet:$PATH # where Microsoft's install script puts it, and no new terminal looks
  has_sdk && return
  echo "Velmoor needs the .NET 10 SDK, which this machine lacks. It is free: https://dotnet.microsoft.com/download/dotnet/10.0" >&2
  exit 1
}

install_missing() {
  command -v dpkg-query >/dev/null || return 0 # not a Debian: the README says what is needed
  local installed pattern missing=()
  installed=$(dpkg-query -W -f='${db:Status-Status} ${Package}\n')
  for pattern in "$@"; do
    grep -qxE "installed $pattern" <<<"$installed" || missing+=("$pattern")
  done
  [ ${#missing[@]} -eq 0 ] && return 0

  echo "Velmoor needs some packages that this system lacks. These commands install them:
  apt-get update
  apt-get install $(names_of "${missing[@]}")" >&2
  local as_root=()
  [ "$(id -u)" -eq 0 ] || as_root=(sudo)
  if [ ${#as_root[@]} -gt 0 ] && ! { command -v sudo >/dev/null && { sudo -n true 2>/dev/null || sudo -v; }; }; then
    echo "Ask somebody with root rights to run them." >&2
    exit 1
  fi
  echo "Running them takes a minute or two." >&2
  "${as_root[@]}" apt-get update -qq >/dev/null || true # one broken source needn't matter
  "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends $(names_of "${missing[@]}") >/dev/null && return 0
  echo "That didn't work; apt-get says above why. Start again once it is mended." >&2
  exit 1
}

# What this system calls them. Before the first "apt-get update" it doesn't know, and gets the pattern, which apt-get takes too.
names_of() {
  local pattern names=()
  for pattern in "$@"; do
    case $pattern in
      *[[\(]*) names+=("$(apt-cache search --names-only "^$pattern\$" | cut -d' ' -f1 | grep -xE "$pattern" | tail -n 1 || echo "'^$pattern\$'")") ;;
      *) names+=("$pattern") ;;
    esac
  done
  echo "${names[*]}"
}

# One at a time: who opens a database here and starts a game there would have both write the same files.
build() {
  echo "Building Velmoor. The first time takes one to six minutes, later ones seconds." >&2
  flock -o "$here/machine.sh" dotnet build "$@" -c Release -v quiet --nologo >&2
}

# Builds a program of src/ unless it is newer than all that it is made from. A folder is as new as the last file that left it.
# Who can't write to the program takes it as it is, and is told when it is an older one.
build_changed() {
  local program=$1
  local sources=("$here/src" "$here"/Directory.* "$here"/content/settings/database-*)
  [ -e "$program" ] && [ -z "$(find "${sources[@]}" \( -name obj -o -name bin \) -prune -o -newer "$program" -print -quit)" ] && return
  if [ -e "$program" ] && [ ! -w "$program" ]; then
    echo "Velmoor has changed since it was built, and you can't write to ${program%/*}. This is the older build." >&2
    return
  fi
  build "${program%/bin/*}"
  touch "$program"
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
