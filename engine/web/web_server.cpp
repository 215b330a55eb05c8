#include "engine/web/web_server.h"

#include <sys/socket.h>

#include <algorithm>
#include <charconv>

namespace engine {
namespace {

constexpr std::size_t MostRequestBytes = 16 << 20;

/// What the headers announce; 0 without a word about it.
std::size_t BodyLength(std::string_view headers) {
    constexpr std::string_view Name = "\r\ncontent-length:";
    const auto isSame = [](char a, char b) { return (a >= 'A' && a <= 'Z' ? a + 32 : a) == b; };
    auto at = std::search(headers.begin(), headers.end(), Name.begin(), Name.end(), isSame);
    if (at == headers.end()) return 0;
    at += Name.size();
    while (at != headers.end() && *at == ' ') ++at;
    std::size_t length = 0;
    std::from_chars(&*at, headers.data() + headers.size(), length);
    return length;
}

/// Of the first request; 0 while it isn't whole.
std::size_t RequestLength(std::string_view received) {
    const std::size_t end = received.find("\r\n\r\n");
    if (end == received.npos) return 0;
    const std::size_t length = BodyLength(received.substr(0, end + 2));
    return received.size() - end - 4 >= length ? end + 4 + length : 0;
}

}  // namespace

WebServer::WebServer(Handler handler, int port, SteadyClock clock)
    : listener_(port), handler_(std::move(handler)), clock_(std::move(clock)) {}

std::string WebServer::Url(const std::string& path) const {
    return "http://127.0.0.1:" + std::to_string(Port()) + path;
}

void WebServer::Update() {
    while (true) {
        Descriptor socket(::accept(listener_.Handle(), nullptr, nullptr));
        if (!socket) break;
        lines_.push_back({.socket = std::move(socket)});
    }
    for (Line& line : lines_) Serve(line);
    lines_.remove_if([](const Line& line) { return !line.socket; });
}

void WebServer::Serve(Line& line) {
    if (!Receive(line)) return line.socket.Close();
    if (!line.isAnswered) {
        const std::size_t length = RequestLength(line.received);
        if (length == 0) return;
        line.isAnswered = true;
        line.reply = handler_(line.received.substr(0, length));
        line.received.erase(0, length);
        line.due = clock_() + line.reply.delay;
    }
    if (clock_() >= line.due) Send(line);
}

/// False when the other side has gone, or never ends.
bool WebServer::Receive(Line& line) {
    char bytes[1 << 14];
    ssize_t size = 0;
    while ((size = ::recv(line.socket.Get(), bytes, sizeof bytes, MSG_DONTWAIT)) > 0) {
        if (line.received.size() + std::size_t(size) > MostRequestBytes) return false;
        line.received.append(bytes, std::size_t(size));
    }
    return size != 0;
}

void WebServer::Send(Line& line) {
    std::string& unsent = line.reply.bytes;
    while (!unsent.empty()) {
        const ssize_t sent = ::send(line.socket.Get(), unsent.data(), unsent.size(), MSG_DONTWAIT | MSG_NOSIGNAL);
        if (sent < 0) return;  // the line takes no more now
        unsent.erase(0, std::size_t(sent));
    }
    line.isAnswered = false;
    if (!line.reply.keepsLine) line.socket.Close();
}

}  // namespace engine
