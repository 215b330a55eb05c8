#include "client/features/community/friends/match_log.h"

#include <algorithm>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/util/text/unicode_extensions.h"
#include "client/servers/net/rest/backend.h"
#include "engine/app/application.h"

namespace KestrowLib {

namespace Model::Match {

void UserGameCoins::UpdateObject(const ServerObject& source) {
    const ServerObject user = source.GetObject("user");
    UserId = user.GetLong("id", 0);
    Nickname = Kestrow::SDK::Extensions::UnicodeExtensions::FromHtmlEncodeToString(user.GetString("nickname"));
    Coins = source.GetLong("coins", -1);
    WonCoins = source.GetLong("wonCoins", -1);
}

void Game::UpdateObject(const ServerObject& source) {
    static constexpr std::string_view Statuses[] = {"NEW", "RUNNING", "FINISHED", "DESTROYED"};
    Id = source.GetLong("id", -1);
    GameStatus = EGameStatus(std::ranges::find(Statuses, source.GetString("gameStatus")) - Statuses);
    EndDate = source.GetLong("endDate", -1);
    VideoGame = source.GetObject("videoGame").GetInt("id", -1);
    Coins = source.GetLong("coins", -1);
    source.Read("userGameCoins", UserGameCoinsList);
    const std::int64_t own = IGameClient::Current().GetPlayerKestrowId();
    std::ranges::stable_sort(UserGameCoinsList, [own](const UserGameCoins& one, const UserGameCoins& other) {
        return one.HasWon() != other.HasWon() ? one.HasWon() : one.UserId == own && other.UserId != own;
    });
    const ServerObject config = source.GetObject("gameConfig");
    Pairs = config.GetBool("pairs", false);
    Fast = config.GetBool("fast", false);
    Rounds = config.GetInt("ro", 0);
    RoomName = config.GetString("roomName");
    PrettyName = config.GetString("prettyName");
}

bool Game::GamePreferedSort(const Game& one, const Game& other) {
    const auto hasEnded = [](const Game& match) { return match.EndDate >= 0; };
    if (hasEnded(one) != hasEnded(other)) return hasEnded(other);
    return one.EndDate > other.EndDate;
}

const UserGameCoins* Game::LocalPlayer() const {
    const std::int64_t own = IGameClient::Current().GetPlayerKestrowId();
    const auto found = std::ranges::find(UserGameCoinsList, own, &UserGameCoins::UserId);
    return found == UserGameCoinsList.end() ? nullptr : &*found;
}

}  // namespace Model::Match

namespace {

struct MatchAnswer : ServerObjectWrapper<MatchAnswer> {
    std::vector<Model::Match::Game> Values;
    void UpdateObject(const ServerObject& source) { source.Read("values", Values); }
};

constexpr std::size_t MatchesOfPage = 20;

}  // namespace

MatchLog& MatchLog::Get() { return engine::Application::Current().Get<MatchLog>(); }

void MatchLog::Load() {
    if (IsMissing(state_)) RequestMatchList();
}

void MatchLog::LoadMore() {
    if (hasMore_ && !isAsking_) RequestMatchList(pages_);
}

void MatchLog::Refresh() {
    if (state_ != UI::Friends::ListState::Unknown) RequestMatchList();
}

void MatchLog::Forget() {
    matches_.clear();
    state_ = {};
    pages_ = 0;
    hasMore_ = isAsking_ = false;
    ++fetches_;
    newest_.Settle();
    OnChanged.InvokeSafe();
}

engine::Task<> MatchLog::RequestMatchList(int page) {
    const int own = ++fetches_;
    isAsking_ = true;
    if (IsMissing(state_)) {
        Begin(state_);
        OnChanged.InvokeSafe();
    }
    MatchAnswer answer;
    try {
        engine::Table query{{"max", std::to_string(MatchesOfPage)}};
        if (page > 0) query.Set("page", std::to_string(page));
        answer = co_await Backend::Get<MatchAnswer>("/user/game", query);
    } catch (const engine::OperationCanceledException&) {
        co_return;  // somebody else plays by now
    } catch (const std::exception& error) {
        KWLog::W(CommonLogCategories::Friends)("Get list of matches didn't success: {0}", error.what());
        if (own != fetches_) co_return;
        isAsking_ = false;
        if (page > 0) co_return;  // asked for again when the player comes to the end of the list once more
        newest_.Later();
        Fail(state_);
        co_return OnChanged.InvokeSafe();
    }
    if (own != fetches_) co_return;
    KWLog::L(CommonLogCategories::Friends)("Parsing received List of matches.");
    isAsking_ = false;
    const std::size_t known = page == 0 ? 0 : matches_.size();
    if (page == 0) {
        newest_.Settle();
        matches_ = answer.Values;
    } else {
        Join(answer.Values);
    }
    pages_ = page + 1;
    // A backend that told the same page for ever would be asked for ever.
    hasMore_ = answer.Values.size() >= MatchesOfPage && matches_.size() > known;
    state_ = UI::Friends::ListState::Known;
    OnChanged.InvokeSafe();
}

/// A match that has ended since the page before was told moves the others on: some come twice.
void MatchLog::Join(const std::vector<Model::Match::Game>& older) {
    using Model::Match::Game;
    for (const Game& match : older)
        if (std::ranges::find(matches_, match.Id, &Game::Id) == matches_.end()) matches_.push_back(match);
    std::ranges::stable_sort(matches_, Game::GamePreferedSort);
}

}  // namespace KestrowLib
