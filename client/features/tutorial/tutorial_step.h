#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "client/features/tutorial/step_conditions.h"
#include "client/features/tutorial/tutorial_view.h"
#include "client/screens/legacy_ui/input/input_events.h"
#include "client/screens/views/ui_view_service.h"
#include "client/servers/settings/server/tutorial_server_settings.h"
#include "engine/render/raised.h"
#include "engine/ui/scroll_area.h"

namespace Kestrow::SDK::Tutorial {

/// One step of the tutorial on the screen. It is seen only while the player can do what it asks: as long as what is to
/// be touched isn't there, or something lies on top, all of the screen is as without it. While it is seen and points at
/// something, nothing else can be touched. Everything that it changes is put back when it hides or ends, whatever ended
/// it; the back key sends it away, and so does a thing that doesn't answer to taps.
class TutorialStep : public Actor {
public:
    static void Describe(ClassBuilder<TutorialStep>& type);

    /// Once. It begins in the dark that the step before it has left.
    void Begin(const KestrowLib::Settings::StepConfigs& config, TutorialView& view, bool isDark);
    bool IsShown() const { return shown_.has_value(); }
    bool LeavesDark() const { return leavesDark_; }

    /// The player has done what it asked for.
    React::Event<> OnFinished;

    // What the actions do, for as long as the step is seen.

    TutorialView& View() { return *view_; }
    TutorialView::Target TargetOf(const std::string& name);
    void Darken(const TutorialAction& dim);
    void Light(const TutorialAction& focus);
    void Raise(const TutorialAction& order);
    /// For so many seconds, and never for long.
    void BlockTouches(float seconds);
    /// Where there is a filter, only the views that it names open. Popups of older screens wait until the step is over.
    void BlockPopups(const std::string* filter);

protected:
    void Frame() override;
    void OnDie() override;

private:
    /// What has to be put back.
    struct Shown {
        float time = 0;           ///< seconds that it has been seen
        std::size_t actions = 0;  ///< how many have begun
        float blockedUntil = 0;   ///< in its own time
        bool blocksPopups = false;
        struct Awaited {
            std::string name;
            bool isHole;
            float until;
        };
        std::vector<Awaited> unlit;  ///< to be lit as soon as it is there
        std::vector<engine::Lift> lifted;
        std::vector<std::pair<Ref<engine::ScrollArea>, std::pair<bool, bool>>> frozen;
        std::vector<Ref<SceneObject>> switchedOn;
        std::vector<Ref<SceneObject>> touchable;  ///< objects that answer for the targets
        std::vector<Ref<SceneObject>> meant;      ///< the targets; older ones share the object that answers for them
        int taps = 0;                             ///< on them
    };

    bool CanBeSeen();
    bool CanBeTouchedIfNeeded(StepTarget& target) const;
    /// For a moment: what slides in has arrived.
    bool AreTargetsAtRest();
    /// Once: a name that the screen doesn't have may end the tutorial without a word.
    void TellWhatIsMissing(float passed);
    void Show();
    /// A step that is over leaves its dark to the next one for a moment.
    void Hide(bool isOver = false);
    void RunActions();
    void LightUp();
    void WatchFingers();
    bool Answers(engine::Vec2 place) const;
    bool IsOpenFor(const SceneObject& touched) const;
    void OnOlderWidget(const KestrowLib::HandleInputValidateEvent& event) const;
    bool OnBack();

    KestrowLib::IOC::ServiceBridge<Views::IUIViewService> views_;
    Ref<TutorialView> view_;
    std::vector<TutorialAction> actions_;  ///< by their delays
    struct KnownTarget {
        TutorialView::Target place;
        bool isToTouch, isNeeded;
    };
    std::vector<KnownTarget> targets_;
    std::vector<std::shared_ptr<ITutorialUICondition>> conditions_;
    bool needsAll_ = true;
    bool isOver_ = true;
    bool beginsDark_ = false, leavesDark_ = false;
    float delay_ = 0;
    std::vector<engine::Rect> lastAreas_;
    float restTime_ = 0;
    float missingTime_ = 0;  ///< seconds without one of the targets, though nothing lies on top
    std::optional<Shown> shown_;
};

}  // namespace Kestrow::SDK::Tutorial
