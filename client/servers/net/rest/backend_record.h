#pragma once

#include "client/base/core/serialization/hashable.h"

namespace KestrowLib {

/// The table with each key as the record writes it, wherever only the case differs.
engine::Table WithKeysOf(const Kestrow::SDK::Serialization::Hashable& record, const engine::Table& data);
/// Whether there is something under each of the record's keys.
bool HasAllKeysOf(const Kestrow::SDK::Serialization::Hashable& record, const engine::Table& data);
/// Empties the record's pointers to whatever isn't in the table.
void DropMissing(Kestrow::SDK::Serialization::Hashable& record, const engine::Table& data);

/// A record that the backend sends. Its keys are written as the backend does, "storeGraphic", and found in any case; a
/// std::shared_ptr to a record is empty when there is none:
///   struct Collection : BackendRecord<Collection> {
///       std::string Uid;
///       static void Describe(ClassBuilder<Collection>& type) { BackendKeys(type).Field("uid", &Collection::Uid); }
///   };
template <class Self>
struct BackendRecord : Kestrow::SDK::Serialization::Record<Self> {
    void FromHash(const engine::Table& data, bool dataOnly = false) override {
        const engine::Table known = WithKeysOf(*this, data);
        Kestrow::SDK::Serialization::Hashable::FromHash(known, dataOnly);
        DropMissing(*this, known);
    }

protected:
    static engine::ClassBuilder<Self>& BackendKeys(engine::ClassBuilder<Self>& type) {
        using namespace Kestrow::SDK::Serialization;
        return type.With(CaseBehaviourAttribute(CaseBehaviourType::None));
    }
};

}  // namespace KestrowLib
