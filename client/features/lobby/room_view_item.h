#pragma once

#include "client/base/core/behaviour/localized_label.h"
#include "client/features/lobby/item_selection_scroll.h"
#include "client/features/lobby/modes_and_rooms.h"
#include "client/match/model/composition/i_game_mode_loader.h"
#include "client/screens/content/pictures/remote_image.h"
#include "client/screens/views/kit/button.h"
#include "client/screens/views/ui_view_service.h"
#include "client/servers/net/users/player_follower.h"
#include "client/servers/settings/server/feature_service.h"

namespace TandrelRudivirod::Presentation {

struct RoomViewItemData {
    using RoomOffer = Application::ServerRequests::RESTApi::Rooms::Room;

    RoomViewItemData() = default;
    explicit RoomViewItemData(const RoomOffer& room);

    std::string Token, Id, Graphic, SpecialEvent;
    std::int64_t Price = 0;
    bool Locked = false;
    std::int64_t Level = 0;
    RoomOffer::GameMode GameMode{};
    Application::ServerRequests::RESTApi::Rooms::LabelSlots GraphicStickers;
};

/// One room: what it costs, what the winner gets, and the way to its table. It can be played while it is in the middle,
/// open for the player and paid for; a locked one says so, and who is short of coins can get some.
class RoomViewItem : public Kestrow::SDK::UI::ScrollViewItem<RoomViewItem>,
                     public IFocusPanel,
                     public KestrowLib::PlayerFollower {
public:
    static constexpr int MULTIPLIER = 2;

    static void Describe(ClassBuilder<RoomViewItem>& type);

    void SetData(const RoomViewItemData& data);
    void OnFocus() override { SetFocus(true); }
    void OnUnfocus() override { SetFocus(false); }

    /// The player wants to play here, with a pet if there are any.
    void ShowPetSelector();
    void Play() { PlayRoom(); }
    void ShowInfo();

protected:
    void OnAwake() override;
    void OnStart() override;
    void OnPlayerChanged(const KestrowLib::UserVariables&, bool) override { ShowAccess(0.2f); }

private:
    using GameMode = Application::ServerRequests::RESTApi::Rooms::Room::GameMode;
    using KitButton = Kestrow::SDK::UI::Button;
    using Picture = Kestrow::SDK::UI::RemoteImage;

    static std::int64_t PrizeOf(const RoomViewItemData& data);
    void ShowBadge();
    void ShowPictures();
    void ShowLock();
    void ShowAccess(float seconds);
    void SetFocus(bool isInMiddle);
    bool HasCoins() const;
    engine::Task<> PlayRoom();

    ServiceBridge<KestrowLib::Settings::IFeatureService> features_;
    ServiceBridge<Kestrow::SDK::Views::IUIViewService> views_;
    ServiceBridge<Domain::GameFramework::IGameModeLoader> rules_;

    Ref<Picture> nameImage_;
    Ref<engine::TextRenderer> priceText_, prizeText_;
    std::vector<Ref<KitButton>> buttons_;  ///< those of the middle room can be pressed
    Ref<KitButton> playButton_;
    Ref<KitButton> coinsButton_;  ///< in its place for who is short
    Ref<KitButton> infoButton_;
    Ref<KestrowLib::LocalizedLabel> playLabel_;
    std::vector<Ref<SceneObject>> masks_;             ///< seen on a locked room
    std::vector<Ref<SceneObject>> objectsToDisable_;  ///< not seen there
    Ref<SceneObject> lockObject_, pawnTitle_, pawnSubtitle_;
    Ref<KestrowLib::LocalizedLabel> lockNote_;  ///< what opens it
    Ref<SceneObject> mode2players_, mode4players_, modePairsPlayers_;
    Ref<Picture> stickerSlot01_, stickerSlot02_, stickerSlot03_, stickerSlot04_;
    engine::Color priceColor_ = engine::Color::White(), shortColor_{0.84f, 0.2f, 0.42f, 1};

    RoomViewItemData data_;
    bool isInMiddle_ = false;
    bool processingPlay_ = false;  ///< from the tap to the table, or to the refusal
};

}  // namespace TandrelRudivirod::Presentation
