/*
 * Finds the lobby's CurrencyUpdater at the start and keeps the lifts it hands out.
 */
#include "client/features/buying/counters/counters_in_front.h"

#include "client/features/buying/counters/currency_updater.h"
#include "engine/app/application.h"
#include "engine/render/canvas.h"

namespace TandrelRudivirod::Presentation::Ui::Currencies {

void CountersInFront::Describe(engine::ClassBuilder<CountersInFront>& type) { type.Base<Actor>(); }

void CountersInFront::OnStart() {
    Actor::OnStart();
    const auto* const canvas = Object().GetInAncestors<engine::Canvas>();
    auto* const lobby = engine::Application::Current().Scenes().FindFirst<CurrencyUpdater>();
    // One above the view's own canvas: from order 10 the counters get 11, on the same layer.
    // Without a canvas or an updater counters_ stays empty.
    if (canvas && lobby) counters_ = lobby->LiftCounters(canvas->SortingLayer(), canvas->SortingOrder() + 1);
}

}  // namespace TandrelRudivirod::Presentation::Ui::Currencies
