#pragma once

#include <any>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "client/base/core/jobs/multi_gate.h"
#include "client/base/core/neighbours/i_ui_analytics.h"
#include "client/servers/net/transport/server_command.h"
#include "client/shell/scenes/scene_type.h"
#include "engine/math/vec.h"
#include "engine/tasks/routine.h"
#include "engine/tasks/task.h"

namespace engine {
class Component;
class SceneObject;
class Transform;
}  // namespace engine

namespace KestrowLib {
class CurrencyPack;
class Gift;
struct GiftModel;
class IInputHandler;
enum class CurrencyType : int;
}  // namespace KestrowLib

namespace KestrowLib::Core::ScenesLogic {

class BaseScene;

/// What the rest of the game asks of the scene that is on, without knowing which one it is. There are two families,
/// Scene and SpriteScene. An operation that a scene doesn't override does what is written here: mostly nothing.
///
///   if (IScene* scene = CurrentScene::Get()) scene->OpenInbox();
class IScene : public Kestrow::SDK::Scenes::IScene, public virtual engine::Tracked {
public:
    using Gifts = std::vector<std::shared_ptr<Gift>>;

    /// What scenes of both families do alike.
    virtual ScenesLogic::BaseScene& BaseScene() = 0;
    /// Runs what the scene does over several frames.
    virtual engine::Component& Host() = 0;
    /// In lower case: that of the scene, else that of its type.
    virtual std::string GetSceneName() const;

    // Travels, in the order of the calls

    /// What has to end before the player sees the scene, one after the other.
    virtual std::vector<engine::Routine> GetTravelCompleteTasks();
    virtual void OnTravelCompleteTasksFinished(bool /*success*/) {}
    virtual void TravelTransitionFinished();
    /// Goes to another scene, with a text for the wait.
    virtual void FinishTravelToScene(const std::string& sceneName, const std::string& loadingMessageKey = {},
                                     const engine::ValueList& messageArgs = {});

    // The screen

    virtual engine::SceneObject* CurrentSceneObject() const { return nullptr; }
    virtual std::shared_ptr<engine::SceneObject> NotifyIconTemplate() const { return nullptr; }
    virtual std::shared_ptr<engine::SceneObject> LoadingScreenTemplate() const { return nullptr; }
    virtual int TopMenuBaseSortingLayer() const { return 0; }
    virtual int ChatBaseSortingLayer() const { return 300; }
    virtual engine::Component* MenuMetroButton() const { return nullptr; }
    virtual void SetupBackground() {}
    virtual void ShoutBackgroundMusic();
    /// The theme of the season may dress this scene.
    virtual bool ShouldOverrideTheme() const { return false; }
    /// True when somebody else dresses it, who then opens the gate.
    virtual bool HandleTheme(MultiGate& gate);

    /// A page of the web covers the scene.
    virtual bool IsAnyPopupWebviewOpen() const;

    /// In a match: asks whether to leave it, and perhaps to log out then.
    virtual void ExitGame(bool /*logsOut*/) {}

    // Input

    /// Tells everybody when the back key went down in this frame.
    virtual void CheckForBackButton();
    virtual bool OnBackButtonPressed();
    virtual bool IsInputBlocked() const { return false; }
    virtual void BlockInputMutex() {}
    virtual void UnblockInputMutex() {}
    virtual void BlockInput(float /*seconds*/) {}
    virtual const std::vector<engine::Ref<IInputHandler>>* GetInputProcessors() const { return nullptr; }
    virtual engine::Component* GetChildWidget(const std::string& name);
    virtual engine::Component* GetChildLabel(const std::string& name);

    // What the game server sends

