#pragma once

#include <string>
#include <vector>

#include "client/base/core/events/managed_event.h"
#include "client/base/core/react/event.h"
#include "client/screens/fx/actions/interpolator.h"
#include "client/screens/legacy_ui/input/widget_container.h"
#include "engine/render/canvas.h"

namespace KestrowLib {

enum class AnimationType { None, Animation_Scale, Animation_Fade };
std::vector<engine::EnumValue> EnumNames(AnimationType*);
enum class InterpolatorType { None, Elastic06OutInst, Elastic06InInst, FadeInst, LinearInst };
std::vector<engine::EnumValue> EnumNames(InterpolatorType*);

/// How a popup comes, or goes.
struct PopupAnimation {
    AnimationType Type = AnimationType::None;
    float Duration = 0;
    InterpolatorType InterType = InterpolatorType::None;

    static void Describe(engine::ClassBuilder<PopupAnimation>& type);
    KestrowLib::Interpolator::Ptr GetInterpolator() const;
};

/// A window in front of the screen, which it darkens: above every popup that was opened before, closed by the back key
/// and by a tap beside it. Its template lies in templates/popups under the name of its class:
///   class PopupGift : public Popup {
///   public:
///       static void Describe(engine::ClassBuilder<PopupGift>& type) { type.Base<Popup>(); }
///       void Init(const Gift& gift) { GetChildLabel("LabelText")->SetText(gift.name); }
///   };
///   Node::OpenPopup<PopupGift>({*this, [gift](PopupGift& popup) { popup.Init(gift); }});
class Popup : public WidgetContainer {
public:
    using Callback = engine::Delegate<void(Popup&)>;
    using Callbacks = Kestrow::SDK::React::CallbackChain<Popup&>;

    static void Describe(engine::ClassBuilder<Popup>& type);

    /// Once: it comes up, after whoever asked for it has set it up.
    void Open();
    /// Once: it goes away, and then it is destroyed.
    virtual void Close();

    bool IsOpening() const { return life_ == Life::Opening; }  ///< can't be closed by the player yet
    bool IsClosing() const { return life_ >= Life::Closing; }
    bool HasDied() const { return life_ == Life::Gone; }

    // Each is called once, but for the end of the intro.

    Callbacks OnOpen, OnIntroFinished, OnClosed, OnPreDestroy;
    /// After an outro that doesn't destroy it.
    Callbacks OnOutroFinished;

    /// Tells it from others of its class.
    std::string Tag;
    bool Closable = true;      ///< by the player, with the back key or beside it
    bool ApplyDim = true;      ///< darkens what is behind it
    bool IsStackable = false;  ///< waits until no other popup is seen
    bool UnloadAssetsOnClose = false;
    PopupAnimation IntroAnimation{AnimationType::Animation_Scale, 0.8f, InterpolatorType::Elastic06OutInst};
    PopupAnimation OutroAnimation{AnimationType::Animation_Scale, 0.4f, InterpolatorType::Elastic06InInst};

    /// The shade behind it, while there is one.
    engine::SceneObject* Dim() const { return dim_.Get(); }
    /// Darkens also if ApplyDim says no.
    void ForceAddDim() { AddDim(); }
    void RemoveDim();
    /// The shade that a template brings itself.
    void EnableOverlayDim(bool enable);

    // What the loader and the views do with it.

    /// Gives it its place above the others. At its creation, or only as it opens.
    virtual void PreInit();
    virtual bool DelayedPreInit() const { return false; }
    virtual void IntroTween();
    /// Destroys it at its end.
    virtual void OutroTween();
    void OutroTweenDontDestroy(std::optional<float> overrideDuration = {});
    /// In place of Open: a view shows it, and darkens what is behind. It may come in the way of the view, too.
    void OpenInView(bool playsIntro = true);

    int GetContainerSortingOrder() const override { return DefaultZ(); }
    bool OnBackButtonPressed() override;
    bool CheckOutside(engine::Vec2 point) const override;
    /// None any more once it closes, so that the second tap of a hasty finger doesn't press its buttons again.
    bool CheckInputs() const override { return !IsClosing() && WidgetContainer::CheckInputs(); }

