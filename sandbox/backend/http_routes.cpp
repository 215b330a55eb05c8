#include "sandbox/backend/http_routes.h"

#include <algorithm>

namespace sandbox {
namespace {

class MemoryStream : public httplib::Stream {
public:
    explicit MemoryStream(const std::string& input) : input_(input) {}

    bool is_readable() const override { return position_ < input_.size(); }
    bool is_writable() const override { return true; }
    ssize_t read(char* to, std::size_t size) override {
        const std::size_t count = input_.copy(to, size, position_);
        position_ += count;
        return ssize_t(count);
    }
    ssize_t write(const char* from, std::size_t size) override {
        written.append(from, size);
        return ssize_t(size);
    }
    void get_remote_ip_and_port(std::string&, int&) const override {}
    void get_local_ip_and_port(std::string&, int&) const override {}
    socket_t socket() const override { return INVALID_SOCKET; }

    std::string written;

private:
    const std::string& input_;
    std::size_t position_ = 0;
};

}  // namespace

engine::WebServer::Reply HttpRoutes::Answer(const std::string& request) {
    MemoryStream stream(request);
    bool isClosed = false;
    process_request(stream, false, isClosed, nullptr);
    return {.bytes = std::move(stream.written), .keepsLine = !isClosed};
}

std::string EscapeHtml(const std::string& text) {
    std::string escaped;
    for (const char c : text)
        escaped += c == '<' ? "&lt;" : c == '&' ? "&amp;" : c == '"' ? "&quot;" : std::string(1, c);
    return escaped;
}

}  // namespace sandbox
