# Sourced by `run` and `test`: installs what packages.txt names and the machine lacks, then configures and builds.

say() { printf '\n\033[1m%s\033[0m\n' "$*"; }
give_up() {
  printf '\n%s\n' "$*" >&2
  exit 1
}

install_missing() {
  command -v dpkg-query >/dev/null || give_up "This needs Debian 12. README.md tells how to build for a Mac."
  local wanted missing=() sudo=()
  mapfile -t wanted < <(grep -v '^#' packages.txt)
  local installed
  installed=$(dpkg-query -W -f '${Package} ${db:Status-Status}\n' "${wanted[@]}" 2>/dev/null | sed -n 's/ installed$//p')
  for package in "${wanted[@]}"; do
    grep -qx "$package" <<<"$installed" || missing+=("$package")
  done
  ((${#missing[@]})) || return 0

  if [ "$(id -u)" != 0 ]; then
    command -v sudo >/dev/null || give_up "These packages are missing: ${missing[*]}. Install them as root, then call this again."
    sudo=(sudo)
  fi
  say "Installing ${#missing[@]} packages: ${missing[*]}"
  "${sudo[@]}" apt-get update -q && "${sudo[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -qy --no-install-recommends "${missing[@]}" ||
    give_up "The packages could not be installed. Check the network and the lines above, then call this again."
}

# configure release|test
configure() {
  local preset=$1 folder=build
  [ "$preset" = release ] || folder=build-test
  if [ -f "$folder/build.ninja" ]; then
    cmake --build "$folder" --target build.ninja >/dev/null  # anew if a file came; what fails shows in the build
    return
  fi
  say "Configuring"
  cmake --preset "$preset" >"$preset.log" 2>&1 || { cat "$preset.log"; give_up "The build could not be configured. The lines above say what is missing."; }
  rm -f "$preset.log"
}

# build release|test [target …]
build() {
  local preset=$1
  shift
  configure "$preset"
  say "Building ($preset)"
  cmake --build --preset "$preset" ${1:+--target "$@"} || give_up "The build failed. The first error above is the one to mend."
}
