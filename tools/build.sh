# Sourced by ./play, ./test and .ci/run: installs what is missing and builds. Says what it does while it does it.
set -euo pipefail
cd "$(dirname "${BASH_SOURCE[0]}")/.."

say() { printf '\033[1m%s\033[0m\n' "$*"; }
fail() { printf 'Cannot go on: %s\n' "$*" >&2; exit 1; }

# install_missing LIST: a file that names one Debian package a line
install_missing() {
    command -v dpkg-query >/dev/null || fail "this needs Debian 12 or a system with its packages"
    local missing
    missing=$(while read -r package; do
        dpkg-query -W -f '${Status}' "$package" 2>/dev/null | grep -q ' installed$' || echo "$package"
    done < "$1")
    [ -z "$missing" ] && return
    say "Installing" $missing
    local as_root=
    [ "$(id -u)" = 0 ] || as_root=sudo
    $as_root apt-get --version >/dev/null || fail "please install as root: apt-get install" $missing
    $as_root apt-get update -qq || true  # a foreign source that is broken is no reason not to play
    # Right after a start the system may be installing its own updates.
    $as_root env DEBIAN_FRONTEND=noninteractive apt-get install -o DPkg::Lock::Timeout=600 \
        -y -qq --no-install-recommends $missing >/dev/null \
        || fail "is there a network? These packages cannot be installed:" $missing
}

# build PRESET TARGET...
build() (  # in a shell of its own, with which the lock ends
    preset=$1 folder=build
    shift
    [ "$preset" = default ] || folder=build-$preset
    [[ $PWD != *[\"\;\#\\]* ]] || fail "CMake knows no folder with \", ;, # or \\ in its name: please rename $PWD"
    # While another build runs, its temporary files come and go.
    mkdir -p $folder 2>/dev/null && [ -z "$(find $folder ! -writable -exec test -e {} \; -print -quit 2>/dev/null)" ] \
        || fail "$PWD/$folder cannot be written; delete it, or play as its owner"
    exec {lock}<$folder
    flock -n $lock || { say "Waiting for another build of this game"; flock $lock; }

    # A build folder keeps the place where it was made: moved or copied with the game, it would build the old one.
    made_in=$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' $folder/CMakeCache.txt 2>/dev/null || true)
    if [ ! -f $folder/build.ninja ] || [ ! "$made_in" -ef . ]; then
        rm -f $folder/build.ninja  # written last: until then nothing is made
        cmake --fresh --preset "$preset" >/dev/null
    fi
    say "Building $* ($folder)"
    if [ -t 1 ]; then  # a terminal gets the progress on one line
        (cd $folder && NINJA_STATUS='%p ' ninja "$@")
    else
        ninja -C $folder "$@" | { grep -vE '^\[[0-9]+/[0-9]+\]|^ninja: (Entering|no work)' || true; }
    fi
)

# run_tests FOLDER: each test in a process of its own, on all cores
run_tests() {
    rm -f "$1"/test-files/*_tests.cmake  # the list of tests: half of one, from a run that was cut off, counts as whole
    local run=(ctest --test-dir "$1" -j "$(nproc)" --output-on-failure --no-tests=error --timeout 600)
    if [ -t 1 ]; then
        "${run[@]}" --progress
    else
        "${run[@]}" | grep -vE '^ +Start +[0-9]+:| Passed +[0-9.]+ sec$'
    fi
}

install_missing tools/packages.txt
