#pragma once

#include <optional>
#include <string>

#include "client/base/core/neighbours/i_connection_state_service.h"
#include "client/screens/legacy_ui/node/node.h"

namespace KestrowLib {

/// A friend who can be invited: "LabelNickname", the face "WidgetUserCircleAvatar", and "CheckBoxJoin" for those who
/// are. One who plays on another server has "ButtonAction" instead: it takes the player there.
class CreateGameFriendWidget : public Node {
public:
    static void Describe(engine::ClassBuilder<CreateGameFriendWidget>& type);
    struct Person {
        std::int64_t account = 0;
        std::string nickname;  ///< by which the server invites
        std::string name;      ///< by which the player knows them
        std::optional<HostItem> otherServer = {};
    };
    /// One who was challenged is invited in any case.
    void Init(const Person& person, bool isSelected, bool isChallenged);
    bool IsSelected() const;
    const std::string& GetNickname() const { return nickname_; }

private:
    void OfferServer(const HostItem& server);

    std::string nickname_;
};

}  // namespace KestrowLib
