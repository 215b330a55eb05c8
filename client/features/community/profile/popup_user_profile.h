#pragma once

#include "client/features/community/profile/own_profile_actions.h"
#include "client/features/community/profile/profile_actions.h"
#include "client/features/progress/achievements/widget_achievement_list.h"
#include "client/screens/content/pictures/avatar_remote_image.h"
#include "client/screens/views/base_ui_view.h"
#include "client/screens/views/kit/layout_groups.h"
#include "client/shell/progress_bar.h"

namespace KestrowLib {

/// A player's card: who it is, how they play, and what can be done. It opens with the game server's answer to
/// IGameClient::RequestUserProfile, which whoever shows a face asks for.
class PopupUserProfile : public Kestrow::SDK::Views::BaseUIView {
public:
    static void Describe(engine::ClassBuilder<PopupUserProfile>& type);

    engine::Task<> Initialize(const Kestrow::SDK::Views::ViewParameters& parameters) override;

protected:
    void Frame() override;

private:
    void InitPopup(const ProfileRecord& profile);
    void ShowName(const ProfileRecord& profile, bool isOwn);
    void ShowProgress(const ProfileRecord& profile);
    void OnUserVariables(const engine::GameServerObject& params);
    void OpenRanking();
    void Close() { Quit(); }
    /// Who, and what can be done: side by side where the phone lies. The card is as high as they need.
    void Arrange();

    engine::Ref<engine::TextRenderer> userName_, labelNickname_, labelKestrowId_, labelExpPercentage_;
    engine::Ref<engine::TextRenderer> victoriesWeekly_, labelTrophies_;
    engine::Ref<LocalizedLabel> userLevel_, winsWeekly_, playedGamesWeekly_;
    engine::Ref<::ProgressBar> levelBar_, spinBar_;
    engine::Ref<AvatarRemoteImage> userAvatar_;
    engine::Ref<engine::SpriteRenderer> band_;
    std::vector<std::shared_ptr<const engine::Sprite>> bands_;
    engine::Ref<engine::SceneObject> trophies_;
    engine::Ref<Kestrow::SDK::UI::Layouts::LayoutGroup> stats_;
    engine::Ref<engine::RectTransform> card_, info_;
    engine::Ref<TandrelRudivirod::Presentation::Ui::Popups::WidgetAchievementsBar> achievements_;  ///< of others
    engine::Ref<OwnProfileActions> ownActions_;
    engine::Ref<ProfileActions> actions_;

    std::int64_t kestrowId_ = 0;
    bool isLying_ = false;
};

}  // namespace KestrowLib
