#pragma once

#include <unistd.h>

#include <utility>

namespace engine {

/// Owns a socket or one end of a pipe.
class Descriptor {
public:
    explicit Descriptor(int handle = -1) : handle_(handle) {}
    Descriptor(Descriptor&& other) noexcept : handle_(std::exchange(other.handle_, -1)) {}
    Descriptor& operator=(Descriptor&& other) noexcept {
        std::swap(handle_, other.handle_);
        return *this;
    }
    ~Descriptor() { Close(); }

    int Get() const { return handle_; }
    explicit operator bool() const { return handle_ >= 0; }
    void Close() {
        if (handle_ >= 0) ::close(std::exchange(handle_, -1));
    }

private:
    int handle_;
};

}  // namespace engine
