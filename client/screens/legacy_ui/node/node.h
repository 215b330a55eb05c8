#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "client/base/core/behaviour/server_listeners.h"
#include "client/base/core/behaviour/update_handlers.h"
#include "client/base/core/events/global_listeners.h"
#include "client/base/core/extensions/scene_object_utilities.h"
#include "client/base/core/react/callback_chain.h"
#include "client/screens/fx/actions/node_action.h"
#include "client/screens/legacy_ui/node/children.h"
#include "client/screens/legacy_ui/popups/node_popups.h"
#include "engine/scene/component.h"

namespace KestrowLib {

enum class CacheType : std::int32_t;

/// Base of the components of the older screens: hooks that never take each other down, the parts of a screen found by
/// their names, motions, listeners that end with it.
///   class GiftBox : public Node {
///   public:
///       static void Describe(engine::ClassBuilder<GiftBox>& type) { type.Base<Node>().Inject(&GiftBox::wallet_); }
///   protected:
///       void OnAwake() override {
///           Node::OnAwake();
///           ribbon_ = GetChildSceneObject("Ribbon");
///           AddEventListener<&GiftBox::OnGift>(this);
///       }
///       void RegisterServerCommands() override { SubscribeToServerExtension("lobby.gifts", …); }
///   };
/// What leaves a hook as an exception is logged. Popups and messages are opened with the operations of NodePopups. For
/// new screens derive from Actor.
class Node : public engine::Component,
             public NodePopups,
             public IUpdateHandler,
             protected Events::GlobalListeners,
             protected ServerListeners {
public:
    using Callback = engine::Delegate<void(Node&)>;
    using Callbacks = Kestrow::SDK::React::CallbackChain<Node&>;
    using FlagCallbacks = Kestrow::SDK::React::CallbackChain<Node&, bool>;

    static void Describe(engine::ClassBuilder<Node>& type);

    /// From its creation until it begins to die.
    virtual bool IsAlive() const { return isAlive_; }
    bool IsActive() const { return !IsDestroyed() && Object().IsActive(); }
    bool IsActiveInHierarchy() const { return !IsDestroyed() && Object().IsActiveInHierarchy(); }
    void DisableNode() { Object().SetActive(false); }
    /// Names from the root down, with "/" between.
    std::string Path() const { return Object().Path(); }

    // For those who want to know of its life: each is called after the hook of that name.
    Callbacks OnPostAwake, OnPostStart, OnPostDie, OnPostTransformChanged;
    FlagCallbacks OnPostActivate, OnPostVisilibity, OnPostPause;

    // Where it was when it was created, after OnAwake.

    struct Place {
        engine::Vec3 InitialPosition, InitialPositionAbsolute;
        engine::Vec2 InitialScale;
        engine::Rotation InitialRotation, InitialRotationAbsolute;
    };
    const Place& Initial() const { return initial_; }

    /// The scale that its motions come back to: that of its creation unless somebody sets another.
    engine::Vec3 DefaultScale();
    void SetDefaultScale(engine::Vec3 scale) { defaultScale_ = scale; }
    /// Makes it the default, and takes it on.
    void UpdateScale(engine::Vec3 scale);
    /// Shrinks it on screens that are narrower than the one it was made for.
    void ScaleToFitInScreen();

    // Parts of its screen, by the names of their objects, at any depth. Look them up once, in OnAwake. With a parent
    // only what is below that: nothing once it is gone.

    using Parent = std::optional<Extensions::AnyObject>;
    template <class T>
    T* GetChildWidget(std::string_view name, Parent parent = {}) const {
        return Children::Get<T>(parent.value_or(Object()), name);
    }
    engine::SceneObject* GetChildSceneObject(std::string_view name, Parent parent = {}) const {
        return Children::Find(parent.value_or(Object()), name);
    }
    engine::Transform* GetChildTransform(std::string_view name, Parent parent = {}) const;
    engine::TextRenderer* GetChildLabel(std::string_view name, Parent parent = {}) const;
    engine::SpriteRenderer* GetChildSprite(std::string_view name, Parent parent = {}) const;
    Button* GetChildButton(std::string_view name, Parent parent = {}) const;
    CheckBox* GetChildCheckBox(std::string_view name, Parent parent = {}) const;

    // For parts that not every screen of the class has: nothing happens without them.

    void SetChildText(std::string_view label, const std::string& text) const;
    /// In place of what a touch did before. Answers the button.
    Button* OnChildTouched(std::string_view button, std::function<void()> action);

    /// The active object of that name in any of the loaded scenes.
    template <class T>
    static T* GetWidget(std::string_view name) {
        const engine::SceneObject* found = Children::FindInScenes(name);
        return found ? found->Get<T>() : nullptr;
    }

    // Looks.

    /// Of all that is drawn from its object down.
    virtual void SetOpacity(float opacity);
    void SetColor(const engine::Color& color);
    /// Of the first picture, or else of the first text or whatever is drawn.
    float GetOpacity() const;
    /// Whether others can hit it, which takes a RigidBody beside it.
    virtual void SetCollisions(bool enable);
    virtual bool HasCollisions() const;
    /// What is added to the drawing order of everything below it; a popup has its depth here.
    int DefaultZ() const { return defaultZ_; }
    void SetDefaultZ(int z) { defaultZ_ = z; }
    /// Lifts what is drawn below LiftedOrder; the rest has been lifted before.
    void UpdateSortingOrder();
    static constexpr int LiftedOrder = 100;

    /// Grows out of nothing, or shrinks and switches itself off. At once when it is off anyway.
    void ShowNode(bool show, float duration = 0.4f, Callback onFinished = {}, Interpolator::Ptr interpolator = {});
    void Fade(bool fadeIn, float duration = 0.125f, Callback onFinished = {});

    // Motions, see NodeAction. They stand still while this node is off.

    /// On its own object, or on another one. False when it can't run, as with a component that is gone.
    bool RunAction(NodeActionPtr action);
    bool RunAction(NodeActionPtr action, Extensions::AnyObject target);
    /// They end without having finished.
    void StopAllActions();
    /// Takes it out, as it is now: nobody is called.
    void StopAction(const NodeActionPtr& action);
    /// All of exactly this class, with the tag if there is one.
    template <class T>
    void StopAction(std::string_view tag = {}) {
        StopActions([tag](const NodeAction& action) {
            return typeid(action) == typeid(T) && (tag.empty() || action.Tag == tag);
        });
    }
    bool HasRunningActions() const { return !runningActions_.empty(); }
    /// False when it had nothing to do.
    bool UpdateActions(float deltaSeconds);

    // Popups that don't ask whether they may come, see NodePopups for those that do. They end with this node.

    /// Made and set up as soon as its template is there; who sets it up opens it, too.
    void LoadPopup(PopupRequest request) { PopupLoads::Start(*this, std::move(request)); }

    /// How fast the game's time passes; a scene travel keeps its own.
    static float Slomo();
    static void SetSlomo(float slomo);

    /// A copy of a template below this node, or below another object; in front of the popup that it lies in, if any.
    engine::SceneObject& InstantiateObject(const engine::SceneObject& original, engine::SceneObject* parent = nullptr,
                                           engine::Vec3 position = {}, bool localPos = true);

    // Pictures from outside. The holder keeps its height, or gets the given size, and the picture's proportions.

    using ImageCompleted = engine::Delegate<void(bool success, engine::SceneObject* holder)>;
    /// Kept for an hour after its last use.
    void DownloadImage(const std::string& url, engine::SceneObject* imgHolder, engine::Vec2 size = {},
                       ImageCompleted onCompleted = {});
    void DownloadImage(const std::string& url, engine::SceneObject* imgHolder, CacheType cacheType,
                       std::int32_t cacheValue, engine::Vec2 size = {}, ImageCompleted onCompleted = {});
    /// From the folder that the content server has for this game.
    void DownloadGraphicsResources(const std::string& url, engine::SceneObject* imgHolder, engine::Vec2 size = {},
                                   ImageCompleted onCompleted = {});
    /// Of all nodes.
    static int PendingDownloads();

    // For those who register for the frame, see UpdateHandlers.
    void HandleUpdate() override { OnUpdate(); }
    void HandleLateUpdate() override { OnLateUpdate(); }
    int GetUpdateOrder() const override { return 0; }
    bool CanUpdate() const override { return IsAlive() && IsRunning(); }

protected:
    // The hooks, in the order of its life. Call the base's own.

    /// Its services are there, and all fields of the template.
    virtual void OnAwake();
    /// The place for SubscribeToServerEvent and SubscribeToServerExtension.
    virtual void RegisterServerCommands() {}
    /// Before its first frame.
    virtual void OnStart() {}
    virtual void OnActiveChanged(bool /*enabled*/) {}
    virtual void OnPauseChanged(bool /*paused*/) {}
    /// A camera began or ceased to see it.
    virtual void OnVisibilityChanged(bool /*visible*/) {}
    virtual void OnDie() {}

    /// In every frame, once it is registered with UpdateHandlers.
    virtual void OnUpdate() { CheckTransform(); }
    virtual void OnLateUpdate() { CheckTransform(); }
    /// It was moved, or something above it.
    virtual void OnTransformChanged() {}

private:
    void Created() final;
    void FirstFrame() final;
    void EnabledChanged(bool enabled) final;
    void PauseChanged(bool paused) final;
    void VisibilityChanged(bool visible) final;
    void Destroyed() final;

    template <class... Flag>
    void Run(void (Node::*hook)(Flag...), Flag... flag);
    template <class... Flag>
    void Tell(const Kestrow::SDK::React::CallbackChain<Node&, Flag...>& callbacks, Flag... flag);
    void CheckTransform();
    void StopActions(const std::function<bool(const NodeAction&)>& isMeant);

    bool isAlive_ = false;
    int defaultZ_ = 0;
    std::optional<engine::Vec3> defaultScale_;
    Place initial_;
    std::uint64_t knownPlace_ = 0;
    std::vector<NodeActionPtr> runningActions_;
    NodeActionPtr showHideAnim_, fadeAnim_;
};

}  // namespace KestrowLib
