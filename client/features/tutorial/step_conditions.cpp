#include "client/features/tutorial/step_conditions.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/events/i_command_service.h"
#include "client/base/core/ioc/active_container.h"
#include "client/match/board/feedback/ui_actor_clicked_event.h"
#include "client/screens/legacy_ui/keyed/animation_widget.h"
#include "client/screens/legacy_ui/popups/popup.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "client/screens/views/kit/button.h"
#include "client/screens/views/ui_view_service.h"
#include "engine/app/application.h"

namespace Kestrow::SDK::Tutorial {
namespace {

using KestrowLib::Events::GlobalEventManager;

class WaitCondition : public ITutorialUICondition {
public:
    explicit WaitCondition(const TutorialCondition& condition) : left_(condition.Duration) {}
    bool Validate(bool isTimeRunning) override {
        if (isTimeRunning) left_ -= engine::Application::Current().Clock().Delta();
        return left_ < 0;
    }
    bool NeedsPlayer() const override { return false; }

private:
    float left_;
};

/// On one of the objects whose names are in the text, in screens of any kind.
class TapCondition : public ITutorialUICondition {
public:
    explicit TapCondition(const TutorialCondition& condition) : names_(condition.Widget) {
        GlobalEventManager::AddListener<&TapCondition::OnOlderButton>(this);
        auto& commands = KestrowLib::IOC::ActiveContainer::Resolve<KestrowLib::Events::ICommandService>().Service();
        commands.Register<&TapCondition::OnButton>(this);
        commands.Register<&TapCondition::OnActor>(this);
    }
    bool Validate(bool) override { return isTapped_; }
    bool IsMetByTapOn(const engine::SceneObject& object) const override {
        return !object.Name().empty() && names_.find(object.Name()) != std::string::npos;
    }

private:
    void OnTap(const engine::SceneObject& object) { isTapped_ = isTapped_ || IsMetByTapOn(object); }
    void OnOlderButton(const KestrowLib::UI::Events::ButtonClickedEvent& event) { OnTap(event.Widget->Object()); }
    void OnButton(const UI::UiButtonClickedEvent& event) { OnTap(event.Button->Object()); }
    void OnActor(const KestrowLib::Events::UiActorClickedEvent& event) {
        if (event.Actor) OnTap(*event.Actor);
    }

    std::string names_;
    bool isTapped_ = false;
};

/// Of either family.
class PopupCloseCondition : public ITutorialUICondition {
public:
    explicit PopupCloseCondition(const TutorialCondition& condition) : popup_(condition.Popup) {
        GlobalEventManager::AddListener<&PopupCloseCondition::OnClosed>(this);
        KestrowLib::IOC::ActiveContainer::Resolve<Views::IUIViewService>()
            ->OnViewClosedEvent.AddListener<&PopupCloseCondition::OnViewClosed>(this);
    }
    bool Validate(bool) override { return isClosed_; }

private:
    void OnClosed(const KestrowLib::PopupClosedEvent& event) {
        isClosed_ = isClosed_ || event.Popup->Object().Name() == popup_;
    }
    void OnViewClosed(const Views::IUIViewRequest* view) {
        isClosed_ = isClosed_ || (view && view->ViewTypeName() == popup_);
    }

    std::string popup_;
    bool isClosed_ = false;
};

class AnimationStopCondition : public ITutorialUICondition {
public:
    explicit AnimationStopCondition(const TutorialCondition& condition) : widget_(condition.Widget) {
        GlobalEventManager::AddListener<&AnimationStopCondition::OnStopped>(this);
    }
    bool Validate(bool) override { return hasStopped_; }

private:
    void OnStopped(const KestrowLib::OnAnimationWidgetStopEvent& event) {
        hasStopped_ = hasStopped_ || (event.widget && event.widget->Object().Name() == widget_);
    }

    std::string widget_;
    bool hasStopped_ = false;
};

template <class T>
std::shared_ptr<ITutorialUICondition> Make(const TutorialCondition& condition) {
    return std::make_shared<T>(condition);
}

constexpr std::pair<std::string_view, std::shared_ptr<ITutorialUICondition> (*)(const TutorialCondition&)>
    Conditions[] = {{"WaitTutorialUICondition", Make<WaitCondition>},
                    {"TapTutorialUICondition", Make<TapCondition>},
                    {"PopupCloseTutorialUICondition", Make<PopupCloseCondition>},
                    {"AnimationWidgetStopTutorialUICondition", Make<AnimationStopCondition>}};

}  // namespace

std::shared_ptr<ITutorialUICondition> ITutorialUICondition::Create(const TutorialCondition& condition) {
    for (const auto& [type, make] : Conditions)
        if (condition.Type == type) return make(condition);
    KestrowLib::KWLog::E(KestrowLib::CommonLogCategories::Tutorial)("The tutorial knows no condition {0}",
                                                                    condition.Type);
    return nullptr;
}

}  // namespace Kestrow::SDK::Tutorial
