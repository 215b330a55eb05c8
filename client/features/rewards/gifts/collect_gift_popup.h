#pragma once

#include "client/base/core/behaviour/localized_label.h"
#include "client/features/goods/inventory/item_suppliers.h"
#include "client/features/rewards/gifts/show_gift_service.h"
#include "client/match/board/pets/i_pets_data_base.h"
#include "client/screens/content/pictures/remote_image.h"
#include "client/screens/views/base_ui_view.h"
#include "client/screens/views/kit/button.h"
#include "client/shell/app/game_controller.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"

namespace TandrelRudivirod::Presentation::Ui::Popups {

/// One thing for the player: money, energy, an item, a part of one or a pet, with a button to take it. It comes with a
/// GiftPtr, or with a BenefitPtr for what the player has already; see IShowGiftService.
class CollectGiftPopup : public Kestrow::SDK::Views::BaseUIView {
public:
    static constexpr const char* GIFT_KEY = "gift";
    static constexpr const char* BENEFIT_KEY = "benefit";
    static constexpr const char* COLLECT_KEY = "collect";

    static void Describe(ClassBuilder<CollectGiftPopup>& type);

    engine::Task<> Initialize(const Kestrow::SDK::Views::ViewParameters& parameters) override;
    /// Nothing is given away by a tap beside it: the button takes it.
    void OnInputOutOfView() override {}
    /// Back takes it, too.
    bool OnBackKey() override;

private:
    using IGive = KestrowLib::Core::IGive;
    using Rarity = Kestrow::SDK::ApiRest::Common::Models::Rarity;
    /// What both generations of items tell.
    struct ItemLook {
        std::string path, name;
        Rarity rarity = Rarity::None;
        std::int32_t maxUses = 0;
        std::vector<std::string> tags;
    };
    static ItemLook LookOf(const KestrowLib::Item& item);
    static ItemLook LookOf(const Kestrow::SDK::ApiRest::Common::Models::Item& item);

    void Layout(const IGive& give, const KestrowLib::BenefitPtr& benefit);
    void LayoutCurrency(const IGive& give);
    engine::Task<> LayoutApiItem(KestrowLib::BenefitPtr benefit);
    void LayoutItem(std::int64_t amount, const ItemLook& look);
    engine::Task<> LayoutPet(std::string petUid);
    /// In the middle of the free space where no number stands below it.
    void PlaceName();
    void ShowPicture(const std::string& path);
    void SetRarity(Rarity rarity);
    /// Once, however often the player taps.
    void Collect();

    ServiceBridge<Domain::Pets::IPetsRxDataBase> pets_;
    ServiceBridge<Kestrow::SDK::Services::Feature::Items::Store::IItemSupplier> items_;
    KestrowLib::MutedNotifications muted_;  ///< what was in it flies to its counter when the player has taken it

    Ref<KestrowLib::LocalizedLabel> title_;
    Ref<engine::TextRenderer> name_, amount_;
    Ref<SceneObject> spinner_;
    Ref<SceneObject> puzzle_;  ///< marks parts of an item
    Ref<Kestrow::SDK::UI::RemoteImage> picture_;
    Ref<engine::SpriteRenderer> ground_;
    std::vector<std::shared_ptr<const engine::Sprite>> grounds_;  ///< by rarity
    Ref<Kestrow::SDK::UI::Button> collectButton_;

    KestrowLib::GiftPtr gift_;
    KestrowLib::IShowGiftService::Collect collect_;
    bool isPet_ = false, isCollected_ = false;
};

}  // namespace TandrelRudivirod::Presentation::Ui::Popups
