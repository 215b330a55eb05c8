#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "client/base/core/serialization/hashable.h"

namespace KestrowLib::Settings {

using Kestrow::SDK::Serialization::Record;

/// What the server says about the chats of the lobby and of the tables.
struct ChatConfiguration : Record<ChatConfiguration> {
    struct ChatStickerPack : Record<ChatStickerPack> {
        std::string PackName;
        std::vector<std::string> Sprites;

        static void Describe(ClassBuilder<ChatStickerPack>& type);
    };

    /// A sentence to send with one tap.
    struct InstantMessage : Record<InstantMessage> {
        std::string Message;  ///< its key in the string tables
        bool InLobby = false;

        static void Describe(ClassBuilder<InstantMessage>& type);
    };

    /// A chat room that the player can choose.
    struct RoomPack : Record<RoomPack> {
        std::string RoomName, Icon, Lang;

        static void Describe(ClassBuilder<RoomPack>& type);
    };

    struct ChatTwitterConfiguration : Record<ChatTwitterConfiguration> {
        bool Enabled = false;
        std::vector<std::string> Accounts;

        static void Describe(ClassBuilder<ChatTwitterConfiguration>& type);
    };

    struct ChatPeriodicConfiguration : Record<ChatPeriodicConfiguration> {
        bool Enabled = true;
        std::int32_t Interval = 120;  ///< seconds

        static void Describe(ClassBuilder<ChatPeriodicConfiguration>& type);
    };

    std::string DefaultStickerPack = "default";
    std::vector<ChatStickerPack> StickerPacks;
    std::vector<InstantMessage> InstantMessageKeys;
    std::vector<RoomPack> Rooms;
    std::vector<std::string> ShownSettings;  ///< the options of the chat's settings panel, by name
    float StickersRefreshTime = 15;          ///< seconds
    std::int32_t MaxMessagesPublicChat = 50;
    float ColorFactorText = 0.6f;        ///< how far a bought colour is blended towards black
    float ColorFactorBackground = 0.6f;  ///< the same towards white
    float ShownMessageTime = 3;          ///< seconds of a speech bubble
    float LastLifetime = 60;             ///< seconds of a line of the older chat
    ChatTwitterConfiguration Twitter;
    ChatPeriodicConfiguration Periodic;
    std::int32_t QueueRate = 5;  ///< seconds between two messages of the older chat

    static void Describe(ClassBuilder<ChatConfiguration>& type);
};

}  // namespace KestrowLib::Settings
