#pragma once

#include "client/content/pictures/avatar_remote_image.h"
#include "client/core/game_names.h"
#include "client/net/users/user_variables.h"
#include "engine/render/text_renderer.h"

namespace TandrelRudivirod::Presentation {

/// Follows the player's record: calls back when something in it may have changed, unless an animation still tells of
/// it.
class PlayerFollower : public Actor {
public:
    static void Describe(ClassBuilder<PlayerFollower>& type) { type.Base<Actor>(); }

protected:
    void OnStart() override;
    virtual void OnPlayerChanged(const KestrowLib::UserVariables& player) = 0;

private:
    void OnUserVariablesUpdated(bool animate, bool particles);
};

/// The head of the other screens: the credits alone.
class HeaderCommonController : public PlayerFollower {
public:
    static void Describe(ClassBuilder<HeaderCommonController>& type);

protected:
    void OnPlayerChanged(const KestrowLib::UserVariables& player) override;

private:
    Ref<engine::TextRenderer> hardCurrencyText_;
    std::int64_t lastHardCurrencyAmount_ = -1;
};

/// Who plays: name, number and face.
class PlayerProfile : public PlayerFollower {
public:
    static void Describe(ClassBuilder<PlayerProfile>& type);

protected:
    void OnPlayerChanged(const KestrowLib::UserVariables& player) override;

private:
    Ref<engine::TextRenderer> userName_, userID_;
    Ref<KestrowLib::AvatarRemoteImage> userAvatar_;
    std::string lastNickname_;
    std::int64_t shownAccount_ = -1;
};

}  // namespace TandrelRudivirod::Presentation
