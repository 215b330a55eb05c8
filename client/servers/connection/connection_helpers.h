#pragma once

#include <string>

#include "client/base/core/neighbours/i_connection_state_service.h"

namespace KestrowLib {

/// What screens ask about the player's login, and how they change it:
///   if (ConnectionHelpers::IsLoggedWithFacebook()) …
///   ConnectionHelpers::Login(LoginPlatform::Guest, {*this, [this](bool success) { … }});
namespace ConnectionHelpers {

using OnAnswered = engine::Delegate<void(bool)>;

LoginPlatform GetCurrentLoginPlatform();
inline bool IsLoggedWithFacebook() { return GetCurrentLoginPlatform() == LoginPlatform::Facebook; }
inline bool IsLoggedWithGooglePlay() { return GetCurrentLoginPlatform() == LoginPlatform::GooglePlay; }
/// The login that the device remembers still holds.
bool IsValidKwToken();
/// Proves to the backend who the player is; a secret. Empty without a login.
std::string GetAuthTokenString();

// The login scene.

/// The player comes in without being asked.
bool ShouldAutoLogin();
/// The login that the game makes by itself on a device without one: the server names one for each group of players.
LoginPlatform GetAutologinConnectionType();
inline bool IsAutologinEnabled() { return GetAutologinConnectionType() != LoginPlatform::None; }
/// Some devices don't offer it, where the server tries that out.
bool ShouldShowGuestButton();
/// Guests are told first what an account would give them.
bool ShouldShowGuestLoginAdvice();
/// The guest button is the large one.
bool IsGuestLoginPrimary();
bool SupportsAppleLogin();
bool DidUserAcceptToS();
void AcceptToS();
void RequestMaintenanceStatus(OnAnswered onAnswer);

/// As chosen by the player. Guests may get an advice in between.
void Login(LoginPlatform platform, OnAnswered onFinished = {});
/// Covers the screen, which stays covered after a success: a travel follows. The player may try again when it fails.
void LoginWithPlatform(LoginPlatform platform, OnAnswered onFinished = {});

// The account.

void MergeByPlatform(LoginPlatform platform, engine::Delegate<void()> onMerged = {},
                     IConnectionStateService::OnFailed onFailed = {});
inline void MergeToFacebook(engine::Delegate<void()> onMerged = {}, IConnectionStateService::OnFailed onFailed = {}) {
    MergeByPlatform(LoginPlatform::Facebook, std::move(onMerged), std::move(onFailed));
}
void ReloginToGameServer();
void ForceDisconnect(bool notify);
bool IsConnectedAndLoggedInToGameServer();

}  // namespace ConnectionHelpers

namespace PhoneUtils {

/// One of the two is empty.
using CountryCodeCallback = engine::Delegate<void(const std::string& error, const std::string& diallingCode)>;
/// Of the country that the player is in.
void GetUsersCountryCode(CountryCodeCallback onAnswer);

}  // namespace PhoneUtils
}  // namespace KestrowLib
