#include "client/features/lobby/configured_modes.h"

#include "client/features/game_client/game_client.h"

namespace TandrelRudivirod::Presentation {

void ModeViewItem::Describe(ClassBuilder<ModeViewItem>& type) {
    type.Base<ScrollViewItem>().Field("text", &ModeViewItem::text_).Field("background", &ModeViewItem::background_);
}

void ModeViewItem::SetData(const ModeViewItemData& mode) {
    Object().SetName(mode.ModeName);
    if (text_) text_->SetText(mode.ModeName);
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
