#pragma once

#include <cstdint>
#include <string>

#include "client/base/core/ioc/service_bridge.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/screens/content/downloads/download_controller.h"
#include "client/screens/legacy_ui/input/widget_container.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "client/servers/net/http/backend_web_service_endpoint_resolver_service.h"
#include "client/servers/net/users/player_follower.h"

namespace KestrowLib {

/// The face of a player, from the avatar service; its child "AvatarDefault" shows until it has come. With a Mask on a
/// child "Shape" the picture gets round corners. A tap opens the player's profile.
///   avatar->InitImage(player.KestrowId(), {.scale = 0.56f, .scaleDefault = 0.56f, .sortingLayerName = "UI"});
class Avatar : public Button {
public:
    /// How the picture lies on the avatar.
    struct Look {
        float scale = 1;  ///< of the asked size
        float scaleDefault = 1;
        float rotation = 0;  ///< in degrees
        engine::Vec3 position{};
        std::string sortingLayerName = "UI";
        int sortingOrder = 0;

        bool operator==(const Look&) const = default;
    };
    /// Not called for a player who was replaced by another one meanwhile.
    using Completed = engine::Delegate<void(bool success, engine::SceneObject* picture)>;

    static void Describe(engine::ClassBuilder<Avatar>& type);

    /// Nobody for the account 0. What shows already stays as it is.
    void InitImage(std::int64_t kestrowId, const Look& look, Completed onCompleted = {});
    void InitImage(const std::string& url, const Look& look, float imageSize, std::int64_t kestrowId,
                   Completed onCompleted = {});
    void DestroyPic();
    /// Nobody, and nothing to tap.
    void ResetState();
    void ActivateDefault(bool active);
    void SetBorderSprite(const std::string& name) { UpdateSprite(name); }

    std::int64_t KestrowId() const { return kestrowId_; }
    bool HasAvatar() const { return kestrowId_ != -1; }

    float AvatarSize = 0;  ///< in pixels; 0: 150
    engine::Vec2 AvatarImageOffset;
    bool Touchable = true;

protected:
    void OnAwake() override;
    UIType GetWidgetType() const override { return UIType::AVATAR; }

private:
    std::string PictureHost() const;
    void ShowNobody();
    void Download(Completed onCompleted);
    void Refresh(const OnDownloadCacheCleared& event);
    engine::Color PictureColor() const;
    void OnPicture(const DownloadContent& content, const Completed& onCompleted);

    IOC::ServiceBridge<IBackendWebServiceEndpointResolverService> endpointResolver_;
    engine::Ref<engine::SceneObject> spriteDefault_, picture_;
    std::int64_t kestrowId_ = 0;
    Look look_;
    std::string currentURL_;
    float imageSize_ = 0;
    engine::Color pictureColor_ = engine::Color::White();  ///< faded with its surroundings; also of the next one
    DownloadController::TextureHandle remoteTexture_;
};

/// The face and the name of the player on this device, in the avatar "ImagePlayerAvatar" and the label
/// "LabelPlayerName" of the screen.
class UserAvatarWidget : public WidgetContainer, public PlayerFollower {
public:
    static void Describe(engine::ClassBuilder<UserAvatarWidget>& type);

protected:
    void OnStart() override;
    void OnPlayerChanged(const UserVariables& player, bool animate) override;
    virtual void SetAvatar(Avatar& thumb);

private:
    std::string prevName_;
};

/// A round face: the child "SpriteRemoteUserAvatar" shows it.
class WidgetUserCircleAvatar : public Node, public PlayerFollower {
public:
    static void Describe(engine::ClassBuilder<WidgetUserCircleAvatar>& type);

    virtual void Init(std::int64_t userId);

protected:
    void OnStart() override;
    void OnPlayerChanged(const UserVariables& player, bool animate) override;

private:
    bool useLocalPlayerAvatar_ = false;
    std::int64_t lastCachedId_ = -1;
};

}  // namespace KestrowLib
