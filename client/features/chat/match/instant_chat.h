#pragma once

#include "client/base/core/ioc/service_bridge.h"
#include "client/base/core/react/i_signal_bus.h"
#include "client/features/chat/messages/message_manager.h"
#include "client/match/model/composition/match_module.h"

namespace TandrelRudivirod::Domain::Chat {

/// The chat at the table: sends phrases and stickers, and tells the match of everything that is said while it lasts.
class IInstantChat : public KestrowLib::IOC::IService {
public:
    virtual void SendStickerMessage(const std::string& packName, const std::string& url) = 0;
    /// By the key of its text, see ChatMessageManager.
    virtual void SendInstantMessage(const std::string& localeKey, bool translatedFromSender) = 0;
};

class InstantChat : public IInstantChat, public KestrowLib::IOC::IPostInjectionHook {
public:
    static void Describe(engine::ClassBuilder<InstantChat>& type);
    void PostInjection() override;

    void SendStickerMessage(const std::string& packName, const std::string& url) override;
    void SendInstantMessage(const std::string& localeKey, bool translatedFromSender) override;

private:
    void OnChatMessageReceived(const KestrowLib::ChatMessageItemPtr& item);

    KestrowLib::IOC::ServiceBridge<Kestrow::SDK::React::ISignalBus> signals_;
};

class ChatModule : public GameFramework::MatchModule {
public:
    static void Describe(engine::ClassBuilder<ChatModule>& type);
    void AddServices(KestrowLib::IOC::BucketBuilder& services, GameFramework::GameMode mode) override;
    void OnMatchCreated() override;
};

}  // namespace TandrelRudivirod::Domain::Chat
