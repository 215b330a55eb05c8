#pragma once

namespace sandbox {

class BackendServices;
class PlayerRecords;

/// Who is whose friend. Everybody has two friends from the start, one of whom is always there; whoever opens a link of
/// somebody gets another one.
void AddFriends(BackendServices& services, PlayerRecords& players);

}  // namespace sandbox
