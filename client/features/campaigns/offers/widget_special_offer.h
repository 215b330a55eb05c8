#pragma once

#include <string>

#include "client/features/campaigns/offers/pack_offer.h"
#include "client/screens/legacy_ui/scenes/lobby_scene.h"

namespace KestrowLib {

/// A sticker that sells one pack. The backend has it laid over a button of an older lobby, which it replaces; until its
/// picture and its price are known nobody sees it. Its parts: "ButtonOffer" with the picture, "WidgetHeaderLabel",
/// "WidgetRewardLabel", "WidgetCostLabel".
class WidgetSpecialOffer : public Node, public ILobbyWidget {
public:
    static void Describe(engine::ClassBuilder<WidgetSpecialOffer>& type);

    /// From the scene: "offsetX", "offsetY", "scale" in percent, "coinsColor", "priceColor", "titleColor",
    /// "graphicResource" with {0} for the game, "packToRequest". As often as the backend changes its mind;
    /// without an object to lie over, what it has replaced comes back.
    void Configure(const engine::Table& content, engine::SceneObject* overlapped) override;

protected:
    void OnAwake() override;

private:
    void OnStoreInitialized(const Services::InApps::StoreInitializedEvent& event);
    void LoadPicture();
    engine::Task<> ShowPack();
    void SetLabelColor(const char* label, const std::string& color);

    PackOffer offer_;
    engine::Ref<engine::SceneObject> covered_;
    float scale_ = 1;
    std::string graphicResource_, packToRequest_;
    std::string picture_;  ///< that was asked for last
    bool hasPicture_ = false;
    bool waitsForStore_ = false;
    int configurations_ = 0;
};

}  // namespace KestrowLib
