/*
 * Holds the configuration of the match in the signal that announces it, and derives the yes-or-no
 * questions about it from the one virtual getter.
 */
#pragma once

#include "client/match/model/providers/match_provider.h"
#include "client/match/model/providers/signals.h"

namespace TandrelRudivirod::Domain::Providers {

class IConfigProvider : public IMatchProvider {
public:
    /// None before the first.
    virtual std::shared_ptr<const Models::GameConfig> Config() const = 0;
    /// False before the first.
    bool IsReRollEnabled() const {
        // The local pointer keeps the record alive for both tests and asks the getter only once.
        const auto config = Config();
        return config && config->ReRollEnabled;
    }
    bool IsInPairs() const {
        const auto config = Config();
        return config && config->Pairs;
    }

    virtual void OnConfigReceived(std::shared_ptr<const Models::GameConfig> config) = 0;
};

class ConfigProvider : public MatchProvider<IConfigProvider, Signals::RoomVars::ConfigChangeSignal> {
public:
    std::shared_ptr<const Models::GameConfig> Config() const override { return signal_.Config; }
    // Stored before it is published, so a listener that calls Config during the announcement gets
    // the new one.
    void OnConfigReceived(std::shared_ptr<const Models::GameConfig> config) override {
        signal_.Config = std::move(config);
        Publish();
    }
};

}  // namespace TandrelRudivirod::Domain::Providers
