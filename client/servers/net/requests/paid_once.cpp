#include "client/servers/net/requests/paid_once.h"

namespace KestrowLib {

engine::Task<std::optional<bool>> PaidOnce::Settle(Doubt isInDoubt, Step look) {
    std::optional<bool> isDone = false;
    if (*isInDoubt) isDone = co_await look();
    *isInDoubt = !isDone;
    co_return isDone;
}

engine::Task<std::optional<bool>> PaidOnce::Try(Doubt isInDoubt, Step pay, Step look) {
    std::optional<bool> isDone = co_await Settle(isInDoubt, look);
    if (isDone != false) co_return isDone;
    *isInDoubt = true;
    isDone = co_await pay();
    *isInDoubt = !isDone;  // another tap may have cleared it meanwhile
    if (!isDone) isDone = co_await Settle(isInDoubt, look);
    co_return isDone;
}

}  // namespace KestrowLib
