#pragma once

#include "client/base/core/events/player_events.h"
#include "client/features/battle_pass/screen/season_texts.h"
#include "client/screens/views/kit/button.h"

namespace TandrelRudivirod::Presentation::Ui::Buttons {

/// The door to the season's pass: that one is coming; or what it is called, which milestone is next and how near that
/// is; or that a reward waits. Each time the player comes to the lobby, what they have gained meanwhile moves them on.
class BattlePassButton : public Actor {
public:
    static void Describe(ClassBuilder<BattlePassButton>& type);

protected:
    void OnAwake() override;
    void OnStart() override;

private:
    void UpdateLayers();
    void OnCurrency(const KestrowLib::Events::UserCurrencyUpdatedEvent& event);
    engine::Task<> FetchStatus();
    engine::Task<> Shine();

    ServiceBridge<KestrowLib::Events::ICommandService> commands_;
    Ref<SceneObject> comingSoonLayer_, progressLayer_, prizeLayer_, shine_;
    Ref<Sliders::BattlePassSlider> slider_;
    Ref<engine::TextRenderer> titleText_;
    Ref<Kestrow::SDK::UI::Button> button_;
};

}  // namespace TandrelRudivirod::Presentation::Ui::Buttons
