#include "client/features/chat/settings/chat_settings.h"

#include <algorithm>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/util/engine/color_extensions.h"
#include "client/features/buying/shop/store_manager.h"
#include "client/screens/content/texts/locale_codes.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "engine/app/application.h"

namespace KestrowLib {
namespace {

using UI::ChatRoomPreset;
using UI::ChatTextColorPreset;
using UI::ChatTextSizePreset;

constexpr const char* UsualColor = "default";
constexpr const char* ColorEquipment = "chat.color";

ChatTextColorPreset Usual() { return {UsualColor, {0, 0, 0, 1}, {0.65f, 0.9f, 1, 1}, 0}; }

/// The picture of a bought colour is called "KIND_NAME_RRGGBB"; nothing for another name.
std::optional<ChatTextColorPreset> ReadColor(const Model::Store::UserInventoryItem& owned) {
    const auto* const graphic =
        owned.Item && owned.Item->StoreGraphicApiRest ? &*owned.Item->StoreGraphicApiRest : nullptr;
    const std::string name = graphic ? graphic->Name : "";
    const std::size_t first = name.find('_'), second = first == name.npos ? first : name.find('_', first + 1);
    if (second == name.npos) return {};
    const Settings::ChatConfiguration& configuration = ChatSettings::Configuration();
    const std::string digits = name.substr(second + 1, name.find('_', second + 1) - second - 1);
    const engine::Color base =
        Kestrow::SDK::Extensions::ColorExtensions::HexToColorHTML(digits, engine::Color::White());
    return ChatTextColorPreset{name.substr(first + 1, second - first - 1),
                               Lerp(base, {0, 0, 0, 1}, configuration.ColorFactorText),
                               Lerp(base, engine::Color::White(), configuration.ColorFactorBackground), owned.Id};
}

}  // namespace

std::optional<ChatRoomPreset> ChatRoomFactory::CreateNewRoom(Language language) {
    if (language == Language::EN) return ChatRoomPreset{"chat.room1", "room1", "en"};
    if (language == Language::ES) return ChatRoomPreset{"chat.default", "room1", "es"};
    return {};
}

void ChatSettings::Describe(ClassBuilder<ChatSettings>& type) {
    type.With(NameAttribute("chat"))
        .With(SettingAttribute())
        .Field("locale", &ChatSettings::chatLocale_)
        .Field("room", &ChatSettings::room_)
        .Field("text_color", &ChatSettings::textColor_, HashableField().Named("TextColor"))
        .Field("full_screen", &ChatSettings::fullScreen_, HashableField(false).Named("FullScreen"))
        .Field("text_size", &ChatSettings::textSize_, HashableField(NotChosen).Named("TextSize"));
}

const Settings::ChatConfiguration& ChatSettings::Configuration() {
    return Settings::DefaultGameServerSettings::Current().Configuration.Chat;
}

/// Of the whole run: rooms and sizes don't change, colours are read anew each time they are shown.
struct ChatSettings::Presets {
    std::vector<ChatTextColorPreset> colors;
    std::int64_t colorsOwner = 0;  ///< the player whose they are
    std::vector<ChatTextSizePreset> sizes{
        {"Small", "S", 24}, {"Medium", "M", 30}, {"Large", "L", 36}, {"Extra Large", "XL", 42}};
    std::vector<ChatRoomPreset> rooms;
    std::string defaultRoom;
};

ChatSettings::Presets& ChatSettings::All() { return engine::Application::Current().Get<Presets>(); }

// Language, room and size of the window

std::string ChatSettings::ChatLocale() {
    const std::string& chosen = Current().chatLocale_;
    return LocaleCodes::LocaleCodeChat(chosen.empty() ? ILocales::Current().LocaleCode() : chosen);
}

void ChatSettings::SetChatLocale(const std::string& code) {
    if (ChatSettings* const settings = Instance()) settings->SetProperty(settings->chatLocale_, code);
}

void ChatSettings::SetRoom(const std::string& name) {
    if (ChatSettings* const settings = Instance()) settings->SetProperty(settings->room_, name);
}

void ChatSettings::SetFullScreen(bool isFull) {
    if (ChatSettings* const settings = Instance()) settings->SetProperty(settings->fullScreen_, isFull);
}

const std::vector<ChatRoomPreset>& ChatSettings::ChatRoomPresets() {
    std::vector<ChatRoomPreset>& rooms = All().rooms;
    if (rooms.empty())
        for (const auto& room : Configuration().Rooms) rooms.push_back({room.RoomName, room.Icon, room.Lang});
    return rooms;
}

const ChatRoomPreset& ChatSettings::DefaultRoomPreset() {
    if (ChatRoomPresets().empty())
        for (const auto language : {ChatRoomFactory::Language::ES, ChatRoomFactory::Language::EN})
            All().rooms.push_back(*ChatRoomFactory::CreateNewRoom(language));
    const std::vector<ChatRoomPreset>& rooms = ChatRoomPresets();
    std::string& chosen = All().defaultRoom;
    for (const std::string& language : {ILocales::Current().LocaleCode(), std::string("en")}) {
        const auto room = std::ranges::find(rooms, language, &ChatRoomPreset::lang);
        if (chosen.empty() && room != rooms.end()) chosen = room->roomName;
    }
    const auto room = std::ranges::find(rooms, chosen, &ChatRoomPreset::roomName);
    return room == rooms.end() ? rooms.front() : *room;
}

const ChatRoomPreset& ChatSettings::CurrentRoomPreset() {
    const std::vector<ChatRoomPreset>& rooms = ChatRoomPresets();
    const auto chosen = std::ranges::find(rooms, Room(), &ChatRoomPreset::roomName);
    if (chosen != rooms.end()) return *chosen;
    return Room().empty() && !rooms.empty() ? rooms.front() : DefaultRoomPreset();
}

// How large the words are

const std::vector<ChatTextSizePreset>& ChatSettings::ChatTextSizePresets() { return All().sizes; }

const ChatTextSizePreset& ChatSettings::CurrentTextSizePreset() {
    const std::vector<ChatTextSizePreset>& sizes = ChatTextSizePresets();
    const float chosen = Current().textSize_;
    const auto found = chosen == NotChosen ? std::ranges::find(sizes, "L", &ChatTextSizePreset::shortName)
                                           : std::ranges::find(sizes, chosen, &ChatTextSizePreset::size);
    return found == sizes.end() ? sizes.back() : *found;
}

void ChatSettings::SetCurrentTextSizePreset(const ChatTextSizePreset& preset) {
    if (ChatSettings* const settings = Instance()) settings->SetProperty(settings->textSize_, preset.size);
}

// The colour of the player's words: the one of those bought that the store says is in use

const std::vector<ChatTextColorPreset>& ChatSettings::ChatColorPresets() { return All().colors; }

void ChatSettings::UseTextColor(const std::string& name) {
    if (ChatSettings* const settings = Instance()) settings->SetProperty(settings->textColor_, name);
}

void ChatSettings::SetCurrentTextColorPreset(const ChatTextColorPreset& preset) { UseTextColor(preset.name); }

ChatTextColorPreset ChatSettings::DefaultTextColorPreset() {
    if (All().colors.empty()) {
        All().colors.push_back(Usual());
        UseTextColor(UsualColor);
    }
    return Usual();
}

ChatTextColorPreset ChatSettings::CurrentTextColorPreset() {
    const std::vector<ChatTextColorPreset>& colors = ChatColorPresets();
    const std::string& chosen = Current().textColor_;
    const auto found = std::ranges::find(colors, chosen, &ChatTextColorPreset::name);
    if (found != colors.end()) return *found;
    return chosen.empty() && !colors.empty() ? colors.front() : DefaultTextColorPreset();
}

engine::Task<bool> ChatSettings::LoadColorPresets() {
    const std::int64_t player = IGameClient::Current().GetPlayerKestrowId();
    std::vector<Model::Store::UserInventoryItem> owned;
    bool isAnswered = true;
    try {
        owned = co_await StoreManager::RequestInventoryByEquipmentType(ColorEquipment);
    } catch (const std::exception& error) {
        KWLog::W(CommonLogCategories::Chat)("The store doesn't tell the player's colours: {0}", error.what());
        isAnswered = false;
    }
    if (player != IGameClient::Current().GetPlayerKestrowId()) co_return false;  // they are somebody else's
    std::vector<ChatTextColorPreset>& colors = All().colors;
    const bool areKnown = std::exchange(All().colorsOwner, player) == player && !colors.empty();
    if (!isAnswered && areKnown) co_return false;  // the player goes on in the colour that they wear
    colors = {Usual()};
    std::string used = UsualColor;
    for (const auto& item : owned) {
        const auto color = ReadColor(item);
        if (!color) continue;
        colors.insert(item.BeingUsed ? colors.begin() : colors.end(), *color);
        if (item.BeingUsed) used = color->name;
    }
    UseTextColor(used);
    co_return isAnswered;
}

}  // namespace KestrowLib
