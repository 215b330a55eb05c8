#pragma once

#include "client/base/core/game_names.h"
#include "client/screens/content/pictures/avatar_remote_image.h"
#include "client/servers/net/users/player_status.h"
#include "engine/render/text_renderer.h"

namespace TandrelRudivirod::Presentation {

/// A place in the waiting room: free, taken, or taken by somebody whose screen is ready.
class WaitingSeat : public Actor {
public:
    static void Describe(ClassBuilder<WaitingSeat>& type);

    void ShowFree();
    void ShowPlayer(const KestrowLib::PlayerStatusDataWrapper& player, bool isReady);

private:
    Ref<engine::SpriteRenderer> figure_;  ///< a pawn in the colour of the seat
    Ref<SceneObject> free_;
    Ref<engine::TextRenderer> name_;
    Ref<SceneObject> ready_;
    std::int64_t account_ = 0;
};

}  // namespace TandrelRudivirod::Presentation
