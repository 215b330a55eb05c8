#include "client/features/options/options_popup.h"

#include <algorithm>

#include "client/base/core/neighbours/i_shouter.h"
#include "client/features/options/configurable_button.h"
#include "client/servers/settings/records/audio_user_settings.h"
#include "engine/app/application.h"

namespace TandrelRudivirod::Presentation {
namespace {

using engine::RectTransform;
using engine::SceneObject;
using KestrowLib::CommonShouterKeys, KestrowLib::IShouter;
using KestrowLib::Settings::AudioUserSettings;

constexpr float Gap = 10;  ///< between two buttons

void Connect(engine::TapButton& button, engine::Delegate<void()> onTap) {
    button.OnTap(engine::Delegate<void()>::Free([] { IShouter::Current().Shout(CommonShouterKeys::ButtonClick); }));
    button.OnTap(std::move(onTap));
}

/// One below the other; answers how high they are together.
float Stack(SceneObject& list) {
    float height = 0;
    for (const auto& child : list.Children()) {
        auto* place = dynamic_cast<RectTransform*>(&child->Transform());
        if (!place || !child->IsActive()) continue;
        place->SetAnchoredPosition({0, -height});
        height += place->Size().y + Gap;
    }
    return height;
}

}  // namespace

void OptionsPopup::Describe(engine::ClassBuilder<OptionsPopup>& type) {
    type.Base<Actor>()
        .Field("group", &OptionsPopup::group_)
        .Field("shade", &OptionsPopup::shade_)
        .Field("card", &OptionsPopup::card_)
        .Field("close", &OptionsPopup::close_)
        .Field("soundButton", &OptionsPopup::soundButton_)
        .Field("musicButton", &OptionsPopup::musicButton_);
}

void OptionsPopup::OnStart() {
    Actor::OnStart();
    const auto& audio = AudioUserSettings::Current();
    EnableSoundButton(audio.IsSfxEnabled());
    EnableMusicButton(audio.IsMusicEnabled());
    Connect(*soundButton_->Get<engine::TapButton>(), OnTap::Of<&OptionsPopup::OnSoundButtonClicked>(this));
    Connect(*musicButton_->Get<engine::TapButton>(), OnTap::Of<&OptionsPopup::OnMusicButtonClicked>(this));
    close_->OnTap(OnTap::Of<&OptionsPopup::Exit>(this));
    engine::Application::Current().Get<engine::Input>().OnBack(
        engine::Delegate<bool()>::Of<&OptionsPopup::TakeBackKey>(this));
}

void OptionsPopup::Bind(SceneObject* button, const char* captionKey, bool leadsSomewhere, OnTap onTap) {
    if (!button) return;
    if (!leadsSomewhere) button->SetActive(false);
    if (*captionKey) button->GetAllInTree<KestrowLib::LocalizedLabel>(true).front()->SetLabelText(captionKey);
    Connect(*button->Get<ConfigurableButton>()->Button(), std::move(onTap));
}

void OptionsPopup::FitCard(std::initializer_list<SceneObject*> lists) {
    const engine::Vec2 size = card_->SizeDelta();
    float height = 0;
    for (SceneObject* list : lists) {
        if (!list->IsActive()) continue;
        auto& place = dynamic_cast<RectTransform&>(list->Transform());
        place.SetAnchoredPosition(place.AnchoredPosition() - engine::Vec2{0, height});
        height += Stack(*list);
    }
    height += size.y;
    card_->SetSizeDelta({size.x, height});
    const auto* const screen = dynamic_cast<const RectTransform*>(&group_->Transform());
    const float scale = screen ? std::min(1.f, screen->Size().y / height) : 1;  // none before a camera sees it
    card_->SetLocalScale({scale, scale, 1});
}

bool OptionsPopup::TakeBackKey() {
    Exit();
    return true;
}

void OptionsPopup::Tapped(const engine::TouchEvent& event) {
    if (event.area && &event.area->Object() == shade_.Get()) Exit();
}

void OptionsPopup::Exit() {
    if (!group_->IsInteractable()) return;
    group_->SetInteractable(false);
    IShouter::Current().Shout(CommonShouterKeys::ButtonClose);
    Outro().OnComplete([this] { engine::Application::Current().Scenes().Unload(*Object().Scene()); });
}

void OptionsPopup::EnableSoundButton(bool value) {
    soundButton_->Show(value, value ? "Settings.SoundOn" : "Settings.SoundOff");
}

void OptionsPopup::EnableMusicButton(bool value) {
    musicButton_->Show(value, value ? "Settings.MusicOn" : "Settings.MusicOff");
}

void OptionsPopup::OnSoundButtonClicked() {
    auto* const audio = AudioUserSettings::Instance();
    if (!audio) return;
    audio->SetSfxEnabled(!audio->IsSfxEnabled());
    EnableSoundButton(audio->IsSfxEnabled());
}

void OptionsPopup::OnMusicButtonClicked() {
    auto* const audio = AudioUserSettings::Instance();
    if (!audio) return;
    audio->SetMusicEnabled(!audio->IsMusicEnabled());
    EnableMusicButton(audio->IsMusicEnabled());
}

}  // namespace TandrelRudivirod::Presentation
