/*
 * Fetches the lobby's modes and rooms from the backend and tells the serializer which keys fill
 * which members. GetModes and GetRooms both hand path and parameters to Ask, which sends the call,
 * waits for a limited time and returns the answer as a raw table or throws. Turning its entries
 * into records is left to the caller. Room keeps picture and mode as the strings that came and
 * translates them at each call.
 */
#include "client/features/lobby/modes_and_rooms.h"

#include <optional>

#include "client/base/util/text/path_utils.h"
#include "client/servers/net/rest/backend.h"
#include "client/servers/net/rest/loading_cover.h"
#include "engine/tasks/patience.h"

namespace TandrelRudivirod::Application::ServerRequests::RESTApi {
namespace {

/// In seconds. A backend that says nothing would keep the screen covered for a minute.
constexpr float LongestSilence = 10;

/// Each call has its own answer, however many are under way.
engine::Task<engine::Table> Ask(std::string path, engine::Table parameters, bool isAwaited = true) {
    // Lives as long as the coroutine, so the cover goes with the answer and with the exception
    // alike. It stays empty when nobody waits.
    std::optional<KestrowLib::LoadingCover> cover;
    if (isAwaited) cover.emplace();
    const auto call =
        KestrowLib::Backend::Get<engine::Table>(path, parameters, KestrowLib::BackendWebService::McTandrelRudivirod);
    // False means that ten seconds went by without an end of the call. Callers must expect the
    // exception thrown then.
    const bool isAnswered = co_await engine::EndsWithin(LongestSilence, call);
    if (!isAnswered) throw engine::EngineException("No answer to " + path);
    co_return call.Result();
}

}  // namespace

namespace Modes {

void Mode::Describe(ClassBuilder<Mode>& type) {
    type.With(CaseBehaviourAttribute(CaseBehaviourType::None))
        .Field("name", &Mode::ModeName)
        .Field("playerAmount", &Mode::PlayerAmount)
        .Field("pairs", &Mode::Pairs);
}

engine::Task<engine::Table> ModesRequests::GetModes(bool isAwaited, engine::Table parameters) {
    return Ask(MODES_REQUEST, std::move(parameters), isAwaited);
}

}  // namespace Modes

namespace Rooms {

void LabelSlots::Describe(ClassBuilder<LabelSlots>& type) {
    type.With(CaseBehaviourAttribute(CaseBehaviourType::None))
        .Field("labelSlot1", &LabelSlots::LabelSlot01)
        .Field("labelSlot2", &LabelSlots::LabelSlot02)
        .Field("labelSlot3", &LabelSlots::LabelSlot03)
        .Field("labelSlot4", &LabelSlots::LabelSlot04);
}

void Room::Describe(ClassBuilder<Room>& type) {
    type.With(CaseBehaviourAttribute(CaseBehaviourType::None))
        .Field("uniqueId", &Room::UniqueId)
        .Field("token", &Room::Token)
        .Field("specialEvent", &Room::SpecialEvent)
        .Field("graphicResourcesUrl", &Room::graphicResourcesUrl_)
        .Field("commonGraphicResources", &Room::CommonGraphicResources)
        .Field("price", &Room::Price)
        .Field("locked", &Room::Locked)
        .Field("level", &Room::Level)
        .Field("mode", &Room::mode_);
}

std::string Room::GraphicResources() const { return KestrowLib::Utils::CleanResourcePath(graphicResourcesUrl_); }

// Compares exactly, including case: "PAIRS" gives PAIRS, while "pairs", an empty string or a mode
// added later gives UNKNOWN.
Room::GameMode Room::Mode() const {
    constexpr std::pair<const char*, GameMode> modes[] = {
        {"TWO", GameMode::TWO}, {"FOUR", GameMode::FOUR}, {"PAIRS", GameMode::PAIRS}};
    for (const auto& [name, mode] : modes)
        if (mode_ == name) return mode;
    return GameMode::UNKNOWN;
}

engine::Task<engine::Table> RoomsRequests::GetRooms(bool rookie, engine::Table parameters) {
    // Sent as a word, not as a boolean value.
    parameters.Set("rookie", rookie ? "true" : "false");
    return Ask(ROOMS_REQUEST, std::move(parameters));
}

}  // namespace Rooms
}  // namespace TandrelRudivirod::Application::ServerRequests::RESTApi
