#include "engine/anim/animator.h"

#include <algorithm>

#include "engine/app/application.h"
#include "engine/console/console.h"

namespace engine {

void AnimatorStates::State::Describe(ClassBuilder<State>& type) {
    type.Field("name", &State::name)
        .Field("clip", &State::clip)
        .Field("speed", &State::speed)
        .Field("next", &State::next)
        .Field("behaviours", &State::behaviours);
}

void Animator::Describe(ClassBuilder<Animator>& type) { type.Base<Component>().Field("states", &Animator::states_); }

Animator::Parameter& Animator::Find(std::string_view name) {
    const auto known = std::ranges::find(parameters_, name, &Parameter::name);
    return known == parameters_.end() ? parameters_.emplace_back(Parameter{std::string(name)}) : *known;
}

void Animator::SetBool(std::string_view name, bool value) {
    Parameter& parameter = Find(name);
    parameter.isOn = value;
    parameter.isTrigger = false;
}

bool Animator::GetBool(std::string_view name) const {
    const auto known = std::ranges::find(parameters_, name, &Parameter::name);
    return known != parameters_.end() && known->isOn;
}

void Animator::SetTrigger(std::string_view name) {
    Parameter& parameter = Find(name);
    parameter.isOn = parameter.isTrigger = true;
}

std::string Animator::CurrentState(int layer) const {
    const bool isThere = layer >= 0 && layer < int(running_.size()) && running_[std::size_t(layer)].state;
    return isThere ? running_[std::size_t(layer)].state->name : std::string();
}

void Animator::FirstFrame() {
    if (!states_) return;
    running_.resize(states_->Layers.size());
    for (std::size_t i = 0; i < running_.size(); ++i)
        if (!states_->Layers[i].states.empty()) Enter(int(i), states_->Layers[i].states.front().name);
}

void Animator::Enter(int layer, std::string_view name) {
    const auto& states = states_->Layers[std::size_t(layer)].states;
    const auto next = std::ranges::find(states, name, &AnimatorStates::State::name);
    if (next == states.end())
        return LogError("'" + Object().Path() + "' has no state '" + std::string(name) + "' to go to");
    Running& running = running_[std::size_t(layer)];
    const Running left = std::exchange(running, {});
    running.state = &*next;
    if (next->clip) {
        running.motion = std::make_shared<ClipMotion>(next->clip, Object());
        running.motion->SetTime(next->speed < 0 ? next->clip->Length : 0);
    }
    for (const std::string& wanted : next->behaviours) {
        const Type* const type = TypeRegistry::Instance().Find(wanted);
        auto behaviour =
            type && type->CanCreate() ? std::dynamic_pointer_cast<AnimatorStateBehaviour>(type->Create()) : nullptr;
        if (behaviour)
            running.behaviours.push_back(std::move(behaviour));
        else
            LogError("There is no behaviour '" + wanted + "' for the state " + next->name);
    }
    const auto entered = running.behaviours;
    for (const auto& behaviour : left.behaviours) behaviour->OnStateExit(*this, left.state->name, layer);
    for (const auto& behaviour : entered) behaviour->OnStateEnter(*this, next->name, layer);
}

const AnimatorStates::Way* Animator::FindWay(const AnimatorStates::State& state, bool hasEnded) {
    for (const AnimatorStates::Way& way : state.next) {
        if (way.when.empty() && way.unless.empty() && !hasEnded) continue;
        if (!way.when.empty() && !GetBool(way.when)) continue;
        if (!way.unless.empty() && GetBool(way.unless)) continue;
        if (!way.when.empty())
            if (Parameter& used = Find(way.when); used.isTrigger) used.isOn = false;
        return &way;
    }
    return nullptr;
}

void Animator::Frame() {
    const float seconds = Application::Current().Clock().Delta() * speed_;
    for (std::size_t i = 0; i < running_.size(); ++i) {
        const auto* const state = running_[i].state;
        if (!state || speed_ == 0) continue;
        const auto motion = running_[i].motion;
        const bool hasEnded = !motion || motion->Advance(seconds * state->speed);
        if (running_[i].state != state) continue;
        if (const auto* way = FindWay(*state, hasEnded)) Enter(int(i), way->to);
    }
}

}  // namespace engine
