/*
 * Carries the objects of the older screens through their life, changes their scale and opacity,
 * runs their timed actions and finds their parts by name. Created, FirstFrame, EnabledChanged and
 * the other entry points run the hooks first and then tell the listeners, both behind guards that
 * log exceptions. RunAction puts an action on the node's list and the node into ActiveNodes, which
 * steps its nodes in the late pass and drops those with nothing left to run. Destroyed stops the
 * actions and clears the listeners before OnDie, so that hook can't count on them.
 */
#include "client/screens/legacy_ui/node/node.h"

#include <algorithm>

#include "client/base/core/behaviour/actor_singleton.h"
#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/callback_extensions.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/util/engine/screen_utils.h"
#include "client/base/util/engine/transform_ext.h"
#include "client/screens/legacy_ui/actions/composite_actions.h"
#include "client/screens/legacy_ui/actions/node_actions.h"
#include "client/screens/legacy_ui/node/rigid_body.h"
#include "client/screens/legacy_ui/node/sorting_layer.h"
#include "client/screens/legacy_ui/widgets/check_box.h"
#include "client/shell/scenes/current_scene.h"
#include "client/shell/travel/traveler.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"
#include "engine/scene/scene.h"

namespace KestrowLib {

using engine::Application;
using engine::SceneObject;
using engine::Vec3;

namespace {

/// Advances the actions of those nodes that have any, after everything else in the late pass.
class ActiveNodes : public Kestrow::SDK::Behaviour::ActorSingleton<ActiveNodes> {
public:
    // A node is listed once however many actions it starts; listed twice, it would advance them
    // twice in a frame.
    void Add(Node& node) {
        if (std::find(nodes_.begin(), nodes_.end(), &node) == nodes_.end()) nodes_.push_back(&node);
    }

protected:
    int PassOrder() const override { return 1; }
    void LateFrame() override {
        const float delta = Application::Current().Clock().SmoothDelta();
        // Goes by index and reads the size anew, because an action may start one on another node
        // and so make the vector grow. Nodes added that way still get their turn in this pass;
        // removal waits until the loop is over.
        for (std::size_t i = 0; i < nodes_.size(); ++i)
            if (nodes_[i]) nodes_[i]->UpdateActions(delta);
        std::erase_if(nodes_, [](const auto& node) { return !node || !node->HasRunningActions(); });
    }

private:
    std::vector<engine::Ref<Node>> nodes_;
};

template <class Kind>
const engine::Renderer* FirstOf(const std::vector<engine::Renderer*>& drawn) {
    const auto found = std::ranges::find_if(drawn, [](const auto* each) { return dynamic_cast<const Kind*>(each); });
    return found == drawn.end() ? nullptr : *found;
}

}  // namespace

void Node::Describe(engine::ClassBuilder<Node>& type) { type.Base<Component>(); }

// Its life

template <class... Flag>
void Node::Run(void (Node::*hook)(Flag...), Flag... flag) {
    // An exception from a hook ends here, so that the caller goes on with its next steps, such as
    // telling the listeners.
    try {
        (this->*hook)(flag...);
    } catch (...) {
        const auto log = KWLog::F(CommonLogCategories::Core, std::current_exception());
        if constexpr (sizeof...(Flag) == 0)
            log("[{0}] Failed to run LifeCycleMethod'", Path());
        else
            log("Failed to run LifeCycleMethod");
    }
}

template <class... Flag>
void Node::Tell(const Kestrow::SDK::React::CallbackChain<Node&, Flag...>& callbacks, Flag... flag) {
    try {
        callbacks(*this, flag...);
    } catch (...) {
        Kestrow::SDK::Extensions::LogFailedCallback();
    }
}

void Node::Created() {
    isAlive_ = true;
    // Injection comes before OnAwake, so that the hook can already use what was injected.
    if (Application::IsPlaying() && IOC::ActiveContainer::HasContainers())
        IOC::ActiveContainer::ResolveInjectionPoints(*this);
    Run(&Node::OnAwake);
    const engine::Transform& place = Transform();
    // Read after OnAwake: what the hook moves or scales counts as the initial state.
    initial_ = {place.LocalPosition(), place.Position(), place.LocalScale().Xy(), place.LocalRotation(),
                place.WorldRotation()};
    // Without this the first CheckTransform would report the placement made so far as a change.
    knownPlace_ = place.Version();
    Tell(OnPostAwake);
}

void Node::FirstFrame() {
    // The two hooks are guarded separately: if the first throws, OnStart still runs.
    Run(&Node::RegisterServerCommands);
    Run(&Node::OnStart);
    Tell(OnPostStart);
}

void Node::EnabledChanged(bool enabled) {
    Run(&Node::OnActiveChanged, enabled);
    Tell(OnPostActivate, enabled);
}

void Node::PauseChanged(bool paused) {
    Run(&Node::OnPauseChanged, paused);
    Tell(OnPostPause, paused);
}

void Node::VisibilityChanged(bool visible) {
    Run(&Node::OnVisibilityChanged, visible);
    Tell(OnPostVisilibity, visible);
}

void Node::Destroyed() {
    // Cleared first, so that whatever the steps below set off finds the flag already down.
    isAlive_ = false;
    UpdateHandlers::UnregisterUpdateCallback(*this);
    StopAllActions();
    ClearServerListeners();
    ClearEventListeners();
    Run(&Node::OnDie);
    Tell(OnPostDie);
}

void Node::OnAwake() {
    // Called to store the scale as it is now, before an animation changes it and that passes for
    // the default.
    if (Application::IsPlaying()) DefaultScale();
}

void Node::CheckTransform() {
    // The new version is stored before the hook runs. A hook that moves the node itself is
    // therefore called again at the next check.
    if (std::exchange(knownPlace_, Transform().Version()) == Transform().Version()) return;
    Run(&Node::OnTransformChanged);
    Tell(OnPostTransformChanged);
}

// Scale and looks

Vec3 Node::DefaultScale() {
    if (!defaultScale_) defaultScale_ = Transform().LocalScale();
    return *defaultScale_;
}

// Replaces the default too, so DefaultScale returns the new size from now on.
void Node::UpdateScale(Vec3 scale) {
    defaultScale_ = scale;
    Transform().SetLocalScale(scale);
}

void Node::ScaleToFitInScreen() {
    const engine::Rect seen = ScreenUtils::GetScreenRect(), native = ScreenUtils::GetNativeScreenRect();
    // These three are divided by below, so none may be zero.
    if (seen.height <= 0 || native.width <= 0 || native.height <= 0) return;
    // Compares the proportions: 1200 by 900 seen on a native 1600 by 900 gives 1.33 / 1.78 = 0.75,
    // and the node shrinks to that. A relatively wider view leaves the scale alone.
    const float ratio = (seen.width / seen.height) / (native.width / native.height);
    if (ratio < 1) UpdateScale({ratio, ratio, 0});
}

void Node::SetOpacity(float opacity) { Extensions::TransformExt::SetCompOpacity(Object(), opacity); }
void Node::SetColor(const engine::Color& color) { Extensions::TransformExt::SetCompColor(Object(), color); }

float Node::GetOpacity() const {
    const auto drawn = Object().GetAllInTree<engine::Renderer>(true);
    if (drawn.empty()) return 1;
    // One renderer speaks for the whole tree: the first sprite, else the first text, else whatever
    // comes first. With nothing drawn the opacity counts as 1.
    const engine::Renderer* shown = FirstOf<engine::SpriteRenderer>(drawn);
    if (!shown) shown = FirstOf<engine::TextRenderer>(drawn);
    return (shown ? shown : drawn.front())->Alpha();
}

void Node::SetCollisions(bool enable) {
    if (auto* body = Get<RigidBody>()) body->IsAwake = enable;
}

bool Node::HasCollisions() const {
    const auto* body = Get<RigidBody>();
    return body && body->IsAwake;
}

// Renderers that have reached LiftedOrder are left out, so a repeated call, as from
// InstantiateObject, doesn't lift them again.
void Node::UpdateSortingOrder() {
    Extensions::MiscExt::IncSortingOrderRecursively(
        Object(), defaultZ_, [](const engine::Renderer& renderer) { return renderer.SortingOrder() < LiftedOrder; });
}

void Node::ShowNode(bool show, float duration, Callback onFinished, Interpolator::Ptr interpolator) {
    // Hiding what is already inactive needs no animation, but the caller still gets its callback.
    if (!IsActive() && !show) return onFinished(*this);
    StopAction(showHideAnim_);
    Object().SetActive(true);
    // Set outright, so an animation interrupted halfway jumps to the start of the new one.
    Transform().SetLocalScale(show ? Vec3() : Vec3(1, 1, 1));
    showHideAnim_ = NodeActionFactory::CreateShowHideNodeAnim(*this, show, duration, std::move(interpolator));
    RunAction(showHideAnim_->OnFinish({*this, [this, onFinished](NodeAction&) { onFinished(*this); }}));
}

void Node::Fade(bool fadeIn, float duration, Callback onFinished) {
    // An inactive node keeps its opacity, and the callback comes at once.
    if (!IsActive()) return onFinished(*this);
    StopAction(fadeAnim_);
    fadeAnim_ = fadeIn ? NodeActionFadeIn::Create(duration) : NodeActionFadeOut::Create(duration);
    RunAction(fadeAnim_->OnFinish({*this, [this, onFinished](NodeAction&) { onFinished(*this); }}));
}

// Motions

bool Node::RunAction(NodeActionPtr action) { return RunAction(std::move(action), Object()); }

// The target may be another object than this node, but the action stays on this node's list and
// ends with it.
bool Node::RunAction(NodeActionPtr action, Extensions::AnyObject target) {
    // Refused without a word, while a missing action or a missing ActiveNodes is logged below.
    if (!Application::IsPlaying() || !target) return false;
    if (!action || !ActiveNodes::Instance()) {
        const auto* scene = CurrentScene::Get();
        KWLog::L(CommonLogCategories::NodeActions)("Failed to run action =>  action: {0} - scene: {1}",
                                                   action ? action->Tag : "MISSING ACTION",
                                                   scene ? scene->GetSceneName() : "MISSING SCENE");
        return false;
    }
    action->GameObject = target.Get();
    // It may begin again while it ends.
    if (std::ranges::find(runningActions_, action) == runningActions_.end()) runningActions_.push_back(action);
    // Runs only once it is listed, so that anything Run sets off can already take it away with
    // StopAction.
    action->Run();
    // Needed at every start, because ActiveNodes drops nodes that have become idle.
    ActiveNodes::Instance()->Add(*this);
    return true;
}

bool Node::UpdateActions(float deltaSeconds) {
    if (runningActions_.empty() || !IsRunning()) return false;
    // From the last to the first, each once, whatever they start and stop meanwhile; what is new begins next time.
    const auto running = runningActions_;
    // The copy holds the pointers, so an action erased from the list meanwhile stays alive until
    // the loop ends.
    for (auto each = running.rbegin(); each != running.rend(); ++each) {
        const NodeActionPtr& action = *each;
        // Skips what an action before it in this round has stopped.
        if (std::ranges::find(runningActions_, action) == runningActions_.end()) continue;
        // Guarded one by one, so that a failing action doesn't cost the others their step.
        try {
            action->Update(deltaSeconds);
        } catch (...) {
            KWLog::F(CommonLogCategories::NodeActions, std::current_exception())(
                "Failed to update node action for node '{0}'", Path());
            action->Stop(true);
        }
        if (action->HasFinished()) std::erase(runningActions_, action);
    }
    return true;
}

void Node::StopAllActions() {
    // The list is emptied before the first Stop. What a callback starts meanwhile goes into the
    // new list, neither disturbing this loop nor being stopped by it.
    for (const NodeActionPtr& action : std::exchange(runningActions_, {})) action->Stop(true);
}

// Only takes the action off the list, without calling its Stop as StopAllActions does.
// UpdateActions checks the list before each step, so this also works from within another action.
void Node::StopAction(const NodeActionPtr& action) { std::erase(runningActions_, action); }

void Node::StopActions(const std::function<bool(const NodeAction&)>& isMeant) {
    std::erase_if(runningActions_, [&](const NodeActionPtr& action) { return isMeant(*action); });
}

// Its parts

engine::Transform* Node::GetChildTransform(std::string_view name, Parent parent) const {
    const SceneObject* found = GetChildSceneObject(name, parent);
    return found ? &found->Transform() : nullptr;
}

engine::TextRenderer* Node::GetChildLabel(std::string_view name, Parent parent) const {
    return GetChildWidget<engine::TextRenderer>(name, parent);
}

engine::SpriteRenderer* Node::GetChildSprite(std::string_view name, Parent parent) const {
    return GetChildWidget<engine::SpriteRenderer>(name, parent);
}

Button* Node::GetChildButton(std::string_view name, Parent parent) const {
    return GetChildWidget<Button>(name, parent);
}

CheckBox* Node::GetChildCheckBox(std::string_view name, Parent parent) const {
    return GetChildWidget<CheckBox>(name, parent);
}

void Node::SetChildText(std::string_view label, const std::string& text) const {
    if (auto* const found = GetChildLabel(label)) found->SetText(text);
}

// Assigns the handler, so one set earlier is lost. Without such a button the action is dropped and
// the result is null.
Button* Node::OnChildTouched(std::string_view button, std::function<void()> action) {
    Button* const found = GetChildButton(button);
    if (found) found->OnTouched = Button::Callback(*this, [action = std::move(action)](Button&) { action(); });
    return found;
}

float Node::Slomo() { return Application::Current().Clock().TimeScale(); }
void Node::SetSlomo(float slomo) {
    // The time scale belongs to the whole application, not to this node. A change during travels
    // is ignored, not made up for later.
    if (!Traveler::IsTraveling()) Application::Current().Clock().SetTimeScale(slomo);
}

SceneObject& Node::InstantiateObject(const SceneObject& original, SceneObject* parent, Vec3 position, bool localPos) {
    SceneObject& made = IOC::ActiveContainer::Instantiate(&original, parent ? parent : &Object(), position, localPos);
    Ground::Adopt(made);
    // New parts arrive with their own sorting order; in a lifted node they have to be raised as
    // well, or they would lie below the rest.
    if (defaultZ_ >= LiftedOrder) UpdateSortingOrder();
    return made;
}

}  // namespace KestrowLib
