#pragma once

#include <optional>

#include "client/features/campaigns/older/popup_campaign.h"
#include "client/screens/legacy_ui/texts/number_selector_widget.h"
#include "client/servers/net/users/currency_type.h"

namespace KestrowLib {

/// A campaign with a title, a text, a picture and "ButtonAccept", which leads somewhere. Some do something else: they
/// offer a new name, invite all friends for a reward, or sell a number of the lottery. Children: "LabelTitle",
/// "LabelDescription", "SpriteCampaignImage", "GenericLayout", and "ChangeNicknameLayout" with "LabelUserName",
/// "ButtonAcceptName", "ButtonMoreInfo" and "ButtonChangeName".
class CampaignGenericWidget : public Node {
public:
    enum class CampaignDestination : std::uint8_t {
        STORE,
        ACHIEVEMENT,
        RANK,
        COINS,
        CREDITS,
        MYITEMS,
        HELP,
        LIKE,
        SUBSCRIBE,
        INVITE,
        SHARE,
        SHARE_CUSTOM,
        PLAY,
        URL,
        UNKNOWN = 255
    };

    static constexpr char EXTRA_INFO_INVITE_ALL[] = "inviteAllFriendsDirectPrizeMobile";
    static constexpr char INVITE_ALL_REWARD_ACTION[] = "inviteAllFriendsDirectPrizer";
    static constexpr char EXTRA_INFO_NICKNAME[] = "changenickname";
    static constexpr char EXTRA_INFO_NICKNAME_VIP[] = "changenicknamevip";
    static constexpr char EXTRA_INFO_CHRISTMAS_LOTTERY[] = "campaign.christmasLottery";
    static constexpr char CHRISTMAS_REWARD_ACTION[] = "campaign.christmasLottery";
    static constexpr char CHRISTMAS_DEL_CURENCY[] = "christmaslottery";
    static constexpr int CHRISTMAS_REWARD_ACTION_USAGE = 0;
    static constexpr char EXTRA_INFO_USE_WEBVIEW[] = "webview";

    static void Describe(engine::ClassBuilder<CampaignGenericWidget>& type);

    void Init(PopupCampaign& popup, const std::string& title, const std::string& message, const std::string& image);
    /// Asks the game server what it has to know. It is ready after that.
    void PostInit();
    /// The campaign's picture has come.
    void OnReady();

    bool IsReady() const { return isReady_; }
    bool CanShow() const { return canShow_; }
    /// The player has accepted.
    void Close();
    void MoveToDestination();
    bool CheckExtraInfo(std::string_view key) const;

private:
    void ShowNickname(bool isVip);
    engine::Task<> ShowLottery();
    void OnRewardAction(const engine::GameServerObject& answer);
    engine::Task<> OfferInvitations();
    void FinishWith(bool canShow);

    // The lottery.
    void AskForTicket();
    engine::Task<> BuyTicket(int ticket);
    void OpenStoreOf(CurrencyType currency);

    engine::Ref<PopupCampaign> popup_;
    ServerObject action_;
    std::string extraInfo_, image_;
    bool isReady_ = false, canShow_ = false;
    std::vector<std::string> friends_;
    std::optional<std::pair<CurrencyType, std::int64_t>> lotteryPrice_;
    engine::Ref<UI::Widgets::NumberSelectorWidget> selector_;
    bool isPaying_ = false;
};

}  // namespace KestrowLib
