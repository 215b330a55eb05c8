#include "client/features/chat/panels/settings_panel.h"

#include <algorithm>

#include "client/base/core/behaviour/localized_label.h"
#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/features/buying/shop/store_manager.h"
#include "client/features/chat/messages/message_manager.h"
#include "client/features/chat/messages/public_talk.h"
#include "client/features/chat/panels/report_popups.h"
#include "client/features/chat/windows/chat_widget_manager.h"
#include "client/screens/content/texts/locale_codes.h"
#include "client/servers/settings/project/base_game_settings.h"
#include "engine/app/application.h"
#include "engine/culture/culture.h"

namespace KestrowLib {
namespace {

constexpr engine::Color IconInk{0.416f, 0.294f, 0.71f, 1};
constexpr const char* WebStore = "PopupStoreWebview";

std::string IconOf(std::string_view language) { return "ChatIcon" + engine::Culture::Invariant().ToUpper(language); }

std::shared_ptr<const engine::Sprite> FindSprite(const std::string& name) {
    return name.empty() ? nullptr : engine::Application::Current().Assets().Load<const engine::Sprite>(name);
}

/// The choice counts at once, and for the next start.
std::function<void()> Choosing(ChatWidgetManager& chat, std::function<void(ChatWidgetManager&)> choose) {
    return [window = engine::Ref(&chat), choose] {
        if (!window) return;
        choose(*window);
        window->HideAllPanels();
        IGameClient::Current().SaveUserSettings();
    };
}

/// A bought colour is a thing that is in use; the usual one is none.
engine::Task<> WearColor(std::int64_t item, std::int64_t former) {
    try {
        if (item != 0)
            co_await StoreManager::SendUseItem(item);
        else if (former != 0)
            co_await StoreManager::SendUnUseItem(former);
    } catch (const std::exception& error) {
        KWLog::W(CommonLogCategories::Chat)("The store doesn't know of the new colour: {0}", error.what());
    }
}

}  // namespace

// A choice

void ChatChoicePooledElement::Describe(engine::ClassBuilder<ChatChoicePooledElement>& type) {
    type.Base<ScrollListElementBase>()
        .With(UI::UIWidgetAttribute{"Chats"})
        .With(UI::UIWidgetPooledAttribute())
        .Field("text", &ChatChoicePooledElement::text_)
        .Field("iconText", &ChatChoicePooledElement::iconText_)
        .Field("background", &ChatChoicePooledElement::background_)
        .Field("icon", &ChatChoicePooledElement::icon_)
        .Field("selectedBg", &ChatChoicePooledElement::selectedBg_)
        .Field("button", &ChatChoicePooledElement::button_);
}

void ChatChoicePooledElement::OnAwake() {
    ScrollListElement::OnAwake();
    button_->OnTouched += Button::Callback(*this, [this](Button&) {
        if (Data()) Data()->OnChosen();
    });
}

void ChatChoicePooledElement::UpdateElements() {
    ScrollListElement::UpdateElements();
    const ChatChoice* const choice = Data();
    if (!choice) return;
    text_->SetText(choice->Label);
    text_->SetColor(choice->Ink);
    background_->SetColor(choice->Ground);
    icon_->SetSprite(FindSprite(choice->Icon));
    icon_->SetColor(choice->IconInk);
    icon_->Object().SetActive(!choice->Icon.empty());
    iconText_->SetText(choice->IconText);
    iconText_->SetColor(choice->Ink);
    selectedBg_->SetActive(choice->IsCurrent);
}

// What can be chosen

void ChatSettingsSubPanel::Describe(engine::ClassBuilder<ChatSettingsSubPanel>& type) {
    type.Base<ScrollListPooledBase>();
}

void ChatSettingsSubPanel::OnAwake() {
    ScrollListPooled::OnAwake();
    IOC::ActiveContainer::Resolve<Events::ICommandService>()->Register<&ChatSettingsSubPanel::OnGranted>(this);
}

void ChatSettingsSubPanel::Show(SettingOption option, ChatWidgetManager& chat) {
    option_ = option;
    chat_ = &chat;
    Fill({});
    if (option == SettingOption::TextColor)
        ShowColors();
    else
        Fill(ChoicesOf(option, chat));
}

engine::Task<> ChatSettingsSubPanel::ShowColors() {
    co_await ChatSettings::LoadColorPresets();
    if (chat_ && option_ == SettingOption::TextColor) Fill(Colors(*chat_));
}

/// The player comes back from the store with another colour.
void ChatSettingsSubPanel::OnGranted(const Kestrow::SDK::Services::Feature::Items::Events::GrantInventoryItemsEvent&) {
    if (IsActiveInHierarchy() && option_ == SettingOption::TextColor) ShowColors();
}

void ChatSettingsSubPanel::Fill(Choices choices) {
    if (GetData() != choices_) SetData(choices_);
    choices_->Clear();
    choices_->AddRange(std::move(choices));
    choices_->NotifyChanged();
    ScrollToBegin();
}

ChatSettingsSubPanel::Choices ChatSettingsSubPanel::ChoicesOf(SettingOption option, ChatWidgetManager& chat) const {
    if (option == SettingOption::TextSize) return Sizes(chat);
    if (option == SettingOption::Language) return Languages(chat);
    return Rooms(chat);
}

ChatSettingsSubPanel::Choices ChatSettingsSubPanel::Colors(ChatWidgetManager& chat) {
    Choices choices;
    const std::int64_t current = ChatSettings::CurrentTextColorPreset().idInventoryItem;
    for (const UI::ChatTextColorPreset& color : ChatSettings::ChatColorPresets()) {
        auto& choice = *choices.emplace_back(std::make_shared<ChatChoice>());
        const bool isUsual = color.idInventoryItem == 0;
        choice.Label = isUsual ? ILocales::Current().Get("chat.settings.usualcolor") : color.name;
        choice.Icon = isUsual ? "ChatIconColorGeneric" : "ChatIconColorFG";
        if (!isUsual) choice.Ink = color.textColor, choice.Ground = color.backgroundColor;
        choice.IconInk = choice.Ink;
        choice.IsCurrent = color.idInventoryItem == current;
        choice.OnChosen = Choosing(chat, [color](ChatWidgetManager&) {
            const std::int64_t former = ChatSettings::CurrentTextColorPreset().idInventoryItem;
            ChatSettings::SetCurrentTextColorPreset(color);
            WearColor(color.idInventoryItem, former);
        });
    }
    if (!IPopups::Current().Exists(WebStore)) return choices;
    auto& more = *choices.emplace_back(std::make_shared<ChatChoice>());
    more.Label = ILocales::Current().Get("chat.settings.morecolors");
    more.Icon = "ChatIconStore";
    more.IconInk = more.Ink;
    more.OnChosen = [] { IPopups::Current().Open({.popup = WebStore}); };
    return choices;
}

ChatSettingsSubPanel::Choices ChatSettingsSubPanel::Sizes(ChatWidgetManager& chat) {
    Choices choices;
    for (const UI::ChatTextSizePreset& size : ChatSettings::ChatTextSizePresets()) {
        auto& choice = *choices.emplace_back(std::make_shared<ChatChoice>());
        const std::string label = "chat.settings.size." + size.shortName;
        choice.Label = ILocales::Current().HasKey(label) ? ILocales::Current().Get(label) : size.longName;
        choice.IconText = size.shortName;
        choice.IsCurrent = size.shortName == ChatSettings::CurrentTextSizePreset().shortName;
        choice.OnChosen = Choosing(chat, [size](ChatWidgetManager& window) {
            ChatSettings::SetCurrentTextSizePreset(size);
            window.RefreshTexts();
        });
    }
    return choices;
}

ChatSettingsSubPanel::Choices ChatSettingsSubPanel::Languages(ChatWidgetManager& chat) {
    Choices choices;
    for (const std::string_view language : LocaleCodes::LocalesChat) {
        auto& choice = *choices.emplace_back(std::make_shared<ChatChoice>());
        const std::string code(language);
        choice.Label = ILocales::Current().Get("Locales.Lang." + engine::Culture::Invariant().ToUpper(language));
        choice.Icon = IconOf(language);
        choice.IsCurrent = code == ChatSettings::ChatLocale();
        choice.OnChosen = Choosing(chat, [code](ChatWidgetManager&) { ChatSettings::SetChatLocale(code); });
    }
    return choices;
}

ChatSettingsSubPanel::Choices ChatSettingsSubPanel::Rooms(ChatWidgetManager& chat) {
    Choices choices;
    for (const UI::ChatRoomPreset& room : ChatSettings::ChatRoomPresets()) {
        auto& choice = *choices.emplace_back(std::make_shared<ChatChoice>());
        choice.Label = ILocales::Current().Get(room.roomName);
        choice.Icon = "ChatIcon" + room.icon;
        choice.IsCurrent = room.roomName == ChatSettings::CurrentRoomPreset().roomName;
        choice.OnChosen = Choosing(chat, [room](ChatWidgetManager& window) {
            ChatSettings::SetCurrentRoomPreset(room);
            PublicTalk::Current().Clear();
            window.Welcome();
        });
    }
    return choices;
}

// What can be set

struct ChatSettingsPanel::Option {
    std::string_view name;
    const char* label;
    const char* icon;
    std::optional<ChatSettings::SettingOption> choices;  ///< none: a tap is all
};

void ChatSettingsPanel::Describe(engine::ClassBuilder<ChatSettingsPanel>& type) {
    type.Base<ChatMenuPanel>()
        .Field("subPanel", &ChatSettingsPanel::subPanel_)
        .Field("choices", &ChatSettingsPanel::choices_);
}

void ChatSettingsPanel::OnActiveChanged(bool enabled) {
    ChatMenuPanel::OnActiveChanged(enabled);
    if (!enabled) return;
    if (IsEmpty()) Build();
    selected_ = nullptr;
    ShowSelected();
}

void ChatSettingsPanel::Build() {
    std::vector<std::string> names = ChatSettings::Configuration().ShownSettings;
    if (names.empty()) {
        KWLog::W(CommonLogCategories::Chat)(
            "Warning, there are NO settings configured in the Global Properties. Getting default values");
        names = Settings::BaseGameSettings::Current().DefaultSettings;
    }
    for (const std::string& name : names) AddOption(name);
    Layout();
}

void ChatSettingsPanel::AddOption(const std::string& name) {
    using SettingOption = ChatSettings::SettingOption;
    static constexpr Option Options[] = {
        {"fullscreen", "chat.settings.fullscreen", "ChatIconFullscreenOn", {}},
        {"textSize", "chat.settings.changesize", "ChatIconTextSize", SettingOption::TextSize},
        {"textColor", "chat.settings.changecolor", "ChatIconColor", SettingOption::TextColor},
        {"language", "chat.settings.changelanguage", "", SettingOption::Language},
        {"rooms", "chat.settings.changeroom", "ChatIconRoom", SettingOption::Room},
        {"report", "chat.settings.report", "ChatIconReport", {}},
        {"rules", "chat.settings.rules", "icon_help", {}},
        {"off", "chat.settings.off", "icon_chat_off", {}}};
    const bool isForAll = Object().GetInAncestors<ChatWidgetManager>()->Receiver() == ChatMessageManager::Everybody;
    const bool isLeftOut = (name == "rooms" && !ChatSettings::FilterByRoom) ||
                           (name == "fullscreen" && !ChatSettings::ShowFullscreen) || (name == "off" && !isForAll);
    const auto option = std::ranges::find(Options, name, &Option::name);
    if (isLeftOut) return;
    if (option == std::end(Options)) {  // a later version may know it
        AddItem([] {}).FindChild("Icon")->SetActive(false);
        return;
    }
    auto& entry = AddItem([this, option] { Choose(*option); });
    entry.GetAllInTree<LocalizedLabel>().front()->SetLabelText(option->label);
    entries_.emplace_back(option, &entry);
}

void ChatSettingsPanel::Choose(const Option& option) {
    auto& chat = *Object().GetInAncestors<ChatWidgetManager>();
    if (option.choices) {
        selected_ = selected_ == &option ? nullptr : &option;
        ShowSelected();
        if (selected_) subPanel_->Show(*option.choices, chat);
    } else if (option.name == "fullscreen") {
        chat.ToggleFullScreen();
        chat.HideAllPanels();
        IGameClient::Current().SaveUserSettings();
    } else if (option.name == "off") {
        IChatService::Current().SetIsChatEnabled(false);
        chat.HideAllPanels();
    } else {
        chat.HideAllPanels();
        const bool isForAll = chat.Receiver() == ChatMessageManager::Everybody;
        const auto readLines = [isForAll, talk = chat.MessageProvider()] {
            return isForAll ? ReadRoom() : ReadLines(talk->GetListData());
        };
        option.name == "report" ? PopupReportChat::Open(readLines()) : PopupRules::Open(readLines);
    }
}

void ChatSettingsPanel::ShowSelected() {
    choices_->SetActive(selected_ != nullptr);
    for (const auto& [option, entry] : entries_) {
        const bool isFull = option->name == "fullscreen" && ChatSettings::FullScreen();
        entry->FindChild("selectedBg")->SetActive(option == selected_ || isFull);
        const bool isFlag = option->name == "language";
        const std::string icon = isFlag   ? IconOf(ChatSettings::ChatLocale())
                                 : isFull ? "ChatIconFullscreenOff"
                                          : std::string(option->icon);
        auto& picture = *entry->FindChild("Icon")->Get<engine::SpriteRenderer>();
        picture.SetSprite(FindSprite(icon));
        picture.SetColor(isFlag ? engine::Color::White() : IconInk);
    }
}

}  // namespace KestrowLib
