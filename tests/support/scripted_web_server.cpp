#include "tests/support/scripted_web_server.h"

#include <sys/socket.h>

namespace test_support {
namespace {

/// Its headers, and as much of a body as they announce.
bool IsComplete(const std::string& request) {
    const std::size_t end = request.find("\r\n\r\n");
    if (end == request.npos) return false;
    const std::size_t length = request.find("\r\nContent-Length: ");
    const std::size_t body = length < end ? std::stoul(request.substr(length + 18)) : 0;
    return request.size() >= end + 4 + body;
}

}  // namespace

std::string HttpAnswer(const std::string& body, const std::string& status, const std::string& headers) {
    return "HTTP/1.1 " + status + "\r\nContent-Length: " + std::to_string(body.size()) + "\r\n" + headers + "\r\n" +
           body;
}

void ScriptedWebServer::Step() {
    while (true) {
        engine::Descriptor socket(::accept(listener_.Handle(), nullptr, nullptr));
        if (!socket) break;
        lines_.push_back({.socket = std::move(socket)});
    }
    for (Line& line : lines_) Serve(line);
    lines_.remove_if([](const Line& line) { return !line.socket; });
}

void ScriptedWebServer::Serve(Line& line) {
    char bytes[1 << 16];
    ssize_t size = 0;
    while ((size = ::recv(line.socket.Get(), bytes, sizeof bytes, MSG_DONTWAIT)) > 0)
        line.received.append(bytes, std::size_t(size));
    if (size == 0) return line.socket.Close();
    if (line.isAnswered || !IsComplete(line.received)) return;

    line.isAnswered = true;
    requests.push_back(line.received);
    const std::string answer = script_(line.received);
    ::send(line.socket.Get(), answer.data(), answer.size(), MSG_NOSIGNAL);
    if (closes) line.socket.Close();
}

}  // namespace test_support
