#pragma once

#include <cstdint>
#include <deque>
#include <optional>
#include <string>

#include "client/base/core/behaviour/persistent_singleton.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "client/servers/net/users/benefit_kinds.h"

namespace engine {
class Camera;
}

namespace KestrowLib {

class ProgressBarMask;

/// What the player gets for something, as the backend tells it.
struct NotificationProgressBenefitData {
    using Kind = Kestrow::SDK::ApiRest::Common::Models::BenefitDesc;

    Kind BenefitDesc = Kind::LobbyItem;
    std::string BenefitPath;  ///< of its picture
    int BenefitAmount = 0;
    engine::Value BenefitValue;

    bool IsItem() const { return BenefitDesc == Kind::Chest || BenefitDesc == Kind::LobbyItem; }
    /// "+20"; empty for an item without a number.
    std::string AmountText() const;
    /// The picture of a currency.
    const char* SpriteName() const;
};

/// The player has come further with something, a mission perhaps.
struct NotificationProgressData {
    std::shared_ptr<const engine::SceneObject> Template;  ///< of the panel
    std::string Uid, Title, LogoPath;
    int TotalElements = 0, ProgressBefore = 0, ProgressAfter = 0;
    std::optional<NotificationProgressBenefitData> Benefit;
    engine::Delegate<void(const std::string& uid)> OnUpdatedProgress;  ///< the player sees it
};

/// A panel that comes down from the upper edge, fills its bar and goes again. A screen that has no room for it there
/// names a place (`INoticePlace`), to which it comes from the right. Children that it knows: "LabelTitle",
/// "SpriteNotificationLogo", "ProgressBar", "LabelComplete" and "Prize" with "LabelCurrencyPrize",
/// "SpriteCurrencyPrize" and "SpriteRemotePrize".
class NotificationProgressWidget : public Button {
public:
    static void Describe(engine::ClassBuilder<NotificationProgressWidget>& type);

    void Init(NotificationProgressData data);
    const NotificationProgressData& Data() const { return data_; }
    /// Goes away; does nothing when it does so already.
    void Leave();
    bool IsLeaving() const { return isLeaving_; }
    /// The player has seen how far it is.
    bool HasTold() const { return hasTold_; }

protected:
    void OnAwake() override;
    void OnStart() override;

    virtual void InitNotification();
    virtual void InitPrizes();
    virtual void UpdateNotification();
    virtual void OnProgressFull();

private:
    float timeAnimDown_ = 0.2f, timeAnimStayDownBeforeUpdating_ = 0.5f, timeAnimStayDownBeforeGoingUp_ = 3;
    float timeAnimUp_ = 0.2f, timeBlinkComplete_ = 1, timeBeforeDestroy_ = 0.2f;

    void FindPlace(const engine::Camera& camera);

    NotificationProgressData data_;
    engine::Ref<ProgressBarMask> progressBar_;
    engine::Ref<Node> labelComplete_;
    engine::Vec2 outside_, place_;
    bool hasTold_ = false, isLeaving_ = false;
};

/// Shows one after the other, in the lobby and in matches; elsewhere they wait, and as long as a screen lies in front:
/// a result, a celebration, a campaign's page. One that is there when such a screen opens makes room for it, and comes
/// back if it hasn't told its news.
///   NotificationProgressManager::Instance()->AddNotification({.Template = panel, .Title = "…", .TotalElements = 10});
class NotificationProgressManager : public PersistentSingleton<NotificationProgressManager> {
public:
    static void Describe(engine::ClassBuilder<NotificationProgressManager>& type);
    /// What waits already is told together with it.
    void AddNotification(NotificationProgressData notification);
    /// The player has seen it elsewhere.
    void Withdraw(const std::string& uid);
    /// How much its panel takes of the screen from above, in units of the world. 0 while there is none.
    float TakenHeight() const;

protected:
    void OnLateUpdate() override;

private:
    static bool IsPlaceTaken();
    void MakeRoom();

    std::deque<NotificationProgressData> queue_;
    engine::Ref<engine::SceneObject> shown_;
};

/// The small number on a button or a picture; it jumps when it changes. Its text is the child "LabelCount".
class NotificationIcon : public Node {
public:
    static void Describe(engine::ClassBuilder<NotificationIcon>& type);

    void SetCount(int count);
    int GetCount() const { return std::max(0, count_); }

private:
    float animScale_ = 0.5f;
    int count_ = -1;
};

}  // namespace KestrowLib
