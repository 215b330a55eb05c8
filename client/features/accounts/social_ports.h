#pragma once

#include <optional>
#include <string>
#include <vector>

#include "client/base/core/ioc/service_bridge.h"
#include "client/base/core/neighbours/i_native_dialogs.h"
#include "engine/tasks/task.h"
#include "engine/types/type.h"

namespace KestrowLib {

enum class HttpMethod { GET, POST, DELETE };
inline std::vector<engine::EnumValue> EnumNames(HttpMethod*) { return {{"GET", 0}, {"POST", 1}, {"DELETE", 2}}; }

/// What the social network answered: an error, or what it says in its own words.
struct SocialResult {
    std::string Error, RawResult;

    /// The player has shared it, and not changed their mind.
    bool IsShared() const { return Error.empty() && RawResult.find(R"("cancelled":true)") == std::string::npos; }
};

/// The dialogs of the social network, and its calls.
class IFacebookService : public IOC::IService {
public:
    /// Invites people to the game. Without ids the player chooses them in the dialog.
    virtual engine::Task<SocialResult> AppRequest(std::string message, std::vector<std::string> to) = 0;
    virtual engine::Task<SocialResult> ShareLink(std::string url, std::string title, std::string description,
                                                 std::string picture) = 0;
    virtual engine::Task<SocialResult> FeedShare(std::string toId, std::string url, std::string name,
                                                 std::string caption, std::string description, std::string picture,
                                                 std::string mediaSource) = 0;
    virtual engine::Task<SocialResult> API(std::string query, HttpMethod method, engine::Table formData) = 0;
};

/// Plays its part where there is no such network: asks the person at the computer.
class FacebookDialogsStandIn : public IFacebookService {
public:
    static void Describe(engine::ClassBuilder<FacebookDialogsStandIn>& type);
    engine::Task<SocialResult> AppRequest(std::string message, std::vector<std::string> to) override;
    engine::Task<SocialResult> ShareLink(std::string url, std::string title, std::string description,
                                         std::string picture) override;
    engine::Task<SocialResult> FeedShare(std::string toId, std::string url, std::string name, std::string caption,
                                         std::string description, std::string picture,
                                         std::string mediaSource) override;
    engine::Task<SocialResult> API(std::string query, HttpMethod method, engine::Table formData) override;

private:
    engine::Task<SocialResult> Ask(std::string text, std::string answer);

    IOC::ServiceBridge<INativeDialogs> dialogs_;
};

}  // namespace KestrowLib
