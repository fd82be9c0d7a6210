# What ./play and ./test share: what the machine needs, and how the game is built. To be sourced from the top folder.
set -euo pipefail

# Debian packages: what builds the game, and the fonts it writes with.
packages=(
    g++ cmake ninja-build ccache lld pkg-config
    libsdl2-dev libsdl2-image-dev libfreetype-dev libharfbuzz-dev libicu-dev
    libcurl4-openssl-dev libmicrohttpd-dev libcpp-httplib-dev libssl-dev zlib1g-dev libzip-dev liblmdb-dev
    libfmt-dev nlohmann-json3-dev libpugixml-dev
    libgtest-dev libbenchmark-dev
    ca-certificates fonts-noto-core fonts-noto-cjk fonts-noto-color-emoji
)

say() { printf '\033[1m%s\033[0m\n' "$*"; }

# Two players may start at the same time: waits for the other, and keeps the folder until this shell ends.
hold() {
    local lock
    exec {lock}<"$1"
    flock -n "$lock" || { say "Somebody else is building the game right now."; flock "$lock"; }
}

missing_packages() {
    local installed
    installed=$(dpkg-query -W -f='${db:Status-Abbrev}${Package}\n' "${packages[@]}" 2>/dev/null | sed -n 's/^ii *//p' || true)
    for package in "${packages[@]}"; do
        grep -qxF "$package" <<<"$installed" || echo "$package"
    done
}

install_missing() (
    missing=() as_root=()
    mapfile -t missing < <(missing_packages)
    ((${#missing[@]})) || exit 0
    say "Installing ${missing[*]}"
    if ((EUID != 0)); then
        if ! command -v sudo >/dev/null; then
            echo "This needs root. Run:  apt-get install ${missing[*]}" >&2
            exit 1
        fi
        as_root=(sudo)
    fi
    # One player after the other, but nobody waits for another's password. Another program may be using apt, too:
    # `install` waits for it; `update` can't, but the lists at hand mostly do.
    as_root+=(flock --close /var/lib/dpkg)
    "${as_root[@]}" apt-get update -qq || true
    "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive \
        apt-get install -y --no-install-recommends -o DPkg::Lock::Timeout=600 "${missing[@]}" |
        grep --line-buffered -E '^(Need to get|Unpacking|Setting up)' || true
    mapfile -t missing < <(missing_packages)
    ((${#missing[@]} == 0)) || { echo "These could not be installed: ${missing[*]}" >&2; exit 1; }
)

# build FOLDER TYPE TARGET…
build() (
    folder=$1 type=$2
    shift 2
    # A newer compiler's warnings must not keep a player from playing.
    werror=ON
    [[ $type == Release && -z ${CI:-} ]] && werror=OFF
    if [[ $PWD == *['][<>#$;"\|']* ]]; then
        echo "CMake can't build here. Rename the folder, without any of  [ ] < > # \$ ; \" \\ |  in its path: $PWD" >&2
        exit 1
    fi
    mkdir -p "$folder"
    hold "$folder"
    # CMake keeps whole paths, so a folder that was moved or copied is configured anew.
    built_for=$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$folder/CMakeCache.txt" 2>/dev/null || true)
    [[ -z $built_for || $built_for -ef . ]] || rm -rf "$folder"/{CMakeCache.txt,CMakeFiles,build.ninja}
    if [[ ! -f $folder/build.ninja ]]; then
        say "Building the game. The first time takes some minutes, later only what has changed is built."
        cmake -S . -B "$folder" -G Ninja -DCMAKE_BUILD_TYPE="$type" -DR7_WERROR=$werror >"$folder.log" 2>&1 ||
            { cat "$folder.log" >&2; exit 1; }
        rm -f "$folder.log"
    fi
    # A compiler takes up to a gigabyte.
    cores=$(nproc)
    memory=$(awk '/MemAvailable/ { print int($2 / 1000000) }' /proc/meminfo)
    ninja -C "$folder" -j $((memory < 1 ? 1 : memory < cores ? memory : cores)) "$@"
)
