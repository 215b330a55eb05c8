#pragma once

#include <memory>

#include "client/features/minigames/play/minigame_client.h"
#include "client/screens/legacy_ui/controls/timer_widget.h"
#include "client/screens/views/kit/button.h"
#include "client/servers/net/requests/ask_again.h"

namespace KestrowLib {

/// A present of the shop that is there again after a while. The server's settings name the minigame that gives it;
/// where they don't, this is hidden. Stands on a button.
class StoreHourlyBonusWidget : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<StoreHourlyBonusWidget>& type);

protected:
    void OnAwake() override;
    void OnStart() override;
    void OnActiveChanged(bool active) override;

private:
    void LoadIfSeen();
    engine::Task<> Load();
    engine::Task<> CheckExtraBonus();
    engine::Task<> Claim();
    void ShowFree(bool isFree);
    void ShowPrize();

    bool givesCredits_ = false;
    std::string uid_;
    AskAgain again_{engine::Delegate<void()>::Of<&StoreHourlyBonusWidget::LoadIfSeen>(this)};
    std::shared_ptr<Minigames::MinigameClient> client_;
    engine::Ref<Kestrow::SDK::UI::Button> button_;
    engine::Ref<engine::TextRenderer> labelBonusValue_;
    engine::Ref<engine::SpriteRenderer> currency_;
    engine::Ref<engine::SceneObject> free_;  ///< seen while it can be taken
    engine::Ref<TimerWidget> timer_;         ///< and else, until when
};

}  // namespace KestrowLib
