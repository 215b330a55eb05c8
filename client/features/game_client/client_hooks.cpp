// What the rest of the game has the game client show: gains, presents, free coins, the tools of administrators.

#include "client/base/core/neighbours/i_popups.h"
#include "client/features/game_client/game_client.h"
#include "client/features/game_client/gift.h"
#include "client/screens/legacy_ui/effects/move_particles.h"
#include "client/shell/scenes/current_scene.h"

namespace KestrowLib {

void GameClient::InitPools() {
    constexpr int AtFirst = 5, AtMost = 10;
    const std::pair<CurrencyType, const char*> bursts[] = {{CurrencyType::Exp, "Particles/ParticlesExperience"},
                                                           {CurrencyType::Coins, "Particles/ParticlesCoins"},
                                                           {CurrencyType::Credits, "Particles/ParticlesCredits"}};
    for (const auto& [currency, particles] : bursts)
        particlePools_[currency] =
            ParticlesManagerStatic::InitPool(particles, AtFirst, AtMost, PoolBehaviorType::Persistent);
}

void GameClient::OpenPopupCurrencyAdded(CurrencyType currency, std::int64_t) {
    if (!CurrentScene::Get()) return;
    PopupCurrencyAddedNotify();
    const auto pool = particlePools_.find(currency);
    if (pool != particlePools_.end()) ParticlesManagerStatic::Spawn(pool->second);
}

/// Only scenes of the older family have that popup.
void GameClient::OpenPopupFreeCoins() { IPopups::Current().Open({.popup = "PopupFreeCoins", .unique = true}); }

/// The last one; the others wait for the next time.
void GameClient::OnGiftsReceived(const std::vector<std::shared_ptr<Gift>>& pending) {
    const auto* const scene = CurrentScene::Get();
    if (!scene || scene->IsGame() || pending.empty()) return;
    if (pending.back()->Reason != Gift::ReasonType::GIVE_BINGOTOURNAMENT_WINNER) pending.back()->AcceptWithDialog();
}

}  // namespace KestrowLib
