#include "client/features/goods/wallet/user_wallet_service.h"

namespace Kestrow::SDK::Services::Feature::Wallet {

void UserWalletService::Describe(engine::ClassBuilder<UserWalletService>& type) {
    type.Inject(&UserWalletService::server_);
}

}  // namespace Kestrow::SDK::Services::Feature::Wallet
