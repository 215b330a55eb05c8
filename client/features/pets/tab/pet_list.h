#pragma once

#include <vector>

#include "client/features/game_client/level_up.h"
#include "client/features/pets/looks/pet_selector_box.h"
#include "client/features/pets/tab/pet_detail_view.h"
#include "client/screens/views/kit/layout_groups.h"
#include "client/servers/net/requests/ask_again.h"
#include "client/servers/net/users/benefit_kinds.h"
#include "client/servers/settings/server/feature_service.h"
#include "client/shell/neighbours/i_lobby_mode.h"
#include "engine/ui/scroll_area.h"

namespace TandrelRudivirod::Presentation {

/// Tiles for all pets, the player's own first, for whoever lets the player choose one.
class PetBoxes {
public:
    /// In place of what the container has. Selects the one of this uid; without one that which comes along, or the
    /// first.
    void Make(const Domain::Pets::IPetsRxDataBase::PetStatuses& pets, const std::shared_ptr<const SceneObject>& box,
              SceneObject& container, const std::string& selected = {});
    /// The player has tapped it.
    void Select(PetSelectorBox& box);
    /// None while there are no pets.
    PetSelectorBox* Selected() const { return selected_.Get(); }

private:
    std::vector<Ref<PetSelectorBox>> boxes_;
    Ref<PetSelectorBox> selected_;
};

/// The pets in the lobby's tab. Each time that the player comes here it shows what is true by now, beginning with the
/// pet that comes along; what the player gets meanwhile, too.
class PetList : public Actor {
public:
    static void Describe(ClassBuilder<PetList>& type);

protected:
    void OnAwake() override;
    void OnActiveChanged(bool active) override;

private:
    /// The list asks in silence by itself.
    void Retry();
    void LoadIfSeen();
    engine::Task<> LoadPets(bool forceBuild);
    void ShowPets();
    void AddComingSoon();
    /// The one of these that is seen.
    void Show(const Ref<SceneObject>& shown);
    void OnBoxSelected(const PetBoxSelectedSignal& signal);
    void OnLevelUp(const engine::GameServerObject& levelUp);
    void OnBenefit(const Kestrow::SDK::ApiRest::Common::Signals::BenefitReceived& signal);
    void OnPostMerge();
    engine::Task<> ReloadAfterMerge();

    ServiceBridge<ISignalBus> signals_;
    ServiceBridge<Domain::Pets::IPetsRxDataBase> pets_;
    ServiceBridge<KestrowLib::Settings::IFeatureService> features_;
    ServiceBridge<Domain::ILobbyMode> lobby_;
    std::shared_ptr<const SceneObject> boxTemplate_, comingSoonTemplate_;
    Ref<SceneObject> container_;
    Ref<engine::ScrollArea> scroll_;
    Ref<PetDetailView> detail_;
    Ref<SceneObject> comingSoon_, waiting_, failed_, content_;
    bool showComingSoon_ = false;  ///< that more pets will follow, as so many tiles
    int comingSoonCount_ = 15;
    Domain::Models::Lobby::LevelUp levelUp_;
    PetBoxes boxes_;
    bool isLoading_ = false;
    KestrowLib::AskAgain again_{engine::Delegate<void()>::Of<&PetList::LoadIfSeen>(this)};
};

}  // namespace TandrelRudivirod::Presentation
