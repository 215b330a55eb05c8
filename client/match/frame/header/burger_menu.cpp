#include "client/match/frame/header/burger_menu.h"

#include "client/base/core/extensions/scene_object_utilities.h"
#include "client/base/core/neighbours/i_campaigns.h"
#include "client/screens/fx/sound/audio_manager.h"
#include "client/screens/views/kit/layout_groups.h"
#include "client/shell/neighbours/i_cup.h"
#include "engine/app/application.h"
#include "engine/input/button.h"
#include "engine/input/input.h"
#include "engine/render/canvas.h"
#include "engine/tasks/scheduler.h"

namespace TandrelRudivirod::Presentation {

using Kestrow::SDK::UI::Layouts::LayoutGroup;
using KestrowLib::Extensions::MiscExt::SetActive;

void BurgerMenu::Describe(ClassBuilder<BurgerMenu>& type) {
    using Self = BurgerMenu;
    type.Base<Actor>()
        .Inject(&Self::match_)
        .Field("showSequencer", &Self::showSequencer_)
        .Field("hideSequencer", &Self::hideSequencer_)
        .Field("mainCanvasGroup", &Self::mainCanvasGroup_)
        .Field("closeTransparentButton", &Self::closeTransparentButton_)
        .Field("modeText", &Self::modeText_)
        .Field("rulesButton", &Self::rulesButton_)
        .Field("rulesButtonBehaviour", &Self::rulesButtonBehaviour_)
        .Field("vibrationToggle", &Self::vibrationToggle_)
        .Field("optionsButton", &Self::optionsButton_)
        .Field("exitButton", &Self::exitButton_)
        .Field("musicButton", &Self::musicButton_)
        .Field("musicButtonLabel", &Self::musicButtonLabel_)
        .Field("musicIcon", &Self::musicIcon_)
        .Field("musicIconBinding", &Self::musicIconBinding_)
        .Field("musicOnSprite", &Self::musicOnSprite_)
        .Field("musicOffSprite", &Self::musicOffSprite_)
        .Field("enableRules", &Self::enableRules_)
        .Field("enableVibration", &Self::enableVibration_)
        .Field("enableExit", &Self::enableExit_)
        .Field("enableMusic", &Self::enableMusic_)
        .Operation("show", &Self::Show)
        .Operation("hide", &Self::Hide);
}

void BurgerMenu::OnAwake() {
    Actor::OnAwake();
    SetOpen(false);
}

void BurgerMenu::OnStart() {
    Actor::OnStart();
    if (enableRules_ && rulesButtonBehaviour_)
        rulesButtonBehaviour_->AddExtraParams(DecisionPointButton::HELP_PARAM_NAME, match_->GetCurrentGameType());
    SetModeText();
    if (musicButton_) musicButton_->OnClick.AddListener<&BurgerMenu::OnMusicButtonCLicked>(this);
    for (const auto& button : {optionsButton_, exitButton_})  // each opens something else
        if (auto* const way = button ? button->Get<engine::TapButton>() : nullptr)
            way->OnTap(engine::Delegate<void()>::Of<&BurgerMenu::Hide>(this));
}

bool BurgerMenu::TakeBackKey() {
    Hide();
    return true;
}

engine::Task<> BurgerMenu::SetModeText() {
    const std::function<bool()> isKnown = [this] {
        return match_->GetRoomBagCoins() != 0 || KestrowLib::ICup::Current().IsPlaying();  // which has no stakes
    };
    co_await engine::Until(isKnown);
    if (!modeText_) co_return;
    if (match_->IsRoomPairs())
        modeText_->SetLabelText("Generic.Pairs");
    else
        modeText_->SetLabelText("Generic.PlayersNum", {match_->GetCurrentPlayersAmount()});
}

// Open and closed

void BurgerMenu::SetOpen(bool isOpen) {
    shown_ = isOpen;
    if (mainCanvasGroup_) {
        mainCanvasGroup_->SetInteractable(isOpen);
        mainCanvasGroup_->SetTakesTouches(isOpen);
    }
    SetActive(closeTransparentButton_, isOpen);
    auto& input = engine::Application::Current().Get<engine::Input>();
    const auto taker = engine::Delegate<bool()>::Of<&BurgerMenu::TakeBackKey>(this);
    isOpen ? input.OnBack(taker) : input.RemoveOnBack(taker);
}

void BurgerMenu::Show() {
    if (shown_) return;
    SetActive(rulesButton_, enableRules_ && KestrowLib::ICampaigns::HasCurrent());  // who would show them else?
    SetActive(vibrationToggle_, enableVibration_);
    SetActive(exitButton_, enableExit_);
    SetActive(musicButton_, enableMusic_);
    SetModeText();  // more players may have come
    const auto* const audio = KestrowLib::AudioManager::Instance();
    EnableMusicButton(!audio || audio->IsMusicConfiguredAsEnabled());  // the options have a switch, too
    if (auto* const lines = modeText_ ? modeText_->Object().GetInAncestors<LayoutGroup>() : nullptr) lines->Rebuild();
    SetOpen(true);
    if (hideSequencer_) hideSequencer_->Stop();
    if (showSequencer_) showSequencer_->Execute();
}

void BurgerMenu::Hide() {
    if (!shown_) return;
    SetOpen(false);
    if (showSequencer_) showSequencer_->Stop();
    if (hideSequencer_) hideSequencer_->Execute();
}

// The music

void BurgerMenu::EnableMusicButton(bool isOn) {
    auto* const audio = KestrowLib::AudioManager::Instance();
    if (audio && audio->IsMusicConfiguredAsEnabled() != isOn) audio->SetMusicEnabled(isOn);
    const auto& sprite = isOn ? musicOnSprite_ : musicOffSprite_;
    if (musicIcon_) musicIcon_->SetSprite(sprite);
    if (musicIconBinding_ && sprite) musicIconBinding_->Refresh(sprite->name);
    if (musicButtonLabel_) musicButtonLabel_->SetLabelText(isOn ? "Settings.MusicOn" : "Settings.MusicOff");
}

void BurgerMenu::OnMusicButtonCLicked() {
    const auto* const audio = KestrowLib::AudioManager::Instance();
    if (audio) EnableMusicButton(!audio->IsMusicConfiguredAsEnabled());
}

}  // namespace TandrelRudivirod::Presentation
