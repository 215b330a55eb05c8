#include "client/features/chat/older_box/instant_chat_panel.h"

#include "client/base/core/neighbours/i_locales.h"
#include "client/features/chat/messages/chat_client.h"
#include "client/features/chat/messages/message_manager.h"
#include "client/screens/legacy_ui/actions/node_actions.h"
#include "client/screens/legacy_ui/pictures/remote_sprite.h"

namespace KestrowLib {

void InstantChatPanelWidget::Describe(engine::ClassBuilder<InstantChatPanelWidget>& type) {
    using Self = InstantChatPanelWidget;
    type.Base<Widget>()
        .Field("buttonChat", &Self::buttonChat_)
        .Field("chatPackTemplate", &Self::chatPackTemplate_)
        .Field("chatBubbleTemplate", &Self::chatBubbleTemplate_)
        .Field("chatEmojiTemplate", &Self::chatEmojiTemplate_)
        .Field("chatGroupLayout", &Self::chatGroupLayout_)
        .Field("chatButtonsLayout", &Self::chatButtonsLayout_)
        .Field("panelAnimationTime", &Self::panelAnimationTime_)
        .Field("panelVisiblePosition", &Self::panelVisiblePosition_)
        .Field("panelHiddenPosition", &Self::panelHiddenPosition_)
        .Field("panelVisible", &Self::panelVisible_);
}

void InstantChatPanelWidget::OnStart() {
    Widget::OnStart();
    Transform().SetLocalPosition(panelVisible_ ? panelVisiblePosition_ : panelHiddenPosition_);
    buttonChat_->OnTouched = Button::Callback(*this, [this](Button&) { TogglePanel(); });
    const auto& packs = Settings::InstantChatServerSettings::Current().Packs;
    for (std::size_t i = 0; i < packs.size(); ++i) {
        auto& tab = Make(*chatPackTemplate_, *chatGroupLayout_);
        tab.SetChildText("Label", std::to_string(i + 1));
        tab.OnTouched += Button::Callback(*this, [this, i](Button&) { SelectPack(i); });
        packs_.emplace_back(&tab);
    }
    chatGroupLayout_->Rebuild();
    if (!packs.empty()) SelectPack(0);
}

/// The open one can't be pressed again.
void InstantChatPanelWidget::SelectPack(std::size_t index) {
    const auto& packs = Settings::InstantChatServerSettings::Current().Packs;
    for (std::size_t i = 0; i < packs_.size(); ++i) packs_[i]->Enable(i != index);
    for (const auto& item : std::exchange(items_, {})) {
        item->SetParent(nullptr);
        item->Destroy();
    }
    if (index >= packs.size()) return;
    for (const Settings::InstantChatItem& item : packs[index].ChatItems) AddItem(item);
    chatButtonsLayout_->Rebuild();
}

/// In the layer of the panel.
Button& InstantChatPanelWidget::Make(const engine::SceneObject& look, engine::Component& group) {
    engine::SceneObject& made = InstantiateObject(look, &group.Object());
    Extensions::MiscExt::SetSortingLayerRecursively(made, Extensions::MiscExt::GetSortingLayer(Object()));
    return *made.Get<Button>();
}

void InstantChatPanelWidget::AddItem(const Settings::InstantChatItem& item) {
    const auto& look = item.IsEmoji ? chatEmojiTemplate_ : chatBubbleTemplate_;
    auto& button = Make(*look, *chatButtonsLayout_);
    items_.emplace_back(&button.Object());
    if (!item.Text.empty()) button.SetChildText("Label", ILocales::Current().Get(item.Text));
    auto* const picture = button.GetChildWidget<RemoteSprite>("Icon");
    if (picture && !item.Path.empty()) picture->SetSprite(item.Path);
    button.OnTouched += Button::Callback(*this, [this, id = item.Id](Button&) { Send(id); });
}

/// The second half of a double tap still meets the phrase, which slides away with the panel.
void InstantChatPanelWidget::Send(const std::string& id) {
    if (!panelVisible_) return;
    ChatClient::Get().Send(ChatMessageManager::Everybody, Settings::InstantChatServerSettings::INSTANT_CHAT_PREFIX + id,
                           {});
    HidePanel();
}

void InstantChatPanelWidget::Slide(bool shows) {
    if (std::exchange(panelVisible_, shows) == shows) return;
    StopAllActions();
    RunAction(NodeActionMoveTo::Create(panelAnimationTime_, shows ? panelVisiblePosition_ : panelHiddenPosition_, false,
                                       shows ? Interpolator::ElasticOutInst : Interpolator::ElasticInInst));
}

}  // namespace KestrowLib
