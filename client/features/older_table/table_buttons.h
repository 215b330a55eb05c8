#pragma once

#include "client/screens/legacy_ui/widgets/button.h"

namespace KestrowLib {

/// Proposes to play for twice the bet. Its skeleton shows the course of that, see GameScene.
class WidgetButtonIncreaseBet : public Button {
public:
    static void Describe(engine::ClassBuilder<WidgetButtonIncreaseBet>& type);

protected:
    void OnStart() override;
    void SoundOnClick() override;
};

/// Opens the store.
class WidgetButtonPowerUps : public Button {
public:
    static void Describe(engine::ClassBuilder<WidgetButtonPowerUps>& type);

protected:
    void OnStart() override;
};

}  // namespace KestrowLib
