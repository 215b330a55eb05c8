#pragma once

#include "client/base/core/game_names.h"
#include "client/screens/views/kit/button.h"
#include "engine/render/text_renderer.h"

namespace TandrelRudivirod::Presentation::Ui::Popups {

/// How many trophies the player has. It lies on a button that leads to the ranking, and is there where that goes by
/// trophies.
class TrophyInfoWidget : public Actor {
public:
    static void Describe(ClassBuilder<TrophyInfoWidget>& type);

protected:
    void OnAwake() override;

private:
    Ref<engine::TextRenderer> amount_;
};

}  // namespace TandrelRudivirod::Presentation::Ui::Popups
