/*
 * Lets the player pick a mode for a quick match and start it. Init copies the modes into a list
 * and chooses a starting place in it, the arrow buttons move that place with Turn, and Play sends
 * the chosen mode off. The check box decides whether the choice is also kept in Prefs for the next
 * time.
 */
#include "client/rooms/popup_play_now.h"

#include "client/core/neighbours/i_locales.h"
#include "client/game_client/game_client.h"
#include "client/legacy_ui/widgets/check_box.h"
#include "client/settings/prefs.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {

void PopupPlayNow::Init() {
    modes_ = RoomModes::All();
    remember_ = GetChildCheckBox("checkbox");
    const bool isRemembered = Prefs::HasKey(RoomModes::PLAYNOW_KEY);
    const std::int32_t id = isRemembered ? Prefs::Get(RoomModes::PLAYNOW_KEY, std::int32_t(0)) : RoomModes::CurrentId();
    // An id that is no longer on offer gives place 0, so the index is valid from here on.
    currentGameModeIndex_ = RoomModes::IndexOf(modes_, id);
    if (remember_) {
        // Ticked only if the remembered mode is still in the list; otherwise the first mode is
        // shown and the box stays empty.
        remember_->SetChecked(isRemembered && modes_[std::size_t(currentGameModeIndex_)].Id == id, false);
        remember_->OnTouched = Button::Callback(*this, [this](Button&) { Remember(); });
    }
    OnChildTouched("ButtonGameModePrev", [this] { Turn(-1); });
    OnChildTouched("ButtonGameModeNext", [this] { Turn(1); });
    OnChildTouched("ButtonCreate", [this] { Play(); });
    OnChildTouched("ButtonClose", [this] {
        // Turn doesn't save, so a mode chosen after the box was ticked is stored here.
        if (remember_ && remember_->IsChecked()) Remember();
        Close();
    });
    // A step of 0 keeps the place and only writes the title.
    Turn(0);
}

void PopupPlayNow::Turn(int step) {
    currentGameModeIndex_ = RoomModes::Step(modes_, currentGameModeIndex_, step);
    const GameMode& mode = modes_[std::size_t(currentGameModeIndex_)];
    SetChildText("LabelTitle", ILocales::Current().Get(mode.Name.empty() ? "PopupPlayNow.AnyMode" : mode.LocaleKey));
}

void PopupPlayNow::Remember() {
    if (remember_ && remember_->IsChecked())
        Prefs::Set(RoomModes::PLAYNOW_KEY, modes_[std::size_t(currentGameModeIndex_)].Id);
    else
        Prefs::DeleteKey(RoomModes::PLAYNOW_KEY);
}

void PopupPlayNow::Play() {
    const GameMode& mode = modes_[std::size_t(currentGameModeIndex_)];
    if (remember_ && remember_->IsChecked()) Remember();
    RoomModes::SetCurrentId(mode.Id);
    GameClient::Get()->Rooms().RequestPlayNow(mode);
}

}  // namespace KestrowLib
