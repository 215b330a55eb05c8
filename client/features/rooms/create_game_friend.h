#pragma once

#include <optional>
#include <string>

#include "client/base/core/neighbours/i_connection_state_service.h"
#include "client/screens/legacy_ui/lists/scroll_list.h"

namespace KestrowLib {

/// Somebody who can be invited.
struct InvitedFriend : UITypes::DataProvider {
    InvitedFriend(std::int64_t account, std::string nickname, std::string name)
        : account(account), nickname(std::move(nickname)), name(std::move(name)) {}

    const std::int64_t account;
    const std::string nickname;  ///< by which the server invites
    const std::string name;      ///< by which the player knows them
    std::optional<HostItem> otherServer;
    bool isSelected = false;
    bool isChallenged = false;  ///< and so invited in any case
};
using InvitedFriendProvider = UITypes::ListDataProvider<InvitedFriend>;

/// Shows one: "LabelNickname", the face "WidgetUserCircleAvatar", and "CheckBoxJoin" to choose them. One who plays on
/// another server has "ButtonAction" instead: it takes the player there.
class CreateGameFriendWidget : public UI::ScrollListElement<InvitedFriend> {
public:
    static void Describe(engine::ClassBuilder<CreateGameFriendWidget>& type);

protected:
    void UpdateElements() override;

private:
    void OfferServer(const HostItem& server);
};

class InvitedFriendList : public UI::ScrollListPooled<CreateGameFriendWidget> {
public:
    static void Describe(engine::ClassBuilder<InvitedFriendList>& type) { type.Base<ScrollListPooledBase>(); }
};

}  // namespace KestrowLib
