#include "client/match/board/pieces/random_sprite.h"

#include "engine/app/application.h"
#include "engine/base/random.h"

namespace TandrelRudivirod::Presentation {

void RandomSprite::Describe(ClassBuilder<RandomSprite>& type) {
    type.Base<Actor>()
        .Field("spriteRenderer", &RandomSprite::spriteRenderer_)
        .Field("possibleSprites", &RandomSprite::possibleSprites_)
        .Field("tintSpriteRenderer", &RandomSprite::tintSpriteRenderer_)
        .Field("tintSprites", &RandomSprite::tintSprites_);
}

void RandomSprite::OnAwake() {
    Actor::OnAwake();
    if (possibleSprites_.empty()) return;
    const auto chosen = std::size_t(engine::Application::Current().Random().Below(int(possibleSprites_.size())));
    spriteRenderer_->SetSprite(possibleSprites_[chosen]);
    if (tintSpriteRenderer_ && chosen < tintSprites_.size()) tintSpriteRenderer_->SetSprite(tintSprites_[chosen]);
}

}  // namespace TandrelRudivirod::Presentation
