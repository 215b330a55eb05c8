#include "client/shell/neighbours/i_toasts.h"

#include "client/base/core/neighbours/i_locales.h"

namespace KestrowLib {

void IToasts::SayThatItFailed() {
    const ILocales& texts = ILocales::Current();
    FireErrorToast(texts.Get("Inventory.Refused.Title"), texts.Get("Inventory.Refused.Message"));
}

void IToasts::SayWhatBecameOfIt(std::optional<bool> isDone) {
    const char* const text = !isDone ? "LostAnswer.Unknown" : *isDone ? "LostAnswer.Done" : "Minigames.NoResponse";
    FireErrorToast("", ILocales::Current().Get(text));
}

}  // namespace KestrowLib
