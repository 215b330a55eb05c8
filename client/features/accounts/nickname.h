#pragma once

#include <string>

#include "client/base/core/serialization/hashable.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

namespace Nickname {

constexpr std::size_t MinLength = 4, MaxLength = 11;

/// What is left of a typed name: letters, digits, "|", ".", "-" and "_", with no "|" at its end.
std::string Clean(const std::string& typed, std::size_t maxLength = MaxLength);

}  // namespace Nickname

/// What the backend made of a guest's new name.
struct ChangeNicknameGuestModel : Kestrow::SDK::Serialization::Record<ChangeNicknameGuestModel> {
    std::string Nickname;
    bool Valid = false;

    static void Describe(ClassBuilder<ChangeNicknameGuestModel>& type);
};

/// Guests change their name for nothing. The game server knows it after the next login.
namespace ChangeNicknameGuestManager {

/// Fails with the backend's own words. Where only the answer got lost, it asks once more: who has the name already gets
/// it again.
engine::Task<ChangeNicknameGuestModel> ChangeGuestNickname(std::string name);
/// The key of what the player reads when it has failed.
const char* TextFor(const std::exception& error);

}  // namespace ChangeNicknameGuestManager
}  // namespace KestrowLib
