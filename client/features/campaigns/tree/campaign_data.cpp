#include "client/features/campaigns/tree/campaign_data.h"

#include <algorithm>

namespace Kestrow::SDK::Campaign::Actors {
namespace {

using KestrowLib::ServerObject;

/// What the backend says nothing of is 0; -1 is its way to say that there is none.
std::int32_t GetNumber(const ServerObject& source, const char* key) {
    return source.ContainsKey(key) ? source.GetInt(key, -1) : 0;
}
std::int64_t GetTime(const ServerObject& source, const char* key) {
    return source.ContainsKey(key) ? source.GetLong(key, -1) : 0;
}

}  // namespace

std::vector<engine::EnumValue> EnumNames(ActionType*) {
    return {{"NATIVE", 0}, {"HTML", 1}, {"COMMAND", 2}, {"UNDEFINED", 3}};
}
std::vector<engine::EnumValue> EnumNames(ActionDecisionType*) {
    return {{"ACCEPT", 0}, {"REJECT", 1}, {"ALL", 2}, {"UNDEFINED", 3}};
}

void ActionCommandData::UpdateObject(const ServerObject& source) {
    id = source.GetString("id");
    name = source.GetString("name");
    version = source.GetString("version");
}

void ActionTranslationData::UpdateObject(const ServerObject& source) {
    shortDescription = source.GetString("shortDescription");
    description = source.GetString("description");
    buttonAccept = source.GetString("buttonAccept");
    buttonReject = source.GetString("ButtonReject");  // so the backend spells it
}

void GraphicResourcesData::UpdateObject(const ServerObject& source) {
    id = GetNumber(source, "id");
    name = source.GetString("name");
    path = source.GetString("path");
    if (path.ends_with('/')) path.pop_back();
    triggerTime = GetNumber(source, "triggerTime");
    duration = GetNumber(source, "duration");
    animation = source.GetBool("animation", false);
}

void ActionData::UpdateObject(const ServerObject& source) {
    id = GetNumber(source, "id");
    type = source.ContainsKey("type") ? source.GetEnum("type", ActionType::UNDEFINED) : ActionType::NATIVE;
    source.Read("actionCommand", actionCommand);
    content = source.GetHash("content");
    name = source.GetString("name");
    timeShow = source.GetString("timeShow");
    repeatShow = GetTime(source, "repeatShow");
    visibleTime = GetTime(source, "visibleTime");
    timeAfterShow = GetTime(source, "timeAfterShow");
    visible = source.GetBool("visible", false);
    archived = source.GetBool("archived", false);
    multipliers = source.GetHash("multipliers");
    multiplierDuration = GetNumber(source, "multiplierDuration");
    source.Read("graphicResources", graphicResources);
    translations.clear();
    const ServerObject texts = source.GetObject("translations");
    for (const auto& [language, text] : source.GetHash("translations")) texts.Read(language, translations[language]);
}

void ActionDecisionData::UpdateObject(const ServerObject& source) {
    idCampaign = GetNumber(source, "idCampaign");
    id = GetNumber(source, "id");
    idAction = GetNumber(source, "idAction");
    url = source.GetString("url");
    ActionDecisions.clear();
    for (const engine::EnumValue& answer : EnumNames(static_cast<ActionDecisionType*>(nullptr)))
        if (const ServerObject next = source.GetObject(answer.name))
            ActionDecisions[ActionDecisionType(answer.number)].Refresh(next);
}

const ActionData* CampaignData::GetActionDataById(std::int32_t id) const {
    const auto found = std::ranges::find(actions, id, &ActionData::id);
    return found == actions.end() ? nullptr : &*found;
}

void CampaignData::UpdateObject(const ServerObject& source) {
    source.Read("tree", tree);
    source.Read("actions", actions);
}

}  // namespace Kestrow::SDK::Campaign::Actors
