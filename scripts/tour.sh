#!/usr/bin/env bash
# scripts/tour.sh BUILD PICTURES: the game plays by itself on an empty device, then once more as the player that it has
# registered, and last as a developer. Saves pictures of all screens. Fails at the first step that does not lead where it should,
# and when a scene of the resource server is in no picture.
set -u -o pipefail
cd "$(dirname "$0")/.." || exit 1
source scripts/keys.sh
source scripts/game.sh

folder=$(mktemp -d)
trap 'kill $server; wait $server; rm -rf "$folder"' EXIT
trap 'exit 130' INT TERM
start_server "$1" "$folder/server"
find_server "$folder/server"
export VELK_DATA_FOLDER=$folder/device
unset VELK_CONNECT_TARGET
{ "$1/velk" --tour "$2" && "$1/velk" --tour "$2/again" && VELK_CONNECT_TARGET=Develop "$1/velk" --tour "$2/tools"; } |
    tee "$folder/seen" || exit

unseen=
for scene in content/remote/scene/*; do
    grep -q " (${scene##*/})$" "$folder/seen" || unseen+=" ${scene##*/}"
done
[ -z "$unseen" ] || { echo "No picture shows:$unseen" >&2; exit 1; }
