#pragma once

#include <string>

#include "client/base/core/neighbours/i_campaigns.h"
#include "client/screens/legacy_ui/input/input_events.h"
#include "client/screens/legacy_ui/widgets/button.h"

namespace KestrowLib {

/// What a guest is told; each has a text under "GuestLogin.".
enum class GuestUIMessages {
    LoginReminder,
    ChatReminder,
    BenefitReminder,
    FacebookMergeAdvice,
    FacebookUserExists,
    Advice
};
std::vector<engine::EnumValue> EnumNames(GuestUIMessages*);

/// The older chat is about to send a message. The listener answers once, with Validate.
struct ChatSendValidateEvent : Events::IValidationEvent {
    void Validate(bool isValid) const { EventValidator(isValid); }
};

/// Keeps guests from what the server reserves for accounts, see GuestLoginSettings, tells them how to get one, and that
/// they have it. It bars the way on the screen only; the servers decide.
namespace GuestUIControler {

using OnAnswered = engine::Delegate<void(bool accepted)>;

/// From a guest's login until the logout.
void RegisterUIHooks();
void UnRegisterUIHooks();

/// For something that a guest did, named by the path of the widget. Accepting it begins to make an account. False, and
/// nothing is shown, for players who have one.
bool ShowLoginReminder(const std::string& path, GuestUIMessages message);
/// A campaign may speak first; else the guest reads the message's own text.
void ShowGuestMessage(GuestUIMessages message, OnAnswered onAnswer, bool cancelable,
                      const engine::Table& clientData = {});

}  // namespace GuestUIControler
}  // namespace KestrowLib
