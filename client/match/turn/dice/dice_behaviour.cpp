#include "client/match/turn/dice/dice_behaviour.h"

#include <algorithm>
#include <cctype>

#include "client/base/core/diagnostics/rudivirod_logger.h"
#include "client/screens/fx/players/animation_player.h"
#include "engine/anim/skeleton_player.h"

namespace TandrelRudivirod::Presentation::Dices {

using Kestrow::Game::Animation::AnimationId;

void DiceBehaviour::Describe(engine::ClassBuilder<DiceBehaviour>& type) {
    type.Base<Actor>().Field("defaultSkin", &DiceBehaviour::defaultSkin_);
}

engine::SkeletonPlayer* DiceBehaviour::Skeleton() const { return Get<engine::SkeletonPlayer>(); }
Kestrow::SDK::Animation::IAnimationPlayer* DiceBehaviour::Animations() const {
    return Get<Kestrow::SDK::Animation::IAnimationPlayer>();
}

void DiceBehaviour::OnStart() {
    Actor::OnStart();
    if (auto* skeleton = Skeleton())
        skeleton->OnCompleted(
            engine::Delegate<void(const std::string&)>::Of<&DiceBehaviour::OnAnimationCompleted>(this));
    if (currentState_ == States::Idle) Change(States::Idle);
}

AnimationId DiceBehaviour::GetDiceAnimation(bool used) const {
    if (!HasFace()) return AnimationId::DICESTART;
    return AnimationId(int(used ? AnimationId::DICEEND1 : AnimationId::DICEROLLEND1) + currentValue_ - 1);
}

void DiceBehaviour::Change(States state) {
    currentState_ = state;
    if (state == States::Rolling) isWaitingForDiceValue_ = false;
    if (state == States::RollingLoop) isWaitingForDiceValue_ = true;
    auto* animations = Animations();
    if (!animations) return;
    switch (state) {
        case States::Idle:
            animations->Play(AnimationId::DICESTART);
            break;
        case States::Floating:
            animations->Play(AnimationId::DICEFLOATING, true);
            break;
        case States::Rolling:
            animations->Play(GetDiceAnimation(false));
            break;
        case States::RollingLoop:
            animations->Play(AnimationId::DICEROLL, true);
            break;
        case States::Used:
            animations->Play(GetDiceAnimation(true));
            break;
    }
}

void DiceBehaviour::SetCurrentValue(int value, bool ignoreWaiting, bool comesFromRecovery) {
    currentValue_ = value;
    if (isWaitingForDiceValue_ || ignoreWaiting || comesFromRecovery) Change(States::Rolling);
}

engine::Task<> DiceBehaviour::WaitForFinishAnimation() { return (finished_ = {}).Task(); }

void DiceBehaviour::OnAnimationCompleted(const std::string& name) {
    if (name.find("DiceRollEnd") != std::string::npos) finished_.Complete();
}

float DiceBehaviour::GetRollTime() const {
    const auto* skeleton = Skeleton();
    return skeleton && skeleton->GetSkeleton() ? skeleton->GetSkeleton()->DurationOf("DiceRoll") : 0;
}

void DiceBehaviour::SetSkin(const std::string& url) {
    auto* skeleton = Skeleton();
    if (skeleton && skeleton->GetSkeleton())
        skeleton->SetSkin(GetSkin(url));
    else
        RudivirodLogger::Rudivirod().Error()("[DiceBehaviour] Skeleton was not assigned before trying to set its skin");
}

std::string DiceBehaviour::GetSkin(const std::string& url) const {
    const std::string wanted = url.substr(url.rfind('/') + 1);
    const auto same = [](char a, char b) { return std::tolower(std::uint8_t(a)) == std::tolower(std::uint8_t(b)); };
    const auto* skeleton = Skeleton();
    if (skeleton && skeleton->GetSkeleton() && !wanted.empty()) {
        for (const auto& skin : skeleton->GetSkeleton()->Skins())
            if (std::equal(skin.name.begin(), skin.name.end(), wanted.begin(), wanted.end(), same)) return skin.name;
    }
    RudivirodLogger::Rudivirod().Info()("Not found skin for url {0}, using default skin ({1}) instead", url,
                                        defaultSkin_);
    return defaultSkin_;
}

}  // namespace TandrelRudivirod::Presentation::Dices
