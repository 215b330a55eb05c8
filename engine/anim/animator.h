#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/anim/animation_clip.h"
#include "engine/scene/component.h"

namespace engine {

class Animator;

/// Does something as an animator enters or leaves a state. A state names the classes of its own.
class AnimatorStateBehaviour : public virtual Tracked {
public:
    virtual void OnStateEnter(Animator& /*animator*/, const std::string& /*state*/, int /*layer*/) {}
    virtual void OnStateExit(Animator& /*animator*/, const std::string& /*state*/, int /*layer*/) {}
};

/// What an object does in which state, and what leads from one to the next. A data asset:
///   {"class": "AnimatorStates", "layers": [{"states": [
///        {"name": "Closed", "clip": "clips/closed", "next": [{"to": "Open", "when": "Open"}]},
///        {"name": "Open", "clip": "clips/open", "next": [{"to": "Closed", "unless": "Open"}, {"to": "Rest"}]},
///        {"name": "Rest", "behaviours": ["RestBehaviour"]}]}]}
/// The first state of a layer is that in which it begins. A way without a condition is taken at the end of the clip.
class AnimatorStates : public DataAsset {
public:
    static void Describe(ClassBuilder<AnimatorStates>& type) {
        type.Base<DataAsset>().Field("layers", &AnimatorStates::Layers);
    }

    struct Way {
        static void Describe(ClassBuilder<Way>& type) {
            type.Field("to", &Way::to).Field("when", &Way::when).Field("unless", &Way::unless);
        }
        std::string to;
        std::string when;    ///< a parameter that must be on; a trigger is used up by it
        std::string unless;  ///< one that must be off
    };
    struct State {
        static void Describe(ClassBuilder<State>& type);
        std::string name;
        std::shared_ptr<const AnimationClip> clip;
        float speed = 1;
        std::vector<Way> next;
        std::vector<std::string> behaviours;
    };
    struct Layer {
        static void Describe(ClassBuilder<Layer>& type) { type.Field("states", &Layer::states); }
        std::vector<State> states;
    };
    std::vector<Layer> Layers;
};

/// Moves its object through states: tell it what is the case, and it plays what belongs to it.
///   animator->SetBool("Open", true);
class Animator : public Component {
public:
    static void Describe(ClassBuilder<Animator>& type);

    void SetBool(std::string_view name, bool value);
    bool GetBool(std::string_view name) const;
    /// On until a way uses it up.
    void SetTrigger(std::string_view name);
    /// Of all layers; 0 holds everything as it is.
    void SetSpeed(float speed) { speed_ = speed; }

    /// Empty before the first frame, and for a layer that there isn't.
    std::string CurrentState(int layer = 0) const;
    bool IsInState(std::string_view name, int layer = 0) const { return CurrentState(layer) == name; }

protected:
    void FirstFrame() override;
    void Frame() override;

private:
    struct Parameter {
        std::string name;
        bool isOn = false, isTrigger = false;
    };
    struct Running {
        const AnimatorStates::State* state = nullptr;
        std::shared_ptr<ClipMotion> motion;
        std::vector<std::shared_ptr<AnimatorStateBehaviour>> behaviours;
    };
    Parameter& Find(std::string_view name);
    const AnimatorStates::Way* FindWay(const AnimatorStates::State& state, bool hasEnded);
    void Enter(int layer, std::string_view name);

    std::shared_ptr<const AnimatorStates> states_;
    float speed_ = 1;
    std::vector<Parameter> parameters_;
    std::vector<Running> running_;
};

}  // namespace engine
