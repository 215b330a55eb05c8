/*
 * Turns the backend's data for screen buttons into fields. UpdateObject reads a button from its
 * server object, with EnumNames giving the texts for its action type, while TitleConfig is
 * described for the table in JsonHash.
 */
#include "client/servers/settings/records/buttons_configuration.h"

#include "client/base/util/collections/enum_extensions.h"
#include "client/base/util/json/json_extensions.h"

namespace KestrowLib::Settings {

// The numbers must follow the order of ActionType. The parameter has no name and is never read: it
// only selects the overload.
std::vector<engine::EnumValue> EnumNames(ButtonComponent::ActionType*) {
    return {{"DECISION_POINT", 0}, {"COMMAND", 1}, {"NATIVE", 2}, {"NONE", 3}, {"UNKNOWN", 4}};
}

void ButtonComponent::UpdateObject(const ServerObject& source) {
    using namespace Kestrow::SDK::Extensions;
    Visible = source.GetBool("visible", false);
    GameUIComponentActionType =
        EnumExtensions::ToEnumDefault(source.GetString("gameUIComponentActionType"), ActionType::UNKNOWN);
    CampaignDecisionPoint = source.GetString("campaignDecisionPoint.value", "NONE");
    CommandUID = source.GetString("command");
    // Text that gives no table leaves an empty one, so nothing stays from an earlier update.
    JsonHash = JSONExtensions::FromJSONString(source.GetString("content")).value_or(engine::Table());
    ShortDescription = source.GetString("translated.shortDescription");
    GraphicPath = source.GetString("graphicResources.path");
    // Drops one slash only: "a/b//" becomes "a/b/".
    if (GraphicPath.ends_with('/')) GraphicPath.pop_back();
}

void TitleConfig::Describe(ClassBuilder<TitleConfig>& type) {
    type.Field("scale", &TitleConfig::Scale)
        .Field("posx", &TitleConfig::PosX)
        .Field("posy", &TitleConfig::PosY)
        .Field("color", &TitleConfig::Color)
        .Field("shadowcolor", &TitleConfig::ShadowColor)
        .Field("shadowoffsetx", &TitleConfig::ShadowOffsetX)
        .Field("shadowoffsety", &TitleConfig::ShadowOffsetY);
}

}  // namespace KestrowLib::Settings
