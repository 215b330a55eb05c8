#include "client/match/board/messages/board_message.h"

#include <algorithm>
#include <cstdio>

#include "client/base/core/neighbours/i_locales.h"

namespace TandrelRudivirod::Presentation {
namespace {

/// In the order of the message types.
constexpr const char* MessageKeys[] = {"Board.BreakBridge", "Board.ReachedHome", "Board.Kill",      "Board.CantMove10",
                                       "Board.CantMove20",  "Board.MaxDoubles",  "Board.WaitManual"};

/// Players choose their names: what looks like a tag in one must not become one.
std::string TakenLiterally(const std::string& name) {
    constexpr const char* WordJoiner = "\u2060";
    std::string literal;
    for (const char c : name) {
        literal += c;
        if (c == '<') literal += WordJoiner;
    }
    return literal;
}

}  // namespace

void BoardMessage::Describe(ClassBuilder<BoardMessage>& type) {
    type.Base<Actor>()
        .Field("messageText", &BoardMessage::messageText_)
        .Field("sequencer", &BoardMessage::sequencer_)
        .Field("defaultTextColor", &BoardMessage::defaultTextColor_)
        .Operation("resetTransform", &BoardMessage::ResetTransform);
}

std::string BoardMessage::ColorCode(const engine::Color& color) {
    const auto byte = [](float channel) { return unsigned(std::clamp(channel, 0.f, 1.f) * 255); };
    char code[8];
    std::snprintf(code, sizeof code, "#%02X%02X%02X", byte(color.r), byte(color.g), byte(color.b));
    return code;
}

void BoardMessage::Setup(int position, const std::string& nickname, MessageType type,
                         const std::vector<Domain::TintData::PlayerTintColors>& tintColors) {
    const auto* colors = Domain::TintData::TintableUtils::GetCorrectColorsForPlayer(position, tintColors);
    const auto* color = colors ? colors->Find(NICKNAME_COLOR_ID) : nullptr;
    const auto index = std::size_t(type);
    const std::string sentence =
        index < std::size(MessageKeys) ? KestrowLib::ILocales::Current().Get(MessageKeys[index]) : std::string();
    const std::string name =
        "<color=" + ColorCode(color ? *color : defaultTextColor_) + ">" + TakenLiterally(nickname) + "</color>";
    // The name comes first, but the sentence decides which way they are read.
    const char* const direction = KestrowLib::ILocales::Current().CI().IsRightToLeft() ? "\u200F" : "\u200E";
    messageText_->SetText(direction + name + " " + sentence);
}

void BoardMessage::Show() {
    Object().SetActive(true);
    if (sequencer_) sequencer_->Execute();
}

void BoardMessage::ResetTransform() {
    if (sequencer_) sequencer_->ResetTransform();
}

}  // namespace TandrelRudivirod::Presentation
