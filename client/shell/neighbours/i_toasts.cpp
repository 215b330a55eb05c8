#include "client/shell/neighbours/i_toasts.h"

#include "client/base/core/neighbours/i_locales.h"

namespace KestrowLib {

void IToasts::SayThatItFailed() {
    const ILocales& texts = ILocales::Current();
    FireErrorToast(texts.Get("Inventory.Refused.Title"), texts.Get("Inventory.Refused.Message"));
}

}  // namespace KestrowLib
