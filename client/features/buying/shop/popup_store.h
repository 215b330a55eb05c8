#pragma once

#include "client/base/core/neighbours/i_popups.h"
#include "client/base/core/neighbours/i_store.h"
#include "client/screens/legacy_ui/popups/popup.h"

namespace KestrowLib {

/// The shop for places without a tab for it: matches, and scenes of the older family. Children: "ButtonClose", and the
/// canvas "Shop". Data: "currency", the one that the player wants.
class PopupStore : public Popup, public IShowsData {
public:
    static void Describe(engine::ClassBuilder<PopupStore>& type);
    static void OpenWithCurrency(CurrencyType currency);

    void ShowData(const engine::Table& data) override;

protected:
    void OnStart() override;
};

}  // namespace KestrowLib
