/*
 * Puts the messages of the message service on a plate. OnStart hands the service its waiting time
 * and adds Show and Hide as listeners; from then on the service decides when they run. Show finds
 * the player, builds the text with NameOf and lets the plate pop up.
 */
#include "client/board/messages/board_messages_manager.h"

#include "client/core/neighbours/i_locales.h"
#include "client/util/engine/color_extensions.h"
#include "engine/anim/tween.h"

namespace TandrelRudivirod::Presentation {
namespace {

/// In the order of the message types. Their texts have a place for the player's name.
constexpr const char* TextKeys[] = {"Board.BreakBridge", "Board.ReachedHome", "Board.Kill",      "Board.CantMove10",
                                    "Board.CantMove20",  "Board.MaxDoubles",  "Board.WaitManual"};

}  // namespace

void BoardMessagesManager::Describe(ClassBuilder<BoardMessagesManager>& type) {
    type.Base<Actor>()
        .Inject(&BoardMessagesManager::messages_)
        .Inject(&BoardMessagesManager::seats_)
        .Field("colorDefinition", &BoardMessagesManager::colors_)
        .Field("plate", &BoardMessagesManager::plate_)
        .Field("text", &BoardMessagesManager::text_)
        .Field("waitTime", &BoardMessagesManager::waitTime_);
}

void BoardMessagesManager::OnStart() {
    Actor::OnStart();
    // Comes before the listeners, so that the first message shown here already stays for the time
    // set in the field.
    messages_->WaitSeconds = waitTime_;
    messages_->OnShowMessage.AddListener<&BoardMessagesManager::Show>(this);
    messages_->OnHideMessage.AddListener<&BoardMessagesManager::Hide>(this);
}

void BoardMessagesManager::Show(BoardMessageType type, int zone) {
    // A negative zone stands for the player whose turn it is.
    const auto* player = zone < 0 ? seats_->GetCurrentPlayerPlaying() : seats_->GetPlayerWithPosition(zone);
    if (!player) return;
    // The type is the index into TextKeys, so a new type needs its key at the same place in that
    // list.
    text_->SetText(KestrowLib::ILocales::Current().Get(TextKeys[std::size_t(type)], {NameOf(*player)}));
    plate_->SetActive(true);
    // An earlier tween may still be scaling the plate and would work against the new one.
    engine::KillTweensOf(plate_->Transform());
    plate_->Transform().SetLocalScale({0.8f, 0.8f, 1});
    engine::ScaleTo(plate_->Transform(), {1, 1, 1}, 0.18f).SetEase(engine::Ease::OutBack);
}

void BoardMessagesManager::Hide() { plate_->SetActive(false); }

std::string BoardMessagesManager::NameOf(const KestrowLib::PlayerStatusDataWrapper& player) const {
    // Players choose their names: what looks like a tag in one must not become one.
    constexpr const char* WordJoiner = "\u2060";
    std::string name;
    for (const char c : player.ShownName()) {
        name += c;
        // The joiner has no width. "<b>" looks the same with it, but no longer reads as a tag.
        if (c == '<') name += WordJoiner;
    }

    const auto* color = Domain::TintData::TintableUtils::FindColor(colors_.get(), player.Position, "BoardMessageName");
    // Without a colour for the seat the name goes out untagged, but still with its joiners.
    if (!color) return name;
    return "<color=#" + Kestrow::SDK::Extensions::ColorExtensions::ColorToHex(*color) + ">" + name + "</color>";
}

}  // namespace TandrelRudivirod::Presentation
