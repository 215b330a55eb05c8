#include "client/screens/legacy_ui/popups/native_dialog.h"

#include <algorithm>

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/core/extensions/callback_extensions.h"
#include "client/base/core/jobs/simple_mutex.h"
#include "engine/app/application.h"
#include "engine/input/input.h"
#include "engine/scene/rect_transform.h"

namespace KestrowLib {

using engine::Application;

namespace {

SimpleMutex& Showing() {
    struct ShowingMutex {
        SimpleMutex mutex{NativeDialog::PREFAB};
    };
    return Application::Current().Get<ShowingMutex>().mutex;
}

}  // namespace

void NativeDialogLayout::Describe(engine::ClassBuilder<NativeDialogLayout>& type) {
    type.Base<Component>()
        .Field("title", &NativeDialogLayout::Title)
        .Field("message", &NativeDialogLayout::Message)
        .Field("buttons", &NativeDialogLayout::Buttons);
}

void NativeDialog::Describe(engine::ClassBuilder<NativeDialog>& type) {
    type.Base<Component>().Field("layouts", &NativeDialog::layouts_);
}

bool NativeDialog::IsShowing() { return !Showing().IsOpen(); }

NativeDialog* NativeDialog::ShowDialog(DialogLayouts layout, const std::string& title, const std::string& message,
                                       Callback callback, engine::Delegate<void()> onClose,
                                       const std::vector<std::string>& buttons) {
    Application& app = Application::Current();
    const auto original = app.Assets().Load<engine::SceneObject>(PREFAB);
    auto* dialog = original ? app.Scenes().Clone(*original).Get<NativeDialog>() : nullptr;
    if (!dialog) {
        Kestrow::SDK::Diagnostics::CoreLogger::UI().Error()("Failed to load native dialog from {0}", PREFAB);
        return nullptr;
    }
    dialog->callback_ = std::move(callback);
    dialog->onClose_ = std::move(onClose);
    dialog->Init(layout, title, message, buttons);
    dialog->isCounted_ = true;
    app.Get<engine::Input>().OnBack(engine::Delegate<bool()>::Of<&NativeDialog::TakeBackKey>(dialog));
    Showing().Acquire();
    return dialog;
}

void NativeDialog::Frame() {
    if (isPointless_ && isPointless_()) Object().Destroy();
}

void NativeDialog::Init(DialogLayouts layout, const std::string& title, const std::string& message,
                        const std::vector<std::string>& buttons) {
    if (!Object().Parent()) Object().MakePersistent();
    NativeDialogLayout& chosen = *layouts_.at(std::size_t(layout));
    const bool isAlone = std::ranges::count_if(buttons, [](const auto& text) { return !text.empty(); }) == 1;
    for (std::size_t i = 0; i < chosen.Buttons.size(); ++i) {
        engine::TapButton& button = *chosen.Buttons[i];
        const bool isWanted = i < buttons.size() && !buttons[i].empty();
        button.Object().SetActive(isWanted);
        if (!isWanted) continue;
        button.Object().GetAllInTree<engine::TextRenderer>(true).front()->SetText(buttons[i]);
        button.OnTap({*this, [this, &button, i] { OnClick(button, int(i)); }});
        if (auto* place = button.Transform().AsRect(); isAlone && place)
            place->SetAnchoredPosition({0, place->AnchoredPosition().y});
    }
    chosen.Title->SetText(title);
    chosen.Message->SetText(message);
    chosen.Object().SetActive(true);
}

void NativeDialog::OnClick(engine::TapButton& button, int index) {
    if (!callback_ || Kestrow::SDK::Extensions::SafeInvoke(callback_, *this, button, index)) Object().Destroy();
}

void NativeDialog::Destroyed() {
    Kestrow::SDK::Extensions::SafeInvoke(Take(onClose_));
    if (isCounted_) Showing().Release();
}

}  // namespace KestrowLib
