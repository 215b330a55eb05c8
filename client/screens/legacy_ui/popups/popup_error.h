#pragma once

#include <string>
#include <vector>

#include "client/base/core/neighbours/i_messages.h"
#include "client/screens/legacy_ui/popups/popup.h"

namespace KestrowLib {

/// Says what went wrong, or right, and goes with the next tap, wherever that is. Children: "LabelText", "IconError".
class PopupError : public Popup {
public:
    static void Describe(engine::ClassBuilder<PopupError>& type);

    // They answer the popup itself.

    virtual PopupError& SetText(const std::string& text);
    virtual PopupError& SetFeedback(FeedbackType type);
    /// Taps don't close it, not even beside it.
    virtual PopupError& SetModal(bool isModal);
    bool IsModal() const { return isModal_; }
    bool CheckOutside(engine::Vec2 point) const override { return !isModal_ && Popup::CheckOutside(point); }

protected:
    void OnAwake() override;
    void OnUpdate() override;
    void RegisterDelegates() override;

private:
    engine::Ref<engine::TextRenderer> labelText_;
    engine::Ref<engine::SpriteRenderer> iconError_;
    // By the type of feedback.
    std::vector<std::string> icons_{"cross", "visto", "info-checked"};
    std::vector<engine::Color> colors_{{0.98f, 0.05f, 0.033f, 1}, {0.455f, 0.7f, 0, 1}, {0.42f, 0.71f, 0.855f, 1}};
    bool isModal_ = false;
    double openedAt_ = 0;  ///< in real seconds; 0: not yet
};

}  // namespace KestrowLib
