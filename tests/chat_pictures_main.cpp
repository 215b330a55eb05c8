#include <cstdio>

#include "client/features/chat/messages/message_manager.h"
#include "sandbox/chat/talks.h"
#include "tests/support/drawn_game.h"

// Goes through the chat of a match and of the lobby, and keeps a picture of each station:
//   chat_pictures <folder> [<width>x<height> [<locale>]]

namespace {

class ChatStations {
public:
    ChatStations(std::string folder, int width, int height, const std::string& locale)
        : game_(width, height, locale), folder_(std::move(folder)) {}

    int Run() {
        game_.server.Options().botPace = 1;
        game_.Start();
        game_.Until([this] { return game_.IsIn("LobbyScene") && game_.IsConnected(); }, 30);
        game_.Run(1);
        ShowMatch();
        for (const std::string& error : game_.app.errors) std::printf("%s\n", error.c_str());
        return game_.app.errors.empty() ? 0 : 1;
    }

private:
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
        std::fprintf(stderr, "chat_pictures <folder> [<width>x<height> [<locale>]]\n");
        return 1;
    }
    return ChatStations(argv[1], width, height, argc > 3 ? argv[3] : "en-GB").Run();
}
