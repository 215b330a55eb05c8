#pragma once

#include <string_view>
#include <vector>

#include "client/features/minigames/records/minigame_records.h"
#include "client/screens/legacy_ui/pictures/remote_sprite.h"
#include "client/screens/legacy_ui/popups/popup.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "client/servers/net/requests/ask_again.h"

namespace KestrowLib {

/// The minigames that the backend offers, one at a time: "LeftButton" and "RightButton" go through them, and
/// "MinigameButton", which has the picture, opens the one that is seen. "LabelName" has its name where the texts know
/// it. While they can't be reached it asks again by itself, and "ButtonRetry" at once.
class WidgetMiniGameCarousel : public Node {
public:
    static void Describe(engine::ClassBuilder<WidgetMiniGameCarousel>& type);

    /// As a machine of this client where there is one and the server wants it, else as a page of the web.
    static void OpenMinigame(const std::string& uid);
    /// The game of the older menu, and of the page that opens in place of a slot machine. Campaigns may name another
    /// one.
    static std::string& MinigameUid();

protected:
    void OnAwake() override;
    void OnStart() override;

private:
    engine::Task<> Load();
    void ShowState(std::string_view shown);
    void Move(int places);
    void RefreshCarousel();

    std::vector<Model::Minigame::MinigameModel> minigames_;
    int index_ = 0;
    bool isLoading_ = false;
    AskAgain again_{{*this, [this] { Load(); }}};
    engine::Ref<Button> leftButton_, rightButton_, minigameButton_;
    engine::Ref<RemoteSprite> minigameSprite_;
    engine::Ref<engine::TextRenderer> labelName_;
};

/// Has the carousel.
class PopupMiniGames : public Popup {
public:
    static void Describe(engine::ClassBuilder<PopupMiniGames>& type) { type.Base<Popup>(); }

protected:
    void OnAwake() override;
};

}  // namespace KestrowLib
