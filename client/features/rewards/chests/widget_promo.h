#pragma once

#include <string>

#include "client/features/rewards/gifts/gift_model.h"
#include "client/screens/legacy_ui/node/node.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

class Button;
class RemoteSprite;

/// One thing out of the box of a PopupPromo, with the button that takes it.
class WidgetPromo : public Node {
public:
    struct Look {
        std::string label, sprite;
        bool isRemote = false;  ///< the picture comes from the content server
    };
    static Look LookOf(const GiftModel& gift);
    static Look LookOf(const BenefitWrapper& benefit);
    static Look LookOf(const Core::Benefit& benefit);

    static void Describe(engine::ClassBuilder<WidgetPromo>& type);

    /// Until the player has taken it.
    engine::Task<> ShowItem(const Look& look);

protected:
    void OnAwake() override;

private:
    void Collect();

    engine::Ref<engine::SpriteRenderer> sprite_;
    engine::Ref<RemoteSprite> remoteSprite_;
    engine::Ref<engine::TextRenderer> label_;
    engine::Ref<Button> collect_;
    engine::CompletionSource<> taken_;
};

}  // namespace KestrowLib
