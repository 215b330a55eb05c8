#pragma once

#include "client/features/chat/panels/chat_panels.h"
#include "client/features/chat/settings/chat_settings.h"
#include "client/features/goods/inventory/granted_items.h"
#include "client/screens/legacy_ui/lists/scroll_list.h"
#include "engine/render/sprite_renderer.h"

namespace KestrowLib {

class ChatWidgetManager;

/// Something to choose: a colour, a size, a language, a room.
struct ChatChoice : UITypes::DataProvider {
    std::string Label;
    std::string Icon;      ///< a sprite …
    std::string IconText;  ///< … or a letter
    engine::Color Ink{0.17f, 0.13f, 0.25f, 1}, Ground{0.89f, 0.85f, 0.98f, 1};
    engine::Color IconInk = engine::Color::White();
    bool IsCurrent = false;
    std::function<void()> OnChosen;
};

class ChatChoicePooledElement : public UI::ScrollListElement<ChatChoice> {
public:
    static void Describe(engine::ClassBuilder<ChatChoicePooledElement>& type);

protected:
    void OnAwake() override;
    void UpdateElements() override;

private:
    engine::Ref<engine::TextRenderer> text_, iconText_;
    engine::Ref<engine::SpriteRenderer> background_, icon_;
    engine::Ref<engine::SceneObject> selectedBg_;
    engine::Ref<Button> button_;
};

/// What can be chosen of one option.
class ChatSettingsSubPanel : public UI::ScrollListPooled<ChatChoicePooledElement> {
public:
    using SettingOption = ChatSettings::SettingOption;
    static void Describe(engine::ClassBuilder<ChatSettingsSubPanel>& type);

    /// For that chat, which shows the choice at once.
    void Show(SettingOption option, ChatWidgetManager& chat);

protected:
    void OnAwake() override;

private:
    using Choices = UITypes::ListDataProvider<ChatChoice>::Items;
    engine::Task<> ShowColors();
    void OnGranted(const Kestrow::SDK::Services::Feature::Items::Events::GrantInventoryItemsEvent&);
    Choices ChoicesOf(SettingOption option, ChatWidgetManager& chat) const;
    static Choices Colors(ChatWidgetManager& chat);
    static Choices Sizes(ChatWidgetManager& chat);
    static Choices Languages(ChatWidgetManager& chat);
    static Choices Rooms(ChatWidgetManager& chat);
    void Fill(Choices choices);

    std::shared_ptr<UITypes::ListDataProvider<ChatChoice>> choices_ =
        std::make_shared<UITypes::ListDataProvider<ChatChoice>>();
    SettingOption option_{};
    engine::Ref<ChatWidgetManager> chat_;
};

/// What can be set in a chat, as the server lists it. An option with choices shows them below.
class ChatSettingsPanel : public ChatMenuPanel {
public:
    static void Describe(engine::ClassBuilder<ChatSettingsPanel>& type);

protected:
    void OnActiveChanged(bool enabled) override;

private:
    struct Option;
    void Build();
    void AddOption(const std::string& name);
    void Choose(const Option& option);
    void ShowSelected();

    engine::Ref<ChatSettingsSubPanel> subPanel_;
    engine::Ref<engine::SceneObject> choices_;  ///< the card that the sub-panel lies on
    std::vector<std::pair<const Option*, engine::Ref<engine::SceneObject>>> entries_;
    const Option* selected_ = nullptr;
};

}  // namespace KestrowLib
