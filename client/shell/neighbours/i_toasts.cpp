#include "client/shell/neighbours/i_toasts.h"

#include "client/base/core/neighbours/i_locales.h"

namespace KestrowLib {

void IToasts::SayThatItFailed() {
    const ILocales& texts = ILocales::Current();
    FireErrorToast(texts.Get("Inventory.Refused.Title"), texts.Get("Inventory.Refused.Message"));
}

void IToasts::SayWhatBecameOfIt(std::optional<bool> isDone) {
    const char* const text = !isDone ? "LostAnswer.Unknown" : *isDone ? "LostAnswer.Done" : "LostAnswer.NotDone";
    FireErrorToast("", ILocales::Current().Get(text));
}

void IToasts::SayThatItComesLater() { FireErrorToast("", ILocales::Current().Get("LostAnswer.Later")); }

}  // namespace KestrowLib
