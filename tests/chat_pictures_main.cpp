#include <cstdio>

#include "client/base/core/neighbours/i_private_chats.h"
#include "client/features/chat/messages/message_manager.h"
#include "client/features/chat/settings/chat_settings.h"
#include "client/features/chat/windows/chat_popups.h"
#include "client/features/lobby/doors.h"
#include "engine/input/input.h"
#include "engine/input/screen_keyboard.h"
#include "engine/render/camera.h"
#include "sandbox/chat/talks.h"
#include "tests/chat/other_player.h"
#include "tests/support/drawn_game.h"

// Goes through the chat of a match and of the lobby, and keeps a picture of each station:
//   chat_pictures <folder> [<width>x<height> [<locale> [older]]]
// With "older" the chat of the older scenes.

namespace {

class ChatStations {
public:
    ChatStations(std::string folder, int width, int height, const std::string& locale)
        : game_(width, height, locale), folder_(std::move(folder)) {}

    int Run(bool isOlder) {
        game_.server.Options().botPace = 1;
        if (isOlder) {
            game_.ChooseOlderLobby();
            game_.ChooseOlderTable();
        }
        game_.Start();
        game_.Until([this] { return game_.IsIn("LobbyScene") && game_.IsConnected(); }, 30);
        game_.Run(1);
        if (isOlder) {
            ShowOlderLobby();
        } else {
            ShowRoom();
            ShowTalks();
            ShowMatch();
        }
        for (const std::string& error : game_.app.errors) std::printf("%s\n", error.c_str());
        return game_.app.errors.empty() ? 0 : 1;
    }

private:
    void ShowRoom() {
        test_support::OtherPlayer salma(game_, "salma"), kofi(game_, "kofi");
        const std::string language = KestrowLib::ChatSettings::ChatLocale();
        const auto say = [&](auto& player, const char* text, const engine::GameServerObject& meta = nullptr) {
            player.Say(text, language, 0, meta);
        };
        say(salma, "Who plays a quick match?");
        say(kofi, "أنا جاهزة، هيا نلعب!");
        KestrowLib::Doors::Current().Open("chat");
        game_.Run(1);
        Keep("room");
        say(salma, "salma", {{"type", "Sticker"}, {"pack", "default"}, {"url", "stickers/default/bravo"}});
        say(kofi, "<b>Room</b> for me? https://example.com/aaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaa");
        KestrowLib::ChatMessageManager::Current().FormatAndSendUserMessage("Me too! Two minutes. 😀");
        say(salma, "See you at the table, then.");
        game_.Run(1);
        Keep("room_talk");
        for (const char* const panel : {"ButtonStickers", "ButtonPhrases", "ButtonPeople"}) {
            Touch(panel);
            Keep(std::string("room") + panel);
            Touch("Title");
        }
        Touch("TextField");
        game_.app->Get<engine::ScreenKeyboard>().SetHeight(game_.app->Get<engine::Screen>().Height() * 2 / 5);
        game_.app->Get<engine::Input>().Type("Good evening to all of you, is anybody there?");
        game_.Run(0.5);
        Keep("room_keyboard");
        Touch("ButtonHideKeyboard");
        ShowSettings();
        KestrowLib::Node::FindPopup<KestrowLib::PopupRoomChat>()->Close();
        game_.Run(1);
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
        game_.app->Get<engine::Input>().Type("Salma has said that I play too slowly, and she has said it twice.");
        game_.Run(0.5);
        Keep("report_keyboard");
        Touch("ButtonYes");
        Keep("reported");
        Touch("LabelText");
        game_.Run(1);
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
        test_support::OtherPlayer salma(game_, "salma");
        salma.Say("Do you have a minute?", "en", KestrowLib::IGameClient::Current().GetPlayerKestrowId());
        Keep("unread");
        game_.Tap("Footer/Main/Social");
        game_.Run(2);
        Keep("unread_doors");
        KestrowLib::Doors::Current().Open("messages");
        game_.Run(1);
        Keep("talks");
        Touch(*LastPopup().GetChildSceneObject("Button"));
        game_.Run(1);
        Keep("talk");
        KestrowLib::Node::FindPopup<KestrowLib::PopupPrivateChat>()->Close();
        game_.Run(1);
    }
    void ShowMatch() {
        using namespace TandrelRudivirod::Domain;
        game_.Get<Requests::IPlayGameRequest>().SendAsync({"FOUR", GameFramework::GameMode::Rudivirod});
        game_.Until([this] { return game_.IsIn("GameScene"); }, 30);
        game_.Run(6);
        Keep("match");
        game_.Tap("Front/Chat/Button");
        game_.Run(1);
        Keep("match_phrases");
        game_.Tap("Front/Chat/Panel/View/Content/Phrases/Phrase");
        game_.Run(0.5);
        Keep("match_said");
        game_.Run(2);
        Keep("match_answer");
        auto& talks = game_.server.Talks();
        const auto* const account = game_.server.People().Find(KestrowLib::IGameClient::Current().GetPlayerKestrowId());
        const auto& match = *game_.server.FindMatch(*account);
        for (const auto& bot : match.Bots()) {
            const bool isLong = bot.id % 2 == 0;
            talks.Say(match, bot, isLong ? "What a throw, nobody has ever seen such luck!" : "Chat.Phrase.GoodLuck",
                      {{"type", isLong ? "User" : "Instant"},
                       {"locale_key", "Chat.Phrase.GoodLuck"},
                       {"translated_from_sender", isLong}});
        }
        game_.Run(0.5);
        Keep("match_all_speak");
        for (const auto& bot : match.Bots())
            talks.Say(match, bot, bot.nickname,
                      {{"type", "Sticker"},
                       {"pack", "default"},
                       {"url", "stickers/default/wow"},
                       {"translated_from_sender", false}});
        game_.Tap("Front/Chat/Button");
        game_.Run(0.5);
        game_.Tap("Front/Chat/Panel/View/Content/Stickers/Sticker");
        game_.Run(1);
        Keep("match_stickers");
    }

