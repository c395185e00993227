# Sourced by ./play, ./check and the tools: installs what is missing and builds. Says what it does.
cd "$(dirname "${BASH_SOURCE[0]}")/.." || exit 1
say() { printf '\033[1m%s\033[0m\n' "$*"; }
fail() { printf '\033[31m%s\033[0m\n' "$*" >&2; exit 1; }

install_missing() {
  command -v dpkg-query > /dev/null || fail "This needs Debian 12 or a relative of it: the libraries are installed with apt. Their names stand in tools/packages.txt."
  local wanted installed missing=() as_root=()
  wanted=$(sed 's/#.*//' tools/packages.txt)
  installed=$(dpkg-query -W -f '${db:Status-Status} ${Package}\n' $wanted 2> /dev/null || true)
  for package in $wanted; do
    [[ $'\n'$installed$'\n' == *$'\n'"installed $package"$'\n'* ]] || missing+=("$package")
  done
  [ ${#missing[@]} -eq 0 ] && return
  if [ "$(id -u)" -ne 0 ]; then
    command -v sudo > /dev/null || fail "Please install these as root, then run this again: apt-get install ${missing[*]}"
    as_root=(sudo)
  fi
  say "Installing ${#missing[@]} packages: ${missing[*]}"
  "${as_root[@]}" apt-get update -qq || fail "The list of Debian's packages can't be fetched. Is the network up?"
  "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "${missing[@]}" > /dev/null ||
    fail "The packages could not be installed; apt says why above."
}

check_format() {
  find engine game server tests tools -name '*.cpp' -o -name '*.h' | xargs -P "$(nproc)" -n 50 clang-format-19 --dry-run -Werror ||
    fail "Some files are not formatted: clang-format-19 -i FILE"
}

# build FOLDER TARGETS... -- CMAKE OPTIONS...
build() {
  local folder=build/$1 targets=()
  mkdir -p build
  shift
  while [ $# -gt 0 ] && [ "$1" != -- ]; do targets+=("$1"); shift; done
  shift
  if [ ! -f "$folder/build.ninja" ]; then
    say "Preparing $folder"
    cmake -S . -B "$folder" -G Ninja "$@" > "$folder.log" 2>&1 || { cat "$folder.log" >&2; fail "The build could not be prepared."; }
  fi
  say "Building in $folder"
  local quiet=()
  [ -t 1 ] || quiet=(--quiet)                              # on a terminal it tells how far it is
  flock "$folder.lock" ninja -C "$folder" "${quiet[@]}" "${targets[@]}" || fail "The build failed; the first error stands above."
}

build_client() { build play "${@:-kelvora}" -- -DCMAKE_BUILD_TYPE=Release -DCMAKE_C_COMPILER=gcc -DCMAKE_CXX_COMPILER=g++; }

# With the sanitizers, for the tests.
build_check() { build check "$@" -- -DKELVORA_CHECK=ON -DCMAKE_BUILD_TYPE=None -DCMAKE_C_COMPILER=clang-19 -DCMAKE_CXX_COMPILER=clang++-19; }
