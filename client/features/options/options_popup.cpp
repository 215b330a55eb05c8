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

constexpr float Gap = 10;           ///< between two buttons
constexpr float Margin = 30;        ///< beside them
constexpr float FullColumn = 0.6f;  ///< of all that there is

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
    for (SceneObject* list : lists) {
        auto& place = dynamic_cast<RectTransform&>(list->Transform());
        lists_.push_back({&place, place.AnchoredPosition().y});
    }
    frame_ = card_->SizeDelta();
    Arrange();
}

/// The phone may be turned.
void OptionsPopup::Frame() {
    const auto* const screen = dynamic_cast<const RectTransform*>(&group_->Transform());
    if (screen && !lists_.empty() && screen->Size() != fittedInto_) Arrange();
}

void OptionsPopup::Arrange() {
    const auto* const screen = dynamic_cast<const RectTransform*>(&group_->Transform());
    fittedInto_ = screen ? screen->Size() : engine::Vec2();  // none before a camera sees it
    std::vector<std::pair<List, float>> stacks;
    float total = 0;
    for (const List& list : lists_) {
        if (!list.place || !list.place->Object().IsActive()) continue;
        stacks.emplace_back(list, Stack(list.place->Object()));
        total += stacks.back().second;
    }
    const bool hasTwo = fittedInto_.x > fittedInto_.y && stacks.size() > 1 && total + frame_.y > fittedInto_.y;
    float heights[2] = {};
    std::size_t column = 0;
    for (const auto& [list, height] : stacks) {
        if (hasTwo && heights[0] > 0 && heights[0] + height > total * FullColumn) column = 1;
        const float share = hasTwo ? 0.5f : 1, inner = hasTwo ? Margin - Gap : 0;
        list.place->SetAnchorMin({share * float(column), 1});
        list.place->SetAnchorMax({share * float(column + 1), 1});
        list.place->SetSizeDelta({inner - 2 * Margin, list.place->SizeDelta().y});
        list.place->SetAnchoredPosition({column == 0 ? inner / 2 : -inner / 2, list.top - heights[column]});
        heights[column] += height;
    }
    const float width = hasTwo ? 2 * frame_.x - Margin : frame_.x, height = std::max(heights[0], heights[1]) + frame_.y;
    card_->SetSizeDelta({width, height});
    const float scale = fittedInto_.y > 0 ? std::min(1.f, fittedInto_.y / height) : 1;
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
