#pragma once

#include <string>

#include "client/shell/neighbours/i_toasts.h"

namespace test_support {

/// Keeps the last one that the player would see, in place of showing any.
class ReadToasts : public KestrowLib::IToasts {
public:
    ReadToasts() { SetCurrent(this); }
    ~ReadToasts() override { SetCurrent(nullptr); }

    void FireInfoToast(const std::string&, const std::string& message) override { said = message; }
    void FireErrorToast(const std::string&, const std::string& message) override { said = message; }

    std::string said;
};

}  // namespace test_support
