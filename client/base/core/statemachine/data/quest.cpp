/*
 * Names the fields of the quest assets and loads a quest by its path below QUEST_FOLDER. What the
 * inputs and the blacklist flag lead to is left to the users of the quest.
 */
#include "client/base/core/statemachine/data/quest.h"

#include "client/base/util/text/path_utils.h"

namespace KestrowLib::States {

void DataDrivenStateAtom::Describe(ClassBuilder<DataDrivenStateAtom>& type) {
    type.Field("uniqueId", &DataDrivenStateAtom::uniqueId);
}

void DataDrivenStateAtomAsset::Describe(engine::ClassBuilder<DataDrivenStateAtomAsset>& type) {
    type.Base<DataAsset>().Field("Atom", &DataDrivenStateAtomAsset::atom_);
}

void Quest::Describe(engine::ClassBuilder<Quest>& type) {
    type.Base<DataAsset>().Field("Inputs", &Quest::inputs_).Field("Blacklist", &Quest::blacklist_);
}

std::shared_ptr<Quest> Quest::LoadQuest(const std::string& path) {
    // Comes before the path is looked at, so callers have to expect null even for a quest that
    // exists.
    if (!engine::Application::IsPlaying()) return nullptr;
    return LoadAsset(Utils::CombinePaths({QUEST_FOLDER, path}));
}

}  // namespace KestrowLib::States
