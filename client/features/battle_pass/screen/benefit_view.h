#pragma once

#include "client/base/core/game_names.h"
#include "client/features/goods/inventory/item_suppliers.h"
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
    engine::Task<> ShowItem(Benefit benefit);

    ServiceBridge<Domain::Pets::IPetsRxDataBase> pets_;
    ServiceBridge<Kestrow::SDK::Services::Feature::Items::Store::IItemSupplier> items_;
    std::string pet_;  ///< whose picture it is; empty for all other rewards
    std::shared_ptr<const Kestrow::SDK::ApiRest::Common::Models::Item> item_;  ///< likewise
    Ref<Kestrow::SDK::UI::RemoteImage> picture_;
    Ref<engine::TextRenderer> amount_;
    Ref<SceneObject> puzzle_;  ///< marks parts of an item
};

}  // namespace TandrelRudivirod::Presentation::Ui
