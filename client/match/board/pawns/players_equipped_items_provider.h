#pragma once

#include <map>
#include <string>

#include "client/base/core/ioc/service.h"
#include "client/match/model/service/match_memory.h"

namespace TandrelRudivirod::Domain::Providers {

/// The addresses of the pictures that the players' pawns and dice wear, by zone. Filled when a match begins, empty
/// again in the lobby.
class IPlayersEquippedItemsProvider : public KestrowLib::IOC::IService {
public:
    virtual void AddOrUpdatePawn(int zone, const std::string& pawnUrl) = 0;
    virtual void AddOrUpdateDice(int zone, const std::string& diceUrl) = 0;
    /// Empty for a player who wears nothing special.
    virtual std::string GetPawnUrlForPlayer(int zone) const = 0;
    virtual std::string GetDiceUrlForPlayer(int zone) const = 0;
    virtual void Clear() = 0;
};

class PlayersEquippedItemsProvider : public IPlayersEquippedItemsProvider, private MatchMemory {
public:
    void AddOrUpdatePawn(int zone, const std::string& pawnUrl) override { pawns_[zone] = pawnUrl; }
    void AddOrUpdateDice(int zone, const std::string& diceUrl) override { dice_[zone] = diceUrl; }
    std::string GetPawnUrlForPlayer(int zone) const override { return Find(pawns_, zone); }
    std::string GetDiceUrlForPlayer(int zone) const override { return Find(dice_, zone); }
    void Clear() override {
        pawns_.clear();
        dice_.clear();
    }

private:
    using Urls = std::map<int, std::string>;
    static std::string Find(const Urls& urls, int zone) {
        const auto found = urls.find(zone);
        return found == urls.end() ? "" : found->second;
    }

    void Forget() override { Clear(); }

    Urls pawns_, dice_;
};

}  // namespace TandrelRudivirod::Domain::Providers
