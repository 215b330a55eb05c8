#pragma once

#include <cstdint>
#include <vector>

#include "client/servers/settings/settings_group.h"

namespace TandrelRudivirod::Domain {

using Kestrow::SDK::Serialization::Record;
using KestrowLib::BaseSettingsChangedEvent;
using KestrowLib::SettingsGroup;

/// A pawn as a match numbers it: the seat that owns it, and which of the seat's pawns.
struct PawnIdHash : Record<PawnIdHash> {
    std::int32_t Zone = -1, UId = -1;

    static void Describe(ClassBuilder<PawnIdHash>& type);
};

/// A square: the zone of the board, and its place there.
struct SquareIdHash : Record<SquareIdHash> {
    std::int32_t Zone = -1, Position = -1;

    static void Describe(ClassBuilder<SquareIdHash>& type);
};

struct PawnStateHash : Record<PawnStateHash> {
    PawnIdHash PawnId;
    SquareIdHash Square;

    static void Describe(ClassBuilder<PawnStateHash>& type);
};

/// The tutorial speaks when all these pawns stand where it says; always when there are none.
struct GameMovementHash : Record<GameMovementHash> {
    std::vector<PawnStateHash> PawnState;

    static void Describe(ClassBuilder<GameMovementHash>& type);
};

struct TandrelRudivirodGameTutorialSettingsChangedEvent
    : BaseSettingsChangedEvent<class TandrelRudivirodGameTutorialSettings> {
    using BaseSettingsChangedEvent::BaseSettingsChangedEvent;
};

class TandrelRudivirodGameTutorialSettings
    : public SettingsGroup<TandrelRudivirodGameTutorialSettings, TandrelRudivirodGameTutorialSettingsChangedEvent> {
public:
    std::vector<GameMovementHash> MovementSteps;  ///< tried in this order

    static void Describe(ClassBuilder<TandrelRudivirodGameTutorialSettings>& type);
};

}  // namespace TandrelRudivirod::Domain
