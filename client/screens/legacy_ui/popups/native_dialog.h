#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/input/button.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {

/// One of the looks of a NativeDialog.
class NativeDialogLayout : public engine::Component {
public:
    static void Describe(engine::ClassBuilder<NativeDialogLayout>& type);

    engine::Ref<engine::TextRenderer> Title, Message;
    std::vector<engine::Ref<engine::TapButton>> Buttons;
};

/// A question that needs no scene: while the game starts, while it travels. Lies in front of everything, takes all
/// touches and the back key, and stays until the player has answered:
///   NativeDialog::ShowDialog(DialogLayouts::Horizontal, "No space left", "…", {}, {}, {"OK"});
class NativeDialog : public engine::Component {
public:
    enum class DialogLayouts { Horizontal, Vertical, TermsOfService };
    /// False keeps the dialog open.
    using Callback = engine::Delegate<bool(NativeDialog& dialog, engine::TapButton& button, int index)>;

    static constexpr const char* PREFAB = "Prefabs/NativeDialog";
    static void Describe(engine::ClassBuilder<NativeDialog>& type);

    /// A layout's buttons without a text aren't shown. Without a callback each of them closes the dialog.
    static NativeDialog* ShowDialog(DialogLayouts layout, const std::string& title, const std::string& message,
                                    Callback callback, engine::Delegate<void()> onClose,
                                    const std::vector<std::string>& buttons);
    /// Nobody needs its answer any more as soon as this is true.
    void CloseWhen(std::function<bool()> isPointless) { isPointless_ = std::move(isPointless); }
    /// One, or more.
    static bool IsShowing();

protected:
    void Frame() override;
    void Destroyed() override;

private:
    void Init(DialogLayouts layout, const std::string& title, const std::string& message,
              const std::vector<std::string>& buttons);
    void OnClick(engine::TapButton& button, int index);
    bool TakeBackKey() { return true; }

    std::vector<engine::Ref<NativeDialogLayout>> layouts_;
    Callback callback_;
    engine::Delegate<void()> onClose_;
    std::function<bool()> isPointless_;
    bool isCounted_ = false;
};

}  // namespace KestrowLib
