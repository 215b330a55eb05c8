#pragma once

#include <cstdio>
#include <optional>
#include <string>

#include "tests/support/drawn_game.h"

namespace test_support {

/// What a program that keeps pictures is told: where to, and on which screen and in which language.
struct PictureOptions {
    std::string folder;
    int width = 720, height = 1280;
    std::string locale = "en-GB";

    /// Says how it is asked for when the arguments are others.
    static std::optional<PictureOptions> Read(int argc, char** argv) {
        PictureOptions options;
        if (argc < 2 || (argc > 2 && std::sscanf(argv[2], "%dx%d", &options.width, &options.height) != 2)) {
            std::fprintf(stderr, "%s FOLDER [WIDTHxHEIGHT [LOCALE]]\n", argv[0]);
            return {};
        }
        options.folder = argv[1];
        if (argc > 3) options.locale = argv[3];
        return options;
    }
};

/// A game that keeps pictures on its way, numbered as they were taken.
class PictureGame : protected DrawnGame {
protected:
    explicit PictureGame(const PictureOptions& options)
        : DrawnGame(options.width, options.height, options.locale), folder_(options.folder) {}

    void Keep(const std::string& name, double seconds = 0) {
        if (seconds > 0) StartedGame::Run(seconds);
        const std::string number = std::to_string(++pictures_ + 100).substr(1);
        if (!Picture().SavePng(folder_ + "/" + number + "_" + name + ".png")) Fail(name + " can't be kept");
    }
    int Fail(const std::string& problem) {
        std::fprintf(stderr, "%s\n", problem.c_str());
        return ++problems_;
    }
    /// As soon as it can be pressed.
    void TapOnce(const char* button) {
        if (!Press(button)) Fail(std::string("there is no ") + button);
    }
    /// The exit code. What the game has logged is a problem, too.
    int Finish() {
        for (const std::string& error : app.errors) Fail(error);
        return problems_ ? 1 : 0;
    }

private:
    std::string folder_;
    int pictures_ = 0, problems_ = 0;
};

template <class Pictures>
int KeepPictures(int argc, char** argv) {
    const auto options = PictureOptions::Read(argc, argv);
    return options ? Pictures(*options).Run() : 2;
}

}  // namespace test_support
