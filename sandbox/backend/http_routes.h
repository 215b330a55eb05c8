#pragma once

#include <httplib.h>

#include <string>

#include "engine/web/web_server.h"

namespace sandbox {

/// httplib without its threads and sockets: it reads a request, finds the handler, and writes the answer, all in
/// memory. So the server's state belongs to one thread, and the answer can be spoilt on its way.
class HttpRoutes : public httplib::Server {
public:
    /// Keeps the line, unless the client wants it closed.
    engine::WebServer::Reply Answer(const std::string& request);
};

/// A text as a page shows it.
std::string EscapeHtml(const std::string& text);

}  // namespace sandbox
