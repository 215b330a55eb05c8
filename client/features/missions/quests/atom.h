#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "client/base/core/serialization/hashable.h"

namespace KestrowLib::Quests {

using Kestrow::SDK::Serialization::Record;

/// A small fact: a pawn was captured, the player has watched a video. Quests are made of them.
struct QAtom : Record<QAtom> {
    std::string Uuid;                          ///< of what happened; several atoms of it may share it
    std::string Uid;                           ///< the kind
    std::map<std::string, std::string> Metas;  ///< more about it, such as the mode of the match
    std::int64_t Timestamp = 0;                ///< milliseconds on the server's clock
    std::string Signature;                     ///< for the server alone

    /// Without a time it happens now.
    static QAtom Create(std::string uuid, std::string uid, std::map<std::string, std::string> metas = {},
                        std::int64_t timestamp = -1, std::string signature = "");
    static QAtom Create(const engine::Table& hash);
    static std::vector<QAtom> CreateMultiple(const engine::ValueList& hashes);

    /// The atom is of the pattern's kind, and has at least the pattern's metas.
    bool Contains(const QAtom& pattern) const;
    bool IsContainedIn(const std::vector<QAtom>& patterns) const;
    /// Both have the same kind and metas, whenever they happened.
    bool Equals(const QAtom& other) const { return Uid == other.Uid && Metas == other.Metas; }
    /// Told once more: the server can't know what was heard before a line broke.
    bool IsSame(const QAtom& other) const { return !Uuid.empty() && Uuid == other.Uuid && Equals(other); }

    static void Describe(ClassBuilder<QAtom>& type);
};

/// The kinds that screens raise, as the backend's quests name them. Those of the tutorial are "tutorial." and the name
/// of their AtomTypes in small letters.
namespace QAtomInventory {
inline constexpr const char* InstantChatOpens = "chat.instantchatopens";
inline constexpr const char* CloseExtraBonus = "rewards.closeextrabonus";
inline constexpr const char* Tutorial = "tutorial.";
}  // namespace QAtomInventory

}  // namespace KestrowLib::Quests
