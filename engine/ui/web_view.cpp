#include "engine/ui/web_view.h"

#include <algorithm>
#include <utility>

#include "engine/app/application.h"
#include "engine/console/console.h"
#include "engine/gfx/texture.h"
#include "engine/input/button.h"
#include "engine/input/input.h"
#include "engine/input/screen_keyboard.h"
#include "engine/ports/system_port.h"
#include "engine/render/camera.h"
#include "engine/render/canvas.h"
#include "engine/render/screen.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/rect_transform.h"
#include "engine/ui/web_question.h"

namespace engine {
namespace {

constexpr std::size_t MostMessages = 100, LongestMessage = 256 * 1024;
constexpr int GaveUp = 504;
/// A page may try without end, and with addresses of any length: so much of that is logged.
constexpr int MostStrays = 5;
constexpr std::size_t LongestStray = 200;
/// Seconds: pages may show nothing for a moment between two of their parts.
constexpr double PatienceWhenBlank = 0.4;
/// Pages are made for phones: that many of their pixels lie side by side on the short side of the screen.
constexpr float PagePixels = 400;
/// Of the screen, in units of what the game itself shows on the page: the same size on phones that stand and that lie.
constexpr float ShortSide = 720, LongSide = 1280;

bool IsOfTheWeb(const std::string& address) {
    return address.starts_with("http://") || address.starts_with("https://");
}

float Zoom() {
    const Screen& screen = Application::Current().Get<Screen>();
    return std::max(float(std::min(screen.Width(), screen.Height())) / PagePixels, 0.5f);
}

RectTransform& MakePart(const char* name, SceneObject& parent) {
    SceneObject* const present = parent.FindChild(name);
    SceneObject& part = present ? *present : SceneObject::Create(name, parent);
    return part.MakeTransform<RectTransform>();
}

void Fill(RectTransform& rectangle, Vec2 min, Vec2 max) {
    rectangle.SetAnchorMin(min);
    rectangle.SetAnchorMax(max);
    rectangle.SetSizeDelta({});
    rectangle.SetAnchoredPosition({});
}

}  // namespace

void WebView::Describe(ClassBuilder<WebView>& type) { type.Base<Component>(); }

// Its life

void WebView::Created() {
    Object().GetOrAdd<Canvas>();
    area_ = &MakePart("Area", Object());
    emptyColor_ = area_->Object().GetOrAdd<ShapeRenderer>().Color();
    area_->Object().GetOrAdd<TouchArea>();
    area_->Object().GetOrAdd<Mask>();  // a spinner or a notice may be larger than a small page
    picture_ = &MakePart("Picture", area_->Object());
    picture_->Object().SetSiblingIndex(0);
    Fill(*picture_, {0, 0}, {1, 1});
    picture_->Object().GetOrAdd<SpriteRenderer>();
    picture_->Object().SetActive(false);
    Bind("TitleBar/Leave", Delegate<void()>::Of<&WebView::AskToClose>(this));
    Bind("Notice/Close", Delegate<void()>::Of<&WebView::AskToClose>(this));
    Bind("Notice/Open", {*this, [this] {
                             OpenOutside(address_);
                             AskToClose();
                         }});
    if (const SceneObject* const question = area_->Object().FindChild("Question"))
        question_ = question->Get<WebQuestion>();
    area_->Object().SetActive(false);
    const Screen& screen = Application::Current().Get<Screen>();
    wanted_ = {0, 0, float(screen.Width()), float(screen.Height())};
}

void WebView::Destroyed() {
    if (question_) question_->Refuse();
    refused_.clear();  // as long as there is a page that waits
    SetShown(false);
    page_ = nullptr;
}

void WebView::EnabledChanged(bool enabled) {
    auto& input = Application::Current().Get<Input>();
    const auto taker = Delegate<bool()>::Of<&WebView::TakeBackKey>(this);
    enabled ? input.OnBack(taker) : input.RemoveOnBack(taker);
    if (page_) page_->SetSeen(enabled && isShown_);
}

void WebView::Bind(const char* button, Delegate<void()> onTap) {
    SceneObject* const object = area_->Object().FindChild(button);
    if (auto* const found = object ? object->Get<TapButton>() : nullptr) found->OnTap(std::move(onTap));
}

void WebView::Switch(const char* part, bool on) {
    SceneObject* const object = area_->Object().FindChild(part);
    if (object && object->IsActive() != on) object->SetActive(on);
}

// Pages

void WebView::Load(const WebPage::Request& request) {
    if (question_) question_->Refuse();
    ended_.clear();
    address_ = request.address;
    hasNotice_ = isFlooded_ = isTouched_ = hasRefused_ = false;
    strays_ = 0;
    isLoading_ = true;
    patienceEnds_ = Application::Current().Clock().RealTime() + Patience;
    if (!MayOpen(address_, false)) return End(403, "it isn't shown here");
    WebEngine* const web = WebEngine::Find();
    if (!page_ && web)
        page_ = web->Open({.painted = [this](const WebPage::Picture& picture) { Paint(picture); },
                           .asked = [this](const WebPage::Question& question,
                                           WebPage::Reply reply) { Ask(question, std::move(reply)); },
                           .mayOpen = [this](const std::string& to, bool isTapped) { return MayOpen(to, isTapped); },
                           .finished = [this](int status, const std::string& error) { End(status, error); }});
    if (!page_) {
        hasNotice_ = true;
        return End(0, "This device can't show pages");
    }
    page_->SetSeen(IsRunning() && isShown_);
    placed_ = {};
    Place();
    page_->Load(request);
}

void WebView::Stop() {
    if (page_) page_->Stop();
    isLoading_ = false;
}

void WebView::Run(const std::string& script, Delegate<void(bool, const std::string&)> done) {
    if (!page_) return done(false, "there is no page");
    page_->Run(script, [self = Ref<WebView>(this), done](const std::string* json) {
        if (self) done(json != nullptr, json ? *json : "the script has failed");
    });
}

void WebView::ForgetPlayer() {
    if (WebEngine* const web = WebEngine::FindLoaded()) web->ForgetPlayer();
}

/// Also hears what the page has to say.
bool WebView::MayOpen(const std::string& address, bool isTapped) {
    if (address.starts_with(MessageScheme)) {
        if (address.size() <= LongestMessage && messages_.size() < MostMessages)
            messages_.push_back(address);
        else if (!std::exchange(isFlooded_, true))
            LogWarning("A page says more than anybody wants to hear: some of it is dropped");
        return false;
    }
    if (address == "about:blank" || address == "about:srcdoc") return true;
    if (MayShow(address) && !(isTapped && opensLinksOutside_)) return true;
    // One touch opens one thing, whatever the page's scripts make of it.
    if (isTapped && std::exchange(isTouched_, false))
        OpenOutside(address);
    else if (++strays_ <= MostStrays)
        LogWarning("A page leads to a place that isn't shown here: " +
                   address.substr(0, std::min(address.find('?'), LongestStray)));
    return false;
}

/// Nobody can answer to a page that isn't seen, and it would wait for ever.
void WebView::Ask(const WebPage::Question& question, WebPage::Reply reply) {
    if (question_ && isShown_ && IsRunning() && !IsAsking())
        question_->Ask(question, std::move(reply));
    else
        refused_.push_back(std::move(reply));
}

bool WebView::IsAsking() const { return question_ && question_->IsOpen(); }

bool WebView::MayShow(const std::string& address) {
    const WebRules& rules = Application::Current().Get<WebRules>();
    return IsOfTheWeb(address) && rules.mayShow && rules.mayShow(address);
}

void WebView::OpenOutside(const std::string& address) {
    const WebRules& rules = Application::Current().Get<WebRules>();
    if (rules.openOutside)
        rules.openOutside(address);
    else if (IsOfTheWeb(address))
        SystemPort::Current().OpenUrl(address);
}

void WebView::End(int status, const std::string& error) { ended_.push_back({status, error}); }

/// Outside of the engine's own calls: whoever hears it may end this view.
void WebView::TellWhatHappened() {
    const Ref<WebView> self(this);
    for (const WebPage::Reply& reply : std::exchange(refused_, {})) reply({});
    if (IsAsking()) patienceEnds_ = Application::Current().Clock().RealTime() + Patience;
    if (isLoading_ && ended_.empty() && Application::Current().Clock().RealTime() >= patienceEnds_) {
        Stop();
        End(GaveUp, "it takes too long");
    }
    for (const Ended& ended : std::exchange(ended_, {})) {
        isLoading_ = false;
        if (ended.status >= 400) isBlank_ = false;  // nothing comes any more
        for (const OnEnd& listener : std::vector(finished_)) {
            if (!self) return;
            listener(int(ended.status), ended.error);
        }
    }
    if (!self || messages_.empty()) return;
    const std::string message = std::move(messages_.front());
    messages_.pop_front();
    for (const auto& listener : std::vector(heard_))
        if (self) listener(message);
}

// The picture

/// The engine's rows begin at the top and its colours with blue. Before a page has come it paints nothing at all: that
/// isn't shown, or the screen would flash.
void WebView::Paint(const WebPage::Picture& picture) {
    if (!texture_ || texture_->Width() != picture.width || texture_->Height() != picture.height) {
        texture_ = std::make_shared<Texture>("Page", TextureFormat::Color, picture.width, picture.height);
        picture_->Object().Get<SpriteRenderer>()->SetSprite(Sprite::Whole(texture_));
        pixels_.resize(std::size_t(picture.width) * std::size_t(picture.height));
    }
    std::uint32_t all = 0;
    for (int row = 0; row < picture.height; ++row) {
        const auto* from =
            reinterpret_cast<const std::uint32_t*>(picture.pixels + std::ptrdiff_t(row) * picture.rowBytes);
        std::uint32_t* to = pixels_.data() + std::ptrdiff_t(picture.height - 1 - row) * picture.width;
        for (int x = 0; x < picture.width; ++x)
            all |= to[x] = (from[x] & 0xff00ff00) | (from[x] >> 16 & 0xff) | (from[x] & 0xff) << 16;
    }
    const bool wasBlank = std::exchange(isBlank_, all == 0);
    if (isBlank_ && !wasBlank) blankSince_ = Application::Current().Clock().RealTime();
    if (isBlank_ && (isEmpty_ || isLoading_)) return;
    isEmpty_ = false;
    texture_->Update(0, 0, picture.width, picture.height, reinterpret_cast<const std::uint8_t*>(pixels_.data()));
    picture_->Object().SetActive(true);
}

void WebView::SetSorting(const std::string& layer, std::int32_t order) {
    Get<Canvas>()->SetSortingLayer(layer);
    Get<Canvas>()->SetSortingOrder(order);
}

void WebView::SetShown(bool shown) {
    if (std::exchange(isShown_, shown) == shown) return;
    if (area_) area_->Object().SetActive(shown);
    if (page_) page_->SetSeen(shown && IsRunning());
    if (!shown && std::exchange(hasKeyboard_, false)) Application::Current().Get<ScreenKeyboard>().Close();
    finger_ = -1;
    LateFrame();  // it may be drawn before its next one
}

Rect WebView::Wanted() const {
    const Screen& screen = Application::Current().Get<Screen>();
    const Rect whole{0, 0, float(screen.Width()), float(screen.Height())};
    const Camera* const camera = Camera::Main();
    if (followed_ && camera) {
        const Rect& local = followed_->LocalRect();
        return Rect::FromMinMax(camera->WorldToScreen(followed_->TransformPoint(Vec3(local.Min()))),
                                camera->WorldToScreen(followed_->TransformPoint(Vec3(local.Max()))));
    }
    return isFullScreen_ ? whole : wanted_;
}

void WebView::Place() {
    const Screen& screen = Application::Current().Get<Screen>();
    const Vec2 size{float(screen.Width()), float(screen.Height())};
    Get<Canvas>()->SetReferenceSize(size.x > size.y ? Vec2{LongSide, ShortSide} : Vec2{ShortSide, LongSide});
    const Rect wanted = Wanted();
    Fill(*area_, {wanted.x / size.x, wanted.y / size.y}, {wanted.Max().x / size.x, wanted.Max().y / size.y});

    const SceneObject* const bar = area_->Object().FindChild("TitleBar");
    const auto* const barArea = bar ? bar->Transform().AsRect() : nullptr;
    const float units = hasTitleBar_ && barArea ? barArea->Size().y : 0;
    const float barHeight = area_->Size().y > 0 ? units * wanted.height / area_->Size().y : 0;
    picture_->SetSizeDelta({0, -units});
    picture_->SetAnchoredPosition({0, -units / 2});
    if (!page_ || (placed_ == wanted && barHeight_ == barHeight)) return;
    placed_ = wanted;
    barHeight_ = barHeight;
    page_->Resize(std::max(int(wanted.width), 1), std::max(int(wanted.height - barHeight), 1), Zoom());
}

// The player

/// Of a place on the screen, from the upper left corner of the page.
std::pair<int, int> WebView::OnPage(Vec2 place) const {
    return {int(place.x - placed_.x), int(placed_.Max().y - barHeight_ - place.y)};
}

void WebView::TouchDown(const TouchEvent& event) {
    if (!page_ || hasNotice_ || finger_ >= 0) return;
    finger_ = event.pointer.id;
    isTouched_ = true;
    // On a phone the keyboard comes with the page; at a desk the keys only have to be heard.
    if (!std::exchange(hasKeyboard_, true)) Application::Current().Get<ScreenKeyboard>().Open();
    const auto [x, y] = OnPage(event.pointer.position);
    page_->Touch(WebPage::TouchPhase::Down, x, y);
}

void WebView::TakeTouches() {
    const auto& input = Application::Current().Get<Input>();
    const Pointer* const pointer = finger_ >= 0 ? input.Find(finger_) : nullptr;
    const auto tell = [&](WebPage::TouchPhase phase) {
        const auto [x, y] = OnPage(pointer->position);
        page_->Touch(phase, x, y);
    };
    if (pointer && pointer->phase == PointerPhase::Moved) tell(WebPage::TouchPhase::Move);
    if (pointer && pointer->phase == PointerPhase::Cancelled) tell(WebPage::TouchPhase::Cancel);
    if (pointer && pointer->phase == PointerPhase::Ended) tell(WebPage::TouchPhase::Up);
    if (!pointer || pointer->phase == PointerPhase::Ended || pointer->phase == PointerPhase::Cancelled) finger_ = -1;
    if (!input.Pointers().empty()) hasRefused_ = false;
    if (input.Wheel().y == 0) return;
    const TouchArea* const under = Application::Current().Get<TouchSystem>().FindUnder(input.MousePlace());
    const auto [x, y] = OnPage(input.MousePlace());
    if (under && &under->Object() == &area_->Object()) page_->Scroll(x, y, input.Wheel().y);
}

void WebView::TakeKeys() {
    const auto& input = Application::Current().Get<Input>();
    for (const Key key : {Key::Enter, Key::Backspace, Key::Delete, Key::Left, Key::Right, Key::Home, Key::End, Key::Tab,
                          Key::SelectAll, Key::Copy, Key::Cut})
        if (input.WentDown(key)) {
            isTouched_ = true;  // "Enter" follows a link
            page_->Press(key, input.IsShiftHeld());
        }
    if (input.WentDown(Key::Paste)) page_->Type(SystemPort::Current().Clipboard());
    if (!input.Typed().empty()) page_->Type(input.Typed());
}

/// A page may ask for ever: whoever refuses twice in a row wants to get out.
bool WebView::TakeBackKey() {
    const bool isAsking = isShown_ && IsAsking();
    if (isAsking) {
        question_->Refuse();
        hasRefused_ = !hasRefused_;
        if (hasRefused_) return true;
    }
    if (!isShown_ || !takesBackKey_) return false;
    if (isAsking || !page_ || !page_->GoBack()) AskToClose();
    return true;
}

void WebView::AskToClose() {
    const Ref<WebView> self(this);
    bool mayClose = true;
    for (const auto& listener : std::vector(closing_))
        if (listener.IsAlive() && !listener()) mayClose = false;
    if (self && mayClose) Hide();
}

void WebView::Frame() {
    if (WebEngine* const web = page_ ? WebEngine::FindLoaded() : nullptr) web->Update();
    if (page_ && isShown_) TakeTouches();
    if (page_ && isShown_ && hasKeyboard_ && !IsAsking()) TakeKeys();
    TellWhatHappened();
}

bool WebView::IsWaiting() const {
    if (isLoading_) return true;
    return page_ && isBlank_ && Application::Current().Clock().RealTime() >= blankSince_ + PatienceWhenBlank;
}

void WebView::LateFrame() {
    if (!isShown_) return;
    area_->Object().Get<ShapeRenderer>()->SetColor(isEmpty_ && background_.a > 0 ? emptyColor_ : background_);
    Switch("Spinner", hasSpinner_ && IsWaiting());
    Switch("TitleBar", hasTitleBar_);
    Switch("Notice", hasNotice_);
    Place();
}

}  // namespace engine
