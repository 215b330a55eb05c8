#pragma once

#include "client/features/minigames/pages/game_suppliers_view.h"
#include "client/screens/legacy_ui/popups/popup.h"

namespace KestrowLib {

/// A page of the content server in the place of a supplier's game, to be tried by hand: "Heard" tells what it says.
class PopupSupplierSample : public Popup {
public:
    static void Describe(engine::ClassBuilder<PopupSupplierSample>& type);

protected:
    void OnAwake() override;
    void OnStart() override;

private:
    void OnReady(const GameSuppliersGameReadyEvent& event) { Tell("The game is ready", event); }
    void OnBalance(const GameSuppliersBalanceChangedEvent& event) { Tell("Another balance", event); }
    void OnShort(const GameSuppliersInsufficientCurrency& event) { Tell("Too little money", event); }
    void OnLobby(const GameSuppliersGoToLobby&) { Close(); }
    void Tell(const std::string& news, const GameSuppliersPageEvent& event);

    IOC::ServiceBridge<Events::ICommandService> commands_;
    engine::Ref<GameSuppliersView> view_;
};

}  // namespace KestrowLib
