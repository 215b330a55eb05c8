#pragma once

#include <deque>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/input/touch.h"
#include "engine/math/color.h"
#include "engine/ports/web_engine.h"
#include "engine/scene/rect_transform.h"

namespace engine {

class Texture;
class WebQuestion;

/// Which pages the program shows: `Application::Current().Get<WebRules>()`. None at first.
struct WebRules {
    std::function<bool(const std::string& address)> mayShow;
    /// Gets links that lead out of the program. Without it they go to the system's browser.
    std::function<void(const std::string& address)> openOutside;
};

/// A page of the web on a canvas of its own, in front of what is drawn before that:
///   view.SetFullScreen(true);
///   view.OnFinished({*this, [this](int status, const std::string&) { if (status < 400) view_->Show(); }});
///   view.Load({.address = "https://…"});
/// It is hidden at first. The page sends messages by going to an address with the scheme "app"; they come one by one,
/// each in a frame.
///
/// Its object has a child "Area", and that may have a "Spinner", a "TitleBar" with the button "Leave", a "Question"
/// with a WebQuestion, without which whatever the page asks is refused, and a "Notice" with the buttons "Open" and
/// "Close", which stands where the device can't show pages. The area's own colour is seen while there is nothing of the
/// page.
class WebView : public Component, public ITouchHandler {
public:
    static constexpr const char* MessageScheme = "app:";
    /// After so many seconds a page won't come any more; its status is 504.
    static constexpr double Patience = 30;

    static void Describe(ClassBuilder<WebView>& type);

    void Load(const WebPage::Request& request);
    void Stop();
    /// Of the page that is there now, wherever it has led; empty before the first one.
    std::string Address() const { return page_ ? page_->Address() : std::string(); }
    /// The script's value as JSON, or what is wrong with it. Dropped together with this view.
    void Run(const std::string& script, Delegate<void(bool success, const std::string& json)> done);
    /// Of all pages, those to come as well: what they have kept belongs to somebody who has gone.
    static void ForgetPlayer();
    /// By the program's WebRules.
    static bool MayShow(const std::string& address);
    static void OpenOutside(const std::string& address);

    void Show() { SetShown(true); }
    void Hide() { SetShown(false); }
    bool IsShown() const { return isShown_; }

    // Where it lies.

    /// In pixels, from the lower left corner of the screen.
    void SetArea(const Rect& pixels) { wanted_ = pixels; }
    const Rect& Area() const { return wanted_; }
    /// Whatever its area is.
    void SetFullScreen(bool fullScreen) { isFullScreen_ = fullScreen; }
    bool IsFullScreen() const { return isFullScreen_; }
    /// Stays where that is.
    void Follow(RectTransform* rectangle) { followed_ = rectangle; }
    void SetSorting(const std::string& layer, std::int32_t order);

    // How it looks and what it does.

    /// Behind the page; clear: the game shows through, also before the page is there.
    void SetBackground(const Color& color) { background_ = color; }
    /// Turns while the page loads, and as long as what has loaded shows nothing: it may still wait for its own parts.
    void SetSpinner(bool whileLoading) { hasSpinner_ = whileLoading; }
    /// With the button "Leave".
    void SetTitleBar(bool shown) { hasTitleBar_ = shown; }
    /// The back key leads to the page before, and in the end closes the view.
    void SetBackKey(bool enabled) { takesBackKey_ = enabled; }
    void SetLinksOutside(bool outside) { opensLinksOutside_ = outside; }

    // Whoever wants to know.

    using OnEnd = Delegate<void(int status, const std::string& error)>;
    void OnFinished(OnEnd listener) { finished_.push_back(std::move(listener)); }
    void OnMessage(Delegate<void(const std::string& address)> listener) { heard_.push_back(std::move(listener)); }
    /// The player wants it to close. It is hidden when nobody answers false.
    void OnClose(Delegate<bool()> listener) { closing_.push_back(std::move(listener)); }

    void TouchDown(const TouchEvent& event) override;

protected:
    void Created() override;
    void Destroyed() override;
    void EnabledChanged(bool enabled) override;
    void Frame() override;
    void LateFrame() override;

private:
    struct Ended {
        int status;
        std::string error;
    };

    bool MayOpen(const std::string& address, bool isTapped);
    void Paint(const WebPage::Picture& picture);
    void End(int status, const std::string& error);
    void Ask(const WebPage::Question& question, WebPage::Reply reply);
    bool IsAsking() const;
    void TellWhatHappened();
    void TakeTouches();
    std::pair<int, int> OnPage(Vec2 place) const;
    void TakeKeys();
    bool TakeBackKey();
    void AskToClose();
    void SetShown(bool shown);
    /// Where it has to lie now, in pixels.
    Rect Wanted() const;
    void Place();
    bool IsWaiting() const;
    void Bind(const char* button, Delegate<void()> onTap);
    void Switch(const char* part, bool on);

    std::unique_ptr<WebPage> page_;
    std::string address_;  ///< where it was last sent to
    Rect wanted_, placed_;
    float barHeight_ = 0;  ///< in pixels
    Ref<RectTransform> followed_, area_, picture_;
    Ref<WebQuestion> question_;
    std::vector<WebPage::Reply> refused_;  ///< questions that nobody sees
    std::shared_ptr<Texture> texture_;
    std::vector<std::uint32_t> pixels_;
    std::vector<Ended> ended_;
    std::deque<std::string> messages_;
    std::vector<OnEnd> finished_;
    std::vector<Delegate<void(const std::string&)>> heard_;
    std::vector<Delegate<bool()>> closing_;
    int finger_ = -1;
    bool isTouched_ = false;   ///< since a page last led out of the program
    bool hasRefused_ = false;  ///< to answer to the page, with the back key, and hasn't touched the screen since
    int strays_ = 0;           ///< places that the page wanted to lead to in vain
    double patienceEnds_ = 0;
    Color emptyColor_, background_ = Color::White();
    bool isLoading_ = false;
    bool isEmpty_ = true;  ///< nothing of a page has been seen yet
    bool isBlank_ = true;  ///< nothing of it is seen now
    double blankSince_ = 0;
    bool isShown_ = false;
    bool isFullScreen_ = false;
    bool hasSpinner_ = true;
    bool hasTitleBar_ = false;
    bool hasNotice_ = false;
    bool isFlooded_ = false;  ///< with messages
    bool takesBackKey_ = true;
    bool opensLinksOutside_ = false;
    bool hasKeyboard_ = false;
};

}  // namespace engine