    /// Analytics hear of it.
    virtual bool SendsUIEvents() const { return true; }

protected:
    void OnAwake() override;
    void OnLateUpdate() override;
    void OnDie() override;
    void OnTouchBegan(const UITypes::InputData& data) override;
    void OnTouchEnded(const UITypes::InputData& data) override;

    /// A text of any length: the popup is as much higher as it needs in its smallest letters.
    void ShowText(engine::TextRenderer& label, const std::string& text);

    virtual bool ShouldAddToPopupCount() const { return true; }
    virtual bool AffectsMiniGame() const { return true; }
    virtual NodeActionPtr GetIntoTween();
    virtual NodeActionPtr GetOutroTween();
    virtual void IntroTweenFinished();
    virtual void AddDim();
    /// How dark that is, from 0 to 1.
    virtual float DimAmount() const;
    /// The screen, or the popup itself, has another size.
    void FitScreen();
    /// The screen got another size, or the shade has come.
    virtual void OnScreenSizeChanged();
    // While it is open.
    virtual void RegisterDelegates() {}
    virtual void UnregisterDelegates() {}

    engine::Vec2 ScreenSize() const { return screenSize_; }
    /// Where it stays, also when the screen is turned.
    engine::Vec2 Middle() const { return middle_; }
    /// Of what the camera sees. Others may have to leave something free there.
    virtual engine::Vec2 FindMiddle() const;

private:
    enum class Life {
        Opening,  ///< until the shade behind it is there: whoever taps beside it, or goes back, is too early
        Open,
        Closing,  ///< for good
        Gone
    };

    engine::Routine DoOpen();
    void SetOpen(bool isOpen);
    /// It is closing from now on, or gone.
    void DoClose(Life end);
    void StayInTheMiddle();
    /// So that it is as large as on a canvas, also on a phone that lies. One that is too high for that is smaller.
    float FullScale() const;
    NodeActionPtr MakeTween(const PopupAnimation& animation, bool comes);
    void PlayCloseSound();
    bool TakeBackKey();
    /// Ends what lets the node come: it goes from where it is.
    static void TurnBack(Node& node, NodeActionPtr& coming, NodeAction& going);
    void DestroyAfterOutro();

    engine::Ref<engine::SceneObject> dim_, overlyDim_;
    NodeActionPtr intro_, darkening_;
    engine::Vec2 screenSize_, middle_;
    engine::Vec3 besideMiddle_;  ///< where it was asked for
    float ownScale_ = 1;
    Life life_ = Life::Opening;
    bool wasTurned_ = false;  ///< maybe while it came: its intro knows only the former size
    bool isCounted_ = false;
    bool hidesMiniGame_ = false;
    bool isOutside_ = false;
    bool removeFromContainersDeferred_ = false;
};

// What the global event manager hears.

struct PopupEvent : Events::IManagedEvent {
    explicit PopupEvent(KestrowLib::Popup& popup) : Popup(&popup) {}
    KestrowLib::Popup* Popup;
};
struct PopupOpenedEvent : PopupEvent {
    using PopupEvent::PopupEvent;
};
struct PopupClosedEvent : PopupEvent {
    using PopupEvent::PopupEvent;
};

/// All popups that there are; one for each run of the program.
struct PopupStack {
    static PopupStack& Current();

    /// The popups, the oldest first.
    std::vector<engine::Ref<Popup>> popups;
    /// Popups that are seen now.
    int visibleCount = 0;
    /// The place of the highest popup.
    int depth = 0;
    /// Of newer screens that have come in front of the popups, and may stay when those have gone.
    std::vector<engine::Ref<engine::Canvas>> canvasesInFront;
    /// One that was asked for by its class has come, or is gone.
    Kestrow::SDK::React::Event<Popup&, bool> visibilityChanged;

    /// A newer screen that comes: it lies in front of all popups, and of the newer screens before it.
    void PutInFront(const engine::Scene& screen);
};

}  // namespace KestrowLib
