#pragma once

#include <array>
#include <optional>

#include "client/base/core/behaviour/actor.h"
#include "client/base/core/ioc/service_bridge.h"
#include "client/features/buying/counters/currency_queue.h"
#include "client/features/buying/counters/currency_signals.h"
#include "client/features/lobby/lobby_signals.h"
#include "client/screens/fx/effects/particle_tweener.h"
#include "client/screens/fx/sound/sound_manager.h"
#include "client/screens/legacy_ui/texts/rich_text_widget.h"
#include "client/screens/views/generic_popup.h"
#include "client/screens/views/kit/button.h"
#include "client/servers/net/users/player_follower.h"
#include "client/shell/neighbours/i_lobby_mode.h"
#include "engine/render/raised.h"

namespace TandrelRudivirod::Presentation::Ui::Currencies {

/// Keeps the counters of the lobby in step with what the player owns: coins, credits, pet experience, and experience
/// within the level. What is gained flies to its counter, which counts when it arrives; what is spent is gone at once.
///
/// After a level-up or a purchase the gain waits until the player has read the popup, however that closes, and five
/// seconds where there is none. Any other gain waits only as long as somebody holds a MutedNotifications. In the end
/// each counter shows what the server says.
class CurrencyUpdater : public Kestrow::SDK::Behaviour::Actor, public KestrowLib::PlayerFollower {
public:
    using CurrencyType = KestrowLib::CurrencyType;

    static void Describe(engine::ClassBuilder<CurrencyUpdater>& type);

    /// The amounts that the counters have accounted for, gains on their way included.
    std::int64_t LastAmount(CurrencyType currency) const;
    void SetLastAmount(CurrencyType currency, std::int64_t amount);

    void UpdateWithoutAnimation();
    void UpdateWithAnimation();
    /// Particles, whose arrival moves the counter. Without particles it counts at once.
    void EmitParticles(CurrencyType currency);

    /// All of them with what flies there, see CountersInFront.
    std::vector<engine::Lift> LiftCounters(const std::string& sortingLayer, std::int32_t sortingOrder) const;

    /// At the packs of this currency.
    void OpenShopScene(CurrencyType currency = CurrencyType::Coins);

protected:
    void OnStart() override;
    void OnDie() override;
    void OnPlayerChanged(const KestrowLib::UserVariables& balances, bool animate) override;

private:
    struct Counter {
        CurrencyType currency{};
        engine::Ref<KestrowLib::RichTextWidgets::TextNumberAnimated> text{};
        engine::Ref<Kestrow::SDK::VFX::Particles::ParticleTweener> tweener{};
        std::int64_t lastAmount = 0;
        std::int64_t lastGain = 0;   ///< the last one that flew with a new balance
        bool isProvisional = false;  ///< shows what the server hasn't confirmed
    };
    Counter* Find(CurrencyType currency);
    CurrencyType CounterOn(const Kestrow::SDK::UI::Button& button) const;
    const Counter* Find(CurrencyType currency) const { return const_cast<CurrencyUpdater*>(this)->Find(currency); }
    void ListenToParticles(Counter& counter);
    static const KestrowLib::UserVariables* Balances();
    static std::int64_t BalanceOf(CurrencyType currency);
    /// What its text says for an amount: experience counts from the beginning of the level.
    static std::int64_t Shown(CurrencyType currency, std::int64_t amount);
    static bool InvalidVars();
    /// To the present balance: at once, or counting.
    static void Show(Counter& counter, bool force);
    void Update(Counter& counter);

    void OnLevelUp(const engine::GameServerObject& levelUp);
    void OnPayment(const engine::GameServerObject& news);
    /// The new balance came long before the news.
    bool IsShownAlready(const KestrowLib::Model::Store::CurrencyPack& pack);
    void Hold();
    void OnUnMuted() {
        if (isHeld_) Release(CurrencyType::None);
    }
    engine::Task<> ReleaseInTime(int hold);
    bool IsPopupOpen() const;
    static bool AreHeldByOthers();
    void OnConfirmed(const Kestrow::SDK::Views::ViewConfirmSignal& signal) {
        Release(CurrencyType(signal.CurrencyType));
    }
    void Release(CurrencyType confirmed);
    void OnFakeUpdate(const KestrowLib::Ui::Currencies::CurrencyFakeUpdateSignal& signal);

    KestrowLib::IOC::ServiceBridge<Domain::ILobbyMode> lobby_;
    KestrowLib::IOC::ServiceBridge<Kestrow::SDK::React::ISignalBus> signalBus_;
    KestrowLib::IOC::ServiceBridge<Application::Shouter::ISoundManager> sounds_;
    KestrowLib::IOC::ServiceBridge<Kestrow::SDK::Views::IUIViewService> views_;
    using Text = engine::Ref<KestrowLib::RichTextWidgets::TextNumberAnimated>;
    using Tweener = engine::Ref<Kestrow::SDK::VFX::Particles::ParticleTweener>;
    Text softText_, hardText_, petExpText_, userExpText_;
    Tweener softTweener_, hardTweener_, petExpTweener_, userExpTweener_;
    std::vector<engine::Ref<Kestrow::SDK::UI::Button>> shopButtons_;
    std::array<Counter, 4> counters_;
    std::optional<CurrencyQueue> levelUpQueue_, purchaseQueue_;
    std::int64_t account_ = 0;  ///< whose balances are shown
    int coinBursts_ = 0;        ///< on their way, and heard
    bool isHeld_ = false;
    int holds_ = 0;  ///< counts them: only the last one is waited for
};

/// Shows the pet's experience in place of the credits while the player looks at the pets.
class CurrencyEnabler : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<CurrencyEnabler>& type);

protected:
    void OnAwake() override;

private:
    void OnTab(const SelectLobbyTabSignal& signal);

    KestrowLib::IOC::ServiceBridge<Kestrow::SDK::React::ISignalBus> signalBus_;
    engine::Ref<engine::SceneObject> hardCurrencyObject_, petExpCurrencyObject_;
};

}  // namespace TandrelRudivirod::Presentation::Ui::Currencies
