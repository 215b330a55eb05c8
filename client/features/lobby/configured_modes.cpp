#include "client/features/lobby/configured_modes.h"

#include "client/features/game_client/game_client.h"
#include "client/screens/views/kit/button.h"

namespace TandrelRudivirod::Presentation {

void ModeViewItem::Describe(ClassBuilder<ModeViewItem>& type) {
    type.Base<ScrollViewItem>().Field("text", &ModeViewItem::text_).Field("background", &ModeViewItem::background_);
}

void ModeViewItem::OnAwake() {
    ScrollViewItem::OnAwake();
    if (auto* const button = Get<Kestrow::SDK::UI::Button>()) button->OnClick.AddListener<&ModeViewItem::Play>(this);
}

void ModeViewItem::SetData(const ModeViewItemData& mode) {
    mode_ = mode.ModeName;
    Object().SetName(mode_);
    const auto offered = KestrowLib::GameClient::Get()->Modes().GetGameMode(mode_);
    if (text_) text_->SetText(offered ? offered->GetTitle() : mode_);
}

/// The server refuses a mode that it has taken back meanwhile, and the player reads so.
void ModeViewItem::Play() {
    auto& client = *KestrowLib::GameClient::Get();
    const auto offered = client.Modes().GetGameMode(mode_);
    if (!offered) {
        client.Rooms().RequestPlayNow(mode_);
        return;
    }
    client.Modes().SetCurrentGameModeId(offered->Id);
    client.Rooms().RequestPlayNow(*offered);
}

void ModeSelectionScroll::Describe(ClassBuilder<ModeSelectionScroll>& type) {
    type.Base<UIActor>().Field("modeTemplate", &ModeSelectionScroll::modeTemplate_);
}

void ModeSelectionScroll::OnAwake() {
    UIActor::OnAwake();
    scrollView_ = Get<Kestrow::SDK::UI::ScrollView>();
    const auto* const row = modeTemplate_ ? modeTemplate_->Get<ModeViewItem>() : nullptr;
    if (!scrollView_ || !row) throw engine::EngineException("No list, or no row for it: " + Object().Path());
    scrollView_->Controller = this;
    width_ = row->Width();
}

void ModeSelectionScroll::OnStart() {
    UIActor::OnStart();
    const auto* const client = KestrowLib::GameClient::Get();
    if (!client) return;
    for (const auto& mode : client->Modes().All()) data_.push_back({mode->Name});
    scrollView_->RefreshData(0);
}

void ModeSelectionScroll::ClearData() {
    data_.clear();
    scrollView_->RefreshData(0);
}

Kestrow::SDK::UI::IScrollViewItem& ModeSelectionScroll::GetViewItem(Kestrow::SDK::UI::BaseScrollView& list,
                                                                    int dataIndex, int) {
    auto& row = list.GetViewItem(*modeTemplate_->Get<ModeViewItem>());
    row.SetData(data_[std::size_t(dataIndex)]);
    return row;
}

}  // namespace TandrelRudivirod::Presentation
