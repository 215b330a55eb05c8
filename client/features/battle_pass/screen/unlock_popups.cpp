#include "client/features/battle_pass/screen/unlock_popups.h"

#include "client/base/core/ioc/active_container.h"
#include "engine/render/canvas.h"

namespace TandrelRudivirod::Presentation::Ui::Popups {
namespace {

constexpr float INTRO_BAND_SCALE_TIME = 0.3f, INTRO_BAND_MOVE_TIME = 0.2f, INTRO_LOCKER_SCALE_TIME = 0.8f,
                INTRO_LOCKER_MOVE_TIME = 0.5f, INTRO_GLOW_SCALE_TIME = 0.5f, INTRO_TO_OUTRO_TIME = 0.8f,
                OUTRO_DURATION = 0.8f, OUTRO_OFFSET_POSITION = 300;

}  // namespace

void UnlockPopup::Describe(ClassBuilder<UnlockPopup>& type) {
    type.Base<BaseUIView>()
        .Field("picture", &UnlockPopup::picture_)
        .Field("band", &UnlockPopup::band_)
        .Field("glow", &UnlockPopup::glow_)
        .Field("container", &UnlockPopup::container_)
        .Field("bandPlace", &UnlockPopup::bandPlace_)
        .Field("picturePlace", &UnlockPopup::picturePlace_);
}
void UnlockSkipLevelPopup::Describe(ClassBuilder<UnlockSkipLevelPopup>& type) { type.Base<UnlockPopup>(); }
void UnlockTeamPassPopup::Describe(ClassBuilder<UnlockTeamPassPopup>& type) { type.Base<UnlockPopup>(); }

void UnlockSkipLevelPopup::Open() {
    auto& views = KestrowLib::IOC::ActiveContainer::Resolve<Kestrow::SDK::Views::IUIViewService>().Service();
    if (!views.IsViewOpen<UnlockSkipLevelPopup>()) views.CreateViewRequest<UnlockSkipLevelPopup>()->Execute(views);
}

engine::Task<> UnlockPopup::Initialize(const Kestrow::SDK::Views::ViewParameters& parameters) {
    using engine::Ease;
    const engine::Vec3 whole{1, 1, 1};
    for (const auto& part : {picture_, band_, glow_}) part->Transform().SetLocalScale({0, 0, 1});
    engine::Transform &band = band_->Transform(), &picture = picture_->Transform(), &glow = glow_->Transform();
    engine::TweenSequence()
        .Append(engine::ScaleTo(band, whole, INTRO_BAND_SCALE_TIME).SetEase(Ease::OutBack))
        .Insert(0, engine::MoveTo(band, bandPlace_->Transform().Position(), INTRO_BAND_MOVE_TIME))
        .Insert(INTRO_BAND_SCALE_TIME,
                engine::ScaleTo(picture, whole, INTRO_LOCKER_SCALE_TIME).SetEase(Ease::OutBounce))
        .Insert(INTRO_BAND_SCALE_TIME,
                engine::MoveTo(picture, picturePlace_->Transform().Position(), INTRO_LOCKER_MOVE_TIME))
        .Insert(INTRO_BAND_SCALE_TIME, engine::ScaleTo(glow, whole, INTRO_GLOW_SCALE_TIME).SetEase(Ease::OutBack))
        .AppendPause(INTRO_TO_OUTRO_TIME)
        .AppendCall([self = Ref(this)] {
            if (self) self->Leave();
        })
        .Start();
    return BaseUIView::Initialize(parameters);
}

void UnlockPopup::Leave() {
    engine::Transform &place = container_->Transform(), &picture = picture_->Transform();
    const engine::Vec3 below{picture.LocalPosition().x, -OUTRO_OFFSET_POSITION, 0};
    engine::TweenSequence()
        .Append(engine::MoveLocalTo(place, place.LocalPosition() - engine::Vec3{0, OUTRO_OFFSET_POSITION, 0},
                                    OUTRO_DURATION)
                    .SetEase(engine::Ease::InBack))
        .Insert(0, engine::MoveLocalTo(picture, below, OUTRO_DURATION).SetEase(engine::Ease::InBack))
        .Insert(0, engine::FadeTo(*container_->Get<engine::CanvasGroup>(), 0, OUTRO_DURATION))
        .AppendCall([self = Ref(this)] {
            if (self) self->Quit();
        })
        .Start();
}

}  // namespace TandrelRudivirod::Presentation::Ui::Popups
