#pragma once

#include <functional>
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
    /// Hands something to the player's other apps, which a sheet offers. Here it lands in the clipboard, and as a line
    /// of "shared.txt" beside the game's data.
    struct Shared {
        std::string text, subject;
        std::string title;    ///< of the sheet
        std::string picture;  ///< a PNG file; empty: the text alone
    };
    virtual void Share(const Shared& shared);
    /// There is such a sheet.
    virtual bool ShowsWhatIsShared() const { return false; }
    /// The name by which advertisers know the device; some systems ask the player first, and answer later. This device
    /// has none.
    struct AdvertisingId {
        std::string id;
        bool mayTrack = false;
        std::string error;
    };
    virtual void FindAdvertisingId(std::function<void(const AdvertisingId& found)> done) { done({}); }
    /// Once, for a moment. This device can't.
    virtual void Vibrate() {}
    /// It doesn't go dark while nobody touches it.
    virtual void KeepScreenOn();
};

}  // namespace engine
