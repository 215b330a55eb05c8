#pragma once

#include "client/base/core/behaviour/localized_label.h"
#include "client/features/community/friends/pop_over.h"
#include "client/screens/views/kit/layout_groups.h"
#include "client/shell/neighbours/i_friends.h"

namespace KestrowLib::UI::Friends {

/// What can be done with a friend besides playing; see PopOver for how it looks. What can't be undone is asked once
/// more, in its place.
class WidgetFriendMenu : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<WidgetFriendMenu>& type);

    /// For the row with that button. A second time closes it.
    void ActiveFriendMenu(const FriendExtract& shown, engine::SceneObject& row, engine::SceneObject& button);
    bool IsOpen() const { return popOver_ && popOver_->IsOpen(); }
    std::int64_t FriendId() const { return friend_.Id; }
    void Close() { popOver_->Close(); }
    Kestrow::SDK::React::Event<>& OnClosed() { return popOver_->OnClosed; }
    /// Another screen comes.
    Kestrow::SDK::React::Event<> OnLeft;

private:
    enum class Question { Remove, Block };

    void Leave();
    void Write();
    void SeeCard();
    void ToggleFavourite();
    void Join();
    void SendGift();
    static engine::Task<> Give(FriendExtract receiver);
    void AskRemove() { Ask(Question::Remove); }
    void AskBlock() { Ask(Question::Block); }
    void Ask(Question question);
    void Confirm();
    void Cancel() { ShowLayout(*layoutFriend_); }
    /// In two columns where the screen is low.
    void ShowLayout(Kestrow::SDK::UI::Layouts::GridLayoutGroup& layout);

    engine::Ref<PopOver> popOver_;
    engine::Ref<Kestrow::SDK::UI::Layouts::GridLayoutGroup> layoutFriend_, layoutConfirmMessage_;
    engine::Ref<engine::SceneObject> write_, join_, gift_;
    engine::Ref<LocalizedLabel> labelFavourite_, labelJoin_, labelConfirmMessage_;
    FriendExtract friend_;
    Question question_ = Question::Remove;
};

}  // namespace KestrowLib::UI::Friends
