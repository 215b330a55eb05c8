#pragma once

#include <map>
#include <vector>

#include "client/base/core/ioc/service.h"
#include "client/match/model/model/pawn.h"
#include "engine/anim/skeleton_player.h"
#include "engine/base/ref.h"

namespace TandrelRudivirod::Domain::StateMachines::Pawns {

class PawnStatesController;

/// A pawn on the board.
struct Instance {
    engine::Ref<engine::SceneObject> Object;
    engine::Ref<engine::SkeletonPlayer> Renderer;
    engine::Ref<PawnStatesController> Controller;
};

/// All pawns on the board. One for each match.
class IPawnInstancesProvider : public KestrowLib::IOC::IService {
public:
    /// Throws when the pawn is there already.
    virtual void Add(const Models::PawnId& pawn, const Instance& instance) = 0;
    /// Throws for an unknown pawn.
    virtual const Instance& GetInstance(const Models::PawnId& pawn) const = 0;
    /// In the order in which they were added.
    virtual const std::vector<Instance>& GetInstances() const = 0;
};

class PawnInstancesProvider : public IPawnInstancesProvider {
public:
    void Add(const Models::PawnId& pawn, const Instance& instance) override;
    const Instance& GetInstance(const Models::PawnId& pawn) const override;
    const std::vector<Instance>& GetInstances() const override { return instances_; }

private:
    std::map<Models::PawnId, std::size_t> positions_;
    std::vector<Instance> instances_;
};

}  // namespace TandrelRudivirod::Domain::StateMachines::Pawns
