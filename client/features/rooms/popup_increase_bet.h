#pragma once

#include "client/base/core/neighbours/i_popups.h"
#include "client/screens/legacy_ui/popups/popup.h"

namespace KestrowLib {

class Button;

/// Proposes to the others at an older table to play for twice the stake. Opened by its name with {"bel": stake}.
/// Children: "LabelTitle", "LabelText", "AcceptButton" and "CancelButton".
class PopupIncreaseBet : public Popup, public IShowsData {
public:
    static void Describe(engine::ClassBuilder<PopupIncreaseBet>& type);

    void Init(std::int64_t betCoins);
    void ShowData(const engine::Table& data) override;

private:
    void OnAccept();
    engine::ValueList Words() const;

    std::int64_t betCoins_ = 0;
};

}  // namespace KestrowLib
