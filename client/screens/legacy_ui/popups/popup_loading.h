#pragma once

#include <string>

#include "client/screens/legacy_ui/popups/popup.h"

class ProgressBar;

namespace KestrowLib {

/// Keeps the player company while something loads. Children: "LabelText", "LabelOptionalMessage",
/// "LoadingProgressBar".
class PopupLoading : public Popup {
public:
    PopupLoading() {
        IntroAnimation = OutroAnimation = {AnimationType::Animation_Fade, 0.8f, InterpolatorType::LinearInst};
    }
    static void Describe(engine::ClassBuilder<PopupLoading>& type);

    void SetText(const std::string& text, const std::string& optionalMessage = {});
    void SetOptionalMessage(const std::string& text);
    /// By keys of the string tables.
    void SetTextLocale(const std::string& key, const std::string& optionalKey = {});
    void SetDim(bool apply) { ApplyDim = apply; }
    /// Brings all templates that belong into it. False when there are none.
    bool LoadTemplateLoaders();
    /// Shows how far it is, from 0 to 1.
    void SetProgress(float progress);

    bool SendsUIEvents() const override { return false; }

protected:
    void OnAwake() override;
    void OnDie() override;

private:
    engine::Ref<engine::TextRenderer> labelText_, labelOptionalMessage_;
    engine::Ref<::ProgressBar> progressBar_;
};

}  // namespace KestrowLib
