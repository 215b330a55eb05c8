#pragma once

#include <map>
#include <string>

#include "client/base/core/serialization/hashable.h"

namespace KestrowLib {

/// Records by name, as a member of a settings group: the themes, the room bundles. Any key of its table is a record.
template <std::derived_from<Kestrow::SDK::Serialization::Hashable> T>
class StringKeyHashable : public Kestrow::SDK::Serialization::Record<StringKeyHashable<T>> {
public:
    static void Describe(engine::ClassBuilder<StringKeyHashable>&) {}

    bool ContainsKey(const std::string& name) const { return internalHash_.contains(name); }
    T Get(const std::string& name, T defaultValue = {}) const {
        const auto found = internalHash_.find(name);
        return found == internalHash_.end() ? defaultValue : found->second;
    }

    void FromHash(const engine::Table& hash, bool dataOnly = false) override {
        const std::string name = dataOnly ? "" : this->Name();
        internalHash_.clear();
        if (name.empty()) return Read(hash);
        if (const auto* named = hash[name].template If<engine::Table>()) Read(*named);
    }

    engine::Table ToHash(bool dataOnly = false, bool /*withDefaults*/ = false) const override {
        engine::Table data;
        for (const auto& [key, record] : internalHash_) data.Set(key, record.ToHash(true));
        const std::string name = dataOnly ? "" : this->Name();
        return name.empty() ? data : engine::Table{{name, std::move(data)}};
    }

private:
    void Read(const engine::Table& hash) {
        for (const auto& [key, value] : hash) {
            const auto* table = value.template If<engine::Table>();
            T& record = internalHash_[key];
            record.FromHash(table ? *table : engine::Table());
            record.SetName(key);
        }
    }

    std::map<std::string, T> internalHash_;
};

}  // namespace KestrowLib
