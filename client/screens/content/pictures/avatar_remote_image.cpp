#include "client/screens/content/pictures/avatar_remote_image.h"

#include "client/screens/content/downloads/download_controller.h"

namespace KestrowLib {

void AvatarRemoteImage::Describe(engine::ClassBuilder<AvatarRemoteImage>& type) { type.Base<RemoteImage>(); }

void AvatarRemoteImage::SetAvatarSprite(std::int64_t userId, AvatarType type, Finished onFinished) {
    userId_ = userId;
    const std::string url = AvatarAddress::Of(userId, type);
    if (!Resource().empty() && url != Resource()) ShowParent();
    if (url.empty()) return onFinished(false);
    const auto finish = [this, url, onFinished](bool success) { onFinished(success || Resource() == url); };
    SetSprite(url, {*this, finish});
}

void AvatarRemoteImage::OnStart() {
    RemoteImage::OnStart();
    AddEventListener<&AvatarRemoteImage::RefreshImage>(this);
}

void AvatarRemoteImage::OnDie() {
    ClearEventListeners();
    RemoteImage::OnDie();
}

void AvatarRemoteImage::RefreshImage(const OnDownloadCacheCleared& event) {
    if (event.IsOf(Resource())) SetSprite(std::string(Resource()), {}, true);
}

}  // namespace KestrowLib
