#include "client/features/chat/lines/message_list.h"

#include <algorithm>

#include "client/features/chat/lines/message_decorator.h"

namespace KestrowLib {
namespace {

using Range = UITypes::VisibilityRangeType;

constexpr int FirstRows = 15;
constexpr const char* ScrollDisabled = "chat.scrollDisabled";
constexpr int RowsWithoutScroll = 7;

}  // namespace

// A line

void ChatMessagePooledElement::Describe(engine::ClassBuilder<ChatMessagePooledElement>& type) {
    type.Base<ScrollListElementBase>()
        .With(UI::UIWidgetAttribute{"Chats"})
        .With(UI::UIWidgetPooledAttribute(true, true, {FirstRows, -1, PoolBehaviorType::AutoGrow}));
}

void ChatMessagePooledElement::UpdateElements() {
    ScrollListElement::UpdateElements();
    const auto* const list = Object().GetInAncestors<ChatMessagePooledList>();
    if (Data() && list) Decorate(*Data(), list->Width(), false);
}

void ChatMessagePooledElement::ShowInTextField(const ChatMessageItemPtr& item, float width) {
    Decorate(*item, width, true);
}

void ChatMessagePooledElement::Decorate(const ChatMessageItem& item, float width, bool compact) {
    const std::string look = UI::ChatMessageDecorator::RootNameOf(item);
    for (const auto& child : Object().Children()) {
        child->SetActive(child->Name() == look);
        auto* const decorator = child->IsActive() ? child->Get<UI::ChatMessageDecorator>() : nullptr;
        if (decorator) decorator->Decorate(item, width, compact);
    }
}

// All of them

void ChatMessagePooledList::Describe(engine::ClassBuilder<ChatMessagePooledList>& type) {
    type.Base<ScrollListPooledBase>().Inject(&ChatMessagePooledList::features_);
}

void ChatMessagePooledList::OnAwake() {
    if (features_->IsEnabled(ScrollDisabled)) {
        MaxViews = RowsWithoutScroll;
        DiscardedDistanceFactor = InvisibleDistanceFactor = 0;
        DragEnabled = false;
    }
    ScrollListPooled::OnAwake();
    ContentRect()->Pivot = {0.5f, 0};  // a few lines stand at the lower end
}

engine::Vec2 ChatMessagePooledList::ViewSize() const {
    const engine::SceneObject* const view = GetChildSceneObject("View");
    const auto* const area = view ? view->Transform().AsRect() : nullptr;
    return area ? area->Size() : engine::Vec2();
}

void ChatMessagePooledList::OnLateUpdate() {
    const engine::Vec2 size = ViewSize();
    if (!(size == shownSize_)) {
        if (isAtEnd_) follows_ = true;
        if (size.x != std::exchange(shownSize_, size).x) ClearList();
        MarkDirty();
    }
    if (IsAtRest()) FollowWhatCameMeanwhile();
    if (follows_ && IsAtRest()) MarkDirty();
    ScrollListPooled::OnLateUpdate();
}

/// Unless the reader has gone away from the end.
void ChatMessagePooledList::FollowWhatCameMeanwhile() {
    const DataProviderPtr last = std::exchange(lastRead_, nullptr);
    const auto isSeen = [&](const Row& row) {
        return row.element && row.element->GetData() == last && row.element->GetVisibilityRangeType() == Range::Visible;
    };
    if (last && std::ranges::any_of(Rows(), isSeen)) follows_ = true;
}

void ChatMessagePooledList::RefreshList() {
    const bool follows = IsAtRest() && (std::exchange(follows_, false) || isAtEnd_);
    if (Rows().empty() && Count() > 0) return ScrollToEnd();
    if (!IsAtRest() && isAtEnd_ && !Rows().empty()) lastRead_ = Rows().back().element->GetData();
    ScrollListPooled::RefreshList();
    if (!follows) return;
    if (EndDataIdx() == Count())
        SetScrollPosition(0, Axis2D::Y);
    else
        ScrollToEnd();
}

void ChatMessagePooledList::ForceRefreshList() {
    follows_ = false;
    ScrollToEnd();
}

void ChatMessagePooledList::ApplyTextSizePreset() {
    ClearList();
    ForceRefreshList();
}

bool ChatMessagePooledList::IsShowingLastMessages() const {
    const bool isLastSeen = Rows().empty() || Rows().back().element->GetVisibilityRangeType() == Range::Visible;
    return EndDataIdx() >= Count() && isLastSeen;
}

void ChatMessagePooledList::ProcessVisibilityChanges() {
    if (DragEnabled) ScrollListPooled::ProcessVisibilityChanges();  // else those that it begins with are all
    isAtEnd_ = IsShowingLastMessages();
    if (Rows().empty()) return;
    OnScrollPending.InvokeSafe(!isAtEnd_);
    const Range first = Rows().front().element->GetVisibilityRangeType();
    if (StartDataIdx() < 0 && (first == Range::Visible || first == Range::Near)) OnOlderWanted.InvokeSafe();
}

}  // namespace KestrowLib
