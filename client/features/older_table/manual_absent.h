#pragma once

#include "client/screens/legacy_ui/popups/popup.h"
#include "client/screens/legacy_ui/widgets/button.h"

namespace KestrowLib {

/// Goes away: the server plays for the player from now on.
class WidgetButtonAway : public Button {
public:
    static void Describe(engine::ClassBuilder<WidgetButtonAway>& type);

protected:
    void OnAwake() override;
};

/// Covers the table while the player is away. However it goes, they are back. Children: "Robot", "ButtonReady",
/// "AnchorMiddleCenter", "AnchorLowerLeft".
class PopupManualAbsent : public Popup {
public:
    static void Describe(engine::ClassBuilder<PopupManualAbsent>& type);

    void PreInit() override;
    void IntroTween() override;
    /// Tells the server, once.
    bool Dismiss();

protected:
    void OnAwake() override;
    void OnStart() override;
    void OnDie() override;
    NodeActionPtr GetOutroTween() override;

private:
    engine::Ref<engine::Transform> robot_, button_;
    bool dismissed_ = false;
};

}  // namespace KestrowLib
