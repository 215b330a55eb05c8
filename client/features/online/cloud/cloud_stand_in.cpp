/*
 * Plays the cloud library on a desktop, with the local servers as the source of push messages.
 * CheckDependencies must run first, as it is what subscribes to those pushes; from then on OnPush
 * checks each one and raises OnMessageReceived. Events that are logged go to the log and to a
 * bounded list.
 */
#include "client/features/online/cloud/cloud_stand_in.h"

#include "client/features/online/online_system_logger.h"
#include "engine/data/json.h"
#include "engine/net/game_server_object.h"

namespace Kestrow::SDK::Services::OnlineSystem::Cloud {

using engine::Task;

void CloudStandIn::Describe(engine::ClassBuilder<CloudStandIn>& type) {
    type.Implements<ICloudLibrary>().Inject(&CloudStandIn::device_);
}

Task<bool> CloudStandIn::CheckDependencies() {
    using KestrowLib::ServerExtensionHandler;
    SubscribeToServerExtension(PushEvent, ServerExtensionHandler::Of<&CloudStandIn::OnPush>(this));
    return Task<bool>::Done(true);
}

void CloudStandIn::OnPush(const engine::GameServerObject& message) {
    const auto* id = message.Find<std::string>("id");
    const auto* data = message.Find<std::string>("data");
    // The data arrive as a text that holds JSON. `table` points into `read`, which must therefore
    // live until the message is built.
    const auto read = data ? engine::ParseJson(*data) : std::nullopt;
    const auto* table = read ? read->If<engine::Table>() : nullptr;
    // A push without an id, or whose data aren't a JSON object, such as "[1]", is dropped
    // silently. A missing "opened" just counts as false.
    if (!id || !table) return;
    const bool* const isOpened = message.Find<bool>("opened");
    OnMessageReceived.InvokeSafe(CloudMessage{*id, *table, isOpened && *isOpened});
}

Task<> CloudStandIn::Subscribe(const std::string& topic) {
    topics_.insert(topic);
    // The address is told when the set holds one topic after the insert: at the first topic, and
    // again at the first one after all were removed. A second topic doesn't repeat it.
    if (topics_.size() == 1) OnTokenReceived.InvokeSafe("desktop-" + device_->PublicTag());
    return Task<>::Done();
}

Task<> CloudStandIn::UnSubscribe(const std::string& topic) {
    topics_.erase(topic);
    return Task<>::Done();
}

void CloudStandIn::LogEvent(const std::string& name, const engine::Table& parameters) {
    std::string line = name + " " + engine::WriteJson(parameters).value_or("{}");
    OnlineSystemLogger::Analytics().Info()("{0}", line);
    events_.push_back(std::move(line));
    // After the 1'001st event the oldest goes, so the list stays at 1'000.
    if (events_.size() > MaxEvents) events_.pop_front();
}

Task<std::string> CloudStandIn::GetInstanceId() {
    // The same text that Subscribe tells as the address for messages.
    const std::string id = "desktop-" + device_->PublicTag();
    return Task<std::string>::Done(id);
}

}  // namespace Kestrow::SDK::Services::OnlineSystem::Cloud
