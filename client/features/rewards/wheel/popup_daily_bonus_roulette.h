#pragma once

#include "client/base/core/neighbours/i_popups.h"
#include "client/features/rewards/wheel/extra_bonus_minigame.h"
#include "client/screens/legacy_ui/popups/popup.h"
#include "engine/anim/clip_player.h"

namespace KestrowLib {

class PopupDailyBonusRoulette;

/// On the prize that the wheel shows: its clip grows it, holds it until the player collects it, and lets it go.
class RouletteEventsWidget : public Node {
public:
    static void Describe(engine::ClassBuilder<RouletteEventsWidget>& type);

    void OnPrizeCollected();
    // The clip calls these.
    void OnPrizeShown();
    void UnMuteNotifications();
    virtual void OnAnimationEnded();

protected:
    void OnActiveChanged(bool enabled) override;

private:
    engine::Ref<PopupDailyBonusRoulette> popup_;
    engine::Ref<Minigames::ExtraBonusMinigame> minigame_;
    bool isCollected_ = false;
};

/// What lies in the popup besides the wheel: "ButtonCollect", "ButtonShare" and "ButtonInvite".
class DailyBonusRouletteTemplate : public Node {
public:
    static void Describe(engine::ClassBuilder<DailyBonusRouletteTemplate>& type);

    virtual void Init(Minigames::ExtraBonusMinigame::Offer offer);
    void ResetMinigame() { minigame_->ResetUi(); }
    Minigames::ExtraBonusMinigame& Minigame() const { return *minigame_; }

protected:
    void OnAwake() override;

private:
    void InviteFriends();

    engine::Ref<Minigames::ExtraBonusMinigame> minigame_;
    engine::Ref<RouletteEventsWidget> prize_;
};

/// The wheel of fortune. Opened by its name it is the free one; with data another, by the answers of the backend:
/// {"config": …, "ticket": …, "pack": …, "item": …}.
class PopupDailyBonusRoulette : public Popup, public IShowsData {
public:
    static constexpr float ATOM_TRIGGER_DELAY = 1;  ///< seconds

    static void Describe(engine::ClassBuilder<PopupDailyBonusRoulette>& type);

    void ShowData(const engine::Table& data) override;
    void Init(Minigames::ExtraBonusMinigame::Offer offer);
    /// Without, it comes like other popups, and so does its wheel.
    void SetOverrideIntroTween(const bool& overrides);
    void ResetMinigame() { template_->ResetMinigame(); }
    Minigames::ExtraBonusMinigame& Minigame() const { return template_->Minigame(); }

protected:
    void OnAwake() override;
    NodeActionPtr GetIntoTween() override;
    NodeActionPtr GetOutroTween() override;

private:
    /// Campaigns hear of every wheel but the free one.
    void KnockWhenClosed();

    engine::Ref<DailyBonusRouletteTemplate> template_;
    bool overridesIntroTween_ = true;
};

}  // namespace KestrowLib
