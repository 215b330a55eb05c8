#pragma once

#include "client/screens/legacy_ui/widgets/button.h"

namespace KestrowLib {

/// On a wheel that the player would have to pay for: a video pays for a spin of another one. A spin that an earlier
/// video has paid for comes first.
class ExtraBonusAdButton : public Button {
public:
    static void Describe(engine::ClassBuilder<ExtraBonusAdButton>& type);

protected:
    void OnAwake() override;

private:
    engine::Task<> CheckInventory();
    /// Whether the player has seen one.
    engine::Task<bool> TryOpenAd();
    void FinishAd(bool mayHaveTicket);
};

}  // namespace KestrowLib
