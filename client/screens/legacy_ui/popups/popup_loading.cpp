#include "client/screens/legacy_ui/popups/popup_loading.h"

#include "client/base/core/neighbours/i_locales.h"
#include "client/screens/legacy_ui/node/template_loader.h"
#include "client/shell/progress_bar.h"
#include "client/shell/scenes/base_scene.h"
#include "client/shell/scenes/current_scene.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {
namespace {

void TellScene(bool isLoadingShown) {
    if (auto* scene = CurrentScene::Get()) scene->BaseScene().IsLoadingPopupOpen = isLoadingShown;
}

}  // namespace

void PopupLoading::Describe(engine::ClassBuilder<PopupLoading>& type) { type.Base<Popup>(); }

void PopupLoading::OnAwake() {
    Popup::OnAwake();
    Closable = false;
    TellScene(true);
    labelText_ = GetChildLabel("LabelText");
    labelOptionalMessage_ = GetChildLabel("LabelOptionalMessage");
    progressBar_ = GetChildWidget<::ProgressBar>("LoadingProgressBar");
    Extensions::MiscExt::SetActive(progressBar_, false);
}

void PopupLoading::OnDie() {
    Popup::OnDie();
    TellScene(IsLoadingShown());
}

void PopupLoading::SetText(const std::string& text, const std::string& optionalMessage) {
    if (labelText_) labelText_->SetText(text);
    SetOptionalMessage(optionalMessage);
}

void PopupLoading::SetOptionalMessage(const std::string& text) {
    if (labelOptionalMessage_ && !text.empty()) labelOptionalMessage_->SetText(text);
}

void PopupLoading::SetTextLocale(const std::string& key, const std::string& optionalKey) {
    const ILocales& locales = ILocales::Current();
    SetText(locales.Get(key), optionalKey.empty() ? std::string() : locales.Get(optionalKey));
}

bool PopupLoading::LoadTemplateLoaders() {
    const auto loaders = Object().GetAllInTree<TemplateLoader>(true);
    for (TemplateLoader* const loader : loaders) loader->Load();
    return !loaders.empty();
}

void PopupLoading::SetProgress(float progress) {
    if (!progressBar_) return;
    progressBar_->Object().SetActive(true);
    progressBar_->SetProgress(std::clamp(progress, 0.f, 1.f));
}

}  // namespace KestrowLib
