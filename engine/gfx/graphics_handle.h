#pragma once

#include <cstdint>
#include <memory>
#include <utility>

namespace engine {

/// The number that OpenGL knows something by, freed with its owner. What outlives the graphics device frees nothing:
/// its number died with the device, and a later one may have given it away again.
class GraphicsHandle {
public:
    using Free = void (*)(std::uint32_t);

    GraphicsHandle() = default;
    GraphicsHandle(std::uint32_t number, Free free) : number_(number), free_(free), device_(currentDevice) {}
    GraphicsHandle(GraphicsHandle&& other) noexcept { *this = std::move(other); }
    GraphicsHandle& operator=(GraphicsHandle&& other) noexcept {
        std::swap(number_, other.number_);
        std::swap(free_, other.free_);
        std::swap(device_, other.device_);
        return *this;
    }
    ~GraphicsHandle() {
        if (number_ && !device_.expired()) free_(number_);
    }

    /// 0 when there is none, as without a graphics device.
    std::uint32_t Number() const { return number_; }

    /// Whether there is a device at the moment. Without one, textures and shaders are only their descriptions.
    static bool CanDraw() { return !currentDevice.expired(); }

private:
    friend class GraphicsDevice;
    static inline std::weak_ptr<const void> currentDevice;

    std::uint32_t number_ = 0;
    Free free_ = nullptr;
    std::weak_ptr<const void> device_;
};

}  // namespace engine
