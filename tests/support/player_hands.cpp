#include "tests/support/player_hands.h"

#include <algorithm>

#include "engine/app/application.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/scene/rect_transform.h"
#include "engine/scene/scene_object.h"

namespace test_support {
namespace {

using engine::Vec2;

/// How much rather the player taps what leads to the wish, and what a way out is worth.
constexpr double Wanted = 40, WayOut = 0.3;

bool IsWayOut(const std::string& path) {
    static constexpr std::string_view Exits[] = {"Close", "Beside", "Leave", "Exit", "Back", "logout"};
    return std::ranges::any_of(Exits, [&](std::string_view exit) { return path.ends_with(exit); });
}

Vec2 PlaceOf(const engine::TouchArea& area, const engine::Camera& camera) {
    const auto* rectangle = dynamic_cast<const engine::RectTransform*>(&area.Transform());
    const Vec2 middle = rectangle ? rectangle->LocalRect().Center() : Vec2();
    return camera.WorldToScreen(area.Transform().TransformPoint(middle));
}

}  // namespace

double PlayerHands::WeightOf(const std::string& path) const {
    const bool isWanted =
        std::ranges::any_of(wish_.words, [&](const std::string& word) { return path.find(word) != std::string::npos; });
    const auto tapped = taps_.find(path);
    const double boredom = tapped == taps_.end() ? 1 : 1 + tapped->second * tapped->second;
    return (isWanted ? Wanted : IsWayOut(path) ? WayOut : 1) / boredom;
}

std::vector<PlayerHands::Offer> PlayerHands::Offers() const {
    auto& app = engine::Application::Current();
    const auto* const camera = engine::Camera::Main();
    if (!camera) return {};
    const auto& screen = app.Get<engine::Screen>();
    std::vector<Offer> offers;
    for (const engine::TouchArea* const area : app.Scenes().FindAll<engine::TouchArea>()) {
        const Vec2 place = PlaceOf(*area, *camera);
        const bool isOnScreen =
            place.x >= 0 && place.y >= 0 && place.x < float(screen.Width()) && place.y < float(screen.Height());
        if (!isOnScreen || app.Get<engine::TouchSystem>().FindUnder(place) != area) continue;
        const std::string path = area->Object().Path();
        offers.push_back({path, place, WeightOf(path)});
    }
    return offers;
}

bool PlayerHands::Sees(const std::string& words) const {
    return std::ranges::any_of(Offers(), [&](const Offer& offer) { return offer.path.find(words) != offer.path.npos; });
}

std::string PlayerHands::Choice() const {
    std::string paths;
    for (const Offer& offer : Offers()) paths += " " + offer.path;
    return paths;
}

std::string PlayerHands::Act() {
    auto& input = engine::Application::Current().Get<engine::Input>();
    if (random_.Below(5) == 0) input.Type("hello");  // for whatever box has the focus
    const std::vector<Offer> offers = Offers();
    if (offers.empty() || random_.Below(wish_.goesBackOneIn) == 0) {
        input.PressKey(engine::Key::Escape);
        return "back key";
    }
    double sum = 0;
    for (const Offer& offer : offers) sum += offer.weight;
    double chance = random_.Unit() * sum;
    const Offer* chosen = &offers.back();
    for (const Offer& offer : offers)
        if ((chance -= offer.weight) < 0) {
            chosen = &offer;
            break;
        }
    ++taps_[chosen->path];
    input.Press(0, chosen->place);
    const bool isDrag = random_.Below(12) == 0;
    const Vec2 end = chosen->place + (isDrag ? Vec2{0, random_.Between(-200.f, 200.f)} : Vec2());
    if (isDrag) input.Move(0, end);
    input.Release(0, end);
    return (isDrag ? "drag " : "tap ") + chosen->path;
}

}  // namespace test_support
