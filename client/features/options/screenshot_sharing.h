#pragma once

#include "client/features/options/sliding_popup.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "engine/gfx/image.h"
#include "engine/render/sprite_renderer.h"

namespace KestrowLib {

/// Takes a picture of the match and offers to share it. Beginners don't see it where the server says so.
class WidgetButtonScreenshot : public Button {
public:
    static void Describe(engine::ClassBuilder<WidgetButtonScreenshot>& type);

protected:
    void OnStart() override;

private:
    engine::Task<> TakePicture();
    /// The screen turns white for a moment.
    void Flash();
};

/// Shows the picture and hands it to the player's other apps.
class PopupShareScreenshot : public SlidingPopup {
public:
    static void Describe(engine::ClassBuilder<PopupShareScreenshot>& type);

    void Init(const engine::Image& picture, std::string path);

private:
    /// Becomes as large as it needs.
    void FitTo(const engine::Image& picture);
    void Share();

    engine::Ref<engine::SpriteRenderer> placeholder_;
    std::string path_;
};

}  // namespace KestrowLib
