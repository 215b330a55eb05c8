#include "client/features/chat/match/instant_chat_popup.h"

#include <algorithm>

#include "client/base/core/behaviour/localized_label.h"
#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_ui_analytics.h"
#include "client/features/chat/match/chat_buttons.h"
#include "client/features/chat/settings/chat_settings.h"
#include "client/features/missions/progress/missions_manager.h"
#include "engine/app/application.h"
#include "engine/input/input.h"

namespace TandrelRudivirod::Presentation::Ui {
namespace {

using KestrowLib::ChatSettings;
using KestrowLib::CommonLogCategories;
using KestrowLib::IUIAnalytics;
using KestrowLib::KWLog;
using KestrowLib::UIAction;
using KestrowLib::UIType;

constexpr const char* PopupName = "instant_chat";

}  // namespace

namespace Chat {

void InstantEmoji::Describe(ClassBuilder<InstantEmoji>& type) {
    type.Base<Actor>().Field("button", &InstantEmoji::button_).Field("remoteImage", &InstantEmoji::remoteImage_);
}

void InstantEmoji::Initialize(const std::string& packName, const std::string& resource, Chosen onChosen) {
    stickerData_ = {packName, resource};
    emojiName_ = packName + "-" + resource.substr(resource.rfind('/') + 1);
    onChosen_ = std::move(onChosen);
    remoteImage_->SetSprite(resource);
    button_->OnClick.Clear();
    button_->OnClick.AddListener({*this, [this] { onChosen_(stickerData_, emojiName_); }});
}

}  // namespace Chat

namespace Popups {

void InstantChatPopup::Describe(ClassBuilder<InstantChatPopup>& type) {
    type.Base<Actor>()
        .Inject(&InstantChatPopup::instantChat_)
        .Field("showSequence", &InstantChatPopup::showSequence_)
        .Field("hideSequence", &InstantChatPopup::hideSequence_)
        .Field("messageButtonTemplate", &InstantChatPopup::messageButtonTemplate_)
        .Field("emojiButtonTemplate", &InstantChatPopup::emojiButtonTemplate_)
        .Field("buttonsPanel", &InstantChatPopup::buttonsPanel_)
        .Field("emojisPanel", &InstantChatPopup::emojisPanel_)
        .Field("canvasGroup", &InstantChatPopup::canvasGroup_)
        .Field("beside", &InstantChatPopup::beside_)
        .Field("chatButtons", &InstantChatPopup::chatButtons_)
        .Field("stickerPack", &InstantChatPopup::stickerPack_)
        .Operation("close", &InstantChatPopup::Close);
}

void InstantChatPopup::OnStart() {
    Actor::OnStart();
    canvasGroup_->SetInteractable(false);
}

// What there is to say

void InstantChatPopup::Initialize() {
    if (std::exchange(initialized_, true)) return;
    AddPhrases();
    AddStickers();
}

void InstantChatPopup::AddStickers() {
    const auto& configuration = ChatSettings::Configuration();
    const std::string& name = stickerPack_.empty() ? configuration.DefaultStickerPack : stickerPack_;
    if (configuration.StickerPacks.empty())
        return KWLog::E(CommonLogCategories::Chat)("Warning, there is NO stickers configured in the Global Properties");
    const auto pack = std::ranges::find(configuration.StickerPacks, name,
                                        &KestrowLib::Settings::ChatConfiguration::ChatStickerPack::PackName);
    if (pack == configuration.StickerPacks.end()) return;
    for (const std::string& resource : pack->Sprites) {
        auto& button = KestrowLib::IOC::ActiveContainer::Instantiate(emojiButtonTemplate_, &emojisPanel_->Object());
        button.Get<Chat::InstantEmoji>()->Initialize(name, resource,
                                                     Chat::InstantEmoji::Chosen::Of<&InstantChatPopup::Send>(this));
    }
    emojisPanel_->Rebuild();
}

void InstantChatPopup::AddPhrases() {
    if (ChatSettings::Configuration().InstantMessageKeys.empty())
        return KWLog::E(CommonLogCategories::Chat)(
            "Warning, there is NO InstantMessageKeys configured in the Global Properties");
    for (const auto& phrase : ChatSettings::Configuration().InstantMessageKeys) {
        auto& button = KestrowLib::IOC::ActiveContainer::Instantiate(messageButtonTemplate_, &buttonsPanel_->Object());
        button.GetAllInTree<KestrowLib::LocalizedLabel>().front()->SetLabelText(phrase.Message);
        button.Get<Kestrow::SDK::UI::Button>()->OnClick.AddListener(
            {*this, [this, key = phrase.Message] { Say(key); }});
    }
    buttonsPanel_->Rebuild();
}

void InstantChatPopup::Say(const std::string& key) {
    IUIAnalytics::Current().RegisterUIEvent("instant_message", key, UIType::BUTTON);
    instantChat_->SendInstantMessage(key, false);
    CloseWhenOpen();
}

void InstantChatPopup::Send(const Chat::StickerData& sticker, const std::string& name) {
    IUIAnalytics::Current().RegisterUIEvent("emoji", name, UIType::BUTTON);
    instantChat_->SendStickerMessage(sticker.PackName, sticker.Url);
    CloseWhenOpen();
}

// It comes and goes

void InstantChatPopup::Show(bool isShown, bool sendEvent) {
    if (IsMoving() || isShown == isShown_) return;
    isShown_ = isShown;
    canvasGroup_->SetInteractable(isShown);
    auto& input = engine::Application::Current().Get<engine::Input>();
    const auto onBack = engine::Delegate<bool()>::Of<&InstantChatPopup::OnBackKey>(this);
    isShown ? input.OnBack(onBack) : input.RemoveOnBack(onBack);
    if (beside_) beside_->SetActive(isShown);
    chatButtons_->ShowInstantChatButton(!isShown);
    (isShown ? showSequence_ : hideSequence_)
        ->Execute(engine::Delegate<void(bool)>::Of<&InstantChatPopup::OnSequenceEnded>(this));
    if (!sendEvent) return;
    KestrowLib::MissionsManager::Get().CreateNewAtom(KestrowLib::Quests::QAtomInventory::InstantChatOpens);
    IUIAnalytics::Current().RegisterUIEvent(
        KestrowLib::UIAnalyticsEventBuilder(isShown ? UIAction::SHOW : UIAction::HIDE, UIType::POPUP)
            .SetUILocation(Object().Path())
            .SetWidgetName(PopupName));
}

bool InstantChatPopup::IsMoving() const { return showSequence_->IsPlaying() || hideSequence_->IsPlaying(); }

void InstantChatPopup::Close() {
    if (IsMoving()) return;
    IUIAnalytics::Current().RegisterUIEvent("close_instant_chat", "Player closes instant chat", UIType::BUTTON);
    Show(false, true);
}

void InstantChatPopup::CloseWhenOpen() {
    closesWhenOpen_ = showSequence_->IsPlaying();
    if (!closesWhenOpen_) Show(false, false);
}

void InstantChatPopup::OnSequenceEnded(bool) {
    if (std::exchange(closesWhenOpen_, false)) Show(false, false);
}

bool InstantChatPopup::OnBackKey() {
    Close();
    return true;
}

}  // namespace Popups
}  // namespace TandrelRudivirod::Presentation::Ui
