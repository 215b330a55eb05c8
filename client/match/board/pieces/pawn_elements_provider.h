#pragma once

#include <map>

#include "client/base/core/ioc/service.h"
#include "client/match/model/model/pawn.h"
#include "engine/anim/skeleton_player.h"
#include "engine/render/text_renderer.h"
#include "engine/scene/transform.h"

namespace TandrelRudivirod::Domain::Providers {

/// The parts of a pawn's view that squares move and sort.
struct PawnElements {
    engine::Ref<engine::Transform> PawnTransform;
    engine::Ref<engine::SkeletonPlayer> PawnRenderer;
    engine::Ref<engine::Renderer> SelectedCircle, SelectableCircle;
    int PlayerIndex = -1;
    /// How many pawns it stands for.
    engine::Ref<engine::TextRenderer> StackAmountTmp;
};

/// Each pawn's parts, by its id. One for each match.
class IPawnElementsProvider : public KestrowLib::IOC::IService {
public:
    /// The first entry of a pawn stays.
    virtual void Add(const Models::PawnId& pawn, const PawnElements& elements) = 0;
    /// None for an unknown pawn.
    virtual const PawnElements* GetElements(const Models::PawnId& pawn) const = 0;
    engine::Transform* GetTransform(const Models::PawnId& pawn) const {
        const PawnElements* elements = GetElements(pawn);
        return elements ? elements->PawnTransform.Get() : nullptr;
    }
};

class PawnElementsProvider : public IPawnElementsProvider {
public:
    void Add(const Models::PawnId& pawn, const PawnElements& elements) override { elements_.emplace(pawn, elements); }
    const PawnElements* GetElements(const Models::PawnId& pawn) const override {
        const auto found = elements_.find(pawn);
        return found == elements_.end() ? nullptr : &found->second;
    }

private:
    std::map<Models::PawnId, PawnElements> elements_;
};

}  // namespace TandrelRudivirod::Domain::Providers