    /// Under this scene, until it dies. The handler gets the command, or only its "params".
    virtual void SubscribeToServerEvent(const std::string& name, ServerCommandHandler handler) = 0;
    virtual void SubscribeToServerExtension(const std::string& name, ServerExtensionHandler handler) = 0;
    virtual void UnsubscribeToServerEvent(const std::string& name) = 0;
    /// The player was put into a room: a match, or the lobby.
    virtual void OnReceivedRoomJoin(const ServerCommand& command);
    virtual void OnRoomJoinError(const ServerCommand& command);
    virtual void OnAdminMessage(const ServerCommand&) {}
    virtual void OnModeratorMessage(const ServerCommand& command) { OnAdminMessage(command); }
    /// The celebration comes when the news before it have been seen.
    virtual void OnReceivedLevelUp(const ServerCommand& command);
    virtual void OnReceivedLobbyUserVariables(const ServerCommand& command);
    virtual void OnReceivedPlayerStatus(const ServerCommand& command);
    virtual void OnReceivedError(const ServerCommand& command);
    virtual void OnRoomVariablesUpdate(const ServerCommand& command);
    virtual void OnReceivedItemsByEquipmentType(const engine::GameServerObject&) {}
    virtual void OnReceivedLobbyPong(int /*games*/, int /*players*/, int /*gifts*/) {}

    // The player's things

    virtual bool CanHandleGifts() const { return true; }
    virtual bool MustBlockGiftPopups() const { return false; }
    virtual void OnGiftsReceived(const Gifts& /*pending*/) {}
    /// Presents of the backend are about to be shown here / the player has got one of them.
    virtual void OnGiftsPreCollection(const std::vector<std::shared_ptr<const GiftModel>>&) {}
    virtual void OnGiftCollected(const GiftModel&) {}
    /// Something costs the player currency. Handlers are asked in this order; the first that answers true shows it.
    std::vector<engine::Delegate<bool(const std::string& reason, std::int64_t amount)>>
        OnReceivedDeleteCurrencyCallback;
    virtual bool OnReceivedDeleteCurrency(const std::string& reason, std::int64_t amount);
    /// Where gains of a currency fly to.
    virtual engine::Transform* GetCurrencyTransform(CurrencyType) const { return nullptr; }
    virtual void RefreshStore(const engine::GameServerObject& params);
    virtual void OpenStoreWithCurrency(CurrencyType currency);
    virtual void CheckChests() {}
    /// With what the server knows of somebody.
    virtual void OpenUserProfile(const engine::GameServerObject& profile);
    /// Asks the server first.
    virtual void OpenPlayerProfile(std::int64_t senderId);
    virtual void OpenInbox();
    virtual void OpenPayTable() {}
    virtual void OnPlayNowRequest();
    virtual void OnQuizzUpdated() {}
    virtual void ShowMissions();
    virtual void ShowFillMeters(const std::vector<std::any>& /*userMissions*/) {}
    virtual void ShowCollection(const std::string& uid);
    // The wheel of extra bonuses: bought, or earned with an advert.
    virtual void OpenVipRoulette(const std::string& itemId);
    virtual void OpenAdRouletteByItem(const std::string& itemId, const std::string& benefitId);
    virtual void OpenAdRouletteByConfig(const engine::Table& config, const engine::Table& equipmentSummary);

    // Tournaments

    virtual bool HasTournamentNext() const { return hasTournamentNext_; }
    virtual void SetHasTournamentNext(bool has) { hasTournamentNext_ = has; }
    /// Asks the game server for the next one.
    engine::Task<> RequestTournamentNext();

    // Analytics

    void AddEventSceneTimeParameter(UIAnalyticsEventBuilder& event) const;
    void AddEventSceneNameParameter(UIAnalyticsEventBuilder& event) const;

protected:
    /// A seat in a match is the player's.
    virtual void OnRoomJoin() {}
    virtual void OnLobbyJoin() {}
    virtual void OnRoomChangedVariable(const engine::GameServerValue& /*variable*/, const std::string& /*name*/) {}
    /// The first travel after the start of the program has a welcome for the player.
    virtual void PlayWelcome(bool /*initialLogin*/) {}

    /// It has its place before the presents that it brings, but gives the player time to see the points.
    virtual void OpenPopupLevelUp(const engine::GameServerObject& /*params*/) {}
    static constexpr float LevelUpSeconds = 2;
    /// There is a next tournament. False when the player can't be told now.
    virtual bool ShowTournament(const engine::GameServerObject& params);
    /// A popup of a later folder, with what the game server said.
    static bool OpenNamed(const std::string& popup, const engine::GameServerObject& data = {}, bool unique = false);
    /// What the scene is to the analytics: "lobby", "game_playing" or nothing.
    virtual UITime PhaseOfGame() const;

private:
    bool hasTournamentNext_ = false;
};

}  // namespace KestrowLib::Core::ScenesLogic
