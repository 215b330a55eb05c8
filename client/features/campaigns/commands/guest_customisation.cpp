#include "client/features/campaigns/commands/guest_customisation.h"

#include <algorithm>

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/features/accounts/guest_popups.h"
#include "client/features/rewards/gifts/promotions.h"
#include "client/shell/scenes/current_scene.h"

namespace Kestrow::SDK::Services::Campaign {

void Models::CampaignCustomGuestConfigModel::UpdateObject(const KestrowLib::ServerObject& source) {
    Order = source.GetInt("order", 0);
    Enable = source.GetBool("enable", false);
    Name = source.GetString("name_popup");
    HasCloseButton = source.GetBool("has_close_button", true);
}

namespace {

using KestrowLib::KWLog;
using KestrowLib::Node;
using Models::CampaignCustomGuestConfigModel;
using Promotions = std::vector<KestrowLib::FastPromo>;

/// Ends when the player is done with it; cancelled when it goes in another way, or doesn't come.
template <class Popup>
engine::Task<> ShowGuestPopup(bool hasCloseButton, const Promotions& promotions) {
    const engine::CompletionSource<> isDone;
    const auto done = [isDone] { engine::CompletionSource<>(isDone).Complete(); };
    const auto init = [done, hasCloseButton, promotions](Popup& popup) {
        popup.Init(hasCloseButton, engine::Delegate<void()>::Free(done), promotions);
    };
    Node::OpenPopupUnique<Popup>(Node::PopupLoaded<Popup>::Free(init));
    return isDone.Task();
}

/// One that can't come, or that a newer game knows, takes none of the others away.
engine::Task<> ShowAll(std::vector<CampaignCustomGuestConfigModel> popups, std::vector<std::string> faces) {
    for (const CampaignCustomGuestConfigModel& popup : popups) {
        if (!KestrowLib::CurrentScene::Get()) co_return;
        if (popup.Name == "change_nickname") {
            co_await ShowGuestPopup<KestrowLib::PopupChangeNicknameGuest>(popup.HasCloseButton, {});
        } else if (popup.Name == "change_avatar") {
            Promotions promotions;
            try {
                promotions = co_await KestrowLib::GetPromosByUId(faces);
            } catch (const std::exception& error) {
                KWLog::E(KestrowLib::CommonLogCategories::HTTP)("Error getting promo: {0}", error.what());
            }
            if (!promotions.empty()) {  // else there is nothing to choose, and maybe no way out
                co_await ShowGuestPopup<KestrowLib::PopupChangeAvatarGuest>(popup.HasCloseButton, promotions);
            }
        } else {
            Diagnostics::CoreLogger::Campaigns().Error()("Error getting popup custom guest to open: {0}", popup.Name);
        }
    }
}

}  // namespace

void Commands::CustomiseGuest(const engine::Table& content, const engine::Table&) {
    namespace Fields = KestrowLib::Extensions::MiscExt;
    auto popups =
        CampaignCustomGuestConfigModel::CreateFromArray(engine::Value(Fields::GetList(content, "enable_change_popup")));
    std::erase_if(popups, [](const auto& popup) { return !popup.Enable; });
    std::ranges::stable_sort(popups, {}, &CampaignCustomGuestConfigModel::Order);
    ShowAll(std::move(popups), Fields::GetList<std::string>(content, "uid"));
}

}  // namespace Kestrow::SDK::Services::Campaign
