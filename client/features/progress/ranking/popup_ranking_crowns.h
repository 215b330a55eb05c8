#pragma once

#include <optional>

#include "client/base/core/behaviour/localized_label.h"
#include "client/features/community/friends/cell_list.h"
#include "client/features/community/profile/player_face.h"
#include "client/features/progress/ranking/ranking_records.h"
#include "client/screens/content/pictures/remote_image.h"
#include "client/screens/views/base_ui_view.h"
#include "client/screens/views/kit/button.h"
#include "client/servers/net/requests/ask_again.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"
#include "engine/scene/rect_transform.h"

namespace KestrowLib {

/// A player with a place in the ranking: on the podium, in the list, or the player's own line.
class WidgetRankingCrownsUser : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<WidgetRankingCrownsUser>& type);

    void Init(const UserRank& player);

private:
    void ShowLevel(std::int32_t level);

    engine::Ref<PlayerFace> userAvatar_;
    engine::Ref<engine::TextRenderer> labelUserNick_, labelTrophies_, labelPosition_;
    engine::Ref<LocalizedLabel> labelLevel_;    ///< below the name, where it is known
    engine::Ref<engine::SpriteRenderer> icon_;  ///< of what is counted
};

/// All who have no place on the podium.
class WidgetRankingCrownsContent : public UI::Friends::CellList {
public:
    static void Describe(engine::ClassBuilder<WidgetRankingCrownsContent>& type) { type.Base<CellList>(); }

    void Show(std::vector<UserRank> players);

protected:
    int CellCount() const override { return int(players_.size()); }
    void ShowCell(engine::SceneObject& cell, int index) override;

private:
    std::vector<UserRank> players_;
};

/// The ranking of this week or the last one, as the RankingManager knows it, or that of the player's friends: the first
/// three on a podium, what the first one gets, and when the week ends.
class PopupRankingCrowns : public Kestrow::SDK::Views::BaseUIView {
public:
    static void Describe(engine::ClassBuilder<PopupRankingCrowns>& type);

    engine::Task<> Initialize(const Kestrow::SDK::Views::ViewParameters& parameters) override;

protected:
    void Frame() override;

private:
    void Choose(std::size_t tab);
    void RequestFriends();
    void Show();
    const std::vector<UserRank>& Players() const;
    /// The third step comes up first, and the crown falls last.
    void RaisePodium();
    void ShowOwn(const std::vector<UserRank>& players);
    void ShowPrize(const Core::IGive* benefit);

    engine::Ref<Kestrow::SDK::UI::Button> buttonClose_;
    std::vector<engine::Ref<Kestrow::SDK::UI::Button>> tabButtons_;  ///< this week, last week, friends
    std::shared_ptr<const engine::Sprite> chosenFace_, otherFace_, coins_, credits_;
    std::vector<engine::Ref<WidgetRankingCrownsUser>> top3_;
    std::vector<engine::Ref<engine::RectTransform>> steps_;  ///< of the podium, that of the first one first
    engine::Ref<engine::RectTransform> crown_;
    std::optional<engine::Vec2> crownRest_;
    engine::Ref<WidgetRankingCrownsContent> topRemaining_;
    engine::Ref<WidgetRankingCrownsUser> own_;
    engine::Ref<engine::SceneObject> labelEmpty_, prize_;
    engine::Ref<LocalizedLabel> labelTitleNextReward_;
    engine::Ref<engine::TextRenderer> labelPrize_;
    engine::Ref<engine::SpriteRenderer> spritePrize_;
    engine::Ref<Kestrow::SDK::UI::RemoteImage> picturePrize_;
    std::size_t tab_ = 0;
    std::int64_t shownSeconds_ = -1;
    AskAgain friendsAgain_{engine::Delegate<void()>::Of<&PopupRankingCrowns::RequestFriends>(this)};
};

}  // namespace KestrowLib
