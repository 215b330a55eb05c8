/*
 * Carries one toast from its data to its dismissal. InitData stores the data and the two buttons
 * of its layout, ShowAction and HideAction slide the toast in and out along x, and the end of a
 * touch may answer or close it. A question waits until one of its buttons is hit, while other
 * toasts go with a tap. Dismiss tells the owner given to InitData first and the data afterwards.
 */
#include "client/screens/legacy_ui/menus/widget_toast.h"

#include "client/base/core/neighbours/i_campaigns.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/screens/legacy_ui/actions/node_actions.h"
#include "client/screens/legacy_ui/menus/toast_layouts.h"
#include "client/screens/legacy_ui/scenes/game_scene.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "client/servers/net/facade/room_info.h"
#include "client/servers/net/users/user_variables.h"
#include "client/shell/scenes/base_scene.h"
#include "client/shell/scenes/current_scene.h"
#include "client/shell/travel/traveler.h"
#include "engine/app/application.h"
#include "engine/render/renderer.h"

namespace KestrowLib {

namespace {
constexpr float OutsideDistance = 600;  ///< from where toasts come, and where they go
}

MessageToastData::MessageToastData(MessageType type, std::string title, std::string message, float delay,
                                   Dismissed onManualDismiss)
    : ToastData(delay, std::move(onManualDismiss)), Type(type), Title(std::move(title)), Message(std::move(message)) {
    // The value of MessageType is the index, so the order here must match the enum: 0 gives
    // "ico-chat", 4 gives "ico-regalo". A new type needs its entry at the same place.
    static constexpr const char* Icons[] = {"chat", "info", "cuidado", "peligro", "regalo"};
    IconName = std::string("ico-") + Icons[int(type)];
}

void WidgetToast::InitData(std::shared_ptr<const ToastData> data, ToastData::Dismissed onDismissed) {
    data_ = std::move(data);
    onDismissed_ = std::move(onDismissed);
    const auto [button, extraButton] = ToastLayouts::Show(*this, *data_);
    button_ = button;
    extraButton_ = extraButton;
}

void WidgetToast::ShowAction(engine::Vec2 place, float duration) {
    ShowTime = engine::Application::Current().Clock().RealTime();
    // The distance follows the toast's own scale: at 0.5 it starts 300 beyond its place.
    Transform().SetPosition(place + engine::Vec2{OutsideDistance * Transform().LocalScale().x, 0});
    MoveAction(place, duration);
}

// Starts from where the toast is now, so it may also interrupt a move that is under way.
void WidgetToast::HideAction(float duration, Moved onFinished) {
    MoveAction(Transform().Position().Xy() + engine::Vec2{OutsideDistance * Transform().LocalScale().x, 0}, duration,
               std::move(onFinished));
}

void WidgetToast::MoveAction(engine::Vec2 to, float duration, Moved onFinished) {
    StopAllActions();
    RunAction(NodeActionMoveTo::Create(duration, to, true, Interpolator::Exp10Out)
                  ->SetPauseOnFreeze(true)
                  ->OnFinish({*this, [onFinished](NodeAction&) { onFinished(); }}));
}

void WidgetToast::ResetSortingOrder() {
    // Adds 1 minus the present order: from 31 that is -30, which leads back to 1 however often it
    // was increased.
    Extensions::MiscExt::IncSortingOrderRecursively(Object(), 1 - Extensions::MiscExt::GetSortingOrder(Object()));
}

void WidgetToast::IncreaseSortingOrder() { Extensions::MiscExt::IncSortingOrderRecursively(Object(), 10); }

bool WidgetToast::IsTimeFor(const ToastData& data) {
    const auto* const question = dynamic_cast<const DecisionToastData*>(&data);
    return !GameScene::IsCurrentWaiting() || (question && !question->RaisesBet);
}

bool WidgetToast::IsClickable() const {
    auto* scene = CurrentScene::Get();
    return scene && !scene->BaseScene().IsLoadingPopupOpen && !Traveler::IsTraveling() && IsTimeFor(*data_);
}

void WidgetToast::OnTouchBegan(const UITypes::InputData& data) {
    Widget::OnTouchBegan(data);
    BreakInputChain();
}

void WidgetToast::OnTouchEnded(const UITypes::InputData& data) {
    Widget::OnTouchEnded(data);
    if (!IsClickable() || !Last) return;
    const auto* const question = dynamic_cast<const DecisionToastData*>(data_.get());
    if (!question) return ManualClose(data.TouchPos);
    // A question is answered by its buttons alone.
    if (question->RaisesBet && button_ && button_->ContainsPoint(data.TouchPos) && !CanAfford())
        return ICampaigns::Current().KnockDecisionPoint("NO_COINS");
    // A hit on the first button keeps the second from being tried. If neither is hit, the question
    // stays.
    const bool isAnswered = Fire(button_, data.TouchPos) || Fire(extraButton_, data.TouchPos);
    if (isAnswered) Dismiss();
}

/// Twice what is played for at the table.
bool WidgetToast::CanAfford() {
    // With a bet of 50, 99 coins are too few and 100 suffice. Without player data the tap is let
    // through.
    const UserVariables* player = IGameClient::Current().PlayerVariables();
    return !player || player->Coins >= 2 * RoomInfo::Current().BetCoins;
}

// Closes the toast whether or not a button was hit, and asks neither IsClickable nor CanAfford.
void WidgetToast::ManualClose(engine::Vec2 point) {
    if (!Last) return;
    Fire(button_, point);
    Fire(extraButton_, point);
    Dismiss();
}

bool WidgetToast::Fire(const engine::Ref<Button>& button, engine::Vec2 point) {
    if (!button || !button->Object().IsActiveInHierarchy() || !button->ContainsPoint(point)) return false;
    button->OnTouched(*button);
    return true;
}

// The local pointer keeps the old data alive for the last call, even if onDismissed_ leads to a
// new InitData.
void WidgetToast::Dismiss() {
    const auto data = data_;  // the toast may be used anew
    onDismissed_(*this);
    data->OnManualDismiss(*this);
}

void WidgetToast::Describe(engine::ClassBuilder<WidgetToast>& type) { type.Base<Widget>(); }

}  // namespace KestrowLib
