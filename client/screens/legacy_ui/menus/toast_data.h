#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "client/base/core/neighbours/i_popups.h"
#include "engine/base/delegate.h"

namespace KestrowLib {

class WidgetToast;

/// What a toast tells. ToastManager shows it.
struct ToastData {
    using Dismissed = engine::Delegate<void(WidgetToast&)>;

    explicit ToastData(float delay = 3, Dismissed onManualDismiss = {})
        : Delay(delay), OnManualDismiss(std::move(onManualDismiss)) {}
    virtual ~ToastData() = default;

    float Delay;  ///< seconds on the screen
    /// What nobody has asked for waits until nothing lies in front, and leaves when something does.
    ScreenMoment Moment = ScreenMoment::Now;
    /// Tells of what the player has touched: the next one that does takes its place.
    bool IsExplanation = false;
    /// The player has tapped it away.
    Dismissed OnManualDismiss;
};

enum class MessageType { Chat, Info, Warning, Error, Gift };

/// A title and a text with a picture that says what kind it is.
struct MessageToastData : ToastData {
    MessageToastData(MessageType type, std::string title, std::string message, float delay = 3,
                     Dismissed onManualDismiss = {});

    MessageType Type;
    std::string Title, Message, IconName;
};

/// A friend has come.
struct FriendToastData : ToastData {
    FriendToastData(std::int64_t id, std::string nickname, float delay = 3, Dismissed onManualDismiss = {})
        : ToastData(delay, std::move(onManualDismiss)), friendId(id), friendNickname(std::move(nickname)) {}

    std::int64_t friendId;  ///< of the account
    std::string friendNickname;
};

/// A question.
struct DecisionToastData : ToastData {
    DecisionToastData(std::string message, float delay, engine::Delegate<void()> accepted,
                      engine::Delegate<void()> rejected, Dismissed onManualDismiss = {})
        : ToastData(delay, std::move(onManualDismiss)),
          Message(std::move(message)),
          OnAccepted(std::move(accepted)),
          OnRejected(std::move(rejected)) {}

    std::string Message;
    engine::Delegate<void()> OnAccepted, OnRejected;
    bool RaisesBet = false;  ///< of the match that the player is in
    /// Whoever asked has gone, or doesn't want to know any more.
    std::function<bool()> IsMoot = [] { return false; };
};

/// Something that the player has achieved, as toasts show it.
struct ToastAchievement {
    std::string Title, Description, ImageUrl;
    std::int64_t Points = 0;
    std::optional<std::int64_t> Coins;
    bool IsSharedAtOnce = false;
};
struct AchievementToastData : ToastData {
    explicit AchievementToastData(ToastAchievement achievement) : Achievement(std::move(achievement)) {}
    ToastAchievement Achievement;
};

}  // namespace KestrowLib
