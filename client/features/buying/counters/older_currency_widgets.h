#pragma once

#include "client/base/core/ioc/service_bridge.h"
#include "client/base/core/neighbours/sound_keys.h"
#include "client/screens/legacy_ui/lists/grid_layout.h"
#include "client/screens/legacy_ui/node/node.h"
#include "client/servers/net/users/currency_type.h"
#include "client/servers/settings/server/engine_constants_service.h"

namespace KestrowLib {

/// An amount with the picture of its currency, in the older screens.
class CurrencyIndicator : public GridLayout {
public:
    static void Describe(engine::ClassBuilder<CurrencyIndicator>& type);

    void SetValue(std::int64_t value);
    CurrencyType Currency() const;
    void SetCurrency(CurrencyType currency);
    /// Both, and makes room for them.
    void Assign(std::int64_t value, CurrencyType currency);

private:
    engine::Ref<engine::TextRenderer> labelValue_;
    engine::Ref<engine::SceneObject> spriteCoins_, spriteCredits_;
};

/// Lives as a heart of four pieces, with the number of whole hearts where there is more than one.
class WidgetLifeHeart : public Node {
public:
    static void Describe(engine::ClassBuilder<WidgetLifeHeart>& type);
    /// Lives that don't last have a look of their own.
    void UpdateState(int pieces, bool isTemporary);

private:
    struct HeartLayout {
        static void Describe(engine::ClassBuilder<HeartLayout>& type);
        engine::Ref<engine::SceneObject> container, full;
        std::vector<engine::Ref<engine::SceneObject>> pieces;
    };
    HeartLayout regularLayout_, tempLayout_;
    engine::Ref<engine::TextRenderer> labelAmount_;
};

/// A burst that celebrates a gain, above all popups, with its sound.
class ParticlesCurrencyAdded : public Node {
public:
    static void Describe(engine::ClassBuilder<ParticlesCurrencyAdded>& type);

protected:
    ParticlesCurrencyAdded(CommonShouterKeys shout, const char* sound) : shout_(shout), sound_(sound) {}
    void OnAwake() override;
    void OnStart() override;
    /// A counter that is used again shows the balance at once.
    void OnActiveChanged(bool active) override;

private:
    void Sound();

    IOC::ServiceBridge<TandrelRudivirod::Application::IEngineConstantsService> constants_;
    engine::Ref<engine::Renderer> particlesRenderer_;
    const CommonShouterKeys shout_;
    const char* const sound_;  ///< of all games, where nobody knows the keys
    bool isStarted_ = false;
};

struct ParticlesCoins : ParticlesCurrencyAdded {
    static void Describe(engine::ClassBuilder<ParticlesCoins>& type);
    ParticlesCoins() : ParticlesCurrencyAdded(CommonShouterKeys::CoinsAdded, "coinsAdded") {}
};
struct ParticlesCredits : ParticlesCurrencyAdded {
    static void Describe(engine::ClassBuilder<ParticlesCredits>& type);
    ParticlesCredits() : ParticlesCurrencyAdded(CommonShouterKeys::CreditsAdded, "creditsAdded") {}
};
struct ParticlesExperience : ParticlesCurrencyAdded {
    static void Describe(engine::ClassBuilder<ParticlesExperience>& type);
    ParticlesExperience() : ParticlesCurrencyAdded(CommonShouterKeys::ExpAdded, "pointsAdded") {}
};

}  // namespace KestrowLib
