#pragma once

#include "client/screens/legacy_ui/popups/popup.h"
#include "client/screens/views/kit/layout_groups.h"

namespace KestrowLib {

/// A card with tiles on it, two beside each other; where the screen lies, as many as the grid "tiles" allows. The card
/// ends below the last one.
class PopupWithTiles : public Popup {
public:
    static void Describe(engine::ClassBuilder<PopupWithTiles>& type);

protected:
    void OnScreenSizeChanged() override;
    /// To be called when tiles come or go.
    void FitCard();

    engine::Ref<Kestrow::SDK::UI::Layouts::GridLayoutGroup> tiles_;
};

}  // namespace KestrowLib
