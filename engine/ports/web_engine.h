#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace engine {

enum class Key;

/// A page of the web that is drawn into memory; WebView puts it onto the screen. It ends with its last owner.
class WebPage {
public:
    struct Request {
        std::string address;
        std::vector<std::pair<std::string, std::string>> headers = {};
        std::string form = {};  ///< "name=value&…", escaped: it is posted then
    };
    /// Rows from the top; the bytes of a pixel are blue, green, red and alpha, the colours multiplied by alpha.
    struct Picture {
        const std::uint8_t* pixels;
        int width, height;
        int rowBytes;
    };
    /// What the page asks the player: alert(), confirm(), prompt(), or a drop-down list.
    struct Choice {
        std::string label;
        bool isHeading = false;  ///< of those below
        bool isEnabled = true;
        bool isChosen = false;
    };
    struct Question {
        enum Kind { Alert, Confirm, Prompt, List } kind = Alert;
        std::string text;
        std::string answer;  ///< what a prompt proposes
        std::vector<Choice> choices;
    };
    struct Answer {
        bool isAccepted = false;
        std::string text;  ///< of a prompt
        int choice = -1;
    };
    using Reply = std::function<void(const Answer& answer)>;
    /// Called within WebEngine::Update, where no page may be opened or ended.
    struct Events {
        std::function<void(const Picture& picture)> painted;
        /// The page stands still until the reply is called, or gone; that mustn't happen within this call.
        std::function<void(const Question& question, Reply reply)> asked;
        /// The page, a part of it or an answer leads there: false keeps it from that. For all schemes.
        std::function<bool(const std::string& address, bool isTapped)> mayOpen;
        /// It is there, or won't come. The status is that of the answer; 403 for an address that it mustn't open, 415
        /// for a file that is no page, 503 when there was no answer.
        std::function<void(int status, const std::string& error)> finished;
    };
    enum class TouchPhase { Down, Move, Up, Cancel };

    virtual ~WebPage() = default;

    virtual void Load(const Request& request) = 0;
    virtual void Stop() = 0;
    /// Of the page that is there now, whatever is on its way.
    virtual std::string Address() const = 0;
    /// False when there is nothing to go back to.
    virtual bool GoBack() = 0;
    /// Answers with the script's value as JSON; nothing for a script that failed.
    virtual void Run(const std::string& script, std::function<void(const std::string* json)> done) = 0;

    virtual void Resize(int width, int height, float zoom) = 0;
    /// A page that nobody sees doesn't paint.
    virtual void SetSeen(bool seen) = 0;

    // What the player does. Places are pixels from the upper left corner.

    virtual void Touch(TouchPhase phase, int x, int y) = 0;
    virtual void Scroll(int x, int y, float steps) = 0;
    virtual void Press(Key key, bool withShift) = 0;
    virtual void Type(const std::string& text) = 0;
};

/// What shows pages of the web. It lies in a module of its own, which is only loaded for the first page: the game
/// starts no slower for it, and does without where the module is missing. See modules/web_pages.
class WebEngine {
public:
    /// None where there is no such module.
    static WebEngine* Find();
    /// The same, but loads nothing.
    static WebEngine* FindLoaded();
    /// Another one: of a phone, of a test. None brings back that of the module.
    static void SetCurrent(std::shared_ptr<WebEngine> engine);

    virtual ~WebEngine() = default;
    virtual std::unique_ptr<WebPage> Open(WebPage::Events events) = 0;
    /// In each frame, while there are pages.
    virtual void Update() = 0;
    /// Drops whatever pages have kept: cookies, storage of their own, copies of files.
    virtual void ForgetPlayer() = 0;
    /// Pages can reach nothing of the system, even one that finds a hole in the library.
    virtual bool IsSandboxed() const { return true; }
};

}  // namespace engine
