#pragma once

#include "client/base/core/react/event.h"
#include "client/screens/legacy_ui/popups/popup.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

/// A way to send an invitation: "ProviderIconSprite" shows its picture, "ProviderNameLabel" its name. Both go by its
/// id.
class SmartInvitesProviderButton : public Button {
public:
    static void Describe(engine::ClassBuilder<SmartInvitesProviderButton>& type) { type.Base<Button>(); }

    void Init(const std::string& providerId);
    const std::string& ProviderId() const { return providerId_; }
    /// Tells which one the player wants.
    Kestrow::SDK::React::Event<const std::string&> OnProviderTouched;

protected:
    void OnAwake() override;

private:
    std::string providerId_;
};

/// How the player wants to call friends: with a link, which makes a friend of whoever opens it, or from the list of the
/// social network. Its buttons have the names of these ways.
class PopupSmartInvites : public Popup {
public:
    static constexpr const char* Link = "invite_link";
    static constexpr const char* Network = "invite_network";

    static void Describe(engine::ClassBuilder<PopupSmartInvites>& type) { type.Base<Popup>(); }

protected:
    void OnAwake() override;

private:
    void Choose(const std::string& provider);
    engine::Task<> ShareLink();
};

}  // namespace KestrowLib
