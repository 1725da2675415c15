# Sourced by the commands: development keys that the client, the server and the pack tool share. They are made once and
# never leave the build folder.
if [ ! -s build/keys ]; then
    mkdir -p build
    (
        umask 077
        for name in PAYLOAD_KEY ASSET_KEY ASSET_VECTOR PREFERENCES_PASS_PHRASE PREFERENCES_SALT; do
            echo "export VELK_$name=$(head -c 24 /dev/urandom | base64 | tr '+/' 'xy')"
        done > build/keys
    )
fi
source build/keys
