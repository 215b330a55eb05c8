#pragma once

#include "client/base/core/neighbours/i_messages.h"
#include "client/base/core/neighbours/i_native_dialogs.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/shell/neighbours/i_travel_popup.h"
#include "engine/base/ref.h"

// What the folders below want of popups, whose classes they don't know.

namespace KestrowLib {

class PopupLoading;

class NamedPopups : public IPopups, public IMessages {
public:
    bool Exists(const std::string& popup) const override;
    bool Open(const PopupWish& wish) override;
    bool IsOpen(const std::string& popup) const override;
    void Close(const std::string& popup) override;
    void ShowData(const std::string& popup, const engine::Table& data) override;
    /// The popup "PopupMiniGameWebview", which is as large as the screen.
    void OpenMiniGameView(MinigameType type, const std::string& minigameUid, engine::Transform* box,
                          PopupCallback onClose, PopupCallback onOpen) override;
    void ShowMessage(const std::string& text, FeedbackType type) override;
};

/// Answered with the number of the button.
class NativeDialogs : public INativeDialogs {
public:
    void Ask(const std::string& title, const std::string& message, const std::vector<std::string>& buttons,
             engine::Delegate<void(int button)> onAnswer) override;
};

/// Shows a PopupLoading that outlives the scene in which it was opened.
class TravelPopup : public ITravelPopup, public virtual engine::Tracked {
public:
    engine::Task<> Show(std::string message, bool isDark) override;
    engine::Task<> Hide() override;
    bool LoadTemplates() override;
    void SetProgress(float progress) override;

private:
    engine::Ref<PopupLoading> popup_;
    bool isUp_ = false;
};

/// From now on they are there.
void StartPopupServices();

}  // namespace KestrowLib
