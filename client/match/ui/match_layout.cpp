#include "client/match/ui/match_layout.h"

#include <algorithm>

#include "engine/anim/tween.h"

namespace TandrelRudivirod::Presentation {
namespace {

using engine::Vec2;

constexpr float BoardInWorld = 706;  ///< with its frame
constexpr float BoxHeight = 112;     ///< of the template: others are larger as a whole
constexpr Vec2 Box{306, BoxHeight};
constexpr float NarrowestBox = 244, WidestBox = 392;
/// From here on a box is a little higher, too.
constexpr float WideBox = 300, WideBoxHeight = 128;

constexpr float Margin = 24, Gap = 16, Edge = 10;
constexpr float BoardEdge = 17;  ///< beside the board's frame, where the boxes above and below it end, too
constexpr float Corner = 114;    ///< what the menu takes of the upper corner, each way
constexpr float CornerMiddle = 70;
constexpr float HintHeight = 94, HintWidth = 440;
constexpr float RoundButton = 104;
constexpr Vec2 ChatPanel{672, 486};
constexpr float NarrowestChatPanel = 340;
constexpr Vec2 PrizePill{232, 68}, PrizePlate{96, 104};
/// Parts of the board, from its middle: where the home at the right begins, and where the pawns at home end.
constexpr float Home = 0.11f, PawnsAtHome = 0.41f;

}  // namespace

void MatchLayout::Describe(ClassBuilder<MatchLayout>& type) {
    type.Base<Actor>()
        .Field("canvases", &MatchLayout::canvases_)
        .Field("safe", &MatchLayout::safe_)
        .Field("boxes", &MatchLayout::boxes_)
        .Field("hints", &MatchLayout::hints_)
        .Field("messages", &MatchLayout::messages_)
        .Field("reRoll", &MatchLayout::reRoll_)
        .Field("menu", &MatchLayout::menu_)
        .Field("chat", &MatchLayout::chat_)
        .Field("chatPanel", &MatchLayout::chatPanel_)
        .Field("prize", &MatchLayout::prize_)
        .Field("stakes", &MatchLayout::stakes_)
        .Field("remoteButtons", &MatchLayout::remoteButtons_);
}

void MatchLayout::OnAwake() {
    Actor::OnAwake();
    INoticePlace::SetCurrent(this);
}

void MatchLayout::Frame() {
    const auto& screen = static_cast<const engine::RectTransform&>(Transform());
    if (screen.Size() == arrangedFor_ && safe_->Size() == arrangedSafe_) return;
    Arrange();
    arrangedFor_ = screen.Size();
    arrangedSafe_ = safe_->Size();
}

std::optional<engine::Rect> MatchLayout::Room() const {
    if (arrangedFor_.x <= 0) return {};
    const Vec2 low = Transform().TransformPoint({notices_.left, notices_.bottom}).Xy();
    const Vec2 high = Transform().TransformPoint({notices_.right, notices_.top}).Xy();
    const auto room = engine::Rect::FromMinMax(low, high);
    const auto* const group = menu_ ? menu_->Object().GetInAncestors<engine::CanvasGroup>() : nullptr;
    if (!group || group->Alpha() == 0) return room;
    const engine::Rect menu = menu_->TransformRect(menu_->LocalRect()).Flat();
    return menu.Overlaps(room) ? engine::Rect{room.x, menu.y - room.height, room.width, room.height} : room;
}

void MatchLayout::Arrange() {
    const Vec2 screen = static_cast<const engine::RectTransform&>(Transform()).Size();
    if (screen.x <= 0 || screen.y <= 0 || boxes_.size() != 4) return;
    const Vec2 middle = Transform().InverseTransformPoint(safe_->TransformPoint(safe_->LocalRect().Center())).Xy();
    const Vec2 half = safe_->Size() * 0.5f;
    const Area free{middle.x - half.x, middle.x + half.x, middle.y - half.y, middle.y + half.y};
    if (screen.x > screen.y)
        ArrangeColumns(free);
    else if (free.Width() >= 2 * (Corner + Gap + NarrowestBox + Gap) + PrizePlate.x)
        ArrangeWideRows(free);
    else
        ArrangeRows(free);
    if (stakes_) stakes_->SetPosition({0, 0, stakes_->Position().z});
}

void MatchLayout::ArrangeRows(const Area& free) {
    const float scale = free.Height() > 1500 ? std::min(1.12f, (free.Width() - 2 * BoardEdge - Edge) / (2 * Box.x)) : 1;
    const Vec2 box = Box * scale;
    const float board = std::min(free.Width() - 2 * Edge, free.Height() - 440);
    const float rows = Corner - Edge + 2 * box.y + board + HintHeight;
    const float gap = std::clamp((free.Height() - rows) / 5, 4.f, 84.f);
    const float rest = std::max(0.f, free.Height() - rows - 5 * gap) / 2;

    const float opponents = free.top - (Corner - Edge) - gap - rest * 0.5f - box.y / 2;
    const float middle = opponents - box.y / 2 - gap - board / 2;
    const float own = middle - board / 2 - gap - box.y / 2;
    const float center = free.Middle().x, distance = (free.Width() - box.x) / 2 - BoardEdge;
    ShowBoard({center, middle}, board);
    PutBoxes(0, {center, own}, distance, box);
    PutBoxes(2, {center, opponents}, distance, box);
    PutPrize({center, free.top - CornerMiddle}, PrizePill);
    PutRemoteButtons({center, free.top - CornerMiddle}, 180);
    notices_ = {free.left + Corner + 4, free.right, opponents + box.y / 2 + 4, free.top};
    Put(messages_, {center, middle + board / 2 - 10});
    PutButtons(free.left + Edge, free.right - Edge, own - box.y / 2 - gap - HintHeight / 2);
    PutChatPanel({free.left + Margin, own + box.y / 2}, ChatPanel);
}

void MatchLayout::ArrangeWideRows(const Area& free) {
    const float board = std::min(free.Width() - 2 * Edge, free.Height() - 440);
    const float top = free.top - CornerMiddle;
    const float gap = (top - free.bottom - BoxHeight / 2 - board - BoxHeight - HintHeight) / 4;
    const float center = free.Middle().x, middle = top - BoxHeight / 2 - gap - board / 2;
    const float own = middle - board / 2 - gap - BoxHeight / 2;
    ShowBoard({center, middle}, board);

    const float upper = std::min(WidestBox, free.Width() / 2 - Corner - PrizePlate.x / 2 - 2 * Gap);
    PutPrize({center, top}, PrizePlate);
    PutBoxes(2, {center, top}, PrizePlate.x / 2 + Gap + upper / 2, {upper, BoxHeight});
    notices_ = {center + Home * board, free.right, middle + PawnsAtHome * board, top - BoxHeight / 2 - 4};
    const float lower = std::min(WidestBox, board / 2 - Margin);
    PutBoxes(0, {center, own}, (board - lower) / 2, {lower, BoxHeight});
    Put(messages_, {center, middle + board / 2 - 20});
    const float buttons = own - BoxHeight / 2 - gap - HintHeight / 2;
    PutButtons(center - board / 2, center + board / 2, buttons);
    constexpr float NarrowHint = HintWidth - 48;  // between four buttons
    PutHint({center, buttons}, NarrowHint);
    PutRemoteButtons({center, buttons}, NarrowHint / 2 + 50);
    PutChatPanel({center - board / 2, own + BoxHeight / 2}, ChatPanel);
}

void MatchLayout::ArrangeColumns(const Area& free) {
    const float board = std::min(free.Height() - 2 * Margin, free.Width() - 584);
    const Vec2 middle = free.Middle();
    ShowBoard(middle, board);

    // On a tablet the columns are as high as the board.
    const float top = middle.y + board / 2 + Margin, bottom = middle.y - board / 2 - Margin;
    const float width = std::min(WidestBox, (free.Width() - board) / 2 - 2 * Margin);
    const Vec2 box{width, width >= WideBox ? WideBoxHeight : BoxHeight};
    const float distance = board / 2 + Margin + width / 2;
    const float opponents = top - Corner - Margin - box.y / 2;
    const float own = bottom + Margin + HintHeight + Margin + box.y / 2;
    PutBoxes(0, {middle.x, own}, distance, box);
    PutBoxes(2, {middle.x, opponents}, distance, box);
    notices_ = {middle.x + PawnsAtHome * board, free.right, opponents + box.y / 2 + 4, free.top};

    const float left = middle.x - distance, right = middle.x + distance;
    const float inner = left + width / 2;
    const bool hasRoom = inner - PrizePill.x >= free.left + Corner + Gap;
    const Vec2 prize = hasRoom ? PrizePill : PrizePlate;
    PutPrize({inner - prize.x / 2, free.top - CornerMiddle}, prize);
    const float buttons = bottom + Margin + HintHeight / 2;
    PutHint({left, buttons}, width);
    Put(chat_, {right + (width - RoundButton) / 2, buttons});
    const float panel = buttons + RoundButton / 2 + Gap;
    PutChatPanel({right + width / 2, panel}, {std::max(width, NarrowestChatPanel), top - Margin - panel}, true);
    Put(messages_, {middle.x, middle.y + board / 2 - 40});
    // Between the boxes there is room for what comes and goes.
    const float between = (opponents + own) / 2;
    Put(reRoll_, {left, between});
    PutRemoteButtons({right, between}, 60);
}

/// The world that the camera sees is as many canvas units high as the screen.
void MatchLayout::ShowBoard(Vec2 middle, float size) {
    auto* const camera = engine::Camera::Main();
    if (!camera || size <= 0) return;
    const float unit = BoardInWorld / size;
    camera->SetLeastWidth(0);
    camera->SetHalfHeight(static_cast<const engine::RectTransform&>(Transform()).Size().y * unit / 2);
    engine::KillTweensOf(camera->Transform());  // a blow would shake it back to its former place
    const engine::Vec3 place = camera->Transform().Position();
    camera->Transform().SetPosition({-middle.x * unit, -middle.y * unit, place.z});
    for (const auto& canvas : canvases_) canvas->Fit();
}

void MatchLayout::Put(const Part& part, Vec2 place, float scale) {
    if (!part) return;
    part->SetPosition(Transform().TransformPoint(place));
    part->SetLocalScale({scale, scale, 1});
}

void MatchLayout::PutBoxes(std::size_t first, Vec2 middle, float distance, Vec2 size) {
    const float scale = size.y / BoxHeight;
    const float side = first == 0 ? -distance : distance;
    for (std::size_t i = 0; i < 2; ++i) {
        const Part& box = boxes_[first + i];
        if (box) box->SetSizeDelta(size / scale);
        Put(box, {middle.x + (i == 0 ? side : -side), middle.y}, scale);
    }
}

void MatchLayout::PutButtons(float left, float right, float y) {
    PutHint({(left + right) / 2, y}, HintWidth);
    Put(chat_, {left + RoundButton / 2, y});
    Put(reRoll_, {right - RoundButton / 2, y - 8});
}

void MatchLayout::PutChatPanel(Vec2 corner, Vec2 size, bool isRight) {
    if (!chatPanel_) return;
    constexpr float ToTail = 56;
    const float pivot = ToTail / size.x;
    chatPanel_->SetPivot({isRight ? 1 - pivot : pivot, 0});
    chatPanel_->SetSizeDelta(size);
    chatPanel_->SetPosition(Transform().TransformPoint({corner.x + (isRight ? -ToTail : ToTail), corner.y}));
}

void MatchLayout::PutHint(Vec2 place, float width) {
    for (const auto& hint : hints_) {
        if (!hint) continue;
        Put(hint, place);
        hint->SetSizeDelta({std::min(width, HintWidth), hint->SizeDelta().y});
    }
}

void MatchLayout::PutPrize(Vec2 place, Vec2 size) {
    if (prize_) prize_->SetSizeDelta(size);
    Put(prize_, place);
}

void MatchLayout::PutRemoteButtons(Vec2 place, float distance) {
    Put(remoteButtons_, place);
    if (!remoteButtons_) return;
    float side = -distance;
    for (const auto& button : remoteButtons_->Object().Children()) {
        button->Transform().SetLocalPosition({side, 0, 0});
        side = -side;
    }
}

}  // namespace TandrelRudivirod::Presentation
