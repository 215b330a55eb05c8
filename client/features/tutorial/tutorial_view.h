#pragma once

#include <memory>
#include <vector>

#include "client/base/core/behaviour/localized_label.h"
#include "client/base/core/game_names.h"
#include "client/features/tutorial/guide_place.h"
#include "client/features/tutorial/step_records.h"
#include "client/features/tutorial/step_target.h"
#include "engine/input/touch.h"
#include "engine/render/canvas.h"
#include "engine/render/dim.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/rect_transform.h"

namespace Kestrow::SDK::Tutorial {

using TandrelRudivirod::Actor;
using TandrelRudivirod::ClassBuilder;
using TandrelRudivirod::Ref;
using TandrelRudivirod::SceneObject;

/// What the tutorial draws in front of a screen: the dark, a guide with a bubble, a hand that taps and an arrow. They
/// follow what they point at, and none of them ever takes a touch. It stays from one step to the next, so that the dark
/// between them does, too.
class TutorialView : public Actor {
public:
    static void Describe(ClassBuilder<TutorialView>& type);

    /// In front of the screen on which this is, also when that is a popup.
    void StandBefore(const SceneObject* target);
    /// Between the dark and the guide, for engine::Lift.
    std::string Layer() const { return dark_->SortingLayer(); }
    static constexpr int DarkOrder = 1000, LitOrder = 1010, GuideOrder = 1020;

    using Target = std::shared_ptr<StepTarget>;

    void Darken(bool isDark);
    /// A step is over. The dark waits a moment for the next one, and longer when that has begun.
    void EndStep();
    void AwaitStep();
    /// What takes touches; nothing takes away the limit.
    void OpenOnlyFor(engine::TouchSystem::Gate isOpen) { isOpen_ = std::move(isOpen); }
    /// Nothing takes touches for so many seconds, also when the step ends before.
    void BlockTouches(float seconds) { blockedTime_ = seconds; }
    void CutHole(SceneObject* object) { dim_->ShowThrough(object); }
    /// The first line of the text is its title. With a target and no place told, the guide stands on it or beside it.
    void Say(const TutorialAction& words, Target about);
    void Tap(const TutorialAction& tap, Target target);
    void PointArrow(const TutorialAction& arrow, Target target);
    /// The player has touched something else: the hand shows at once what is meant.
    void TapNow();
    void Clear();

protected:
    void OnAwake() override;
    void LateFrame() override;

private:
    struct GuidePlace {
        engine::Vec2 feet;
        Stand stand;
    };

    bool LetsThrough(const SceneObject& touched) const {
        return blockedTime_ <= 0 && (!isOpen_.IsAlive() || isOpen_(touched));
    }
    engine::Rect Room() const { return room_->LocalRect(); }
    ScreenCells Cells() const { return {Room(), int(screenDivisions_.x), int(screenDivisions_.y)}; }
    /// Of the target, in the room's space.
    std::optional<engine::Rect> AreaOf(const Target& target) const;
    static engine::Rect TakenBy(const GuidePlace& place);
    /// Keeps all of it on the screen.
    GuidePlace Fit(GuidePlace place) const;
    /// At an anchor of the screen.
    GuidePlace StandAt(Anchor anchor, Stand stand) const;
    GuidePlace FindPlace() const;
    GuidePlace FindPlaceBeside(const engine::Rect& target) const;
    void PlaceGuide();
    void PlaceHand();
    void PlaceArrow();

    Ref<engine::Canvas> dark_, front_;
    Ref<engine::Dim> dim_;
    Ref<engine::RectTransform> room_, guide_, bubble_, tail_, hand_, arrow_;
    Ref<KestrowLib::LocalizedLabel> title_, line_;
    Ref<SceneObject> handUp_, handDown_;

    TutorialAction words_, tap_, pointer_;
    Target about_, tapped_, pointedAt_;
    /// Rows and columns of the cells in which the guide finds its places.
    engine::Vec2 screenDivisions_{1, 1};
    engine::TouchSystem::Gate isOpen_;
    float blockedTime_ = 0;  ///< seconds that are left
    float dimAlpha_ = 1;
    float darkTime_ = 0;  ///< seconds that the dark still waits for the next step
    float handTime_ = 0;  ///< seconds since it began to glide in
};

}  // namespace Kestrow::SDK::Tutorial
