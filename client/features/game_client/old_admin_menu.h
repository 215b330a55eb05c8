#pragma once

#include <string>

#include "engine/base/delegate.h"
#include "engine/scene/component.h"

namespace KestrowLib {

/// What administrators see over all scenes, see AdminTools: how the game stands with its servers, what of that is
/// written to the log, and a way to drop the line. Children: "MainPanel" with "LabelInfo", "ButtonHideShow",
/// "ButtonClose", "ButtonGameServerLog", "ButtonGameServerDebug" and "ButtonKillConnection".
class OldAdminMenu : public engine::Component {
public:
    static void Describe(engine::ClassBuilder<OldAdminMenu>& type);

protected:
    void Created() override;
    void Frame() override;

private:
    void OnButtonClick(const char* button, engine::Delegate<void()> action);
    void UpdateButtonState();
    void Toggle();
    static std::string Report();

    double nextReport_ = 0;
};

}  // namespace KestrowLib
