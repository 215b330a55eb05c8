#pragma once

#include "client/features/campaigns/offers/pack_offer.h"
#include "client/screens/legacy_ui/menus/lobby_button.h"

namespace KestrowLib {

/// A button of the backend that advertises one pack in the colours and at the places that the backend says. A tap tells
/// the campaigns, or buys at once.
class LobbySpecialOfferButton : public LobbyButton {
public:
    struct StickerConfig : Kestrow::SDK::Serialization::Record<StickerConfig> {
        float Scale = 1;
        float PosX = 0, PosY = 0;
        bool OnlyPrice = false, OnlyCurrency = false;
        std::string PackToRequest = "PACK-ITEMPACK-GENERIC-LABEL";
        std::string DecisionPoint = "LOBBY_BUTTON_0";  ///< empty for a tap that buys

        static void Describe(ClassBuilder<StickerConfig>& type);
    };
    using LabelConfig = Settings::TitleConfig;

    static void Describe(engine::ClassBuilder<LobbySpecialOfferButton>& type);

    void Init(const Settings::ButtonComponent& component, bool lowPriorityInput = false) override;

private:
    /// A text with its shadow: "Price" and "PriceShadow".
    struct Label {
        engine::Ref<engine::TextRenderer> text, shadow;

        void SetText(const std::string& value) const;
        void Style(const LabelConfig& look) const;
        void Hide() const;
    };
    Label FindLabel(const std::string& name) const;

    engine::Task<> ShowPack();
    void OnTap(Button&);

    PackOffer offer_;
    StickerConfig config_;
    int configurations_ = 0;
};

/// Asks the campaigns for the offer of the day. Without those of the backend the shop opens instead. Nothing happens
/// while a campaign is seen.
engine::Routine OpenDailyOffer(CurrencyType soldInShop);

/// Opens what the campaigns have on offer, or the shop.
class LobbyDailyOfferButton : public LobbyButton {
public:
    static void Describe(engine::ClassBuilder<LobbyDailyOfferButton>& type);

protected:
    void LaunchCommand() override;
};

/// For the event of the season. The backend has its picture, and what a tap brings.
class AdventButton : public Button {
public:
    static void Describe(engine::ClassBuilder<AdventButton>& type);

protected:
    void OnAwake() override;
    void OnStart() override;
};

}  // namespace KestrowLib
