#pragma once

#include "client/base/core/neighbours/i_popups.h"
#include "client/features/game_client/game_modes.h"
#include "client/screens/legacy_ui/popups/popup.h"

namespace KestrowLib {

class Button;
class CheckBox;

/// The mode for a quick match, which the player may have remembered. Opened by its name. Children: "LabelTitle" between
/// "ButtonGameModePrev" and "ButtonGameModeNext", "checkbox", "ButtonCreate" and "ButtonClose".
class PopupPlayNow : public Popup, public IShowsData {
public:
    /// The preference with the id of the remembered mode.
    static constexpr char PLAYNOW_KEY[] = "lobby.playnow.remember";

    static void Describe(engine::ClassBuilder<PopupPlayNow>& type);

    void Init();
    void ShowData(const engine::Table&) override { Init(); }

private:
    void Turn(int step);
    /// As the box says.
    void Remember();
    void Play();

    GameModes::Mode mode_;
    engine::Ref<CheckBox> remember_;
};

}  // namespace KestrowLib
