/*
 * Turns ids into names; an id's number is its index, so the list must count from 0 without gaps.
 */
#include "client/screens/fx/players/animation_id.h"

#include "client/base/util/collections/enum_extensions.h"

namespace Kestrow::Game::Animation {

std::vector<engine::EnumValue> EnumNames(AnimationId*) { return NAMES_OF_LIST(ANIMATION_IDS); }

std::string_view NameOf(AnimationId id) { return engine::TypeOf<AnimationId>().EnumValues()[std::size_t(id)].name; }

}  // namespace Kestrow::Game::Animation
