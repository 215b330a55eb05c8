#pragma once

#include "client/servers/net/records/server_object.h"

namespace KestrowLib {

/// Base of the records that the servers send. A record reads its fields once, when it is refreshed:
///
///   struct Wallet : ServerObjectWrapper<Wallet> {
///       std::int64_t Coins = 0;
///       std::vector<Item> Items;
///
///       void UpdateObject(const ServerObject& source) {
///           Coins = source.GetLong("coins", 0);
///           source.Read("items", Items);
///       }
///   };
///
///   const auto wallet = Wallet::CreateOrEmpty(answer);
///
/// It doesn't keep the source; one that needs it later has a ServerObject among its fields. A record that views of the
/// older screens are bound to names its data provider second: every refresh then marks it dirty.
template <class Self, class... Parents>
struct ServerObjectWrapper : Parents... {
    /// Without a source every field gets its default.
    Self& Refresh(const ServerObject& source = {}) {
        Self& self = static_cast<Self&>(*this);
        if constexpr (requires { self.SetDirty(true); }) self.SetDirty(true);
        self.UpdateObject(source);
        return self;
    }

    static Self CreateOrEmpty(const ServerObject& source) {
        Self record;
        record.Refresh(source);
        return record;
    }
    /// None without a source.
    static std::shared_ptr<Self> CreateOrNull(const ServerObject& source) {
        if (!source) return nullptr;
        auto record = std::make_shared<Self>();
        record->Refresh(source);
        return record;
    }
    static std::vector<Self> CreateFromArray(const ServerArray& source) {
        std::vector<Self> records;
        source.Read(records);
        return records;
    }
};

}  // namespace KestrowLib
