#include "client/base/core/neighbours/i_private_chats.h"
#include "client/features/chat/messages/message_manager.h"
#include "client/features/chat/settings/chat_settings.h"
#include "client/features/chat/windows/chat_popups.h"
#include "client/features/lobby/doors.h"
#include "client/match/model/requests/i_game_room_requests.h"
#include "engine/input/input.h"
#include "engine/input/screen_keyboard.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "sandbox/chat/talks.h"
#include "tests/chat/other_player.h"
#include "tests/support/picture_game.h"

// Goes through the chat of a match and of the lobby, and keeps a picture of each station:
//   chat_pictures <folder> [<width>x<height> [<locale> [older]]]
// With "older" the chat of the older scenes.

namespace {

class ChatStations : test_support::PictureGame {
public:
    explicit ChatStations(const test_support::PictureOptions& options) : PictureGame(options) {}

    int Run(bool isOlder) {
        server.Options().botPace = 1;
        if (isOlder) {
            ChooseOlderLobby();
            ChooseOlderTable();
        }
        Start();
        Until([this] { return IsIn("LobbyScene") && IsConnected(); }, 30);
        StartedGame::Run(1);
        if (isOlder) {
            ShowOlderLobby();
        } else {
            ShowRoom();
            ShowTalks();
            ShowMatch();
        }
        return Finish();
    }

private:
    void ShowRoom() {
        test_support::OtherPlayer salma(*this, "salma"), kofi(*this, "kofi");
        const std::string language = KestrowLib::ChatSettings::ChatLocale();
        const auto say = [&](auto& player, const char* text, const engine::GameServerObject& meta = nullptr) {
            player.Say(text, language, 0, meta);
        };
        say(salma, "Who plays a quick match?");
        say(kofi, "أنا جاهزة، هيا نلعب!");
        KestrowLib::Doors::Current().Open("chat");
        StartedGame::Run(1);
        Keep("room");
        say(salma, "salma", {{"type", "Sticker"}, {"pack", "default"}, {"url", "stickers/default/bravo"}});
        say(kofi, "<b>Room</b> for me? https://example.com/aaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaa");
        KestrowLib::ChatMessageManager::Current().FormatAndSendUserMessage("Me too! Two minutes. 😀");
        say(salma, "See you at the table, then.");
        StartedGame::Run(1);
        Keep("room_talk");
        for (const char* const panel : {"ButtonStickers", "ButtonPhrases", "ButtonPeople"}) {
            Touch(panel);
            Keep(std::string("room") + panel);
            Touch("Title");
        }
        Touch("TextField");
        app->Get<engine::ScreenKeyboard>().SetHeight(app->Get<engine::Screen>().Height() * 2 / 5);
        app->Get<engine::Input>().Type("Good evening to all of you, is anybody there?");
        StartedGame::Run(0.5);
        Keep("room_keyboard");
        Touch("ButtonHideKeyboard");
        ShowSettings();
        KestrowLib::Node::FindPopup<KestrowLib::PopupRoomChat>()->Close();
        StartedGame::Run(1);
    }
    void ShowSettings() {
        Touch("ButtonSettings");
        Keep("settings");
        for (int option = 1; option < 4; ++option) {
            TouchOption(option);
            Keep("settings_" + std::to_string(option));
        }
        TouchOption(1);
        Touch(*LastPopup().GetChildSceneObject("Choices")->FindDescendant("Ground"));
        Keep("small_words");
        Touch("ButtonSettings");
        TouchOption(4);
        Keep("report");
        Touch("TextField");
        app->Get<engine::Input>().Type("Salma has said that I play too slowly, and she has said it twice.");
        StartedGame::Run(0.5);
        Keep("report_keyboard");
        Touch("ButtonYes");
        Keep("reported");
        Touch("LabelText");
        StartedGame::Run(1);
        Touch("ButtonSettings");
        TouchOption(5);
        Keep("rules");
        Touch("ButtonClose");
        Touch("ButtonSettings");
        TouchOption(6);
        Keep("off");
        Touch("ButtonOn");
    }
    void TouchOption(int index) {
        Touch(*LastPopup().GetChildSceneObject("Settings")->FindChild("Options/Grid")->Children()[std::size_t(index)]);
    }
    void ShowTalks() {
        test_support::OtherPlayer salma(*this, "salma");
        salma.Say("Do you have a minute?", "en", KestrowLib::IGameClient::Current().GetPlayerKestrowId());
        Keep("unread");
        Tap("Footer/Main/Social");
        StartedGame::Run(2);
        Keep("unread_doors");
        KestrowLib::Doors::Current().Open("messages");
        StartedGame::Run(1);
        Keep("talks");
        Touch(*LastPopup().GetChildSceneObject("Button"));
        StartedGame::Run(1);
        Keep("talk");
        KestrowLib::IChatService::Current().SetIsChatEnabled(false);
        StartedGame::Run(0.5);
        Keep("talk_off");
        KestrowLib::IChatService::Current().SetIsChatEnabled(true);
        KestrowLib::Node::FindPopup<KestrowLib::PopupPrivateChat>()->Close();
        StartedGame::Run(1);
    }
    void ShowMatch() {
        using namespace TandrelRudivirod::Domain;
        Get<Requests::IPlayGameRequest>().SendAsync({"FOUR", GameFramework::GameMode::Rudivirod});
        Until([this] { return IsIn("GameScene"); }, 30);
        StartedGame::Run(6);
        Keep("match");
        Tap("Front/Chat/Button");
        StartedGame::Run(1);
        Keep("match_phrases");
        Tap("Front/Chat/Panel/View/Content/Phrases/Phrase");
        StartedGame::Run(0.5);
        Keep("match_said");
        StartedGame::Run(2);
        Keep("match_answer");
        auto& talks = server.Talks();
        const auto* const account = server.People().Find(KestrowLib::IGameClient::Current().GetPlayerKestrowId());
        const auto& match = *server.FindMatch(*account);
        for (const auto& bot : match.Bots()) {
            const bool isLong = bot.id % 2 == 0;
            talks.Say(match, bot, isLong ? "What a throw, nobody has ever seen such luck!" : "Chat.Phrase.GoodLuck",
                      {{"type", isLong ? "User" : "Instant"},
                       {"locale_key", "Chat.Phrase.GoodLuck"},
                       {"translated_from_sender", isLong}});
        }
        StartedGame::Run(0.5);
        Keep("match_all_speak");
        for (const auto& bot : match.Bots())
            talks.Say(match, bot, bot.nickname,
                      {{"type", "Sticker"},
                       {"pack", "default"},
                       {"url", "stickers/default/wow"},
                       {"translated_from_sender", false}});
        Tap("Front/Chat/Button");
        StartedGame::Run(0.5);
        Tap("Front/Chat/Panel/View/Content/Stickers/Sticker");
        StartedGame::Run(1);
        Keep("match_stickers");
    }

