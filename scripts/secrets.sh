# Sourced by whoever starts client, server or pack tool: hands them the keys that they share. They are made once and
# stay below build/; what was stored or packed with other keys cannot be read with these.
secrets=build/secrets
if [ ! -f "$secrets" ]; then
    mkdir -p build
    secret() { LC_ALL=C tr -dc 'A-Za-z0-9' < /dev/urandom | head -c "$2" | sed "s/.*/export $1=&\n/"; }
    (umask 077 && {
        secret VELK_PAYLOAD_KEY 32
        secret VELK_PREFERENCES_PASS_PHRASE 20
        secret VELK_PREFERENCES_SALT 20
        secret VELK_ASSET_KEY 32
        secret VELK_ASSET_VECTOR 32
    } > "$secrets")
fi
source "$secrets"
