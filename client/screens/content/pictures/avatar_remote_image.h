#pragma once

#include "client/base/core/events/global_listeners.h"
#include "client/screens/content/pictures/avatar_address.h"
#include "client/screens/content/pictures/remote_image.h"

namespace KestrowLib {

struct OnDownloadCacheCleared;

/// A player's face on a canvas. One that the player changes is shown without a restart.
///   face_->SetAvatarSprite(player.KestrowId, AvatarType::MediumAvatar);
class AvatarRemoteImage : public Kestrow::SDK::UI::RemoteImage, Events::GlobalListeners {
public:
    static void Describe(engine::ClassBuilder<AvatarRemoteImage>& type);

    /// True also when that face is shown already, or on its way. False for nobody, an id below 1.
    void SetAvatarSprite(std::int64_t userId, AvatarType type, Finished onFinished = {});
    /// Whose face it is, or will be; 0 for nobody's.
    std::int64_t UserId() const { return userId_; }

protected:
    void OnStart() override;
    void OnDie() override;

private:
    void RefreshImage(const OnDownloadCacheCleared& event);

    std::int64_t userId_ = 0;
};

}  // namespace KestrowLib
