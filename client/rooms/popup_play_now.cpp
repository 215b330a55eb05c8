#include "client/rooms/popup_play_now.h"

#include "client/core/neighbours/i_locales.h"
#include "client/legacy_ui/widgets/check_box.h"
#include "client/rooms/seat_request.h"
#include "client/settings/prefs.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {

void PopupPlayNow::Init() {
    modes_ = RoomModes::All();
    remember_ = GetChildCheckBox("checkbox");
    const bool isRemembered = Prefs::HasKey(RoomModes::PLAYNOW_KEY);
    const std::int32_t id = isRemembered ? Prefs::Get(RoomModes::PLAYNOW_KEY, std::int32_t(0)) : RoomModes::CurrentId();
    currentGameModeIndex_ = RoomModes::IndexOf(modes_, id);
    if (remember_) {
        remember_->SetChecked(isRemembered && modes_[std::size_t(currentGameModeIndex_)].Id == id, false);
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
    currentGameModeIndex_ = RoomModes::Step(modes_, currentGameModeIndex_, step);
    const std::string& key = modes_[std::size_t(currentGameModeIndex_)].LocaleKey;
    SetChildText("LabelTitle", ILocales::Current().Get(key.empty() ? "PopupPlayNow.AnyMode" : key));
}

void PopupPlayNow::Remember() {
    if (remember_ && remember_->IsChecked())
        Prefs::Set(RoomModes::PLAYNOW_KEY, modes_[std::size_t(currentGameModeIndex_)].Id);
    else
        Prefs::DeleteKey(RoomModes::PLAYNOW_KEY);
}

void PopupPlayNow::Play() {
    const RoomModes::Mode& mode = modes_[std::size_t(currentGameModeIndex_)];
    if (remember_ && remember_->IsChecked()) Remember();
    RoomModes::SetCurrentId(mode.Id);
    engine::GameServerObject wish{{"guest", true}, {"pairs", mode.ForcePairs}};
    if (mode.ForcePairs) wish.Put("numUsers", std::int32_t(4));
    if (!mode.Name.empty()) wish.Put("gameMode", mode.Name);
    RequestSeat("room.play", wish);
}

}  // namespace KestrowLib
