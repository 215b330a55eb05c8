#pragma once

#include <array>

#include "client/content/pictures/remote_image.h"
#include "client/core/behaviour/localized_label.h"
#include "client/core/game_names.h"
#include "client/lobby/modes_and_rooms.h"
#include "client/match/composition/i_game_mode_loader.h"
#include "client/match/requests/i_game_room_requests.h"
#include "client/settings/server/feature_service.h"
#include "client/views/kit/button.h"
#include "engine/render/text_renderer.h"
#include "engine/ui/scroll_snap.h"

namespace KestrowLib {
class UserVariables;
}

namespace TandrelRudivirod::Presentation {

struct RoomViewItemData {
    using RoomOffer = Application::ServerRequests::RESTApi::Rooms::Room;

    RoomViewItemData() = default;
    explicit RoomViewItemData(const RoomOffer& room);

    std::string Token, Id, Graphic, SpecialEvent;
    std::int64_t Price = 0;
    bool Locked = false;
    RoomOffer::GameMode GameMode{};
    Application::ServerRequests::RESTApi::Rooms::LabelSlots GraphicStickers;
};

/// One room: what it costs, what the winner gets, and the way to its table. It can be played while it is in the middle,
/// open for the player and paid for; else its button says why not.
class RoomViewItem : public Actor, public engine::ISnapPanel {
public:
    static constexpr int MULTIPLIER = 2;

    static void Describe(ClassBuilder<RoomViewItem>& type);

    void SetData(const RoomViewItemData& data);
    void SnapChanged(bool isInMiddle) override;

    /// The player wants to play here, with a pet if there are any.
    void ShowPetSelector();
    void Play() { PlayRoom(); }
    /// From the tap to the table, or to the refusal.
    bool IsProcessingPlay() const { return processingPlay_; }
    Kestrow::SDK::React::Event<bool> OnProcessingChanged;

protected:
    void OnAwake() override;

private:
    using GameMode = Application::ServerRequests::RESTApi::Rooms::Room::GameMode;
    using KitButton = Kestrow::SDK::UI::Button;
    using Picture = Kestrow::SDK::UI::RemoteImage;

    static std::int64_t PrizeOf(const RoomViewItemData& data);
    void ShowBadge();
    void ShowPictures();
    void ShowLock();
    void ShowAccess(float seconds);
    void OnValuesChanged(const KestrowLib::UserVariables&, bool, bool) { ShowAccess(0.2f); }
    bool HasCoins() const;
    void SetProcessing(bool isProcessing);
    engine::Task<> PlayRoom();

    ServiceBridge<KestrowLib::Settings::IFeatureService> features_;
    ServiceBridge<Domain::Requests::IPlayGameRequest> playRequest_;
    ServiceBridge<Domain::GameFramework::IGameModeLoader> rules_;

    Ref<Picture> nameImage_;
    Ref<engine::TextRenderer> priceText_, prizeText_;
    std::vector<Ref<KitButton>> buttons_;  ///< those of the middle room can be pressed
    Ref<KitButton> playButton_;
    Ref<KestrowLib::LocalizedLabel> playLabel_;
    std::vector<Ref<SceneObject>> masks_;             ///< seen on a locked room
    std::vector<Ref<SceneObject>> objectsToDisable_;  ///< not seen there
    Ref<SceneObject> lockObject_, pawnTitle_, pawnSubtitle_;
    Ref<SceneObject> mode2players_, mode4players_, modePairsPlayers_;
    Ref<Picture> stickerSlot01_, stickerSlot02_, stickerSlot03_, stickerSlot04_;
    engine::Color priceColor_ = engine::Color::White(), shortColor_{0.84f, 0.2f, 0.42f, 1};

    RoomViewItemData data_;
    bool isInMiddle_ = false, processingPlay_ = false;
};

}  // namespace TandrelRudivirod::Presentation
