#include "engine/net/reachability.h"

#include <curl/curl.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <sys/socket.h>

namespace {

std::string HostOf(const std::string& url) {
    CURLU* parts = curl_url();
    char* host = nullptr;
    if (curl_url_set(parts, CURLUPART_URL, url.c_str(), 0) == CURLUE_OK)
        curl_url_get(parts, CURLUPART_HOST, &host, 0);
    std::string found = host ? host : "";
    curl_free(host);
    curl_url_cleanup(parts);
    return found;
}

bool IsNetworkUp() {
    ifaddrs* interfaces = nullptr;
    if (getifaddrs(&interfaces) != 0) return true;  // unknown: let the request find out
    bool up = false;
    for (const ifaddrs* each = interfaces; each; each = each->ifa_next) {
        const bool runs = (each->ifa_flags & IFF_UP) && (each->ifa_flags & IFF_RUNNING);
        const int family = each->ifa_addr ? each->ifa_addr->sa_family : AF_UNSPEC;
        up |= runs && !(each->ifa_flags & IFF_LOOPBACK) && (family == AF_INET || family == AF_INET6);
    }
    freeifaddrs(interfaces);
    return up;
}

}  // namespace

bool Reachability::Of(const std::string& url) {
    if (assumed) return *assumed;
    const std::string host = HostOf(url);
    return host == "localhost" || host.starts_with("127.") || host == "[::1]" || IsNetworkUp();
}
