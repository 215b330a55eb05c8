#pragma once

#include "client/screens/views/base_ui_view.h"
#include "engine/anim/tween.h"

namespace TandrelRudivirod::Presentation::Ui::Popups {

/// Celebrates for three seconds and goes by itself: a band unrolls, a picture drops onto it, and both sink away.
class UnlockPopup : public Kestrow::SDK::Views::BaseUIView {
public:
    static void Describe(ClassBuilder<UnlockPopup>& type);

    engine::Task<> Initialize(const Kestrow::SDK::Views::ViewParameters& parameters) override;

private:
    void Leave();

    Ref<SceneObject> picture_, band_, glow_, container_;
    Ref<SceneObject> bandPlace_, picturePlace_;  ///< where they come to
};

/// A milestone of the season was skipped.
class UnlockSkipLevelPopup : public UnlockPopup {
public:
    static void Describe(ClassBuilder<UnlockSkipLevelPopup>& type);
    /// Over whatever shows. Not while one is on.
    static void Open();
};

/// The same news on a card that the player closes, for whoever opens it by its name, as campaigns do.
class BattlePassSkipLevelPopup : public Kestrow::SDK::Views::BaseUIView {
public:
    static void Describe(ClassBuilder<BattlePassSkipLevelPopup>& type) { type.Base<BaseUIView>(); }
};

/// The other side of the season's path is open.
class UnlockTeamPassPopup : public UnlockPopup {
public:
    static void Describe(ClassBuilder<UnlockTeamPassPopup>& type);
};

}  // namespace TandrelRudivirod::Presentation::Ui::Popups
