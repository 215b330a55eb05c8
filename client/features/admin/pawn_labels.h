#pragma once

#include "client/base/core/behaviour/actor.h"

namespace TandrelRudivirod::Presentation {
class PawnView;
}

namespace TandrelRudivirod::Presentation::Helpers {

/// Writes over each pawn of a match what testers want to know of it. The device remembers what that is.
class PawnLabels : public Kestrow::SDK::Behaviour::Actor {
public:
    // Preferences of the device: 1 is on.

    static constexpr const char* PawnId = "PawnIdLabel";
    static constexpr const char* PawnState = "PawnPawnStateLabel";
    static constexpr const char* PawnLayer = "PawnLayerLabel";

    static void Describe(engine::ClassBuilder<PawnLabels>& type);

    static bool AreOn();
    /// Makes the one that writes them if some are on and there is none yet.
    static void MakeReady();

protected:
    void LateFrame() override;

private:
    static std::string TextOf(const PawnView& pawn);
    static void Write(const PawnView& pawn, const std::string& text);

    double nextTexts_ = 0;
};

}  // namespace TandrelRudivirod::Presentation::Helpers
