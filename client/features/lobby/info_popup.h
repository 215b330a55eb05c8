#pragma once

#include "client/base/core/game_names.h"
#include "client/screens/views/base_ui_view.h"
#include "client/screens/views/kit/button.h"

namespace TandrelRudivirod::Presentation {

/// Tells how the tables work. There is nothing to do but to close it.
class InfoPopup : public Kestrow::SDK::Views::BaseUIView {
public:
    static void Describe(ClassBuilder<InfoPopup>& type);

    void Close() { Quit(); }

protected:
    void OnAwake() override {
        BaseUIView::OnAwake();
        if (closeButton_) closeButton_->OnClick.AddListener<&InfoPopup::Close>(this);
    }

private:
    Ref<Kestrow::SDK::UI::Button> closeButton_;
};

}  // namespace TandrelRudivirod::Presentation
