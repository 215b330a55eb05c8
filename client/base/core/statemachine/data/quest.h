#pragma once

#include "client/base/core/serialization/hashable.h"
#include "client/base/util/engine/scrtiptable_asset.h"

namespace KestrowLib::States {

/// Names something that can happen, for quests.
struct DataDrivenStateAtom : Kestrow::SDK::Serialization::Record<DataDrivenStateAtom> {
    std::string uniqueId;

    static void Describe(ClassBuilder<DataDrivenStateAtom>& type);
    bool operator==(const DataDrivenStateAtom& other) const {
        return typeid(*this) == typeid(other) && uniqueId == other.uniqueId;
    }
};

class DataDrivenStateAtomAsset : public ScrtiptableAsset<DataDrivenStateAtomAsset> {
public:
    static void Describe(engine::ClassBuilder<DataDrivenStateAtomAsset>& type);
    const DataDrivenStateAtom& Atom() const { return atom_; }

private:
    DataDrivenStateAtom atom_;
};

/// The atoms that count for a quest, or those that don't.
class Quest : public ScrtiptableAsset<Quest> {
public:
    static constexpr char QUEST_FOLDER[] = "Quests";

    static void Describe(engine::ClassBuilder<Quest>& type);
    /// From that folder. None when there is no such quest, and outside the game.
    static std::shared_ptr<Quest> LoadQuest(const std::string& path);

    const std::vector<std::shared_ptr<DataDrivenStateAtomAsset>>& Inputs() const { return inputs_; }
    bool Blacklist() const { return blacklist_; }

private:
    std::vector<std::shared_ptr<DataDrivenStateAtomAsset>> inputs_;
    bool blacklist_ = false;
};

}  // namespace KestrowLib::States
