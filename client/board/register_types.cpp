/*
 * Two separate entry points for the board. RegisterBoardTypes fills the engine's shared type
 * registry with components, colour and pet definitions and the board module, and
 * RegisterBoardServices adds two providers to the builder it is handed. Neither depends on the
 * other having run in this code.
 */
#include "client/board/register_types.h"

#include "client/board/board_module.h"
#include "client/board/camera/camera_shaker.h"
#include "client/board/feedback/board_feedback.h"
#include "client/board/generation/board_generator.h"
#include "client/board/input/board_touch.h"
#include "client/board/input/selectable_board_piece.h"
#include "client/board/messages/board_messages_manager.h"
#include "client/board/pawns/players_equipped_items_provider.h"
#include "client/board/pets/board_pet_manager.h"
#include "client/board/pets/user_pet_data_provider.h"
#include "client/board/pieces/random_sprite.h"
#include "client/board/tint/tint_data.h"
#include "client/core/ioc/bucket.h"

void RegisterBoardTypes() {
    using namespace TandrelRudivirod::Presentation;
    namespace TintData = TandrelRudivirod::Domain::TintData;
    auto& types = engine::TypeRegistry::Instance();
    // The presentation types come first, in alphabetical order; the types of the domain namespaces
    // follow. A new scene component of the board needs its own line here to be known to scene
    // files.
    types.Add(engine::TypeOf<BoardFeedback>());
    types.Add(engine::TypeOf<BoardGenerator>());
    types.Add(engine::TypeOf<BoardMessagesManager>());
    types.Add(engine::TypeOf<BoardPet>());
    types.Add(engine::TypeOf<BoardPetManager>());
    types.Add(engine::TypeOf<BoardPetsDefinition>());
    types.Add(engine::TypeOf<BoardPiece>());
    types.Add(engine::TypeOf<BoardTouch>());
    types.Add(engine::TypeOf<CameraShaker>());
    types.Add(engine::TypeOf<HomePiece>());
    types.Add(engine::TypeOf<MovementIndicator>());
    types.Add(engine::TypeOf<RandomSprite>());
    types.Add(engine::TypeOf<SelectableBoardPiece>());
    // The module is entered by its type, just like the components.
    types.Add(engine::TypeOf<TandrelRudivirod::Domain::GameFramework::BoardModule>());
    types.Add(engine::TypeOf<TintData::BoardColorsDefinition>());
    types.Add(engine::TypeOf<TintData::PawnsColorsDefinition>());
    types.Add(engine::TypeOf<TintData::PlayersColorsDefinition>());
}

void RegisterBoardServices(KestrowLib::IOC::BucketBuilder& services) {
    using namespace TandrelRudivirod::Domain::Providers;
    // Both are bound to interfaces, so code that asks for one of them doesn't depend on the class
    // behind it.
    services.Add<IUserPetDataProvider, UserPetDataProvider>()
        .Add<IPlayersEquippedItemsProvider, PlayersEquippedItemsProvider>();
}
