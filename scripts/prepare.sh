# Sourced by the commands: goes to the project's folder and installs the Debian packages that are missing.
cd "$(dirname "${BASH_SOURCE[0]}")/.." || exit 1

missing=()
while read -r package; do
    dpkg-query -W -f='${Status}' "$package" 2>/dev/null | grep -q 'ok installed' || missing+=("$package")
done < packages.txt

if [ ${#missing[@]} -gt 0 ]; then
    echo "Installing ${#missing[@]} packages."
    install=(scripts/install.sh "${missing[@]}")
    if [ "$(id -u)" = 0 ]; then
        "${install[@]}" > /dev/null
    elif sudo -n true 2>/dev/null || { [ -t 0 ] && sudo -v; }; then
        sudo "${install[@]}" > /dev/null
    else
        echo "Some packages are missing. Install them as root, then try again:"
        echo "  ${install[*]}"
        exit 1
    fi || { echo "The packages could not be installed: ${missing[*]}"; exit 1; }
fi

export CCACHE_BASEDIR=$PWD CCACHE_NOHASHDIR=1 CCACHE_MAXSIZE=${CCACHE_MAXSIZE:-10G}

# Passes the build's output on, and counts its steps in one line of the terminal, if somebody is watching.
show_progress() {
    if [ ! -t 2 ] || [ -n "${CI:-}" ]; then cat; return; fi
    local line
    while IFS= read -r line; do
        printf '%s\n' "$line"
        [[ $line =~ ^\[([0-9]+)/([0-9]+)\] ]] && printf '\rBuilding: step %s of %s\e[K' "${BASH_REMATCH[@]:1}" >&2
    done
    printf '\r\e[K' >&2
}

# build PRESET [TARGET ...]: configures and builds; leaves on the screen only what went wrong.
build() {
    local preset=$1 log
    shift
    [ -d "build/$preset" ] || echo "Building for the first time: this takes some minutes."
    log=$(mktemp)
    { cmake --preset "$preset" -DVELK_CI="${CI:+ON}" && cmake --build --preset "$preset" ${*:+--target "$@"}; } 2>&1 |
        show_progress > "$log"
    if [ "${PIPESTATUS[0]}" != 0 ]; then
        grep -E -A12 'error|FAILED' "$log" | cut -c1-400 | head -n 200 || tail -n 50 "$log"
        rm "$log"
        exit 1
    fi
    rm "$log"
}
