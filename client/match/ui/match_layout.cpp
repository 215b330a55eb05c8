#include "client/match/ui/match_layout.h"

#include <algorithm>

namespace TandrelRudivirod::Presentation {
namespace {

constexpr float BoardInWorld = 706;  ///< with its frame
constexpr engine::Vec2 Box{306, 112};
constexpr float ButtonRow = 104;  ///< exit and options, from the upper edge
constexpr float ButtonColumn = 118;
constexpr float HintHeight = 94;
constexpr float HintWidth = 440;
constexpr float Margin = 10;
constexpr float ChatButton = 92;
constexpr float Smaller = 0.84f;

}  // namespace

void MatchLayout::Describe(ClassBuilder<MatchLayout>& type) {
    type.Base<Actor>()
        .Field("canvases", &MatchLayout::canvases_)
        .Field("safe", &MatchLayout::safe_)
        .Field("boxes", &MatchLayout::boxes_)
        .Field("hints", &MatchLayout::hints_)
        .Field("messages", &MatchLayout::messages_)
        .Field("reRoll", &MatchLayout::reRoll_)
        .Field("prize", &MatchLayout::prize_)
        .Field("stakes", &MatchLayout::stakes_)
        .Field("remoteButtons", &MatchLayout::remoteButtons_)
        .Field("chat", &MatchLayout::chat_)
        .Field("chatPanel", &MatchLayout::chatPanel_);
}

void MatchLayout::Frame() {
    const auto& screen = static_cast<const engine::RectTransform&>(Transform());
    const std::size_t buttons = CountRemoteButtons();
    if (screen.Size() == arrangedFor_ && safe_->Size() == arrangedSafe_ && buttons == arrangedButtons_) return;
    arrangedButtons_ = buttons;
    Arrange();
    arrangedFor_ = screen.Size();
    arrangedSafe_ = safe_->Size();
}

std::size_t MatchLayout::CountRemoteButtons() const {
    std::size_t count = 0;
    if (remoteButtons_)
        for (const auto& place : remoteButtons_->Object().Children()) count += place->Children().size();
    return count;
}

void MatchLayout::Arrange() {
    const auto& screen = static_cast<const engine::RectTransform&>(Transform());
    const bool lies = screen.Size().x > screen.Size().y;
    for (const auto& canvas : canvases_) {
        canvas->SetReferenceSize(lies ? engine::Vec2{1280, 720} : engine::Vec2{720, 1280});
        canvas->Fit();
    }
    if (screen.Size().x <= 0 || screen.Size().y <= 0 || boxes_.size() != 4) return;
    const engine::Vec2 middle =
        Transform().InverseTransformPoint(safe_->TransformPoint(safe_->LocalRect().Center())).Xy();
    const engine::Vec2 half = safe_->Size() * 0.5f;
    const Area free{middle.x - half.x, middle.x + half.x, middle.y - half.y, middle.y + half.y};
    if (lies)
        ArrangeColumns(free);
    else if (free.Width() > 2 * (Box.x + ButtonColumn) && arrangedButtons_ == 0)
        ArrangeFullWidth(free);
    else
        ArrangeRows(free);
    if (stakes_) stakes_->SetPosition({0, 0, stakes_->Position().z});
}

void MatchLayout::ArrangeRows(const Area& free) {
    const float scale = free.Height() > 1500 ? std::min(1.12f, (free.Width() - 3 * Margin) / (2 * Box.x)) : 1;
    const float board = free.Width() - Margin;
    const float rows = ButtonRow + 2 * Box.y * scale + board + HintHeight;
    const float gap = std::clamp((free.Height() - rows) / 5, 4.f, 84.f);
    const float rest = std::max(0.f, free.Height() - rows - 5 * gap) / 2;

    const float opponents = free.top - ButtonRow - gap - rest * 0.5f - Box.y * scale / 2;
    const float middle = opponents - Box.y * scale / 2 - gap - board / 2;
    const float own = middle - board / 2 - gap - Box.y * scale / 2;
    const float x = free.Width() / 2 - Margin - Box.x * scale / 2;
    const float center = (free.left + free.right) / 2;
    PutBoxes(center - x, center + x, opponents, own, scale);
    ShowBoard({center, middle}, board);
    PutHint({center, own - Box.y * scale / 2 - gap - HintHeight / 2}, HintWidth);
    Put(prize_, {center, free.top - ButtonRow / 2 - 18});
    Put(remoteButtons_, {center, free.top - ButtonRow / 2 - 18});
    Put(messages_, {center, middle + board / 2 - 10});
    Put(reRoll_, {free.right - 64, own - Box.y * scale / 2 - gap - HintHeight / 2 - 8});
    PutChat({free.left + 70, own - Box.y * scale / 2 - gap - HintHeight / 2},
            {free.left + 78, own + Box.y * scale / 2});
}

void MatchLayout::ArrangeFullWidth(const Area& free) {
    const float row = Box.y + 2 * Margin;
    const float board = std::min(free.Width() - 2 * Margin, free.Height() - 2 * row);
    const float center = (free.left + free.right) / 2, middle = (free.top + free.bottom) / 2;
    const float top = std::min(free.top - row / 2, middle + board / 2 + row / 2 + 20);
    const float bottom = std::max(free.bottom + row / 2, middle - board / 2 - row / 2 - 20);
    const float x = free.Width() / 2 - Margin - Box.x / 2;
    PutBoxes(center - x, center + x, top, bottom, 1);
    // Between the buttons there is room for the prize when the boxes are a little smaller.
    const float inner = free.Width() / 2 - ButtonColumn - Box.x * Smaller / 2;
    Put(boxes_[2], {center + inner, top}, Smaller);
    Put(boxes_[3], {center - inner, top}, Smaller);
    Put(prize_, {center, top}, Smaller);
    ShowBoard({center, middle}, board);
    const float hintWidth = free.Width() - 2 * (Box.x + 2 * Margin) - ChatButton - Margin;
    PutHint({center + (ChatButton + Margin) / 2, bottom}, hintWidth);
    PutChat({center - (hintWidth + Margin) / 2, bottom}, {free.left + 78, bottom + Box.y / 2});
    Put(messages_, {center, middle + board / 2 - 20});
    Put(reRoll_, {free.left + 76, bottom + row / 2 + 84});
}

void MatchLayout::ArrangeColumns(const Area& free) {
    const float board = std::min(free.Height() - Margin, free.Width() - 2 * (Box.x * 0.8f + 2 * Margin));
    const float column = (free.Width() - board) / 2;
    const float scale = std::min(1.15f, (column - 2 * Margin) / Box.x);
    const float center = (free.left + free.right) / 2, middle = (free.top + free.bottom) / 2;
    const float left = free.left + column / 2, right = free.right - column / 2;
    const float top = free.top - ButtonRow - 2 * Margin - Box.y * scale / 2;
    const float bottom = free.bottom + Margin + Box.y * scale / 2;
    PutBoxes(left, right, top, bottom, scale);
    Put(remoteButtons_, {right, middle}, std::min(1.f, column / 460));
    ShowBoard({center, middle}, board);
    const float hint = bottom + Box.y * scale / 2 + 2 * Margin + HintHeight / 2;
    PutHint({left, hint}, column - 2 * Margin);
    Put(prize_, {free.left + (column + ButtonColumn) / 2, free.top - 70}, std::min(1.f, (column - ButtonColumn) / 240));
    Put(messages_, {center, middle + board / 2 - 40});
    Put(reRoll_, {free.left + column - 62, hint + HintHeight / 2 + 70});
    PutChat({free.left + 56, hint + HintHeight / 2 + 70}, {free.left + column + 64, free.bottom + Box.y});
}

/// The world that the camera sees is as many canvas units high as the screen.
void MatchLayout::ShowBoard(engine::Vec2 middle, float size) {
    auto* const camera = engine::Camera::Main();
    if (!camera || size <= 0) return;
    const float unit = BoardInWorld / size;
    camera->SetLeastWidth(0);
    camera->SetHalfHeight(static_cast<const engine::RectTransform&>(Transform()).Size().y * unit / 2);
    const engine::Vec3 place = camera->Transform().Position();
    camera->Transform().SetPosition({-middle.x * unit, -middle.y * unit, place.z});
    for (const auto& canvas : canvases_) canvas->Fit();
}

void MatchLayout::Put(const Ref<engine::RectTransform>& part, engine::Vec2 place, float scale) {
    if (!part) return;
    part->SetPosition(Transform().TransformPoint(place));
    part->SetLocalScale({scale, scale, 1});
}

void MatchLayout::PutBoxes(float left, float right, float top, float bottom, float scale) {
    Put(boxes_[0], {left, bottom}, scale);
    Put(boxes_[1], {right, bottom}, scale);
    Put(boxes_[2], {right, top}, scale);
    Put(boxes_[3], {left, top}, scale);
}

void MatchLayout::PutChat(engine::Vec2 button, engine::Vec2 panel) {
    Put(chat_, button);
    if (chatPanel_) chatPanel_->SetPosition(Transform().TransformPoint(panel));  // its scale is that of its motion
}

void MatchLayout::PutHint(engine::Vec2 place, float width) {
    for (const auto& hint : hints_) {
        if (!hint) continue;
        Put(hint, place);
        hint->SetSizeDelta({std::min(width, HintWidth), hint->SizeDelta().y});
    }
}

}  // namespace TandrelRudivirod::Presentation
