#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/delegate.h"

namespace engine {

class WebCookies;

/// A Post arrives once at most: it goes over a line of its own. One that only asks, and may as well arrive twice, has
/// an empty header "Idempotency-Key"; it goes over lines that are open already, which is faster, and without the
/// header.
enum class WebMethod { Get, Head, Post };

/// Some servers change things for a Get. Such a one has this header, whatever its value, and arrives once like a Post;
/// the header itself stays here.
inline constexpr const char* ArrivesOnceHeader = "Arrives-Once";

struct WebHeader {
    std::string name;
    std::string value;
    /// For the host that was asked, not for others that it redirects to. "Authorization" and "Cookie" always are.
    bool isPrivate = false;
};

/// Where a body is kept that is too long to be held in memory.
struct WebFile {
    WebFile(std::string path_ = {}, std::size_t longest_ = 256 << 20) : path(std::move(path_)), longest(longest_) {}

    std::string path;
    std::size_t longest;  ///< in bytes; a longer one is an error
};

/// What Web sends.
struct WebRequest {
    std::string url;  ///< http or https
    WebMethod method = WebMethod::Get;
    std::vector<WebHeader> headers{};
    /// Of a Post: any bytes.
    std::string body{};
    /// Of a Post, instead of a body: the names and texts of a form.
    std::vector<std::pair<std::string, std::string>> form{};

    /// In seconds. Without one (0 or less) the request fails once so many seconds have passed without a single byte.
    double timeout = 0;
    double longestSilence = 60;
    /// Bytes of a body that the answer holds; a longer one is an error. Who expects more says so.
    std::size_t longestBody = 8 << 20;
    /// Takes the body instead of the answer. The file changes when all of it has come, and only then.
    WebFile file{};
    /// From 0 to 1, once a frame while the answer comes, and at the end.
    Delegate<void(float)> onProgress{};

    std::shared_ptr<WebCookies> cookies{};
    bool followsRedirects = true;
};

/// What came of it.
struct WebAnswer {
    /// The status when the request's file can't be written here, as on a full disk.
    static constexpr int CantStore = 507;
    /// And when the body is longer than the request allows: another try is in vain.
    static constexpr int TooLong = 508;

    /// Empty when the whole answer came and its status is below 400.
    std::string error;
    int status = 0;                                            ///< 0 when there was no whole answer, or one of these
    std::vector<std::pair<std::string, std::string>> headers;  ///< as the server wrote them
    std::string body;                                          ///< also with an error status
    std::string url;                                           ///< who was asked last, after redirects

    bool IsSuccess() const { return error.empty(); }
};

}  // namespace engine
