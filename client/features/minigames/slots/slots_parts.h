#pragma once

#include <array>
#include <limits>
#include <optional>
#include <string>

#include "client/features/minigames/records/minigame_records.h"
#include "client/screens/legacy_ui/node/node.h"

namespace KestrowLib::Minigames {

/// One reel: symbols that pass its window from above. Its sprites "SpriteMSMachineSymbol0" to "…3" show those in sight.
///   reel->RunCarrousel();
///   reel->StopOn(3, 0.8f);   // comes to rest on that symbol, and calls OnCarrouselStopped
class MinigameSlotsColumnWidget : public Node {
public:
    static void Describe(engine::ClassBuilder<MinigameSlotsColumnWidget>& type);

    engine::Delegate<void()> OnCarrouselStopped;

    /// Until it is told where to stop.
    void RunCarrousel();
    void StopOn(int symbol, float seconds);
    /// At once, where it is to stop, if that is known.
    void QuickStop();
    bool IsRunning() const { return isRunning_; }
    /// The one on the line.
    int Symbol() const { return At(Place()); }
    /// As it does after a win.
    void Hop() { sinceHop_ = 0; }

protected:
    void OnAwake() override;
    void OnUpdate() override;

private:
    static constexpr int InSight = 4;
    static constexpr float Never = std::numeric_limits<float>::infinity();

    int Place() const;
    int At(int place) const { return symbols_[std::size_t(place % InSight)]; }
    void MoveTo(float position);
    void Rest();
    void Show();

    int numSymbols_ = 8;
    float maxSpeed_ = 20;  ///< symbols in a second
    std::array<engine::Ref<engine::SpriteRenderer>, InSight> sprites_;
    std::array<int, InSight> symbols_{};  ///< those around the line, by their place on the endless reel
    int lastPlace_ = 0;                   ///< that has a symbol already
    float position_ = 1;                  ///< the place on the line
    std::optional<int> end_, endSymbol_;  ///< the place to stop at
    bool isRunning_ = false;
    float sinceEnd_ = Never, sinceHop_ = Never;
};

/// A row of the paytable: "SpriteSymbol0" to "SpriteSymbol2" and "LabelMultiplier".
class MinigameSlotsCombinationWidget : public Node {
public:
    static void Describe(engine::ClassBuilder<MinigameSlotsCombinationWidget>& type);
    void Init(const REST::Minigames::PaytableCombinationWrapper& combination);
};

}  // namespace KestrowLib::Minigames
