#pragma once

#include "client/base/core/react/event.h"
#include "client/features/community/friends/list_notice.h"
#include "client/servers/net/records/server_object_wrapper.h"
#include "client/servers/net/requests/ask_again.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

/// Some games of the house know their matches by the tables at which players meet.
constexpr bool HasNamedTables(std::int32_t videoGame) { return videoGame == 3 || videoGame == 4; }

namespace Model::Match {

/// A player of a past match.
struct UserGameCoins : ServerObjectWrapper<UserGameCoins> {
    std::int64_t UserId = 0;
    std::string Nickname;
    std::int64_t Coins = -1;     ///< the stake
    std::int64_t WonCoins = -1;  ///< winners have some

    bool HasWon() const { return WonCoins > 0; }
    void UpdateObject(const ServerObject& source);
};

/// A match that the player has been in, or is.
struct Game : ServerObjectWrapper<Game> {
    enum class EGameStatus : std::int32_t { New, Running, Finished, Destroyed, Unknown };

    std::int64_t Id = -1;
    EGameStatus GameStatus = EGameStatus::Unknown;
    std::int64_t EndDate = -1;  ///< in milliseconds since 1970
    std::int32_t VideoGame = -1;
    std::int64_t Coins = -1;
    /// Winners first, then the player on this device.
    std::vector<UserGameCoins> UserGameCoinsList;

    // How it was played.
    bool Pairs = false, Fast = false;
    std::int32_t Rounds = 0;
    std::string RoomName, PrettyName;

    /// What the player on this device had in it; none for somebody who wasn't there.
    const UserGameCoins* LocalPlayer() const;
    bool HasNamedTable() const { return HasNamedTables(VideoGame) && !(RoomName.empty() && PrettyName.empty()); }
    /// The match that ended last comes first; one that goes on ends later than all of them.
    static bool GamePreferedSort(const Game& one, const Game& other);
    void UpdateObject(const ServerObject& source);
};

}  // namespace Model::Match

/// The last matches of the player, as the backend keeps them. It tells them page by page.
class MatchLog : public virtual engine::Tracked {
public:
    static MatchLog& Get();

    /// The newest first.
    const std::vector<Model::Match::Game>& MatchList() const { return matches_; }
    UI::Friends::ListState State() const { return state_; }
    Kestrow::SDK::React::Event<> OnChanged;

    /// Unless they are known, or on their way.
    void Load();
    /// The player has come to the end of those that are known: the next page, if there is one.
    void LoadMore();
    /// The player has just come out of one. Lists that nobody has looked at are asked for when somebody does.
    void Refresh();
    void Forget();

private:
    engine::Task<> RequestMatchList(int page = 0);
    void Join(const std::vector<Model::Match::Game>& older);

    std::vector<Model::Match::Game> matches_;
    UI::Friends::ListState state_{};
    int pages_ = 0;  ///< that are known
    bool hasMore_ = false, isAsking_ = false;
    int fetches_ = 0;  ///< only the answer to the last one counts
    AskAgain newest_{engine::Delegate<void()>::Of<&MatchLog::Refresh>(this)};
};

}  // namespace KestrowLib
