#pragma once

#include <cstdint>
#include <string>

namespace KestrowLib {

/// What is known of the game server's clock. All times are in milliseconds since 1970, UTC.
class GameServerClock {
public:
    void OnLoginSent();
    void OnLoggedIn(std::int64_t serverTime);
    /// The server told its time, between these two times of the device.
    void OnServerTime(std::int64_t serverTime, std::int64_t askedTime, std::int64_t receivedTime);
    /// An answer has come to something sent at that time.
    void OnAnswer(std::int64_t sentTime);
    void Advance(float seconds);

    /// Half the way of a request and its answer.
    std::int64_t Latency() const { return latency_; }
    /// This device's clock less the server's, from the exchange at the login, as far as no later answer refutes it.
    std::int64_t ServerClockOffset() const { return serverClockOffset_; }
    /// The same from the server's own telling, with the time that it took to arrive.
    std::int64_t TimeOffset() const { return timeOffset_; }
    /// As told, and carried on by the game's frames.
    std::int64_t ServerTime() const { return rawServerTime_ + std::int64_t(sinceServerTime_); }
    /// As this device's clock makes it.
    std::int64_t AdjustedServerTime() const;

    /// Several lines for the log.
    std::string Dump() const;

private:
    std::int64_t loginSentTime_ = 0;
    std::int64_t latency_ = 0;
    std::int64_t serverClockOffset_ = 0;
    std::int64_t timeOffset_ = 0;
    std::int64_t rawServerTime_ = 0;
    std::int64_t rawClientTime_ = 0;
    double sinceServerTime_ = 0;  ///< frames last no whole milliseconds
};

}  // namespace KestrowLib
