/*
 * Calls Forget whenever a completed scene change has ended in a lobby; the two names passed along
 * are ignored, and the current scene's type decides.
 */
#include "client/match/model/service/match_memory.h"

#include "client/base/core/neighbours/scene_travel.h"
#include "client/shell/scenes/current_scene.h"

namespace TandrelRudivirod::Domain {

MatchMemory::MatchMemory() { KestrowLib::SceneTravel::OnTravelComplete.AddListener<&MatchMemory::OnTravelled>(this); }

void MatchMemory::OnTravelled(const std::string&, const std::string&) {
    if (KestrowLib::CurrentScene::Is(KestrowLib::CurrentScene::SceneType::Lobby)) Forget();
}

}  // namespace TandrelRudivirod::Domain
