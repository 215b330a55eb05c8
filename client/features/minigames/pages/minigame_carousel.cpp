#include "client/features/minigames/pages/minigame_carousel.h"

#include <algorithm>

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/features/minigames/pages/mini_game_view.h"
#include "client/features/minigames/records/api.h"
#include "client/features/minigames/slots/popup_minigame.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "engine/app/application.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {

using Extensions::MiscExt::SetActive;
using Model::Minigame::MinigameModel;

namespace {

/// In its place in the lobby, if there is one and the popup with the carousel isn't in front of that.
void OpenPage(const std::string& uid) {
    WidgetMiniGameView* const view = Node::IsPopupOpen<PopupMiniGames>() ? nullptr : WidgetMiniGameView::Find();
    view ? view->Show(uid) : PopupMiniGameWebview::Open(uid);
}

}  // namespace

void WidgetMiniGameCarousel::Describe(engine::ClassBuilder<WidgetMiniGameCarousel>& type) { type.Base<Node>(); }

void WidgetMiniGameCarousel::OnAwake() {
    Node::OnAwake();
    leftButton_ = OnChildTouched("LeftButton", [this] { Move(-1); });
    rightButton_ = OnChildTouched("RightButton", [this] { Move(1); });
    minigameButton_ = OnChildTouched("MinigameButton", [this] {
        if (!minigames_.empty()) OpenMinigame(minigames_[std::size_t(index_)].Uid);
    });
    OnChildTouched("ButtonRetry", [this] { Load(); });
    minigameSprite_ = GetChildWidget<RemoteSprite>("MinigamePicture");
    labelName_ = GetChildLabel("LabelName");
}

void WidgetMiniGameCarousel::OnStart() {
    Node::OnStart();
    RefreshCarousel();
    Load();
}

/// The wheel has a door of its own.
engine::Task<> WidgetMiniGameCarousel::Load() {
    if (std::exchange(isLoading_, true)) co_return;
    ShowState("Spinner");
    bool isKnown = true;
    try {
        minigames_ = co_await REST::Minigames::Api::GetMinigamesList();
    } catch (const std::exception&) {  // the log has why
        isKnown = false;
    }
    isLoading_ = false;
    isKnown ? again_.Settle() : again_.Later();
    std::erase_if(minigames_, [](const MinigameModel& minigame) {
        using enum MinigameModel::Type;
        const auto type = minigame.MinigameType;
        return type == EXTRA_BONUS || type == SHOOT || type == UNSUPPORTED;
    });
    ShowState(!isKnown ? "Failed" : minigames_.empty() ? "LabelNothing" : "");
    RefreshCarousel();
}

/// What is there in place of minigames.
void WidgetMiniGameCarousel::ShowState(std::string_view shown) {
    for (const char* const state : {"Spinner", "LabelNothing", "Failed"})
        SetActive(GetChildSceneObject(state), shown == state);
}

void WidgetMiniGameCarousel::Move(int places) {
    index_ = std::clamp(index_ + places, 0, std::max(0, int(minigames_.size()) - 1));
    RefreshCarousel();
}

void WidgetMiniGameCarousel::RefreshCarousel() {
    const int count = int(minigames_.size());
    SetActive(leftButton_, index_ > 0);
    SetActive(rightButton_, index_ + 1 < count);
    SetActive(minigameButton_, count > 0);
    if (count == 0) return;
    const MinigameModel& minigame = minigames_[std::size_t(index_)];
    if (minigameSprite_ && !minigame.GraphicResource.Path.empty())
        minigameSprite_->SetSprite(minigame.GraphicResource.Path);
    const std::string name = "Minigames.Name." + minigame.Uid;
    const ILocales& texts = ILocales::Current();
    if (labelName_) labelName_->SetText(texts.HasKey(name) ? texts.Get(name) : "");
}

void WidgetMiniGameCarousel::OpenMinigame(const std::string& uid) {
    const bool isNative = Settings::DefaultGameServerSettings::Current().Options.MinislotsNative;
    if (!PopupMiniGame::IsSlotMachine(uid)) return OpenPage(uid);
    if (!isNative) return OpenPage(MinigameUid());
    IPopups::Current().Open({.popup = "PopupMiniGame", .data = {{"uid", uid}}, .unique = true});
}

std::string& WidgetMiniGameCarousel::MinigameUid() {
    struct Chosen {
        std::string uid = "minislots";
    };
    return engine::Application::Current().Get<Chosen>().uid;
}

void PopupMiniGames::OnAwake() {
    Popup::OnAwake();
    OnChildTouched("ButtonClose", [this] { Close(); });
}

}  // namespace KestrowLib
