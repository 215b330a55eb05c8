#pragma once

#include <string>
#include <vector>

#include "client/shell/neighbours/i_toasts.h"

namespace test_support {

/// Keeps the last one that the player would see, in place of showing any.
class ReadToasts : public KestrowLib::IToasts {
public:
    ReadToasts() { SetCurrent(this); }
    ~ReadToasts() override { SetCurrent(nullptr); }

    void FireInfoToast(const std::string&, const std::string& message) override { said = message; }
    void FireErrorToast(const std::string&, const std::string& message) override { said = message; }
    void AddNews(const std::string& title, const std::string& message, float) override {
        news.push_back(title + " " + message);
    }

    std::string said;
    std::vector<std::string> news;  ///< that nobody has asked for
};

}  // namespace test_support
