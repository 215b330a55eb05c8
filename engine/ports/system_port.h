#pragma once

#include <memory>
#include <string>

namespace engine {

/// What a program asks of the system around its window. Tests put their own in its place.
class SystemPort {
public:
    virtual ~SystemPort() = default;

    static SystemPort& Current();
    /// Answers the former one; none brings back the real system.
    static std::shared_ptr<SystemPort> SetCurrent(std::shared_ptr<SystemPort> port);

    /// Hands an address to the program that the system has for it. The caller has checked it. False when there is none.
    virtual bool OpenUrl(const std::string& url);
    virtual void SetClipboard(const std::string& text);
    /// As if the player had gone to another program.
    virtual void MoveToBackground();
    /// The one on the screen, where the device has no other. Answers how many pixels of the screen it covers.
    virtual float ShowKeyboard(bool shown);
    virtual std::string Clipboard();
};

}  // namespace engine
