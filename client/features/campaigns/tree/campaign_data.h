#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "client/servers/net/records/server_object_wrapper.h"
#include "engine/types/type_of.h"

// A campaign as the backend tells it.

namespace Kestrow::SDK::Campaign::Actors {

/// What a step of a campaign is: something that the game itself shows and answers, a page of the web, or a command that
/// needs no answer.
enum class ActionType : std::int32_t { NATIVE, HTML, COMMAND, UNDEFINED };
std::vector<engine::EnumValue> EnumNames(ActionType*);

/// What the player answered. ALL: whatever it was.
enum class ActionDecisionType : std::int32_t { ACCEPT, REJECT, ALL, UNDEFINED };
std::vector<engine::EnumValue> EnumNames(ActionDecisionType*);

struct ActionCommandData : KestrowLib::ServerObjectWrapper<ActionCommandData> {
    std::string id, name, version;
    void UpdateObject(const KestrowLib::ServerObject& source);
};

struct ActionTranslationData : KestrowLib::ServerObjectWrapper<ActionTranslationData> {
    std::string shortDescription, description, buttonAccept, buttonReject;
    void UpdateObject(const KestrowLib::ServerObject& source);
};

struct GraphicResourcesData : KestrowLib::ServerObjectWrapper<GraphicResourcesData> {
    std::int32_t id = 0;
    std::string name, path;  ///< the path without a slash at its end
    std::int32_t triggerTime = 0, duration = 0;
    bool animation = false;
    void UpdateObject(const KestrowLib::ServerObject& source);
};

/// What a step does. The engine goes by the first four; the rest is for screens that show more of it.
struct ActionData : KestrowLib::ServerObjectWrapper<ActionData> {
    std::int32_t id = 0;
    ActionType type = ActionType::NATIVE;
    ActionCommandData actionCommand;
    engine::Table content;  ///< the command's parameters

    std::string name, timeShow;
    std::int64_t repeatShow = 0, visibleTime = 0, timeAfterShow = 0;
    bool visible = false, archived = false;
    engine::Table multipliers;
    std::int32_t multiplierDuration = 0;
    GraphicResourcesData graphicResources;
    std::map<std::string, ActionTranslationData> translations;  ///< by language

    void UpdateObject(const KestrowLib::ServerObject& source);
};

/// One step, and those that follow it by the player's answer.
struct ActionDecisionData : KestrowLib::ServerObjectWrapper<ActionDecisionData> {
    std::int32_t idCampaign = 0, id = 0;
    std::int32_t idAction = 0;  ///< what it does
    std::string url;            ///< of its page, below the game's host
    std::map<ActionDecisionType, ActionDecisionData> ActionDecisions;
    void UpdateObject(const KestrowLib::ServerObject& source);
};

struct CampaignData : KestrowLib::ServerObjectWrapper<CampaignData> {
    ActionDecisionData tree;
    std::vector<ActionData> actions;

    /// None when there is no such action.
    const ActionData* GetActionDataById(std::int32_t id) const;
    void UpdateObject(const KestrowLib::ServerObject& source);
};

}  // namespace Kestrow::SDK::Campaign::Actors
