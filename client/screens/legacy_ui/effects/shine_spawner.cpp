/*
 * Makes sparkles appear by chance at registered places and uses the same few objects again and
 * again. The loop in Spawn picks a free place, takes a Shine from the pool or makes one, switches
 * it on and calls Show. The Shine then hangs under that place and runs its animation, whose end
 * brings it back through Shine::ReturnToPool to the spawner's own ReturnToPool. The spawner keeps
 * three lists in step: made_ holds what was created, pool_ what rests, and taken_ the places in
 * use. ShineSpawnPoint adds its own transform to the places when it starts.
 */
#include "client/screens/legacy_ui/effects/shine_spawner.h"

#include <algorithm>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/util/engine/vector_extensions.h"
#include "client/screens/legacy_ui/actions/composite_actions.h"
#include "client/screens/legacy_ui/actions/node_actions.h"
#include "client/shell/scenes/current_scene.h"
#include "engine/app/application.h"

namespace KestrowLib {

using Kestrow::SDK::Extensions::VectorExtensions::RandomRange;
namespace MiscExt = Extensions::MiscExt;

void ShinePoint::Describe(engine::ClassBuilder<ShinePoint>& type) {
    type.Field("location", &ShinePoint::Location)
        .Field("sortingLayer", &ShinePoint::SortingLayer)
        .Field("sortingInc", &ShinePoint::SortingInc)
        .Field("randLifeTime", &ShinePoint::RandLifeTime)
        .Field("randScale", &ShinePoint::RandScale)
        .Field("randRotation", &ShinePoint::RandRotation)
        .Field("opacity", &ShinePoint::Opacity);
}

// A sparkle

void Shine::Describe(engine::ClassBuilder<Shine>& type) { type.Base<Node>(); }

// Expects a Shine that rests: ReturnToPool has to run between two calls, since the sorting order
// is raised here and lowered there. The position, rotation and scale left from the last place are
// reset after the change of parent, as they count relative to the new one.
void Shine::Show(ShineSpawner& spawner, const ShinePoint& point) {
    spawner_ = &spawner;
    location_ = point.Location;
    Object().SetParent(&point.Location->Object(), false);
    Transform().SetLocalPosition({});
    Transform().SetLocalRotation({});
    Transform().SetLocalScale({});
    // Kept so that ReturnToPool can take off exactly what was added. With a base of 10 and a point
    // at 3 the order rises by 13 and later falls by 13; otherwise a Shine used again would climb
    // by 13 each time.
    sortingInc_ = spawner.baseOrderInLayer_ + point.SortingInc;
    if (!point.SortingLayer.empty()) MiscExt::SetSortingLayerRecursively(Object(), point.SortingLayer);
    MiscExt::IncSortingOrderRecursively(Object(), sortingInc_);
    RunAction(CreateShineAnimation(point)->OnFinish({*this, [this](NodeAction&) { ReturnToPool(); }}));
}

// All three parts last equally long, so the parallel action ends when the fade does. With a life
// of 2 seconds and an opacity of 0.5, it brightens to 0.5 in the first second and is gone after
// the second, while it grows and turns over both. The opacity starts at 0, or the first half would
// have nothing to fade in from.
NodeActionPtr Shine::CreateShineAnimation(const ShinePoint& point) {
    const float life = RandomRange(point.RandLifeTime);
    SetOpacity(0);
    return NodeActionParallel::Create(
        {NodeActionScaleTo::Create(life, RandomRange(point.RandScale)),
         NodeActionSequence::Create(
             {NodeActionAlphaTo::Create(life / 2, point.Opacity), NodeActionAlphaTo::Create(life / 2, 0)}),
         NodeActionRotateToQuat::Create(life, engine::Rotation::AroundZ(RandomRange(point.RandRotation)), true, true)});
}

void Shine::ReturnToPool() {
    // Emptied before anything else, because the spawner switches the object off further down,
    // which leads through OnActiveChanged back into this method. The second call finds no spawner
    // and leaves, so the Shine enters the pool once and its order is lowered once.
    const engine::Ref<ShineSpawner> spawner = std::exchange(spawner_, {});
    if (!spawner) return;
    StopAllActions();
    MiscExt::IncSortingOrderRecursively(Object(), -sortingInc_);
    spawner->ReturnToPool(*this, location_);
}

void Shine::OnActiveChanged(bool active) {
    Node::OnActiveChanged(active);
    // Covers a Shine that is switched off before its animation ends: its place becomes free and it
    // can be used again.
    if (!active) ReturnToPool();
}

// Their spawner

void ShineSpawner::Describe(engine::ClassBuilder<ShineSpawner>& type) {
    type.Base<Node>()
        .Field("spawnPoints", &ShineSpawner::spawnPoints_)
        .Field("shineTemplate", &ShineSpawner::shineTemplate_)
        .Field("poolSize", &ShineSpawner::poolSize_)
        .Field("spawnInterval", &ShineSpawner::spawnInterval_)
        .Field("spawnPercentage", &ShineSpawner::spawnPercentage_)
        .Field("uniqueSpawnPoints", &ShineSpawner::uniqueSpawnPoints_)
        .Field("baseOrderInLayer", &ShineSpawner::baseOrderInLayer_);
}

void ShineSpawner::OnAwake() {
    Node::OnAwake();
    // A pool size of 0 makes GetShine return null before it instantiates anything. That is why it
    // can use the template and the Shine on the copy without further checks.
    if (!shineTemplate_ || !shineTemplate_->Get<Shine>()) poolSize_ = 0;
}

void ShineSpawner::OnActiveChanged(bool active) {
    Node::OnActiveChanged(active);
    // A loop that still runs is kept; a second one beside it would double the chances.
    if (active && !spawning_.IsRunning()) spawning_ = StartRoutine(Spawn());
}

void ShineSpawner::OnDie() {
    // Switching off comes first, so that Shines on show still return to a living spawner. That
    // changes pool_ and taken_ but not made_, which is being walked here. They must be destroyed
    // one by one, as they hang under their places and not under the spawner.
    for (const auto& object : made_) MiscExt::SetActive(object, false);
    for (const auto& object : made_)
        if (object) object->Destroy();
    Node::OnDie();
}

Shine* ShineSpawner::GetShine() {
    while (!pool_.empty()) {
        const engine::Ref<Shine> next = pool_.front();
        pool_.pop_front();
        if (next) return next.Get();  // it may have died with its place
    }
    // Dead ones no longer count toward the limit: with a pool size of 5 and one of five gone, 4
    // remain and a new one may be made. A new Shine is not put into pool_ here; it gets there when
    // it first returns.
    std::erase_if(made_, [](const auto& object) { return !object; });
    if (int(made_.size()) >= poolSize_) return nullptr;
    auto& object = IOC::ActiveContainer::Instantiate(shineTemplate_);
    made_.push_back(&object);
    return object.Get<Shine>();
}

engine::Routine ShineSpawner::Spawn() {
    engine::Random& random = engine::Application::Current().Random();
    for (;;) {
        // The lower limit keeps an interval of zero or less from turning this into a loop without
        // pause.
        co_await engine::Delay(std::max(0.01f, spawnInterval_));
        // At 0.3 a draw of 0.29 goes on and one of 0.3 does not; at 0 nothing ever appears. With 2
        // seconds between draws that makes a sparkle about every 6.7 seconds on average, as long
        // as a place and a Shine are free.
        if (spawnPercentage_ <= random.Unit()) continue;
        // These pointers reach into spawnPoints_, so they must not be kept across a co_await,
        // during which places may come and go.
        std::vector<const ShinePoint*> free;
        for (const ShinePoint& point : spawnPoints_)
            if (point.Location && point.Location->Object().IsActiveInHierarchy() &&
                std::ranges::find(taken_, point.Location) == taken_.end())
                free.push_back(&point);
        // The places are checked first: a Shine taken from the pool without a place to go to would
        // not find its way back.
        Shine* const shine = free.empty() ? nullptr : GetShine();
        if (!shine) continue;
        // A copy, so that Show does not depend on the list staying as it is while the object is
        // switched on.
        const ShinePoint point = *free[std::size_t(random.Below(int(free.size())))];
        // Without unique points taken_ stays empty, and several Shines may show at one place.
        if (uniqueSpawnPoints_) taken_.push_back(point.Location);
        shine->Object().SetActive(true);
        shine->Show(*this, point);
    }
}

void ShineSpawner::ReturnToPool(Shine& shine, const engine::Ref<engine::Transform>& location) {
    // Also drops places that have died in the meantime, which no longer equal any location.
    std::erase_if(taken_, [&](const auto& taken) { return !taken || taken == location; });
    shine.Object().SetActive(false);
    pool_.emplace_back(&shine);
}

void ShineSpawner::RegisterSpawnPoint(const ShinePoint& point) {
    // The first entry for a location wins; the settings of a later one are ignored.
    const auto known = std::ranges::find(spawnPoints_, point.Location, &ShinePoint::Location);
    if (known == spawnPoints_.end()) spawnPoints_.push_back(point);
}

void ShineSpawner::UnregisterSpawnPoint(const engine::Transform& location) {
    // A Shine already at this place plays to its end and returns as usual.
    std::erase_if(spawnPoints_, [&](const ShinePoint& point) { return point.Location == &location; });
}

// A place that registers itself

void ShineSpawnPoint::Describe(engine::ClassBuilder<ShineSpawnPoint>& type) {
    type.Base<Node>()
        .Field("spawner", &ShineSpawnPoint::spawner_)
        .Field("spawnPoint", &ShineSpawnPoint::spawnPoint_)
        .Field("shineSpawnerName", &ShineSpawnPoint::shineSpawnerName_);
}

void ShineSpawnPoint::OnStart() {
    Node::OnStart();
    if (!CurrentScene::Get()) return;
    // A spawner set in the field goes before the name.
    if (!spawner_ && !shineSpawnerName_.empty()) spawner_ = GetWidget<ShineSpawner>(shineSpawnerName_);
    Register();
}

void ShineSpawnPoint::Register() {
    // Overwrites whatever location the field held. If this object dies without Unregister, the
    // entry stays with an empty location, which Spawn passes over.
    spawnPoint_.Location = &Transform();
    if (spawner_) return spawner_->RegisterSpawnPoint(spawnPoint_);
    KWLog::W(CommonLogCategories::Core)(":SHINE: Failed to register SpawnPoint {0} [{1}] does not have a spawner set!",
                                        Object().Name(), Path());
}

void ShineSpawnPoint::Unregister() {
    if (spawner_) return spawner_->UnregisterSpawnPoint(Transform());
    KWLog::W(CommonLogCategories::Core)(":SHINE: Failed to unregister SpawnPoint {0} does not have a spawner set!",
                                        Object().Name());
}

}  // namespace KestrowLib
