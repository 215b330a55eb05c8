#include "client/screens/legacy_ui/pictures/avatar_remote_sprite.h"

#include "client/base/core/neighbours/i_game_client.h"
#include "client/screens/legacy_ui/scenes/game_scene.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "client/shell/scenes/current_scene.h"

namespace KestrowLib {

void AvatarRemoteSprite::Describe(engine::ClassBuilder<AvatarRemoteSprite>& type) {
    type.Base<RemoteSprite>().Field("Touchable", &AvatarRemoteSprite::touchable_);
}

void AvatarRemoteSprite::OnAwake() {
    RemoteSprite::OnAwake();
    SetDownload(FileType::textureAvatar, CacheType::ApplicationLifeTimeMem);
}

void AvatarRemoteSprite::SetAvatarSprite(std::int64_t userId, AvatarType type, Finished onFinished) {
    UpdateButton(userId);
    const std::string url = ChooseResourceURL(userId, type);
    if (url.empty()) {
        if (!Resource().empty()) Clear(false, false);
        return onFinished(false);
    }
    const auto finish = [this, url, onFinished](bool success) { onFinished(success || Resource() == url); };
    Request(url, {*this, finish}, true);
}

std::string AvatarRemoteSprite::ChooseResourceURL(std::int64_t userId, AvatarType type) {
    const auto& faces = Settings::DefaultGameServerSettings::Current().AvatarSpritesForNPC;
    const auto* const match = dynamic_cast<const GameScene*>(CurrentScene::Get());
    if (userId > 0 && !faces.empty() && match && match->IsNpc(userId)) return faces[std::size_t(userId) % faces.size()];
    return AvatarAddress::Of(userId, type);
}

Button& AvatarRemoteSprite::TheButton() { return Object().GetOrAdd<Button>(); }

void AvatarRemoteSprite::UpdateButton(std::int64_t userId) {
    Button& button = TheButton();
    button.Enable(userId > 0 && touchable_);
    button.ContainsEvenIfNotVisible = true;  // the downloaded face covers what it lies on, which is hidden then
    button.OnTouched =
        Button::Callback(*this, [userId](Button&) { IGameClient::Current().RequestUserProfile(userId); });
}

void AvatarRemoteSprite::AddExtraAction(engine::Delegate<void()> action) {
    if (action) TheButton().OnTouched += Button::Callback(*this, [action](Button&) { action(); });
}

void AvatarRemoteSprite::ReAllocateSprite(float x, float y, float scaleX, float scaleY) {
    if (!RemoteRenderer()) return;
    RemoteRenderer()->Transform().SetLocalPosition({x, y, 0});
    RemoteRenderer()->Transform().SetLocalScale({scaleX, scaleY, 0});
}

void AvatarRemoteSprite::SetSprite(const std::string&, Finished) {
    throw engine::EngineException(
        "AvatarRemoteSprite sprites can not be used using SetSprite. Please use SetAvatarSprite instead!");
}

}  // namespace KestrowLib
