#pragma once

#include "client/base/core/behaviour/actor.h"
#include "client/screens/views/kit/button.h"
#include "client/screens/views/kit/layout_groups.h"
#include "engine/ui/text_field.h"

namespace TandrelRudivirod::Presentation::Shop {

/// What there is below the packs, where the server offers it: a field for promotional codes, and payment with the phone
/// bill.
class ShopExtras : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<ShopExtras>& type);

    /// Where credits alone are sold there are no phone bills: they buy coins.
    void Refresh();

protected:
    void OnActiveChanged(bool active) override;
    void OnAwake() override;

private:
    void ApplyCode();

    engine::Ref<engine::SceneObject> promotionalLayer_;
    engine::Ref<engine::TextField> labelPromotionalCode_;
    engine::Ref<Kestrow::SDK::UI::Button> buttonApplyCode_, buttonBuyFortumo_;
    engine::Ref<Kestrow::SDK::UI::Layouts::LayoutGroup> list_;
};

}  // namespace TandrelRudivirod::Presentation::Shop
