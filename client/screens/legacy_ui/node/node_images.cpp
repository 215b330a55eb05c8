#include "client/base/core/extensions/callback_extensions.h"
#include "client/base/util/engine/render_utils.h"
#include "client/base/util/sharedpointers/shared_pointer_component.h"
#include "client/base/util/text/path_utils.h"
#include "client/screens/content/downloads/download_controller.h"
#include "client/screens/legacy_ui/node/node.h"
#include "client/servers/settings/project_settings.h"
#include "engine/render/sprite_renderer.h"

namespace KestrowLib {

using engine::SceneObject;
using engine::Vec2;
using Kestrow::SDK::SharedPointers::SharedPointerComponent;

namespace {

constexpr std::int32_t ExpireSeconds = 3600;

void Show(SceneObject& holder, const DownloadController::TextureHandle& texture, Vec2 formerScale, Vec2 size) {
    holder.GetOrAdd<SharedPointerComponent>().SetPointerHandle(texture);
    const std::shared_ptr<engine::Texture> picture = texture.Data()->Data();
    RenderUtils::ConvertToQuadMesh(holder, false);
    const auto& shown = RenderUtils::CreateSpriteFromTexture(picture, &holder.GetOrAdd<engine::SpriteRenderer>());
    const Vec2 wanted = size.x > 0 && size.y > 0 ? size : formerScale;
    const Vec2 area = shown.LocalBounds().Size() * formerScale;  // in some holders it has its proportions already
    const float ratio = float(picture->Width()) / float(picture->Height());
    const float formerRatio = area.x > 0 && area.y > 0 ? area.x / area.y : 1;
    holder.Transform().SetLocalScale({wanted.x * ratio / formerRatio, wanted.y, 0});
}

/// For holders that are used again: each looks like its template until its picture comes, and of several pictures only
/// the one that was asked for last is shown, in whatever order they come.
class PictureHolder : public engine::Component {
public:
    static void Describe(engine::ClassBuilder<PictureHolder>& type) { type.Base<Component>(); }

    int BeginRequest() {
        auto* const renderer = Get<engine::SpriteRenderer>();
        if (newest_ == 0) {
            scale_ = Transform().LocalScale();
            sprite_ = renderer ? renderer->Sprite() : nullptr;
        } else if (renderer) {
            Transform().SetLocalScale(scale_);
            renderer->SetSprite(sprite_);
        }
        return ++newest_;
    }
    bool IsNewest(int request) const { return request == newest_; }

private:
    int newest_ = 0;
    engine::Vec3 scale_;
    std::shared_ptr<const engine::Sprite> sprite_;
};

struct ActiveDownloads {
    int count = 0;
    static int& Count() { return engine::Application::Current().Get<ActiveDownloads>().count; }
};

}  // namespace

int Node::PendingDownloads() { return ActiveDownloads::Count(); }

void Node::DownloadImage(const std::string& url, SceneObject* imgHolder, Vec2 size, ImageCompleted onCompleted) {
    DownloadImage(url, imgHolder, CacheType::ExpireTime, ExpireSeconds, size, std::move(onCompleted));
}

void Node::DownloadImage(const std::string& url, SceneObject* imgHolder, CacheType cacheType, std::int32_t cacheValue,
                         Vec2 size, ImageCompleted onCompleted) {
    auto* controller = DownloadController::Instance();
    const auto* shown = imgHolder ? imgHolder->Get<engine::Renderer>() : nullptr;
    if (!shown || !IsActive() || !controller) return onCompleted(false, nullptr);
    const int request = imgHolder->GetOrAdd<PictureHolder>().BeginRequest();
    const Vec2 scale = imgHolder->Transform().LocalScale().Xy();
    const auto onImage = [holder = engine::Ref<SceneObject>(imgHolder), request, scale, size, onCompleted](
                             bool success, const DownloadController::TextureHandle& texture) {
        const bool isWanted = holder && holder->Get<PictureHolder>()->IsNewest(request);
        const bool isShown = success && texture.IsValid() && isWanted;
        if (isShown) Show(*holder, texture, scale, size);
        Kestrow::SDK::Extensions::SafeInvoke(onCompleted, isShown, holder.Get());
        --ActiveDownloads::Count();
    };
    ++ActiveDownloads::Count();
    controller->DownloadImage(url, cacheType, cacheValue, DownloadController::ImageCompletion::Free(onImage), true);
}

void Node::DownloadGraphicsResources(const std::string& url, SceneObject* imgHolder, Vec2 size,
                                     ImageCompleted onCompleted) {
    const std::string path = Utils::CombinePaths({"graphicsResources", ProjectSettings::GetGameName(), url});
    DownloadImage(path, imgHolder, size, std::move(onCompleted));
}

}  // namespace KestrowLib
