#include "client/features/chat/panels/report_popups.h"

#include <algorithm>

#include "client/features/chat/messages/public_talk.h"
#include "client/features/chat/older_box/widget_chat.h"
#include "client/screens/legacy_ui/texts/text_field.h"
#include "client/servers/net/requests/requests.h"
#include "engine/app/application.h"
#include "engine/culture/unicode.h"
#include "engine/scene/rect_transform.h"

namespace {

using namespace KestrowLib;

constexpr std::size_t LongestComplaint = 180;
constexpr float AboveKeyboard = 12;

}  // namespace

KestrowLib::ReportedLines KestrowLib::ReadLines(const ChatMessageItems& messages) {
    ReportedLines lines;
    for (const ChatMessageItemPtr& item : messages)
        if (!item->SystemMessage())
            lines.push_back({item->SenderId(), item->ChatMessageItemData().SenderName, item->Text()});
    return lines;
}

KestrowLib::ReportedLines KestrowLib::ReadRoom() {
    ChatMessageItems lines = PublicTalk::Current().HeardHere();
    if (const auto* const older = engine::Application::Current().Scenes().FindFirst<WidgetChat>()) {
        const auto& later = older->QueuedMessages();
        std::erase_if(lines, [&](const auto& line) { return std::ranges::find(later, line) != later.end(); });
        lines.insert(lines.end(), later.begin(), later.end());
    }
    return ReadLines(lines);
}

// The report

void PopupReportChat::Describe(engine::ClassBuilder<PopupReportChat>& type) { type.Base<Popup>(); }

void PopupReportChat::Open(const ReportedLines& lines, PopupRequest::Callback onPreDestroy) {
    OpenPopupUnique<PopupReportChat>(PopupLoaded<PopupReportChat>::Free([lines](auto& popup) { popup.Init(lines); }),
                                     std::move(onPreDestroy));
}

void PopupReportChat::OnAwake() {
    Popup::OnAwake();
    textField_ = GetChildWidget<InputField>("TextField");
    textField_->RegisterOnSubmitDelegate({*this, [](ITextField& field) { field.HideKeyboard(); }});
    OnChildTouched("ButtonYes", [this] { Send(); });
    OnChildTouched("ButtonNo", [this] { Close(); });
    OnChildTouched("ButtonClose", [this] { Close(); });
}

void PopupReportChat::Init(const ReportedLines& lines) {
    lines_ = lines;
    std::string talk;
    for (const ReportedLine& line : lines) talk += line.name + ": " + line.message + "\n";
    SetChildText("LabelMessages", talk);
}

std::string PopupReportChat::Transcript(const ReportedLines& lines) {
    std::string talk;
    std::vector<const ReportedLine*> people;
    for (const ReportedLine& line : lines) {
        talk += line.name + ":" + line.message + "\n";
        const auto isSame = [&](const ReportedLine* other) { return other->sender == line.sender; };
        if (std::ranges::none_of(people, isSame)) people.push_back(&line);
    }
    talk += "\n----------------------------\n\n";
    for (const ReportedLine* each : people) talk += each->name + "=" + std::to_string(each->sender) + "\n";
    return talk;
}

void PopupReportChat::Send() {
    const std::string complaint = textField_->GetText();
    const std::size_t length = engine::Utf16Length(complaint);
    if (length < 1) return ShowErrorMessage("PopupReportChat.messageEmpty", FeedbackType::Neutral);
    if (length > LongestComplaint) return ShowErrorMessage("PopupReportChat.messageTooLarge", FeedbackType::Neutral);
    if (!GameRequests::SendLobbyReport(complaint, Transcript(lines_)))
        return ShowErrorMessage("PopupReportChat.failed");
    ShowErrorMessage("PopupReportChat.success", FeedbackType::Ok);
    Close();
}

/// The field and the buttons stay in sight while the player writes.
void PopupReportChat::OnLateUpdate() {
    Popup::OnLateUpdate();
    SetChildText("LabelMaxCharacters",
                 std::to_string(engine::Utf16Length(textField_->GetText())) + "/" + std::to_string(LongestComplaint));
    free_.Update();
    const auto& area = static_cast<const engine::RectTransform&>(Transform());
    const float half = area.Size().y / 2 * area.LocalScale().y;
    const float height = std::max(Initial().InitialPosition.y, free_.keyboard + half + AboveKeyboard);
    if (height == area.LocalPosition().y) return;
    Transform().SetLocalPosition({area.LocalPosition().x, height, area.LocalPosition().z});
}

// The rules

void PopupRules::Open(std::function<ReportedLines()> readLines, PopupRequest::Callback onPreDestroy) {
    const auto init = [readLines, onPreDestroy](PopupRules& popup) {
        popup.OnChildTouched("ButtonClose", [&popup] { popup.Close(); });
        popup.OnChildTouched("ButtonReport", [&popup, readLines, onPreDestroy] {
            const ReportedLines lines = readLines();
            if (lines.empty()) return ShowErrorMessage("PopupRules.emptyChat", FeedbackType::Neutral);
            PopupReportChat::Open(lines, onPreDestroy);
            popup.Close();
        });
    };
    OpenPopupUnique<PopupRules>(PopupLoaded<PopupRules>::Free(init), onPreDestroy);
}
