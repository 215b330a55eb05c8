#include "client/features/options/options_popup.h"

#include <algorithm>
#include <limits>
#include <span>

#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/neighbours/i_shouter.h"
#include "client/features/options/configurable_button.h"
#include "client/screens/legacy_ui/popups/popup.h"
#include "engine/app/application.h"

namespace TandrelRudivirod::Presentation {
namespace {

using engine::RectTransform;
using engine::SceneObject;
using KestrowLib::CommonShouterKeys, KestrowLib::IShouter;
using KestrowLib::Settings::AudioUserSettings;

constexpr float Gap = 10;              ///< between two buttons
constexpr float SideRoom = 40;         ///< beside the card
constexpr float LeastForSwitch = 360;  ///< a narrower column has no room for its words
constexpr std::size_t MostColumns = 3;

void Connect(engine::TapButton& button, engine::Delegate<void()> onTap) {
    button.OnTap(engine::Delegate<void()>::Free([] { IShouter::Current().Shout(CommonShouterKeys::ButtonClick); }));
    button.OnTap(std::move(onTap));
}

/// From the top of a column to the bottom, then on in the next one; answers where the highest ends.
float Place(std::span<RectTransform* const> buttons, std::size_t columns, float top = 0) {
    const std::size_t rows = (buttons.size() + columns - 1) / columns;
    const float width = 1 / float(columns);
    float height = top, highest = top;
    for (std::size_t i = 0; i < buttons.size(); ++i) {
        if (i % rows == 0) height = top;
        const float column = float(i / rows);
        buttons[i]->SetAnchorMin({width * column, 1});
        buttons[i]->SetAnchorMax({width * (column + 1), 1});
        buttons[i]->SetSizeDelta({columns > 1 ? -Gap : 0, buttons[i]->Size().y});
        buttons[i]->SetAnchoredPosition({0, -height});
        height += buttons[i]->Size().y + Gap;
        highest = std::max(highest, height);
    }
    return highest;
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
    KestrowLib::PopupStack::Current().PutInFront(*Object().Scene());
    ShowAudio();
    KestrowLib::Events::GlobalEventManager::AddListener<&OptionsPopup::OnAudioChanged>(this);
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
    lists_.assign(lists.begin(), lists.end());
    frame_ = card_->SizeDelta();
    Arrange();
}

/// The phone may be turned.
void OptionsPopup::Frame() {
    const auto* const screen = group_->Transform().AsRect();
    if (screen && !lists_.empty() && screen->Size() != fittedInto_) Arrange();
}

void OptionsPopup::Arrange() {
    const auto* const screen = group_->Transform().AsRect();
    fittedInto_ = screen ? screen->Size() : engine::Vec2();  // none before a camera sees it
    const float room = fittedInto_.y > 0 ? fittedInto_.y : std::numeric_limits<float>::infinity();
    std::vector<RectTransform*> buttons;
    for (const auto& list : lists_)
        for (const auto& button : list ? list->Children() : std::vector<std::shared_ptr<SceneObject>>())
            if (auto* const place = button->Transform().AsRect(); place && button->IsActive())
                if (list->IsActive()) buttons.push_back(place);
    const auto isLink = [](const RectTransform* button) {
        return button->Object().Get<ConfigurableButton>() != nullptr;
    };
    const auto links = std::ranges::find_if(buttons, isLink);  // behind the switches
    const float widest = std::max(frame_.x, fittedInto_.x - 2 * SideRoom);
    const auto place = [&](std::size_t columns) {
        const auto inColumns = widest < float(columns) * LeastForSwitch ? links : buttons.begin();
        const float top = Place({buttons.begin(), inColumns}, 1);
        return Place({inColumns, buttons.end()}, columns, top) + frame_.y;
    };
    std::size_t columns = 1;
    float height = place(columns);
    while (columns < MostColumns && height > room) height = place(++columns);
    card_->SetSizeDelta({std::min(float(columns) * frame_.x, widest), height});
    const float scale = std::min(1.f, room / height);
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

void OptionsPopup::OnAudioChanged(const KestrowLib::Settings::AudioUserSettingsChangedEvent&) { ShowAudio(); }

void OptionsPopup::ShowAudio() {
    const auto& audio = AudioUserSettings::Current();
    EnableSoundButton(audio.IsSfxEnabled());
    EnableMusicButton(audio.IsMusicEnabled());
}

void OptionsPopup::OnSoundButtonClicked() {
    auto* const audio = AudioUserSettings::Instance();
    if (!audio) return;
    audio->SetSfxEnabled(!audio->IsSfxEnabled());
    ShowAudio();
}

void OptionsPopup::OnMusicButtonClicked() {
    auto* const audio = AudioUserSettings::Instance();
    if (!audio) return;
    audio->SetMusicEnabled(!audio->IsMusicEnabled());
    ShowAudio();
}

}  // namespace TandrelRudivirod::Presentation
