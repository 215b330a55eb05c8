#include "client/servers/net/http/web_request.h"

#include "engine/files/files.h"

namespace KestrowLib {

std::optional<WebResponse> IWebRequest::FindFile() const {
    constexpr std::string_view Scheme = "file://";
    if (!Url.starts_with(Scheme)) return {};
    const std::string path = Url.substr(Scheme.size());
    return engine::FileExists(path) ? WebResponse::CreateSuccess(200, {}, {}, path, path)
                                    : WebResponse::CreateError(404, "There is no such file");
}

}  // namespace KestrowLib
