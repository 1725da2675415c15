#!/usr/bin/env bash
# scripts/install.sh PACKAGE ...: installs Debian packages, as root.
# The game server runs a broker of its own, so mosquitto's system service is not started and is left disabled. A service
# of that name which the machine already had stays as it is.
set -eu
export DEBIAN_FRONTEND=noninteractive PATH=/usr/sbin:/usr/bin:/sbin:/bin
install() { apt-get install -qy --no-install-recommends "$@"; }
apt-get update -q

if [[ " $* " = *" mosquitto "* ]]; then
    had=$(compgen -G /etc/init.d/mosquitto || compgen -G '/*/systemd/system/mosquitto.service' || true)
    # A package starts its service through one of these two, which for this once do nothing.
    idle=$(mktemp -d)
    trap 'rm -r "$idle"' EXIT
    ln -s /bin/true "$idle/invoke-rc.d"
    ln -s /bin/true "$idle/deb-systemd-invoke"
    install -o DPkg::Path="$idle:$PATH" mosquitto
    if [ -z "$had" ]; then
        update-rc.d mosquitto disable
        rm -f /etc/systemd/system/multi-user.target.wants/mosquitto.service
    fi
fi
install "$@"
