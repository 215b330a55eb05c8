#pragma once

#include "client/screens/legacy_ui/popups/popup_loading.h"

namespace KestrowLib {

/// The loading popup while the store registers its products: a spinner, whatever text it is given.
class PopupLoadingRegisterProduct : public PopupLoading {
public:
    static constexpr float TIME_FADE_IN = 0.01f;
    static constexpr float TIME_FADE_OUT = 1.2f;

    PopupLoadingRegisterProduct() {
        IntroAnimation = {AnimationType::Animation_Fade, TIME_FADE_IN, InterpolatorType::FadeInst};
        OutroAnimation = {AnimationType::Animation_Fade, TIME_FADE_OUT, InterpolatorType::FadeInst};
    }
    static void Describe(engine::ClassBuilder<PopupLoadingRegisterProduct>& type);

protected:
    void OnAwake() override {
        PopupLoading::OnAwake();
        for (const char* child : {"LabelText", "LabelOptionalMessage", "LoadingProgressBar"})
            if (auto* object = GetChildSceneObject(child)) object->SetActive(false);
    }
};

}  // namespace KestrowLib
