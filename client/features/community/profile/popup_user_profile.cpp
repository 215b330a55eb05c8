#include "client/features/community/profile/popup_user_profile.h"

#include <algorithm>

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_server_events.h"
#include "client/features/game_client/game_client.h"
#include "client/features/lobby/doors.h"
#include "client/screens/views/named_screens.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "engine/app/application.h"
#include "engine/render/screen.h"

namespace KestrowLib {
namespace {

constexpr float Margin = 30, Gap = 28, CloseButton = 66, AchievementsHeight = 92;

bool IsScreenLying() { return engine::Application::Current().Get<engine::Screen>().Aspect() > 1; }

}  // namespace

void PopupUserProfile::Describe(engine::ClassBuilder<PopupUserProfile>& type) {
    using Self = PopupUserProfile;
    type.Base<BaseUIView>()
        .Field("userName", &Self::userName_)
        .Field("labelNickname", &Self::labelNickname_)
        .Field("labelKestrowId", &Self::labelKestrowId_)
        .Field("userLevel", &Self::userLevel_)
        .Field("labelExpPercentage", &Self::labelExpPercentage_)
        .Field("levelBar", &Self::levelBar_)
        .Field("victoriesWeekly", &Self::victoriesWeekly_)
        .Field("spinBar", &Self::spinBar_)
        .Field("winsWeekly", &Self::winsWeekly_)
        .Field("playedGamesWeekly", &Self::playedGamesWeekly_)
        .Field("labelTrophies", &Self::labelTrophies_)
        .Field("trophies", &Self::trophies_)
        .Field("stats", &Self::stats_)
        .Field("userAvatar", &Self::userAvatar_)
        .Field("band", &Self::band_)
        .Field("bands", &Self::bands_)
        .Field("card", &Self::card_)
        .Field("info", &Self::info_)
        .Field("achievements", &Self::achievements_)
        .Field("ownActions", &Self::ownActions_)
        .Field("actions", &Self::actions_)
        .Operation("openRanking", &Self::OpenRanking)
        .Operation("close", &Self::Close);
}

engine::Task<> PopupUserProfile::Initialize(const Kestrow::SDK::Views::ViewParameters& parameters) {
    using Kestrow::SDK::Views::NamedScreens;
    InitPopup(ProfileRecord::CreateOrEmpty(parameters.Get<engine::Table>(NamedScreens::DATA_KEY)));
    return BaseUIView::Initialize(parameters);
}

void PopupUserProfile::InitPopup(const ProfileRecord& profile) {
    kestrowId_ = profile.Id;
    const bool isOwn = profile.Id == IGameClient::Current().GetPlayerKestrowId();
    ShowName(profile, isOwn);
    ShowProgress(profile);
    userAvatar_->SetAvatarSprite(profile.Id, AvatarType::BigAvatar);
    if (!bands_.empty()) band_->SetSprite(bands_[std::size_t(profile.Id) % bands_.size()]);

    using Extensions::MiscExt::Percentage;
    victoriesWeekly_->SetText(Percentage(profile.WinRate()));
    spinBar_->SetProgress(profile.WinRate());
    winsWeekly_->SetLabelText("PopupUserProfile.VictoriesNumber", {profile.WonThisWeek});
    playedGamesWeekly_->SetLabelText("PopupUserProfile.PlayedNumber", {profile.PlayedThisWeek});
    trophies_->SetActive(Settings::DefaultGameServerSettings::Current().NewRankingActive);
    stats_->Rebuild();

    IOC::ActiveContainer::Resolve<IServerEvents>()->SubscribeToServerExtension(
        *this, "lobby.userVariables", ServerExtensionHandler::Of<&PopupUserProfile::OnUserVariables>(this));
    ownActions_->Object().SetActive(isOwn);
    actions_->Object().SetActive(!isOwn);
    if (isOwn) {
        ownActions_->OnChanged.AddListener<&PopupUserProfile::Arrange>(this);
        ownActions_->OnDone.AddListener<&PopupUserProfile::Close>(this);
        ownActions_->Show(profile);
    } else {
        actions_->OnChanged.AddListener<&PopupUserProfile::Arrange>(this);
        actions_->OnDone.AddListener<&PopupUserProfile::Close>(this);
        actions_->Show(profile);
        IGameClient::Current().RequestUserVariables(profile.Id);
        achievements_->OnChanged.AddListener<&PopupUserProfile::Arrange>(this);
        achievements_->ShowPlayer(profile.Id);
    }
    Arrange();
}

// Who it is

/// Only friends whose accounts know each other by name see the real one, and players their own. Whoever has none goes
/// by the nickname on their own card, too.
void PopupUserProfile::ShowName(const ProfileRecord& profile, bool isOwn) {
    const auto& friends = GameClient::Get()->Player().Friends;
    const auto known = std::ranges::find(friends, profile.Id, &Friend::KestrowId);
    const bool isShared = known != friends.end() && known->ShouldShowRealName() && !profile.RealName.empty();
    const bool showsRealName = isShared || (isOwn && !profile.RealName.empty());
    const std::string& name = showsRealName ? profile.RealName : profile.Nickname;
    userName_->SetText(name.empty() ? ILocales::Current().Get("Generic.Player") : name);
    labelNickname_->Object().SetActive(showsRealName && profile.Nickname != name);
    labelNickname_->SetText("(" + profile.Nickname + ")");
    labelKestrowId_->Object().SetActive(isOwn);
    labelKestrowId_->SetText(ILocales::Current().Get("UserProfile.Id", {std::to_string(profile.Id)}));
}

void PopupUserProfile::ShowProgress(const ProfileRecord& profile) {
    userLevel_->SetLabelText("PopupUserProfile.Level", {profile.Level});
    levelBar_->SetProgress(float(profile.LevelPercent) / 100);
    using namespace Extensions::MiscExt;
    labelExpPercentage_->SetText(Percentage(float(profile.LevelPercent) / 100));
    labelTrophies_->SetText(ToStringLocale(profile.Trophies));
}

/// The server tells of all players whom anybody here has asked for.
void PopupUserProfile::OnUserVariables(const engine::GameServerObject& params) {
    const auto profile = ProfileRecord::CreateOrEmpty(params);
    if (profile.Id == kestrowId_) ShowProgress(profile);
}

void PopupUserProfile::OpenRanking() {
    if (Doors::Current().Open("ranking")) Quit();
}

// How it lies

void PopupUserProfile::Frame() {
    if (isLying_ != IsScreenLying()) Arrange();
}

void PopupUserProfile::Arrange() {
    isLying_ = IsScreenLying();
    auto& actions = actions_->Object().IsActive() ? actions_->Object() : ownActions_->Object();
    auto& group = *actions.Get<Kestrow::SDK::UI::Layouts::LayoutGroup>();
    group.Rebuild();
    auto& place = actions.MakeTransform<engine::RectTransform>();
    const float achievements = achievements_->Object().IsActive() ? AchievementsHeight : 0;
    const engine::Vec2 info = info_->Size() + engine::Vec2{0, achievements},
                       own{place.Size().x, group.Height() + (isLying_ ? CloseButton : 0)};
    info_->SetAnchoredPosition({Margin, -Margin});
    place.SetAnchoredPosition(isLying_ ? engine::Vec2{Margin + info.x + Gap, -Margin - CloseButton}
                                       : engine::Vec2{Margin, -Margin - info.y - Gap});
    const engine::Vec2 size = isLying_ ? engine::Vec2{info.x + Gap + own.x, std::max(info.y, own.y)}
                                       : engine::Vec2{info.x, info.y + Gap + own.y};
    card_->SetSize(size + engine::Vec2{2 * Margin, 2 * Margin});
}

}  // namespace KestrowLib
