#include <cstdio>

#include "client/base/core/neighbours/i_admin_menu.h"
#include "client/features/admin/admin_menu.h"
#include "client/features/game_client/game_client.h"
#include "tests/support/drawn_game.h"

// Keeps a picture of each panel of the administrators' tools:  admin_pictures <folder> [<width>x<height>]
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
    for (AdminMenu::Category& category : AdminMenu::Categories()) {
        category.CategoryButton->Click();
        game.Run(1);
        const std::string file = std::string(argv[1]) + "/" + std::to_string(++number) + ".png";
        if (!game.Picture().SavePng(file)) return 1;
    }
    for (const std::string& error : game.app.errors) std::printf("%s\n", error.c_str());
    return game.app.errors.empty() ? 0 : 1;
}
