#pragma once

#include "client/features/community/friends/cell_list.h"
#include "client/features/community/panel/match_details.h"
#include "client/features/community/panel/match_list_element_widget.h"

namespace KestrowLib::UI::Friends {

/// The player's last matches. They are fetched when the list is seen first.
class MatchListWidget : public CellList {
public:
    static void Describe(engine::ClassBuilder<MatchListWidget>& type);

    /// The card of a player comes.
    Kestrow::SDK::React::Event<> OnLeft;

protected:
    void OnAwake() override;
    void OnActiveChanged(bool active) override;
    int CellCount() const override { return int(MatchLog::Get().MatchList().size()); }
    void ShowCell(engine::SceneObject& cell, int index) override;

private:
    void OnChanged();
    void Load() { MatchLog::Get().Load(); }
    void Leave() { OnLeft.InvokeSafe(); }
    void OpenDetails(MatchListElementWidget& row);

    engine::Ref<MatchDetails> details_;
    engine::Ref<engine::SceneObject> noMatches_;
    engine::Ref<ListNotice> notice_;
};

}  // namespace KestrowLib::UI::Friends
