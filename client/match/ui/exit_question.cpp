#include "client/match/ui/exit_question.h"

#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_campaigns.h"
#include "client/servers/net/facade/room_info.h"
#include "client/shell/app/log_out.h"
#include "client/shell/neighbours/i_cup.h"
#include "engine/anim/tween.h"
#include "engine/app/application.h"
#include "engine/input/input.h"

namespace TandrelRudivirod::Presentation {

using Application::Shouter::ZuruvevShouterKeys;
using OnTap = engine::Delegate<void()>;

void ExitQuestion::Describe(ClassBuilder<ExitQuestion>& type) {
    type.Base<Actor>()
        .Inject(&ExitQuestion::signals_)
        .Inject(&ExitQuestion::sounds_)
        .Field("panel", &ExitQuestion::panel_)
        .Field("question", &ExitQuestion::question_)
        .Field("cost", &ExitQuestion::cost_)
        .Field("leaveText", &ExitQuestion::leaveText_)
        .Field("exitButton", &ExitQuestion::exitButton_)
        .Field("stay", &ExitQuestion::stay_)
        .Field("leave", &ExitQuestion::leave_);
}

void ExitQuestion::OnStart() {
    Actor::OnStart();
    way_ = KestrowLib::IOC::ActiveContainer::CreateInstance<MatchExit>();
    signals_->Subscribe<&ExitQuestion::OnExitWanted>(this);
    exitButton_->OnTap({*this, [this] { Ask(false); }});
    stay_->OnTap(OnTap::Of<&ExitQuestion::Stay>(this));
    leave_->OnTap({*this, [this] { Leave(); }});
    panel_->Object().SetActive(false);
    engine::Application::Current().Get<engine::Input>().OnBack(
        engine::Delegate<bool()>::Of<&ExitQuestion::TakeBackKey>(this));
}

bool ExitQuestion::TakeBackKey() {
    if (!panel_->Object().IsActive())
        Ask(false);
    else if (panel_->IsInteractable())
        Stay();
    return true;
}

void ExitQuestion::Ask(bool logsOut) {
    sounds_->PlaySound(ZuruvevShouterKeys::GameTap01);
    logsOut_ = logsOut;
    const std::int64_t stake = KestrowLib::RoomInfo::Current().BetCoins;
    question_->SetLabelText(logsOut ? "Match.LogOutQuestion" : "Match.LeaveQuestion");
    if (KestrowLib::ICup::Current().IsPlaying())
        cost_->SetLabelText("Match.LeaveCup");
    else if (stake > 0)
        cost_->SetLabelText("Match.LeaveCost", {stake});
    else
        cost_->SetLabelText("Match.LeaveFree");
    leaveText_->SetLabelText(logsOut ? "Settings.LogOut" : "Match.Leave");
    panel_->Object().SetActive(true);
    panel_->SetInteractable(true);
    panel_->SetAlpha(0);
    engine::FadeTo(*panel_, 1, 0.18f);
}

void ExitQuestion::Stay() {
    sounds_->PlaySound(ZuruvevShouterKeys::GameTap01);
    panel_->Object().SetActive(false);
}

/// The way to the lobby, or to the login, replaces this screen.
engine::Task<> ExitQuestion::Leave() {
    sounds_->PlaySound(ZuruvevShouterKeys::GameTap01);
    panel_->SetInteractable(false);
    KestrowLib::ICampaigns::Current().SetLastGameResult("GAME_LEAVE");
    const bool isOut = co_await way_->Leave();
    if (!isOut)
        panel_->SetInteractable(true);
    else if (logsOut_)
        KestrowLib::LogOut();
}

}  // namespace TandrelRudivirod::Presentation
