#include "engine/net/server_message.h"

#include <openssl/evp.h>
#include <openssl/hmac.h>

#include "engine/net/game_server_codec.h"

namespace engine {

Frame ServerMessage::Encode() const {
    Frame frame{std::uint8_t(action)};
    GameServerCodec::Encode(content, frame);
    return frame;
}

std::optional<ServerMessage> ServerMessage::Decode(std::span<const std::uint8_t> frame) {
    if (frame.empty() || frame[0] > std::uint8_t(ServerAction::GroupRoomGone)) return std::nullopt;
    auto content = GameServerCodec::Decode(frame.subspan(1));
    if (!content) return std::nullopt;
    return ServerMessage{ServerAction(frame[0]), std::move(*content)};
}

Frame ProvePassword(std::string_view password, const Frame& nonce, std::string_view user, std::string_view zone) {
    Frame signed_ = nonce;
    for (const auto text : {user, zone}) {
        signed_.insert(signed_.end(), text.begin(), text.end());
        signed_.push_back(0);
    }
    Frame proof(EVP_MAX_MD_SIZE);
    unsigned size = 0;
    HMAC(EVP_sha256(), password.empty() ? "" : password.data(), int(password.size()), signed_.data(), signed_.size(),
         proof.data(), &size);
    proof.resize(size);
    return proof;
}

}  // namespace engine
