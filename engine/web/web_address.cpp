#include "engine/web/web_address.h"

#include <curl/curl.h>

#include <memory>

namespace engine {
namespace {

std::string Part(CURLU* url, CURLUPart part, unsigned flags = 0) {
    char* text = nullptr;
    if (curl_url_get(url, part, &text, flags) != CURLUE_OK) return {};
    const std::unique_ptr<char, void (*)(void*)> owner(text, &curl_free);
    return text;
}

std::string SmallLetters(std::string text) {
    for (char& c : text)
        if (c >= 'A' && c <= 'Z') c = char(c - 'A' + 'a');
    return text;
}

}  // namespace

std::optional<WebAddress> WebAddress::Parse(const std::string& text) {
    const std::unique_ptr<CURLU, void (*)(CURLU*)> url(curl_url(), &curl_url_cleanup);
    if (!url || curl_url_set(url.get(), CURLUPART_URL, text.c_str(), 0) != CURLUE_OK) return {};
    return WebAddress{.scheme = SmallLetters(Part(url.get(), CURLUPART_SCHEME)),
                      .host = SmallLetters(Part(url.get(), CURLUPART_HOST)),
                      .port = Part(url.get(), CURLUPART_PORT, CURLU_DEFAULT_PORT),
                      .path = Part(url.get(), CURLUPART_PATH)};
}

bool WebAddress::HasOriginOf(const WebAddress& other) const {
    return scheme == other.scheme && host == other.host && port == other.port;
}

bool WebAddress::Holds(const WebAddress& other) const {
    if (!HasOriginOf(other)) return false;
    std::string folder = SmallLetters(path);
    while (folder.ends_with('/')) folder.pop_back();
    return (SmallLetters(other.path) + '/').starts_with(folder + '/');
}

bool WebAddress::IsLoopback() const { return host == "localhost" || host == "[::1]" || host.starts_with("127."); }

}  // namespace engine
