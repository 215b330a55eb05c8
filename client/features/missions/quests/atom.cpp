#include "client/features/missions/quests/atom.h"

#include <algorithm>

#include "client/base/core/extensions/time_utils.h"

namespace KestrowLib::Quests {

void QAtom::Describe(ClassBuilder<QAtom>& type) {
    type.With(CaseBehaviourAttribute(CaseBehaviourType::None))
        .Field("uuid", &QAtom::Uuid)
        .Field("uid", &QAtom::Uid)
        .Field("metas", &QAtom::Metas)
        .Field("timestamp", &QAtom::Timestamp)
        .Field("signature", &QAtom::Signature);
}

QAtom QAtom::Create(std::string uuid, std::string uid, std::map<std::string, std::string> metas, std::int64_t timestamp,
                    std::string signature) {
    QAtom atom;
    atom.Uuid = std::move(uuid);
    atom.Uid = std::move(uid);
    atom.Metas = std::move(metas);
    atom.Timestamp = timestamp < 0 ? TimeUtils::CurrentAdjustedServerTimeMillis() : timestamp;
    atom.Signature = std::move(signature);
    return atom;
}

QAtom QAtom::Create(const engine::Table& hash) {
    QAtom atom = CreateOrNull<QAtom>(hash, true);
    if (atom.Timestamp < 1) atom.Timestamp = TimeUtils::CurrentAdjustedServerTimeMillis();
    return atom;
}

std::vector<QAtom> QAtom::CreateMultiple(const engine::ValueList& hashes) {
    std::vector<QAtom> atoms;
    for (const engine::Value& hash : hashes)
        if (const auto* table = hash.If<engine::Table>()) atoms.push_back(Create(*table));
    return atoms;
}

bool QAtom::Contains(const QAtom& pattern) const {
    const auto hasMeta = [this](const auto& wanted) {
        const auto own = Metas.find(wanted.first);
        return own != Metas.end() && own->second == wanted.second;
    };
    return Uid == pattern.Uid && std::ranges::all_of(pattern.Metas, hasMeta);
}

bool QAtom::IsContainedIn(const std::vector<QAtom>& patterns) const {
    return std::ranges::any_of(patterns, [this](const QAtom& pattern) { return Contains(pattern); });
}

}  // namespace KestrowLib::Quests
