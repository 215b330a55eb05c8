#pragma once

#include "client/base/core/react/event.h"
#include "client/screens/content/pictures/avatar_remote_image.h"

namespace KestrowLib {

/// A player's face: a tap opens their card. On the button around the picture, which may also get its player from
/// somebody else:
///   {"class": "PlayerFace", "picture": "Shape/Picture"}
///   face_->Show(player.Id);
class PlayerFace : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<PlayerFace>& type);

    /// Asks for the picture a moment later: of those who only fly past in a list nobody needs one.
    void Show(std::int64_t account);
    /// The card is on its way.
    Kestrow::SDK::React::Event<> OnOpened;

protected:
    void OnAwake() override;
    void Frame() override;

private:
    void OpenCard();

    engine::Ref<AvatarRemoteImage> picture_;
    std::int64_t account_ = 0;
    double loadAt_ = 0;  ///< 0: it has been asked for
};

}  // namespace KestrowLib
