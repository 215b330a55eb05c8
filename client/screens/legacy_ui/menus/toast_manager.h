#pragma once

#include <deque>
#include <memory>
#include <string>
#include <vector>

#include "client/base/core/behaviour/persistent_singleton.h"
#include "client/screens/content/templates/scene_object_pool.h"
#include "client/screens/legacy_ui/menus/widget_toast.h"
#include "client/shell/neighbours/i_toasts.h"

namespace KestrowLib {

/// Short news that slide in at the upper right of any screen, three at a time, the newest at the top:
///   ToastManager::FireInfoToast(title, message);
/// What nobody has asked for comes alone: three at a time are answers to what the player does, and questions.
/// A screen that has no room for them there names a place (`INoticePlace`), which takes one at a time.
/// Each stays for its time, but they leave from the bottom only, one after the other. During travels none comes.
class ToastManager : public PersistentSingleton<ToastManager, ReuseSceneObject>, public IToasts {
public:
    static constexpr int MAX_SIMULTANEOUS_TOASTS = 3;
    static constexpr float TOAST_SHOW_ANIMATION_TIME = 0.6f;
    static constexpr float TOAST_HIDE_ANIMATION_TIME = 0.3f;

    static void Describe(engine::ClassBuilder<ToastManager>& type);

    /// From its template, once in a run. Before that nobody shows toasts.
    static void InitializeToastManager();
    /// As soon as the game is set up.
    static void StartWithTheGame();

    static void FireToast(MessageType type, const std::string& title, const std::string& message, float delay,
                          ToastData::Dismissed onManualDismiss = {});

    /// What the player has touched. Whoever goes on to touch other things sees only the newest one.
    static void Explain(const std::string& title, const std::string& message);

    /// Shows it as soon as there is room, unless somebody refuses it.
    void AddNewToastData(std::shared_ptr<const ToastData> data);
    /// Asked in this order; false refuses it.
    std::vector<engine::Delegate<bool(const ToastData&)>> OnValidateToast;

    bool IsShowing() const { return !showingToasts_.empty(); }
    /// Only the lowest leaves.
    void DismissToast(WidgetToast& toast);

    // For the folders below.

    void AddFriend(std::int64_t accountId, const std::string& name, float delay) override;
    void AddNews(const std::string& title, const std::string& message, float delay) override;
    void FireInfoToast(const std::string& title, const std::string& message) override;
    void FireErrorToast(const std::string& title, const std::string& message) override;
    void AddDecision(const std::string& message, float seconds,
                     engine::Delegate<void(bool accept)> onDecided) override {
        Ask(message, seconds, std::move(onDecided), false);
    }
    void AddBetRaise(const std::string& message, float seconds,
                     engine::Delegate<void(bool accept)> onDecided) override {
        Ask(message, seconds, std::move(onDecided), true);
    }
    bool IsAsking() const override;
    /// One without an id or a title isn't worth a word.
    void AddAchievement(const engine::GameServerObject& achievement) override;
    std::shared_ptr<const void> HoldNews() override;
    void DismissAll() override;

protected:
    void OnAwake() override;
    void OnLateUpdate() override;
    void OnTravelToSceneStarted(const std::string& currentScene, const std::string& newScene) override;

private:
    void OnOldSceneGone(const std::string& oldScene, const std::string& newScene);
    void Ask(const std::string& message, float seconds, engine::Delegate<void(bool accept)> onDecided, bool raisesBet);
    void PlaceCorner();
    engine::Vec2 PlaceOf(int position) const;
    using Queue = std::deque<std::shared_ptr<const ToastData>>;
    Queue::iterator FindNext();
    bool IsPlayerBusy() const;
    bool IsMomentFor(const ToastData& data) const;
    void ShowNext(Queue::iterator next);
    void ReplaceExplanation(std::shared_ptr<const ToastData> data);
    void UpdateLast();
    void DismissOld();
    void DismissCovered();
    void WithdrawMootQuestions();
    void TakeAway(WidgetToast& toast);

    std::shared_ptr<engine::SceneObject> toastTemplate_;
    std::shared_ptr<Pool> toastsPool_;
    std::vector<engine::Ref<engine::SceneObject>> positions_;
    Queue dataQueu_;
    std::weak_ptr<const void> newsOfScene_;
    double busyUntil_ = 0;                                 ///< for what can wait
    float scale_ = 1;                                      ///< of those that show
    std::vector<engine::Ref<WidgetToast>> showingToasts_;  ///< in the order in which they came
};

}  // namespace KestrowLib
