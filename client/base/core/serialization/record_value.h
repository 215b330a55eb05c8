#pragma once

#include "client/base/core/serialization/hashable_attributes.h"

namespace Kestrow::SDK::Serialization {

class IHashableField;

/// The member's value, of exactly its own type where tables have that: a number for an enumeration, a table for a
/// record. Throws for a type that tables can't carry.
engine::Value ReadMember(const engine::Member& member, const engine::Tracked& object);

/// The member when it is a typed field, else none.
const IHashableField* FindTypedField(const engine::Member& member, const engine::Tracked& object);

/// What ReadMember gave, as tables carry it: enumerations by their names, colours in hexadecimal, long integers as
/// text.
engine::Value ToWritten(const engine::Type& type, const engine::Value& value, CaseBehaviourType nameCase);

/// Converts the value to the member's type and stores it. When it doesn't fit this throws, and the member keeps what it
/// holds.
void WriteMember(const engine::Member& member, engine::Tracked& object, const engine::Value& value);

}  // namespace Kestrow::SDK::Serialization
