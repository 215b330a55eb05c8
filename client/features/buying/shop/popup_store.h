#pragma once

#include "client/base/core/neighbours/i_campaigns.h"
#include "client/screens/legacy_ui/popups/popup.h"
#include "engine/render/canvas.h"

namespace KestrowLib {

/// The shop, for scenes of the older family, which have no tab for it. Children: "ButtonClose", and the canvas "Shop".
class PopupStore : public Popup {
public:
    static void Describe(engine::ClassBuilder<PopupStore>& type);

protected:
    void OnStart() override {
        Popup::OnStart();
        OnChildTouched("ButtonClose", [this] { Close(); });
        OnClosed += Callback::Free([](Popup&) { ICampaigns::Current().KnockDecisionPoint("CLOSE_COINS_STORE"); });
        // Packs that come later lie in front, too.
        if (auto* const shop = Children::Get<engine::Canvas>(Object(), "Shop")) shop->SetSortingOrder(DefaultZ() + 50);
    }
};

}  // namespace KestrowLib
