#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "client/base/core/serialization/hashable_attributes.h"
#include "engine/types/type_of.h"

namespace Kestrow::SDK::Serialization {

struct RecordField;

/// What all records have in common: their described members go into tables and come out of them. Make one from Record:
///
///   struct VibrationSettings : Record<VibrationSettings> {
///       bool enabled = true;
///
///       static void Describe(ClassBuilder<VibrationSettings>& type) {
///           type.With(NameAttribute("vibration")).Field("enabled", &VibrationSettings::enabled);
///       }
///   };
///
/// Each member stands under its name; one that is missing from a table gets the value that it has in a new record, and
/// one that has this value is not written. See hashable_attributes.h for other defaults and keys. A key with dots names
/// tables inside one another.
class Hashable : public virtual engine::Tracked {
public:
    // The words of a description, so that records in any namespace can use them as they are.
    template <class T>
    using ClassBuilder = engine::ClassBuilder<T>;
    using NameAttribute = Serialization::NameAttribute;
    using CaseBehaviourAttribute = Serialization::CaseBehaviourAttribute;
    using CaseBehaviourType = Serialization::CaseBehaviourType;
    using HashableField = Serialization::HashableField;
    using SecretAttribute = Serialization::SecretAttribute;

    /// A table with the changed members, or with all of them; empty texts and tables are left out in any case.
    /// A record with a name writes a table that holds its data under the name, unless only the data is wanted.
    virtual engine::Table ToHash(bool dataOnly = false, bool withDefaults = false) const;
    /// The other way round. Sets every member: one that the table doesn't have to its default, one whose value doesn't
    /// fit not at all, which is logged.
    virtual void FromHash(const engine::Table& hash, bool dataOnly = false);
    void ResetDefaults();

    /// A new record, filled from the table; an empty table gives the defaults.
    template <class T>
    static T CreateOrNull(const engine::Table& hash, bool dataOnly = false) {
        T record;
        record.FromHash(hash, dataOnly);
        return record;
    }
    /// For a class that is known by its description only; none when that is no record.
    static std::shared_ptr<Hashable> CreateOrNull(const engine::Type& recordClass, const engine::Table& hash,
                                                  bool dataOnly = false);
    /// A record for each entry. Throws an engine::InvalidCastException when one is no table.
    template <class T>
    static std::map<std::string, T> CreateFromDictionary(const engine::Table& hash, bool dataOnly = false) {
        std::map<std::string, T> records;
        for (const auto& [key, value] : hash) records[key].FromHash(ToTable(value), dataOnly);
        return records;
    }

    /// Its own name when it was given one, else that of its class.
    virtual std::string Name() const;
    void SetName(std::string name) { name_ = std::move(name); }

    virtual const engine::Type& GetRecordType() const = 0;
    CaseBehaviourType CaseBehaviour() const;
    const std::vector<RecordField>& GetFields() const;
    /// All members with their values, a line for each; secrets are hidden.
    std::string GetDump() const;

protected:
    /// Called before the members are written.
    virtual void PreHash() const {}
    /// May change the finished table. Called even when the writing failed; the error goes on to the caller after it.
    virtual engine::Table PostHash(bool /*dataOnly*/, engine::Table data) const { return data; }

private:
    static engine::Table ToTable(const engine::Value& value);

    void WriteFields(engine::Table& data, bool withDefaults) const;
    engine::Value GetValue(const RecordField& field) const;
    engine::Value GetWritten(const RecordField& field, const engine::Value& value) const;
    void SetValue(const RecordField& field, const engine::Value& value);

    std::string name_;
};

/// The base of a record class: `struct Wallet : Record<Wallet>`. A record that extends another one names it second, and
/// in its description: `struct GoldWallet : Record<GoldWallet, Wallet>`, `type.Base<Wallet>()`.
template <class Self, class Parent = Hashable>
class Record : public Parent {
public:
    const engine::Type& GetRecordType() const override { return engine::TypeOf<Self>(); }
};

}  // namespace Kestrow::SDK::Serialization
