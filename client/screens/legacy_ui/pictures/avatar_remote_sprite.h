#pragma once

#include <cstdint>

#include "client/screens/content/pictures/avatar_address.h"
#include "client/screens/legacy_ui/pictures/remote_sprite.h"

namespace KestrowLib {

class Button;

/// A player's face on the older screens. A touch opens the player's profile.
///   avatar_->SetAvatarSprite(row.UserId, AvatarType::MediumAvatar);
class AvatarRemoteSprite : public RemoteSprite {
public:
    static void Describe(engine::ClassBuilder<AvatarRemoteSprite>& type);

    /// True also when that face is shown already, or on its way. False for nobody, an id below 1.
    void SetAvatarSprite(std::int64_t userId, AvatarType type, Finished onFinished = {});
    /// After SetAvatarSprite, which replaces what a touch does.
    virtual void AddExtraAction(engine::Delegate<void()> action);
    /// Moves and scales the face alone.
    void ReAllocateSprite(float x, float y, float scaleX, float scaleY);
    /// Throws: use SetAvatarSprite.
    void SetSprite(const std::string& resource, Finished onFinished) override;

protected:
    void OnAwake() override;
    virtual void UpdateButton(std::int64_t userId);

private:
    Button& TheButton();
    /// The servers choose faces for those who are no people.
    static std::string ChooseResourceURL(std::int64_t userId, AvatarType type);

    bool touchable_ = true;
};

}  // namespace KestrowLib
