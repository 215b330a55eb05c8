#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "client/features/chat/messages/conversations.h"

namespace KestrowLib {

/// What the player has written on a line that was dead before anybody noticed, or hasn't sent yet as a private talk
/// closed: the text fields get it back.
class LostWords : public virtual engine::Tracked {
public:
    static LostWords& Current();
    void Start();

    /// They have been sent. Unless the server sends them back before the next login, nobody knows whether it has heard
    /// them, until it tells.
    void Watch(std::int64_t receiver, const std::string& words);
    /// They haven't been sent.
    void Keep(std::int64_t receiver, const std::string& words);
    /// Those that nobody has heard, once.
    std::string Take(std::int64_t receiver);
    /// What was said there later is lost. -1 where the server doesn't say it: words that come back in vain are better
    /// than words that are gone.
    void OnHeardUntil(std::int64_t receiver, std::int64_t time);

private:
    struct Words {
        std::int64_t receiver;
        std::int64_t time;  ///< the server's
        std::string text;
    };

    void OnMessage(const ChatMessageItemPtr& item);
    void OnLogin();
    void OnHistory(const ChatHistoryPage& page);
    void OnPlayerForgotten() { said_ = doubted_ = lost_ = {}; }

    std::vector<Words> said_;  ///< since the login
    std::vector<Words> doubted_, lost_;
};

}  // namespace KestrowLib
