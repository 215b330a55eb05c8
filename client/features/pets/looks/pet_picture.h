#pragma once

#include <string>
#include <vector>

#include "client/base/core/game_names.h"
#include "client/match/board/pets/i_pets_data_base.h"
#include "client/screens/content/pictures/remote_image.h"
#include "engine/render/sprite_renderer.h"

namespace TandrelRudivirod::Presentation {

/// A pet in the frame of its rarity. One that the player doesn't have yet lies behind a veil, under a lock.
class PetPicture : public Actor {
public:
    static constexpr const char* FULL_BODY = "/full_body";
    static constexpr const char* AVATAR_THUMBNAIL = "/avatar_thumbnail_2";
    static constexpr const char* LOCKED = "/locked_2";

    static void Describe(ClassBuilder<PetPicture>& type);

    /// `picture`: which of the pet's own.
    void Show(const Domain::Pets::PetStatus& pet, const std::string& picture);

private:
    Ref<Kestrow::SDK::UI::RemoteImage> picture_;
    Ref<engine::Renderer> ground_, frame_, veil_;  ///< in the colours of the rarity
    std::vector<Ref<SceneObject>> stars_;          ///< for each rarity but the first
    Ref<SceneObject> cushion_, lock_;
};

/// What a pet is good at, by the archetype that it has.
class PetArchetypeBadge : public Actor {
public:
    static void Describe(ClassBuilder<PetArchetypeBadge>& type);

    /// The uid of one of the game's settings. For any other the badge isn't seen, and its frame has the usual colour.
    void Show(const std::string& archetype);

private:
    void OnPicture(bool isThere);

    Ref<Kestrow::SDK::UI::RemoteImage> picture_;
    Ref<engine::Renderer> frame_;
    engine::Color defaultColor_ = engine::Color::White();
};

}  // namespace TandrelRudivirod::Presentation
