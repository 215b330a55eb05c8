#pragma once

#include "client/base/core/behaviour/actor.h"
#include "client/base/core/react/event.h"

namespace KestrowLib::UI::Friends {

/// How far a list is that the backend sends.
enum class ListState { Unknown, OnItsWay, Failed, Known };

constexpr bool IsMissing(ListState state) { return state == ListState::Unknown || state == ListState::Failed; }
/// It is asked for. What is known stays so, whatever comes of it.
constexpr void Begin(ListState& state) {
    if (IsMissing(state)) state = ListState::OnItsWay;
}
constexpr void Fail(ListState& state) {
    if (state == ListState::OnItsWay) state = ListState::Failed;
}

/// Takes the place of a list that isn't there yet: a sign that it comes, or a button that asks for it again.
class ListNotice : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<ListNotice>& type);

    void Show(ListState state);
    Kestrow::SDK::React::Event<> OnRetry;

private:
    void Retry() { OnRetry.InvokeSafe(); }

    engine::Ref<engine::SceneObject> waiting_, failed_;
};

}  // namespace KestrowLib::UI::Friends
