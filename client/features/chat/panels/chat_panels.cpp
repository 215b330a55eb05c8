#include "client/features/chat/panels/chat_panels.h"

#include <algorithm>
#include <cmath>

#include "client/base/core/behaviour/localized_label.h"
#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/neighbours/i_current_scene.h"
#include "client/features/chat/settings/chat_settings.h"
#include "client/screens/legacy_ui/pictures/remote_sprite.h"
#include "engine/app/application.h"

namespace KestrowLib {
using Settings::ChatConfiguration;

// Their buttons

void ChatPanelButtonState::Describe(engine::ClassBuilder<ChatPanelButtonState>& type) {
    type.Base<GenericButtonState>();
}

void ChatPanelButtonState::Created() {
    AddPresentAsNormal();
    GenericButtonState::Created();
}

void ChatPanelButtonState::Show(bool isOpen) {
    if (isOpen != IsPressed()) OnPressed();
}

// What they have in common

void ChatMenuPanel::Describe(engine::ClassBuilder<ChatMenuPanel>& type) {
    type.Base<Widget>()
        .Field("itemTemplate", &ChatMenuPanel::itemTemplate_)
        .Field("gridLayout", &ChatMenuPanel::gridLayout_);
}

engine::SceneObject& ChatMenuPanel::AddItem(std::function<void()> onTouched) {
    ++items_;
    auto& item = InstantiateObject(*itemTemplate_, &gridLayout_->Object());
    item.Get<Button>()->OnTouched += Button::Callback(*this, [onTouched](Button&) { onTouched(); });
    return item;
}

void ChatMenuPanel::Layout() { gridLayout_->Rebuild(); }

// Phrases

void ChatInstantMessagePanel::Describe(engine::ClassBuilder<ChatInstantMessagePanel>& type) {
    type.Base<ChatMenuPanel>();
}

void ChatInstantMessagePanel::OnActiveChanged(bool enabled) {
    ChatMenuPanel::OnActiveChanged(enabled);
    if (!enabled || !IsEmpty()) return;
    const auto& phrases = ChatSettings::Configuration().InstantMessageKeys;
    if (phrases.empty())
        KWLog::E(CommonLogCategories::Chat)(
            "Warning, there is NO instant messages configured in the Global Properties");
    for (const ChatConfiguration::InstantMessage& phrase : phrases) {
        if (phrase.InLobby != ICurrentScene::Current().IsLobby()) continue;
        auto& item = AddItem([this, key = phrase.Message] { onInstantMessageSelected(key); });
        item.GetAllInTree<LocalizedLabel>().front()->SetLabelText(phrase.Message);
    }
    Layout();
}

// Stickers

void ChatStickerPanel::Describe(engine::ClassBuilder<ChatStickerPanel>& type) {
    type.Base<ChatMenuPanel>().Field("dim", &ChatStickerPanel::dim_).Field("timer", &ChatStickerPanel::timer_);
}

void ChatStickerPanel::OnAwake() {
    ChatMenuPanel::OnAwake();
    UpdateHandlers::RegisterUpdateCallback(*this);
}

void ChatStickerPanel::OnActiveChanged(bool enabled) {
    ChatMenuPanel::OnActiveChanged(enabled);
    if (enabled) ShowRest();
    if (!enabled || !IsEmpty()) return;
    const auto& packs = ChatSettings::Configuration().StickerPacks;
    if (packs.empty())
        KWLog::E(CommonLogCategories::Chat)("Warning, there is NO stickers configured in the Global Properties");
    const auto pack = std::ranges::find(packs, ChatSettings::Configuration().DefaultStickerPack,
                                        &ChatConfiguration::ChatStickerPack::PackName);
    if (pack == packs.end()) return;
    for (const std::string& url : pack->Sprites) {
        auto& item = AddItem([this, name = pack->PackName, url] { onSpriteSelected(name, url); });
        item.GetAllInTree<RemoteSprite>().front()->SetSprite(url);
    }
    Layout();
}

double& ChatStickerPanel::RestsUntil() {
    struct Rest {
        double until = 0;
    };
    return engine::Application::Current().Get<Rest>().until;
}

void ChatStickerPanel::Rest() {
    RestsUntil() =
        engine::Application::Current().Clock().RealTime() + double(ChatSettings::Configuration().StickersRefreshTime);
}

bool ChatStickerPanel::IsResting() { return RestsUntil() > engine::Application::Current().Clock().RealTime(); }

void ChatStickerPanel::OnUpdate() {
    ChatMenuPanel::OnUpdate();
    if (dim_ && dim_->IsActive()) ShowRest();
}

void ChatStickerPanel::ShowRest() {
    const double left = RestsUntil() - engine::Application::Current().Clock().RealTime();
    if (dim_) dim_->SetActive(left > 0);
    if (timer_ && left > 0) timer_->SetText(std::to_string(int(std::ceil(left))));
}

}  // namespace KestrowLib
