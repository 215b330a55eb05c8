#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "client/base/core/serialization/hashable.h"
#include "client/servers/net/records/server_object_wrapper.h"

namespace KestrowLib::Settings {

/// A button that the backend has put on the screen.
struct ButtonComponent : ServerObjectWrapper<ButtonComponent> {
    enum class ActionType : std::int32_t { DECISION_POINT, COMMAND, NATIVE, NONE, UNKNOWN };

    bool Visible = false;
    ActionType GameUIComponentActionType = ActionType::UNKNOWN;
    std::string CampaignDecisionPoint = "NONE";
    std::string CommandUID;
    engine::Table JsonHash;  ///< for the command, and how the button looks; see TitleConfig
    std::string ShortDescription;
    std::string GraphicPath;  ///< of a remote picture

    void UpdateObject(const ServerObject& source);
};
std::vector<engine::EnumValue> EnumNames(ButtonComponent::ActionType*);

/// The buttons that the backend gives to a part of the screen.
struct ButtonsConfiguration : ServerObjectWrapper<ButtonsConfiguration> {
    ServerObject Preferences;
    std::vector<ButtonComponent> Components;

    void UpdateObject(const ServerObject& source) {
        Preferences = source.GetObject("preferences");
        source.Read("components", Components);
    }
};

/// How such a button shows its title: "specialOffer.title" of its JSON.
struct TitleConfig : Kestrow::SDK::Serialization::Record<TitleConfig> {
    float Scale = 1;
    float PosX = 0, PosY = 0;
    std::string Color = "#FFFFFFFF", ShadowColor = "#000000FF";
    float ShadowOffsetX = 0, ShadowOffsetY = 0;

    static void Describe(ClassBuilder<TitleConfig>& type);
};

}  // namespace KestrowLib::Settings
