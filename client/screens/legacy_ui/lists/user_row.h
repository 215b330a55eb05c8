#pragma once

#include "client/screens/legacy_ui/lists/scroll_list.h"
#include "client/screens/legacy_ui/pictures/avatar_remote_sprite.h"
#include "client/screens/legacy_ui/texts/rich_text_widget.h"

namespace KestrowLib {

/// Somebody in a list of players.
struct ChatUserItem : UITypes::DataProvider {
    std::int64_t Id = 0;  ///< of the account
    std::string NickName;
    bool IsFriend = false;
    std::int32_t GameServerUserId = 0;
};
using GenericUserListProvider = UITypes::ListDataProvider<ChatUserItem>;

/// Shows a player's face and name, friends on another colour. A tap opens the profile.
class GenericUserPooledElement : public UI::ScrollListElement<ChatUserItem> {
public:
    static void Describe(engine::ClassBuilder<GenericUserPooledElement>& type);

    void EnableSpinner(bool enable);
    virtual void LoadAvatar();
    /// Opens the player's talk with this one, with its last lines.
    void LoadConverstation();
    /// Draws it as what it lies in is drawn, and within the same mask.
    void UpdateSortingAndMasking();

protected:
    void OnAwake() override;
    void UpdateElements() override;

private:
    engine::Ref<AvatarRemoteSprite> avatar_;
    engine::Ref<RichTextWidgets::Text> userName_;
    engine::Ref<Spinner> spinner_;
    engine::Ref<Button> button_;
    engine::Ref<engine::SpriteRenderer> background_;
};

class ChatUserPooledElement : public GenericUserPooledElement {
public:
    static void Describe(engine::ClassBuilder<ChatUserPooledElement>& type);
};

/// Players one below the other.
class GenericUserPooledList : public UI::ScrollListPooled<ChatUserPooledElement> {
public:
    static void Describe(engine::ClassBuilder<GenericUserPooledList>& type);

protected:
    void OnStart() override;
    void PostSpawn(UI::ScrollListElementBase& row) override;
};

}  // namespace KestrowLib
