#pragma once

#include <string>

#include "engine/tasks/task.h"

namespace KestrowLib::Model::FortumoPayment {

/// Payment with the phone bill, on a page of its provider. What was paid comes as news of the game server.
namespace FortumoPaymentManager {

bool IsOffered();
engine::Task<> RequestOpenFortumoPaywall();

}  // namespace FortumoPaymentManager
}  // namespace KestrowLib::Model::FortumoPayment
