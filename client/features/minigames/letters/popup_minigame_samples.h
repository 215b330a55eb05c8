#pragma once

#include "client/features/minigames/letters/letter_chooser.h"
#include "client/features/progress/ranking/rank_widget.h"
#include "client/features/rewards/wheel/roulette_canvas.h"
#include "client/screens/legacy_ui/popups/popup.h"

namespace KestrowLib {

/// Widgets that other games build their screens from, to be tried by hand: letters and numbers, of which each turns a
/// wheel.
class PopupMinigameSamples : public Popup {
public:
    static void Describe(engine::ClassBuilder<PopupMinigameSamples>& type);

protected:
    void OnAwake() override;
    void OnStart() override;

private:
    void Choose(const LetterChooserTile& tile);
    void TurnTo(std::int64_t slice);
    void ShowNextMode();

    engine::Ref<LetterChooser> letters_;
    engine::Ref<RankWidget> numbers_;
    engine::Ref<RouletteCanvas> wheel_;
};

}  // namespace KestrowLib
