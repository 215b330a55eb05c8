#include "client/features/rooms/popup_play_now.h"

#include "client/features/game_client/game_client.h"
#include "client/screens/legacy_ui/widgets/check_box.h"
#include "client/servers/settings/prefs.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {

void PopupPlayNow::Describe(engine::ClassBuilder<PopupPlayNow>& type) { type.Base<Popup>(); }

void PopupPlayNow::Init() {
    const GameModes& modes = GameClient::Get()->Modes();
    const std::int32_t current = modes.CurrentGameModeId();
    const std::int32_t id = Prefs::Get(PLAYNOW_KEY, current);
    mode_ = modes.GetNeighbour(id, 0);
    remember_ = GetChildCheckBox("checkbox");
    if (remember_) {
        // A mode that isn't offered any more can't be remembered.
        remember_->SetChecked(Prefs::HasKey(PLAYNOW_KEY) && mode_->Id == id, false);
        remember_->OnTouched = Button::Callback(*this, [this](Button&) { Remember(); });
    }
    OnChildTouched("ButtonGameModePrev", [this] { Turn(-1); });
    OnChildTouched("ButtonGameModeNext", [this] { Turn(1); });
    OnChildTouched("ButtonCreate", [this] { Play(); });
    OnChildTouched("ButtonClose", [this] {
        if (remember_ && remember_->IsChecked()) Remember();
        Close();
    });
    Turn(0);
}

void PopupPlayNow::Turn(int step) {
    mode_ = GameClient::Get()->Modes().GetNeighbour(mode_->Id, step);
    SetChildText("LabelTitle", mode_->GetTitle());
}

void PopupPlayNow::Remember() {
    if (remember_ && remember_->IsChecked())
        Prefs::Set(PLAYNOW_KEY, mode_->Id);
    else
        Prefs::DeleteKey(PLAYNOW_KEY);
}

void PopupPlayNow::Play() {
    GameClient& client = *GameClient::Get();
    if (remember_ && remember_->IsChecked()) Remember();
    client.Modes().SetCurrentGameModeId(mode_->Id);
    client.Rooms().RequestPlayNow(*mode_);
}

}  // namespace KestrowLib
