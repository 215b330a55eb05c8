#include "client/base/core/ioc/bucket.h"
#include "client/match/board/board_module.h"
#include "client/match/board/camera/camera_shaker.h"
#include "client/match/board/feedback/board_feedback.h"
#include "client/match/board/generation/board_generator.h"
#include "client/match/board/input/board_touch.h"
#include "client/match/board/input/selectable_board_piece.h"
#include "client/match/board/messages/board_messages_manager.h"
#include "client/match/board/pawns/lightning_track.h"
#include "client/match/board/pawns/movements.h"
#include "client/match/board/pawns/pawn_creator.h"
#include "client/match/board/pawns/pawn_states_controller.h"
#include "client/match/board/pawns/pawn_view.h"
#include "client/match/board/pawns/pawns_module.h"
#include "client/match/board/pawns/players_equipped_items_provider.h"
#include "client/match/board/pawns/side_effects_feedback.h"
#include "client/match/board/pets/board_pet_receiver.h"
#include "client/match/board/pets/user_pet_data_provider.h"
#include "client/match/board/pieces/board_items_ordering_service.h"
#include "client/match/board/pieces/random_sprite.h"
#include "client/match/board/tint/skeleton_tintable_object.h"
#include "client/match/board/tint/tint_data.h"
#include "client/subsystems.h"
#include "engine/types/type_of.h"

namespace {

void AddTypes(engine::TypeRegistry& types) {
    using namespace TandrelRudivirod::Presentation;
    types.Add<BoardFeedback, BoardGenerator, BoardMessage, BoardMessagesManager, BoardPet, BoardPetManager,
              BoardPetReceiver, BoardPetsDefinition, BoardPiece, BoardTouch, CameraShaker, HomePiece, MovementIndicator,
              RandomSprite, SelectableBoardPiece, Kestrow::Tintable::SkeletonTintableObject>();

    using namespace TandrelRudivirod::Domain::TintData;
    types.Add<BoardColorsDefinition, PawnsColorsDefinition, PlayersColorsDefinition>();
    types.Add<TandrelRudivirod::Domain::GameFramework::BoardModule>();

    using namespace TandrelRudivirod::Presentation;
    types.Add<DirectMovement, LightningTrack, PawnCreator, PawnView, SideEffectsFeedback, StepByStepMovement,
              TeleportMovement>();
    types.Add<TandrelRudivirod::Domain::GameFramework::PawnsModule,
              TandrelRudivirod::Domain::StateMachines::Pawns::PawnValues>();
}

void AddServices(KestrowLib::IOC::BucketBuilder& services) {
    using namespace TandrelRudivirod::Domain::Providers;
    using namespace TandrelRudivirod::Presentation;
    services.Add<IUserPetDataProvider, UserPetDataProvider>()
        .Add<IPlayersEquippedItemsProvider, PlayersEquippedItemsProvider>()
        .Add<IBoardItemsOrderingService, BoardItemsOrderingService>(false);
}

}  // namespace

const Subsystem Subsystems::Board{.addTypes = AddTypes, .addServices = AddServices};
