#pragma once

#include <deque>

#include "client/features/buying/records/currency_pack.h"
#include "client/screens/content/pictures/remote_image.h"
#include "client/screens/views/base_ui_view.h"
#include "client/screens/views/kit/button.h"
#include "client/shell/app/game_controller.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {

/// What a paid pack has brought, one thing after the other, each to be taken by a tap. What was gained flies to its
/// counter when the player has seen everything. For older lobbies; it shows a payment.
class PopupPurchaseFeedback : public Kestrow::SDK::Views::BaseUIView {
public:
    static void Describe(engine::ClassBuilder<PopupPurchaseFeedback>& type);

    engine::Task<> Initialize(const Kestrow::SDK::Views::ViewParameters& parameters) override;
    /// The way out is to take everything.
    void OnInputOutOfView() override {}
    bool OnBackKey() override;

    enum class Kind { Coins, Credits, Other };
    /// A line of what there is to take, and its picture: a sprite, or one of the content server.
    struct Shown {
        std::string text, sprite, remotePicture = {};
        Kind kind = Kind::Other;
    };
    static std::deque<Shown> BenefitsOf(const Model::Store::CurrencyPack& pack);

protected:
    void Frame() override;

private:
    void ShowBenefit();
    void Collect();

    MutedNotifications muted_;
    engine::Ref<engine::TextRenderer> labelDescription_;
    engine::Ref<engine::SpriteRenderer> sprite_;
    engine::Ref<Kestrow::SDK::UI::RemoteImage> remoteSprite_;
    std::vector<engine::Ref<engine::SceneObject>> decorations_;  ///< what flies and lies behind it, for each kind
    engine::Ref<Kestrow::SDK::UI::Button> buttonCollect_;
    engine::Ref<engine::SceneObject> widget_;  ///< springs up with each thing
    std::deque<Shown> benefits_;
    float age_ = 0;
    bool isLeaving_ = false;
};

}  // namespace KestrowLib