    void ShowOlderLobby() {
        test_support::OtherPlayer salma(game_, "salma");
        Keep("older_hint");
        salma.Say("Who plays a quick match with me tonight, before everybody has gone to bed?");
        game_.Run(1);
        Keep("older_line");
        game_.server.Options().newsPicture = game_.backend.Url("/content/stickers/default/party/mobilehd/image.png");
        game_.server.Talks().TellNews();
        KestrowLib::ChatMessageManager::Current().FormatAndSendUserMessage("Me too!");
        game_.Run(1);
        Touch(*game_.app->Scenes().FindObject("ButtonRoll"));
        Keep("older_chat");
        Touch(*game_.app->Scenes().FindObject("Window/ButtonClose"));
        Keep("older_closed");
        ShowOlderTable();
    }
    void ShowOlderTable() {
        game_.SitDown("FOUR");
        game_.Until([this] { return game_.IsIn("OlderGameScene"); }, 30);
        game_.Run(8);
        Keep("older_table");
        Touch(*game_.app->Scenes().FindObject("ButtonPhrases"));
        game_.Run(1);
        Keep("older_phrases");
        Touch(*game_.app->Scenes().FindObject("Phrases/Panel/Items/Phrase"));
        game_.Run(0.3);
        Keep("older_flying");
        game_.Run(2);
        Keep("older_answer");
        Touch(*game_.app->Scenes().FindObject("ButtonChat"));
        game_.Run(1);
        Keep("older_room");
    }

    // The finger, on what lies in the popup in front.

    KestrowLib::Popup& LastPopup() { return *KestrowLib::PopupStack::Current().popups.back(); }
    void Touch(const char* name) { Touch(*LastPopup().GetChildSceneObject(name)); }
    void Touch(const engine::SceneObject& object) {
        game_.Picture();  // only what has been seen takes touches
        const engine::Vec2 place = engine::Camera::Main()->WorldToScreen(object.Transform().Position());
        auto& input = game_.app->Get<engine::Input>();
        input.Press(0, place);
        game_.Run(0.1);
        input.Release(0, place);
        game_.Run(0.6);
    }

    void Keep(const std::string& station) {
        const std::string file = folder_ + "/" + std::to_string(++count_) + "_" + station + ".png";
        game_.Picture().SavePng(file);
    }

    test_support::DrawnGame game_;
    std::string folder_;
    int count_ = 100;
};

}  // namespace

int main(int argc, char** argv) {
    int width = 720, height = 1280;
    if (argc < 2 || (argc > 2 && std::sscanf(argv[2], "%dx%d", &width, &height) != 2)) {
        std::fprintf(stderr, "chat_pictures <folder> [<width>x<height> [<locale> [older]]]\n");
        return 1;
    }
    return ChatStations(argv[1], width, height, argc > 3 ? argv[3] : "en-GB").Run(argc > 4);
}
