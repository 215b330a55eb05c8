/*
 * Dresses two kinds of picture in the scene: a pet, coloured by its rarity, and an archetype
 * badge, coloured from the game settings. Each Show first sets the colours and switches the parts
 * on or off, then hands a path to the picture, so the frame is right even where no picture
 * follows.
 */
#include "client/features/pets/looks/pet_picture.h"

#include <algorithm>

#include "client/base/core/diagnostics/rudivirod_logger.h"
#include "client/base/core/extensions/scene_object_utilities.h"
#include "client/base/util/engine/color_extensions.h"
#include "client/features/goods/records/item.h"
#include "client/servers/settings/server/tandrel_rudivirod_game_settings.h"

namespace TandrelRudivirod::Presentation {
namespace {

using KestrowLib::Extensions::MiscExt::SetActive;

/// By their numbers.
constexpr struct {
    // The index is the rarity. The first entry also serves negative numbers, the last one
    // everything above 3.
    engine::Color ground, frame;
} Rarities[] = {{engine::Color::Hex(0xEFE3CF), engine::Color::Hex(0xD9CBB4)},
                {engine::Color::Hex(0xD3E0FE), engine::Color::Hex(0x3E7BFA)},
                {engine::Color::Hex(0xE4D9F7), engine::Color::Hex(0x9B78E0)},
                {engine::Color::Hex(0xA394CC), engine::Color::Hex(0x2B2140)}};
constexpr float VeilAlpha = 0.45f;

}  // namespace

void PetPicture::Describe(ClassBuilder<PetPicture>& type) {
    using Self = PetPicture;
    type.Base<Actor>()
        .Field("picture", &Self::picture_)
        .Field("ground", &Self::ground_)
        .Field("frame", &Self::frame_)
        .Field("veil", &Self::veil_)
        .Field("stars", &Self::stars_)
        .Field("cushion", &Self::cushion_)
        .Field("lock", &Self::lock_);
}

// The second argument is appended to the pet's path as it is, so it has to bring any separator
// along.
void PetPicture::Show(const Domain::Pets::PetStatus& pet, const std::string& picture) {
    using namespace Kestrow::SDK::ApiRest::Common::Models;
    const auto& kind = pet.UserSummary.Pet;
    // Raised to 0 before the cast: -1 as an unsigned number would be huge and end up at the last
    // entry instead of the first.
    const auto rarity = std::size_t(std::max(0, int(RarityUtils::GetRarityFromUid(kind.Rarity.Uid))));
    const auto& look = Rarities[std::min(rarity, std::size(Rarities) - 1)];
    if (ground_) ground_->SetColor(look.ground);
    if (frame_) frame_->SetColor(look.frame);
    // At most one object is on, and it stands for the whole rating: rarity 2 turns on the second,
    // rarity 0 none.
    for (std::size_t i = 0; i < stars_.size(); ++i) SetActive(stars_[i], i + 1 == rarity);

    const bool isLocked = !pet.Available.Value();
    SetActive(lock_, isLocked);
    SetActive(cushion_, !isLocked);
    // Set for available pets too, with alpha 0, so a veil from an earlier Show disappears once the
    // pet is unlocked.
    if (veil_) veil_->SetColor(look.ground.WithAlpha(isLocked ? VeilAlpha : 0));
    if (!picture_ || kind.Path.empty()) return;
    picture_->Initialize();
    picture_->ChangeTo(kind.Path + picture);
}

void PetArchetypeBadge::Describe(ClassBuilder<PetArchetypeBadge>& type) {
    using Self = PetArchetypeBadge;
    type.Base<Actor>()
        .Field("picture", &Self::picture_)
        .Field("frame", &Self::frame_)
        .Field("defaultColor", &Self::defaultColor_);
}

void PetArchetypeBadge::Show(const std::string& archetype) {
    const auto& known = Domain::TandrelRudivirodGameSettings::Current().Archetypes;
    const auto found = std::ranges::find(known, archetype, &Domain::PetArchetypeHash::UId);
    // An empty archetype counts as unknown, whatever the settings list.
    const bool isKnown = !archetype.empty() && found != known.end();
    SetActive(picture_, isKnown);
    // Reset first, so an unknown archetype doesn't keep the frame colour of the one shown before.
    if (frame_) frame_->SetColor(defaultColor_);
    if (!isKnown) return;
    using Kestrow::SDK::Extensions::ColorExtensions::HexToColorHTML;
    if (frame_) frame_->SetColor(HexToColorHTML(found->FrameColor, defaultColor_));
    if (!picture_) return;
    picture_->Initialize();
    picture_->ChangeTo(found->IconPath, engine::Delegate<void(bool)>::Of<&PetArchetypeBadge::OnPicture>(this), true);
}

// A missing picture is only logged; the frame keeps the colour it was given.
void PetArchetypeBadge::OnPicture(bool isThere) {
    if (!isThere) RudivirodLogger::Rudivirod().Warning()("Not found image for archetype");
}

}  // namespace TandrelRudivirod::Presentation
