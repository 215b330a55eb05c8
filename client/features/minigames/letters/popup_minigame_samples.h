#pragma once

#include "client/features/minigames/letters/letter_chooser.h"
#include "client/features/rewards/wheel/roulette_canvas.h"
#include "client/screens/legacy_ui/popups/popup.h"

namespace KestrowLib {

/// Widgets that other games build their minigames from, to be tried by hand: letters, of which each turns a wheel.
class PopupMinigameSamples : public Popup {
public:
    static void Describe(engine::ClassBuilder<PopupMinigameSamples>& type);

protected:
    void OnAwake() override;
    void OnStart() override;

private:
    void Turn(const LetterChooserTile& tile);
    void ShowNextMode();

    engine::Ref<LetterChooser> letters_;
    engine::Ref<RouletteCanvas> wheel_;
};

}  // namespace KestrowLib
