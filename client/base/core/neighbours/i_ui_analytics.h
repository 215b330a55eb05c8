#pragma once

#include <string>

#include "client/base/core/neighbours/neighbour.h"
#include "engine/types/type_of.h"

namespace KestrowLib {

// The analytics services know these values by their names in lower case: "login_start".

/// What an event is about.
enum class UIType {
    NONE,
    BUTTON,
    SCENE,
    POPUP,
    WEBVIEW,
    AVATAR,
    SCROLL,
    CAMPAIGN,
    UNLOCK,
    TUTORIAL,
    LOGIN_START,
    LOGIN_END,
    LOBBY_LOADED,
    TUTORIAL_V2,
    GAME_EVENT
};
enum class UIAction { NONE, CLICK, SHOW, HIDE, SCROLL, BACK_BUTTON, UPDATE };
/// Where the player is in the game.
enum class UITime { NONE, ENTRY, LOGIN, LOBBY, GAME_WAITING, GAME_PLAYING, GAME_ENDED };

std::vector<engine::EnumValue> EnumNames(UIType*);
std::vector<engine::EnumValue> EnumNames(UIAction*);
std::vector<engine::EnumValue> EnumNames(UITime*);

/// Puts together what the player did or saw on a screen:
///   IUIAnalytics::Current().RegisterUIEvent(UIAnalyticsEventBuilder(UIAction::SHOW, UIType::POPUP)
///                                               .SetUILocation(Path()).SetWidgetName("instant_chat"));
class UIAnalyticsEventBuilder {
public:
    explicit UIAnalyticsEventBuilder(UIAction action = UIAction::NONE, UIType type = UIType::NONE)
        : Action(action), Type(type) {}

    UIAnalyticsEventBuilder& SetUITime(UITime time) { return Set(Time, time); }
    /// The place of its object in the scene. The servers choose by it what they want to hear of.
    UIAnalyticsEventBuilder& SetUILocation(std::string path) { return Set(Location, std::move(path)); }
    UIAnalyticsEventBuilder& SetWidgetName(std::string name) { return Set(WidgetName, std::move(name)); }
    UIAnalyticsEventBuilder& SetObjectId(std::string id) { return Set(ObjectId, std::move(id)); }
    /// What the object stands for.
    UIAnalyticsEventBuilder& SetObjectDesc(std::string text) { return Set(ObjectDesc, std::move(text)); }

    UIAction Action;
    UIType Type;
    UITime Time = UITime::NONE;
    std::string Location, WidgetName, ObjectId, ObjectDesc;

private:
    template <class T>
    UIAnalyticsEventBuilder& Set(T& field, T value) {
        field = std::move(value);
        return *this;
    }
};

/// Counts what players do and see.
class IUIAnalytics : public Neighbour<IUIAnalytics> {
public:
    virtual void RegisterUIEvent(const UIAnalyticsEventBuilder&) {}
    /// The server has said for the first time in this run who wants to hear of it.
    virtual void OnReceivedGlobalProperties() {}
    /// A tap, or a step of the login, which has no place on a screen.
    void RegisterUIEvent(const std::string& name, const std::string& description, UIType type);
};

}  // namespace KestrowLib
