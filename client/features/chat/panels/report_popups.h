#pragma once

#include "client/features/chat/lines/message_list.h"
#include "client/features/chat/windows/free_area.h"
#include "client/screens/legacy_ui/popups/popup.h"

namespace KestrowLib {

class InputField;

/// Who said what, the oldest first.
struct ReportedLine {
    std::int64_t sender = 0;
    std::string name, message;
};
using ReportedLines = std::vector<ReportedLine>;
/// What people have said in a chat; the game's own lines aren't reported.
ReportedLines ReadLines(const ChatMessageItems& messages);
/// What was said to everybody where the player is. The chat of older scenes shows all languages, but begins anew with
/// each scene.
ReportedLines ReadRoom();

}  // namespace KestrowLib

/// A complaint about what was said, with the talk itself and those who took part. Children: "LabelMessages",
/// "TextField", "LabelMaxCharacters", "ButtonYes", "ButtonNo", "ButtonClose".
class PopupReportChat : public KestrowLib::Popup {
public:
    static void Describe(engine::ClassBuilder<PopupReportChat>& type);
    static void Open(const KestrowLib::ReportedLines& lines, KestrowLib::PopupRequest::Callback onPreDestroy = {});

    /// All that the server gets of the talk: the lines, then the people with their accounts.
    static std::string Transcript(const KestrowLib::ReportedLines& lines);

protected:
    void OnAwake() override;
    void OnLateUpdate() override;

private:
    void Init(const KestrowLib::ReportedLines& lines);
    void Send();

    KestrowLib::ReportedLines lines_;
    engine::Ref<KestrowLib::InputField> textField_;
    KestrowLib::FreeArea free_;
};

/// How people talk to each other here, and the way to report those who don't. Children: "ButtonReport", "ButtonClose".
class PopupRules : public KestrowLib::Popup {
public:
    static void Describe(engine::ClassBuilder<PopupRules>& type) { type.Base<Popup>(); }
    /// The lines are read when the player complains: the talk goes on meanwhile. `onPreDestroy` comes when the player
    /// is back in the chat: after the report, if there is one.
    static void Open(std::function<KestrowLib::ReportedLines()> readLines,
                     KestrowLib::PopupRequest::Callback onPreDestroy = {});
};
