#include "client/features/progress/levels/popup_level_up.h"

#include <algorithm>

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/extensions/scene_object_utilities.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/features/accounts/social_actions.h"
#include "client/features/game_client/game_client.h"
#include "client/screens/fx/sound/common_sfx.h"
#include "client/screens/legacy_ui/menus/avatar.h"
#include "client/servers/net/objects/server_object_helpers.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {
namespace {

using Extensions::MiscExt::SetActive;

constexpr float FriendScale = 1.3f;

}  // namespace

void PopupLevelUp::Describe(engine::ClassBuilder<PopupLevelUp>& type) {
    type.Base<Popup>()
        .Operation("PlaySwish05", &PopupLevelUp::PlaySwish05)
        .Operation("PlaySwish08", &PopupLevelUp::PlaySwish08)
        .Operation("PlayXPoints", &PopupLevelUp::PlayXPoints)
        .Operation("PlayBright01", &PopupLevelUp::PlayBright01)
        .Operation("PlayBright02", &PopupLevelUp::PlayBright02);
}

void PopupLevelUp::PlaySwish05() { CommonSFX::PlaySwish05(); }
void PopupLevelUp::PlaySwish08() { CommonSFX::PlaySwish08(); }
void PopupLevelUp::PlayXPoints() { CommonSFX::PlayXPoints(); }
void PopupLevelUp::PlayBright01() { CommonSFX::PlayBright01(); }
void PopupLevelUp::PlayBright02() { CommonSFX::PlayBright02(); }

void PopupLevelUp::OnAwake() {
    Popup::OnAwake();
    CacheData();
}

void PopupLevelUp::CacheData() {
    const auto onTouch = [this](const char* name, void (PopupLevelUp::*action)()) {
        Button* const button = GetChildButton(name);
        if (!button) return;
        button->OnTouched += Button::Callback(*this, [this, action](Button&) {
            PlaySwish05();
            (this->*action)();
        });
    };
    onTouch("ButtonClose", &PopupLevelUp::Close);
    onTouch("ButtonAccept", &PopupLevelUp::Close);
    onTouch("ButtonShare", &PopupLevelUp::Share);
    coinsSprite_ = GetChildSceneObject("SpriteRewardCoins");
    creditsSprite_ = GetChildSceneObject("SpriteRewardCredits");
    itemSprite_ = GetChildSceneObject("SpriteRewardItemBg");
    for (const auto& sprite : {coinsSprite_, creditsSprite_, itemSprite_}) SetActive(sprite, false);
    before_ = FindSide("Before");
    before_.friendLevelLabel = "LabelUserBeforeLevel";
    before_.levelLabel = "LabelLevelBefore";
    after_ = FindSide("After");
    after_.friendLevelLabel = "LabelUserAfterLevel";
    after_.levelLabel = "LabelLevelAfter";
}

PopupLevelUp::Side PopupLevelUp::FindSide(const char* name) const {
    Side side;
    side.friendObj = GetChildSceneObject(std::string("SpriteUser") + name);
    side.levelObj = GetChildSceneObject(std::string("SpriteLevel") + name);
    side.friendText = GetChildLabel(std::string("LabelUser") + name + "Nick");
    if (side.friendObj) side.avatar = side.friendObj->Get<Avatar>();
    SetActive(side.friendObj, false);
    SetActive(side.levelObj, false);
    return side;
}

void PopupLevelUp::Write(const char* label, const std::string& text) {
    if (engine::TextRenderer* const found = GetChildLabel(label)) found->SetText(text);
}

void PopupLevelUp::ShowData(const engine::Table& data) {
    const GameClient* const client = GameClient::Get();
    InitPopup(ServerObject(data), client ? client->Player().Friends : std::vector<Friend>());
}

void PopupLevelUp::InitPopup(const ServerObject& params, const std::vector<Friend>& friends) {
    const std::int32_t level = params.GetInt("l", 0);
    Write("LabelLevel", std::to_string(level));
    ShowNeighbour(before_, level - 1, friends);
    ShowNeighbour(after_, level + 1, friends);
    const ServerArray benefits = params.GetCollection("ben");
    for (std::size_t i = 0; i < benefits.Size(); ++i) ShowReward(benefits.GetObject(i));
}

void PopupLevelUp::ShowNeighbour(const Side& side, std::int32_t level, const std::vector<Friend>& friends) {
    const auto neighbour = std::ranges::find(friends, level, &Friend::Level);
    const bool isThere = neighbour != friends.end();
    SetActive(side.friendObj, isThere);
    SetActive(side.levelObj, !isThere);
    if (!isThere) return Write(side.levelLabel, std::to_string(level));
    Write(side.friendLevelLabel, std::to_string(level));
    if (side.friendText) side.friendText->SetText(neighbour->Nickname);
    if (!side.avatar) return;
    const engine::SpriteRenderer* const ground = side.avatar->Get<engine::SpriteRenderer>();
    side.avatar->InitImage(neighbour->KestrowId, {.scale = FriendScale,
                                                  .scaleDefault = FriendScale,
                                                  .sortingLayerName = "Game popups",
                                                  .sortingOrder = ground ? ground->SortingOrder() - 1 : 0});
}

void PopupLevelUp::ShowReward(const ServerObject& benefit) {
    const std::string kind = benefit.GetString("de", "");
    const std::string amount = "+" + Extensions::MiscExt::ToStringLocale(benefit.GetInt("int", 0));
    if (kind == "lobby.coins") {
        Write("LabelRewardCoins", amount);
        SetActive(coinsSprite_, true);
    } else if (kind == "lobby.credits") {
        Write("LabelRewardCredits", amount);
        SetActive(creditsSprite_, true);
    } else if (kind == "lobby.item") {
        SetActive(itemSprite_, true);
    }
}

void PopupLevelUp::Share() {
    const ILocales& locales = ILocales::Current();
    const std::string game = locales.Get("game.presentationName");
    FacebookController::Current().PostFeed(locales.Get("PopupLevelUp.ShareTitle", {game, game}),
                                           locales.Get("PopupLevelUp.ShareDescription"), {});
}

}  // namespace KestrowLib
