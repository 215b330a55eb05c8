#include <cstdio>

#include "client/base/core/neighbours/i_admin_menu.h"
#include "client/features/admin/admin_menu.h"
#include "client/features/admin/pawn_labels.h"
#include "client/features/game_client/game_client.h"
#include "engine/files/preferences.h"
#include "tests/support/drawn_game.h"

// Keeps a picture of each panel of the administrators' tools, of the older one, and of a match whose pawns say what
// they do:  admin_pictures <folder> [<width>x<height>]
int main(int argc, char** argv) {
    int width = 720, height = 1280;
    if (argc < 2 || (argc > 2 && std::sscanf(argv[2], "%dx%d", &width, &height) != 2)) {
        std::fprintf(stderr, "admin_pictures <folder> [<width>x<height>]\n");
        return 2;
    }
    using namespace KestrowLib;
    test_support::DrawnGame game(width, height, "en-GB");
    game.Start();
    game.Until([&] { return game.IsIn("LobbyScene") && game.IsConnected(); }, 30);
    game.server.People().Find(IGameClient::Current().GetPlayerKestrowId())->isAdmin = true;
    GameClient::Get()->Reconnect();
    game.Until([] { return IGameClient::Current().IsPlayerAdmin(); });
    game.Run(2);
    IAdminMenu::Current().Open(true);
    int number = 0;
    const auto keep = [&](const std::string& name) {
        return game.Picture().SavePng(std::string(argv[1]) + "/" + name + ".png");
    };
    for (AdminMenu::Category& category : AdminMenu::Categories()) {
        category.CategoryButton->Click();
        game.Run(1);
        if (!keep(std::to_string(++number))) return 1;
    }
    AdminMenu::Close();
    GameClient::Get()->Admin().OpenAdminMenu();
    game.Run(2);
    if (!keep("older")) return 1;
    GameClient::Get()->Admin().CloseAdminMenu();
    using TandrelRudivirod::Presentation::Helpers::PawnLabels;
    for (const char* const label : {PawnLabels::PawnId, PawnLabels::PawnState, PawnLabels::PawnLayer})
        game.app->Get<engine::Preferences>().Set(label, 1);
    PawnLabels::MakeReady();
    game.SitDown();
    game.Until([&] { return game.IsIn("GameScene"); }, 30);
    game.Run(12);
    if (!keep("pawns")) return 1;
    for (const std::string& error : game.app.errors) std::printf("%s\n", error.c_str());
    return game.app.errors.empty() ? 0 : 1;
}
