#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "client/match/model/providers/match_provider.h"
#include "engine/net/game_server_object.h"

namespace TandrelRudivirod::Domain::GameFramework {

/// The server tells the state of a match in variables. This hands each of them to its provider, which announces it,
/// changed or not. One that can't be read is logged, and the provider keeps what it had.
class MatchVariables : public virtual engine::Tracked {
public:
    /// Takes the variables that the server changed, in its order. Several changes may have come at once: each is
    /// announced.
    void Update(const engine::GameServerObject& changes);
    /// All of them, in the order in which the server set them first.
    void UpdateVars();
    /// The names of the last refresh, whether they mean something or not.
    const std::vector<std::string>& ChangedVars() const { return changedVars_; }
    /// At the end of a match. What comes afterwards reaches the providers all the same.
    virtual void DisposeProviders() = 0;

protected:
    using Value = engine::GameServerValue;

    virtual const engine::GameServerObject& Variables() const = 0;
    /// Nothing for a name that means nothing.
    virtual void RefreshVars(std::string_view name, const Value& value) = 0;

    /// The entry of the first word that the name contains, or none. The entries are pairs of a word and a handler.
    template <class Entries>
    static auto FindHandler(const Entries& entries, std::string_view name) -> decltype(std::begin(entries)->second) {
        for (const auto& [word, handler] : entries) {
            if (name.find(word) != std::string_view::npos) return handler;
        }
        return nullptr;
    }
    /// A new record each time, so that others may keep the last one. A missing object gives one with its defaults.
    template <class Record>
    static std::shared_ptr<Record> ReadRecord(const Value& value) {
        auto record = std::make_shared<Record>();
        const auto* object = value.If<engine::GameServerObject>();
        record->Refresh(object ? *object : engine::GameServerObject(nullptr));
        return record;
    }
    template <class Provider>
    static void Dispose(const KestrowLib::IOC::ServiceBridge<Provider>& provider) {
        if (provider.HasService()) provider->Dispose();
    }

private:
    std::vector<std::string> changedVars_;
};

}  // namespace TandrelRudivirod::Domain::GameFramework