    void ShowOlderLobby() {
        test_support::OtherPlayer salma(*this, "salma");
        Keep("older_hint");
        salma.Say("Who plays a quick match with me tonight, before everybody has gone to bed?");
        StartedGame::Run(1);
        Keep("older_line");
        server.Options().newsPicture = backend.Url("/content/stickers/default/party/mobilehd/image.png");
        server.Talks().TellNews();
        KestrowLib::ChatMessageManager::Current().FormatAndSendUserMessage("Me too!");
        StartedGame::Run(1);
        Touch(*app->Scenes().FindObject("ButtonRoll"));
        Keep("older_chat");
        Touch(*app->Scenes().FindObject("Window/ButtonClose"));
        Keep("older_closed");
        ShowOlderTable();
    }
    void ShowOlderTable() {
        SitDown("FOUR");
        Until([this] { return IsIn("OlderGameScene"); }, 30);
        StartedGame::Run(8);
        Keep("older_table");
        Touch(*app->Scenes().FindObject("ButtonPhrases"));
        StartedGame::Run(1);
        Keep("older_phrases");
        Touch(*app->Scenes().FindObject("Phrases/Panel/Items/Phrase"));
        StartedGame::Run(0.3);
        Keep("older_flying");
        StartedGame::Run(2);
        Keep("older_answer");
        Touch(*app->Scenes().FindObject("ButtonChat"));
        StartedGame::Run(1);
        Keep("older_room");
    }

    // The finger, on what lies in the popup in front.

    KestrowLib::Popup& LastPopup() { return *KestrowLib::PopupStack::Current().popups.back(); }
    void Touch(const char* name) { Touch(*LastPopup().GetChildSceneObject(name)); }
    void Touch(const engine::SceneObject& object) {
        Picture();  // only what has been seen takes touches
        const engine::Vec2 place = engine::Camera::Main()->WorldToScreen(object.Transform().Position());
        auto& input = app->Get<engine::Input>();
        input.Press(0, place);
        StartedGame::Run(0.1);
        input.Release(0, place);
        StartedGame::Run(0.6);
    }
};

}  // namespace

/// A fourth argument asks for the older lobby.
int main(int argc, char** argv) {
    const auto options = test_support::PictureOptions::Read(argc, argv);
    return options ? ChatStations(*options).Run(argc > 4) : 2;
}
