#pragma once

#include <string>
#include <vector>

#include "client/core/serialization/hashable.h"
#include "client/net/records/server_object_wrapper.h"

namespace KestrowLib::Settings {

/// The buttons that the backend gives to a part of the screen. What they mean is for those who show them.
struct ButtonsConfiguration : ServerObjectWrapper<ButtonsConfiguration> {
    ServerObject Preferences;
    std::vector<ServerObject> Components;

    void UpdateObject(const ServerObject& source) {
        Preferences = source.GetObject("preferences");
        const ServerArray components = source.GetCollection("components");
        Components.clear();
        for (std::size_t i = 0; i < components.Size(); ++i) Components.push_back(components.GetObject(i));
    }
};

/// How such a button shows its title.
struct TitleConfig : Kestrow::SDK::Serialization::Record<TitleConfig> {
    float Scale = 1;
    float PosX = 0, PosY = 0;
    std::string Color = "#FFFFFFFF", ShadowColor = "#000000FF";
    float ShadowOffsetX = 0, ShadowOffsetY = 0;

    static void Describe(ClassBuilder<TitleConfig>& type) {
        type.Field("scale", &TitleConfig::Scale)
            .Field("posx", &TitleConfig::PosX)
            .Field("posy", &TitleConfig::PosY)
            .Field("color", &TitleConfig::Color)
            .Field("shadowcolor", &TitleConfig::ShadowColor)
            .Field("shadowoffsetx", &TitleConfig::ShadowOffsetX)
            .Field("shadowoffsety", &TitleConfig::ShadowOffsetY);
    }
};

}  // namespace KestrowLib::Settings
