#pragma once

#include <chrono>
#include <optional>
#include <string>

#include "engine/data/value.h"

namespace sandbox {

/// A call as the backend received it.
struct BackendCall {
    std::string method;  ///< "GET"
    std::string path;    ///< "/web/now"
    engine::Table query;
    engine::Table headers;  ///< by their names in small letters
    std::string body;
};

/// What can happen to a call, so that clients learn to live with it.
struct CallMishap {
    enum class Kind {
        None,
        // Carried out, but ...
        Dropped,    ///< no answer comes, and the line breaks
        Cut,        ///< the answer ends in its middle
        Stalled,    ///< the answer stops in its middle, and the line stays open
        Misstated,  ///< the answer is longer than it says
        Failed,     ///< the answer is a refusal with `status`, as of a server that stumbles after its work
        // Not carried out
        Refused,             ///< with `status` and the backend's words
        RefusedWithoutBody,  ///< with `status` alone
        WebPage,             ///< a success in HTML, as networks answer that want a login of their own
        Redirected,          ///< to `url`
        Odd,                 ///< a success with `body`, which is something else than anybody expects
    };

    Kind kind = Kind::None;
    int status = 500;
    std::string url{}, body{};
    std::chrono::milliseconds delay{};  ///< before anything is sent, whatever the kind
    /// Of the body, for answers that end early or say that they do; half of it unless told.
    std::optional<std::size_t> bytes{};
};

}  // namespace sandbox
