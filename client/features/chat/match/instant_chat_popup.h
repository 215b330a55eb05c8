#pragma once

#include "client/base/core/game_names.h"
#include "client/features/chat/match/instant_chat.h"
#include "client/screens/content/pictures/remote_image.h"
#include "client/screens/fx/sequences/tween_sequencer.h"
#include "client/screens/views/kit/button.h"
#include "client/screens/views/kit/layout_groups.h"
#include "engine/render/canvas.h"

namespace TandrelRudivirod::Presentation::Ui {

namespace Chat {

class ChatButtons;

/// Which sticker it is.
struct StickerData {
    std::string PackName, Url;
};

/// A sticker to choose.
class InstantEmoji : public Actor {
public:
    using Chosen = engine::Delegate<void(const StickerData& sticker, const std::string& name)>;
    static void Describe(ClassBuilder<InstantEmoji>& type);

    void Initialize(const std::string& packName, const std::string& resource, Chosen onChosen);

private:
    Ref<Kestrow::SDK::UI::Button> button_;
    Ref<Kestrow::SDK::UI::RemoteImage> remoteImage_;
    StickerData stickerData_;
    std::string emojiName_;
    Chosen onChosen_;
};

}  // namespace Chat

namespace Popups {

/// What can be said at the table with one tap: the server's phrases, in the language of whoever reads them, and the
/// stickers of one pack. A tap beside it closes it, and so does a choice.
class InstantChatPopup : public Actor {
public:
    static void Describe(ClassBuilder<InstantChatPopup>& type);

    /// Fills it, once.
    void Initialize();
    /// Not while it is on its way. What the player asks for counts for the analytics.
    void Show(bool isShown, bool sendEvent);
    void Close();
    bool IsShown() const { return isShown_; }

protected:
    void OnStart() override;

private:
    using Sequence = Ref<Kestrow::SDK::Tweening::Sequencer::TweenSequencer>;

    void AddStickers();
    void AddPhrases();
    void Say(const std::string& key);
    void Send(const Chat::StickerData& sticker, const std::string& name);
    bool IsMoving() const;
    bool OnBackKey();
    /// Closes the popup as soon as it has opened.
    void CloseWhenOpen();
    void OnSequenceEnded(bool);

    ServiceBridge<Domain::Chat::IInstantChat> instantChat_;
    Sequence showSequence_, hideSequence_;
    std::shared_ptr<const SceneObject> messageButtonTemplate_, emojiButtonTemplate_;
    Ref<Kestrow::SDK::UI::Layouts::LayoutGroup> buttonsPanel_, emojisPanel_;
    Ref<engine::CanvasGroup> canvasGroup_;
    Ref<SceneObject> beside_;  ///< covers the screen while it is open
    Ref<Chat::ChatButtons> chatButtons_;
    std::string stickerPack_;  ///< empty: the server's choice
    bool initialized_ = false;
    bool isShown_ = false;
    bool closesWhenOpen_ = false;
};

}  // namespace Popups
}  // namespace TandrelRudivirod::Presentation::Ui
