#pragma once

#include "client/base/core/behaviour/localized_label.h"
#include "client/features/community/friends/match_log.h"
#include "client/features/community/profile/player_face.h"
#include "client/screens/content/pictures/remote_image.h"
#include "client/screens/views/kit/button.h"
#include "client/screens/views/kit/layout_groups.h"

namespace KestrowLib::UI::Friends {

/// A past match in a list: how it went, what it brought, and who played.
class MatchListElementWidget : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<MatchListElementWidget>& type);

    void Show(const Model::Match::Game& match);
    std::int64_t MatchId() const { return matchId_; }

    /// The player wants to know more of it.
    Kestrow::SDK::React::Event<MatchListElementWidget&> OnSelected;
    /// The card of a player comes.
    Kestrow::SDK::React::Event<> OnLeft;
    engine::SceneObject& MoreButton() const { return more_->Object(); }

protected:
    void OnAwake() override;

private:
    struct Seat {
        static void Describe(engine::ClassBuilder<Seat>& type);
        engine::Ref<PlayerFace> face;
        engine::Ref<engine::SceneObject> laurel;
        engine::Ref<engine::TextRenderer> name;
    };
    void Select() { OnSelected.InvokeSafe(*this); }
    void Leave() { OnLeft.InvokeSafe(); }
    void ShowPlayers(const Model::Match::Game& match);

    engine::Ref<engine::SpriteRenderer> ground_;
    engine::Ref<Kestrow::SDK::UI::RemoteImage> game_;
    engine::Ref<engine::TextRenderer> labelTitle_, labelDate_, labelPriceAmount_;
    engine::Ref<engine::SceneObject> gridPrice_;
    engine::Ref<Kestrow::SDK::UI::Layouts::LayoutGroup> gridLayout_;
    std::vector<Seat> avatars_;
    engine::Ref<engine::SceneObject> versusIcon0_, versusIcon1_;  ///< after the first player, and after the second
    engine::Ref<Kestrow::SDK::UI::Button> card_, more_;
    engine::Color winColor_, lossColor_, winGround_, lossGround_;
    std::int64_t matchId_ = 0;
};

}  // namespace KestrowLib::UI::Friends
