#pragma once

#include "client/base/core/game_names.h"
#include "client/features/goods/records/item.h"
#include "client/match/board/pets/i_pets_data_base.h"
#include "client/screens/content/pictures/remote_image.h"
#include "engine/render/text_renderer.h"

namespace TandrelRudivirod::Presentation::Ui {

/// A reward: its picture and how much of it.
class BenefitView : public Actor {
public:
    using Benefit = Kestrow::SDK::ApiRest::Common::Models::Benefit;

    static void Describe(ClassBuilder<BenefitView>& type);

    /// None shows nothing.
    void Show(const Benefit* benefit);

private:
    engine::Task<> ShowPet(std::string uid);

    ServiceBridge<Domain::Pets::IPetsRxDataBase> pets_;
    std::string pet_;  ///< whose picture it is; empty for all other rewards
    Ref<Kestrow::SDK::UI::RemoteImage> picture_;
    Ref<engine::TextRenderer> amount_;
    Ref<SceneObject> puzzle_;  ///< marks parts of an item
};

}  // namespace TandrelRudivirod::Presentation::Ui
