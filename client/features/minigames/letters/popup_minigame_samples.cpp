#include "client/features/minigames/letters/popup_minigame_samples.h"

#include "client/screens/legacy_ui/node/sorting_layer.h"

namespace KestrowLib {

void PopupMinigameSamples::Describe(engine::ClassBuilder<PopupMinigameSamples>& type) {
    type.Base<Popup>()
        .Field("letters", &PopupMinigameSamples::letters_)
        .Field("numbers", &PopupMinigameSamples::numbers_)
        .Field("wheel", &PopupMinigameSamples::wheel_);
}

void PopupMinigameSamples::OnAwake() {
    Popup::OnAwake();
    OnChildTouched("ButtonClose", [this] { Close(); });
    OnChildTouched("ButtonMode", [this] { ShowNextMode(); });
}

void PopupMinigameSamples::OnStart() {
    Popup::OnStart();
    letters_->OnChoosedLetter = {*this, [this](LetterChooserTile& tile) { Choose(tile); }};
    letters_->InitLetters({"a", "e", "i", "o", "u"}, {"b", "c", "d", "f", "g", "h", "j"});
    for (int number = 1; number <= RouletteCanvas::NumSlices; ++number) numbers_->ValuesArray.push_back(number);
    numbers_->OnValueChanged += {*this, [this](std::int64_t, std::int64_t number) { TurnTo(number - 1); }};
    if (auto* const layer = Get<SortingLayer>()) layer->UpdateSortingLayers();
    UpdateSortingOrder();
}

/// Its place in the alphabet is the slice.
void PopupMinigameSamples::Choose(const LetterChooserTile& tile) {
    letters_->HighlightTiles({tile.Character()});
    TurnTo(tile.Character().front() - 'a');
}

void PopupMinigameSamples::TurnTo(std::int64_t slice) {
    wheel_->Spin(wheel_->GetAngleFromSliceId(int(slice % RouletteCanvas::NumSlices)));
}

void PopupMinigameSamples::ShowNextMode() {
    letters_->SetChooserMode(LetterChooser::Mode((int(letters_->ChooserMode()) + 1) % 3));
}

}  // namespace KestrowLib
