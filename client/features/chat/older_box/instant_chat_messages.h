#pragma once

#include "client/screens/content/templates/scene_object_pool.h"
#include "client/screens/legacy_ui/pictures/avatar_remote_sprite.h"
#include "client/servers/settings/server/instant_chat_server_settings.h"

namespace KestrowLib {

/// Where an older phrase flies, in the world, and for how many seconds.
struct InstantChatFlight {
    engine::Vec2 release, removeAvatar, end;
    float showAvatar = 0, avatarStay = 0, hideAvatar = 0, message = 0, fadeOut = 0;
};

/// A phrase or a face that somebody at the older table has sent: their face brings it in and leaves again, it rises and
/// fades.
class InstantChatMessageWidget : public Node, public IPooledSceneObject {
public:
    static void Describe(engine::ClassBuilder<InstantChatMessageWidget>& type);

    /// The flight begins when the face has come, or doesn't come for a while.
    void Init(std::int64_t sender, const Settings::InstantChatItem& item, const InstantChatFlight& flight,
              engine::Delegate<void(InstantChatMessageWidget&)> onEnd);

    void OnRequested() override;
    void OnReturned() override;

private:
    void LaunchAnim(const InstantChatFlight& flight);
    void ShowMessage(const InstantChatFlight& flight);

    engine::Ref<RemoteSprite> messageEmoji_;
    engine::Ref<engine::SceneObject> messageBubble_;
    engine::Ref<engine::TextRenderer> labelMessage_;
    engine::Ref<AvatarRemoteSprite> userAvatar_;
    engine::Ref<Node> avatar_, message_;  ///< what moves
    engine::Delegate<void(InstantChatMessageWidget&)> onEnd_;
    bool flies_ = false;
};

/// Lets them fly at the older table, the newest in front.
class InstantChatMessageManager : public Node {
public:
    static void Describe(engine::ClassBuilder<InstantChatMessageManager>& type);

protected:
    void OnAwake() override;
    void RegisterServerCommands() override;

private:
    void OnMessage(const engine::GameServerObject& message);
    void CreateNewMessage(std::int64_t sender, const Settings::InstantChatItem& phrase);
    void OnMessageDied(InstantChatMessageWidget& message);

    std::shared_ptr<const engine::SceneObject> messageTemplate_;
    engine::Ref<engine::Transform> launch_, release_, removeAvatar_, remove_;
    float durationAnimShowAvatar_ = 0.3f, durationAnimAvatarStay_ = 0.2f, durationAnimHideAvatar_ = 0.5f;
    float durationAnimMessage_ = 3, durationFadeOutMessage_ = 0.5f;
    std::shared_ptr<Pool> pool_;
    std::vector<engine::Ref<InstantChatMessageWidget>> flying_;  ///< the oldest first
};

}  // namespace KestrowLib
