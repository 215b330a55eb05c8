// Pages of the web by WPE WebKit, drawn into memory. The program loads this when it shows its first page and sees
// nothing of the library but engine/ports/web_engine.h.

#include <wayland-server.h>
#include <wpe/unstable/fdo-shm.h>

#include <wpe/fdo.h>
#include <wpe/webkit.h>

#include <algorithm>
#include <chrono>
#include <cstring>

#include "engine/input/input.h"
#include "engine/ports/web_engine.h"

namespace {

using engine::Key;
using engine::WebPage;

constexpr int NoAnswer = 503, Forbidden = 403, NoPage = 415;

std::uint32_t Now() {
    using namespace std::chrono;
    return std::uint32_t(duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count());
}

std::string EscapeHtml(std::string_view text) {
    std::string escaped;
    for (const char c : text) {
        if (c == '&')
            escaped += "&amp;";
        else if (c == '"')
            escaped += "&quot;";
        else if (c == '<')
            escaped += "&lt;";
        else
            escaped += c;
    }
    return escaped;
}

/// "a+b%21" is "a b!".
std::string UnescapeForm(std::string_view text) {
    std::string plain(text);
    std::replace(plain.begin(), plain.end(), '+', ' ');
    char* const bytes = g_uri_unescape_string(plain.c_str(), nullptr);
    if (bytes) plain = bytes;
    g_free(bytes);
    return plain;
}

/// There is no call that posts something, so a page does it that sends itself off.
std::string MakeForm(const WebPage::Request& request) {
    std::string page =
        "<!DOCTYPE html><meta charset=utf-8><form method=post action=\"" + EscapeHtml(request.address) + "\">";
    for (std::string_view rest = request.form; !rest.empty();) {
        const std::string_view field = rest.substr(0, rest.find('&'));
        rest.remove_prefix(std::min(field.size() + 1, rest.size()));
        const std::size_t equals = std::min(field.find('='), field.size());
        page += "<textarea hidden name=\"" + EscapeHtml(UnescapeForm(field.substr(0, equals))) + "\">\n" +
                EscapeHtml(UnescapeForm(field.substr(std::min(equals + 1, field.size())))) + "</textarea>";
    }
    // A field called "submit" would hide the form's own operation.
    return page + "</form><script>HTMLFormElement.prototype.submit.call(document.forms[0])</script>";
}

std::uint32_t SymbolOf(Key key) {
    switch (key) {
        case Key::Enter:
            return 0xff0d;
        case Key::Backspace:
            return 0xff08;
        case Key::Delete:
            return 0xffff;
        case Key::Left:
            return 0xff51;
        case Key::Right:
            return 0xff53;
        case Key::Home:
            return 0xff50;
        case Key::End:
            return 0xff57;
        case Key::Tab:
            return 0xff09;
        case Key::SelectAll:
            return 'a';
        case Key::Copy:
            return 'c';
        case Key::Cut:
            return 'x';
        default:
            return 0;
    }
}

class Page final : public WebPage {
    /// What the page engine paints on. It may live longer than the page.
    struct Canvas {
        Page* page;
        wpe_view_backend_exportable_fdo* exportable = nullptr;
    };

public:
    Page(std::vector<Page*>& all, WebKitWebContext* context, Events events) : all_(all), events_(std::move(events)) {
        all_.push_back(this);
        static const wpe_view_backend_exportable_fdo_client client = [] {
            wpe_view_backend_exportable_fdo_client made{};
            made.export_shm_buffer = [](void* data, wpe_fdo_shm_exported_buffer* buffer) {
                const auto* canvas = static_cast<const Canvas*>(data);
                if (canvas->page) return canvas->page->Paint(buffer);
                wpe_view_backend_exportable_fdo_dispatch_release_shm_exported_buffer(canvas->exportable, buffer);
            };
            return made;
        }();
        canvas_ = new Canvas{this};
        exportable_ = canvas_->exportable = wpe_view_backend_exportable_fdo_create(&client, canvas_, 1, 1);
        WebKitWebViewBackend* const backend = webkit_web_view_backend_new(
            Backend(),
            [](gpointer data) {
                const std::unique_ptr<Canvas> canvas(static_cast<Canvas*>(data));
                wpe_view_backend_exportable_fdo_destroy(canvas->exportable);
            },
            canvas_);
        view_ =
            WEBKIT_WEB_VIEW(g_object_new(WEBKIT_TYPE_WEB_VIEW, "backend", backend, "web-context", context, nullptr));
        WebKitColor clear{0, 0, 0, 0};
        webkit_web_view_set_background_color(view_, &clear);
        wpe_view_backend_add_activity_state(Backend(),
                                            wpe_view_activity_state_focused | wpe_view_activity_state_in_window);
        g_signal_connect(view_, "decide-policy", G_CALLBACK(&Page::OnDecide), this);
        g_signal_connect(view_, "create", G_CALLBACK(&Page::OnNewWindow), this);
        g_signal_connect(view_, "load-changed", G_CALLBACK(&Page::OnLoadChanged), this);
        g_signal_connect(view_, "load-failed", G_CALLBACK(&Page::OnLoadFailed), this);
        g_signal_connect(view_, "web-process-terminated", G_CALLBACK(&Page::OnEnded), this);
        g_signal_connect(view_, "script-dialog", G_CALLBACK(&Page::OnDialog), this);
        g_signal_connect(view_, "show-option-menu", G_CALLBACK(&Page::OnList), this);
    }
    ~Page() override {
        std::erase(all_, this);
        g_signal_handlers_disconnect_by_data(view_, this);
        webkit_web_view_terminate_web_process(view_);  // its scripts may never end
        canvas_->page = nullptr;
        g_object_unref(view_);  // takes the canvas along, perhaps later: a script that still runs holds the view
    }

    /// The picture that it got has been shown: it may paint the next one.
    void ShowNext() {
        if (std::exchange(isPainted_, false)) wpe_view_backend_exportable_fdo_dispatch_frame_complete(exportable_);
    }

    void Load(const Request& request) override {
        hasArrived_ = isOver_ = false;
        error_.clear();
        isPosting_ = !request.form.empty();
        if (isPosting_) return webkit_web_view_load_html(view_, MakeForm(request).c_str(), request.address.c_str());
        WebKitURIRequest* const sent = webkit_uri_request_new(request.address.c_str());
        if (SoupMessageHeaders* const headers = webkit_uri_request_get_http_headers(sent))
            for (const auto& [name, value] : request.headers)
                soup_message_headers_replace(headers, name.c_str(), value.c_str());
        webkit_web_view_load_request(view_, sent);
        g_object_unref(sent);
    }
    void Stop() override { webkit_web_view_stop_loading(view_); }
    std::string Address() const override { return address_; }
    bool GoBack() override {
        if (!webkit_web_view_can_go_back(view_)) return false;
        webkit_web_view_go_back(view_);
        return true;
    }

    void Run(const std::string& script, std::function<void(const std::string*)> done) override {
        using Done = std::function<void(const std::string*)>;
        webkit_web_view_run_javascript(
            view_, script.c_str(), nullptr,
            [](GObject* view, GAsyncResult* answer, gpointer data) {
                const std::unique_ptr<Done> done(static_cast<Done*>(data));
                WebKitJavascriptResult* const result =
                    webkit_web_view_run_javascript_finish(WEBKIT_WEB_VIEW(view), answer, nullptr);
                if (!result) return (*done)(nullptr);
                char* const json = jsc_value_to_json(webkit_javascript_result_get_js_value(result), 0);
                const std::string text = json ? json : "null";
                g_free(json);
                webkit_javascript_result_unref(result);
                (*done)(&text);
            },
            new Done(std::move(done)));
    }

    void Resize(int width, int height, float zoom) override {
        wpe_view_backend_dispatch_set_size(Backend(), std::uint32_t(width), std::uint32_t(height));
        webkit_web_view_set_zoom_level(view_, double(zoom));
    }
    void SetSeen(bool seen) override {
        (seen ? wpe_view_backend_add_activity_state : wpe_view_backend_remove_activity_state)(
            Backend(), wpe_view_activity_state_visible);
    }

    void Touch(TouchPhase phase, int x, int y) override {
        const wpe_input_touch_event_type type = phase == TouchPhase::Down   ? wpe_input_touch_event_type_down
                                                : phase == TouchPhase::Move ? wpe_input_touch_event_type_motion
                                                                            : wpe_input_touch_event_type_up;
        wpe_input_touch_event_raw point{type, Now(), 0, x, y};
        wpe_input_touch_event event{&point, 1, type, 0, Now(), 0};
        wpe_view_backend_dispatch_touch_event(Backend(), &event);
    }
    void Scroll(int x, int y, float steps) override {
        constexpr float PixelsAStep = 60;
        wpe_input_axis_2d_event event{};
        event.base.type = static_cast<wpe_input_axis_event_type>(wpe_input_axis_event_type_mask_2d |
                                                                 wpe_input_axis_event_type_motion_smooth);
        event.base.time = Now();
        event.base.x = x;
        event.base.y = y;
        event.y_axis = double(steps * PixelsAStep);
        wpe_view_backend_dispatch_axis_event(Backend(), &event.base);
    }
    void Press(Key key, bool withShift) override {
        const bool isShortcut = key == Key::SelectAll || key == Key::Copy || key == Key::Cut;
        if (const std::uint32_t symbol = SymbolOf(key))
            Strike(symbol, (withShift ? wpe_input_keyboard_modifier_shift : 0) |
                               (isShortcut ? wpe_input_keyboard_modifier_control : 0));
    }
    void Type(const std::string& text) override {
        constexpr std::uint32_t OfUnicode = 0x0100'0000;
        for (const char* at = text.c_str(); *at; at = g_utf8_next_char(at)) {
            const gunichar letter = g_utf8_get_char_validated(at, -1);
            if (letter >= gunichar(-2)) return;
            Strike(letter < 0x100 ? letter : OfUnicode | letter, 0);
        }
    }

private:
    wpe_view_backend* Backend() const { return wpe_view_backend_exportable_fdo_get_view_backend(exportable_); }

    void Strike(std::uint32_t symbol, std::uint32_t modifiers) {
        wpe_input_keyboard_event event{Now(), symbol, 0, true, modifiers};
        wpe_view_backend_dispatch_keyboard_event(Backend(), &event);
        event.pressed = false;
        wpe_view_backend_dispatch_keyboard_event(Backend(), &event);
    }

    void Paint(wpe_fdo_shm_exported_buffer* buffer) {
        wl_shm_buffer* const picture = wpe_fdo_shm_exported_buffer_get_shm_buffer(buffer);
        wl_shm_buffer_begin_access(picture);
        events_.painted({static_cast<const std::uint8_t*>(wl_shm_buffer_get_data(picture)),
                         wl_shm_buffer_get_width(picture), wl_shm_buffer_get_height(picture),
                         wl_shm_buffer_get_stride(picture)});
        wl_shm_buffer_end_access(picture);
        wpe_view_backend_exportable_fdo_dispatch_release_shm_exported_buffer(exportable_, buffer);
        isPainted_ = true;
    }

    /// The rest would become a download.
    static bool IsPage(WebKitResponsePolicyDecision* decision) {
        if (!webkit_response_policy_decision_is_mime_type_supported(decision)) return false;
        WebKitURIResponse* const response = webkit_response_policy_decision_get_response(decision);
        SoupMessageHeaders* const headers = webkit_uri_response_get_http_headers(response);
        char* place = nullptr;
        if (!headers || !soup_message_headers_get_content_disposition(headers, &place, nullptr)) return true;
        const bool isFile = place && g_ascii_strcasecmp(place, "attachment") == 0;
        g_free(place);
        return !isFile;
    }

    /// Not of a frame, which may belong to the page before.
    static bool IsOfWholePage(WebKitResponsePolicyDecision* decision, WebKitWebView* view) {
        const char* const asked = webkit_uri_request_get_uri(webkit_response_policy_decision_get_request(decision));
        return g_strcmp0(asked, webkit_web_view_get_uri(view)) == 0;
    }

    static gboolean OnDecide(WebKitWebView* view, WebKitPolicyDecision* decision, WebKitPolicyDecisionType type,
                             Page* page) {
        if (type == WEBKIT_POLICY_DECISION_TYPE_RESPONSE) {
            if (IsPage(WEBKIT_RESPONSE_POLICY_DECISION(decision))) return FALSE;
            if (!page->hasArrived_ && IsOfWholePage(WEBKIT_RESPONSE_POLICY_DECISION(decision), view))
                page->Finish(NoPage, "this is no page");
            webkit_policy_decision_ignore(decision);
            return TRUE;
        }
        WebKitNavigationAction* const action =
            webkit_navigation_policy_decision_get_navigation_action(WEBKIT_NAVIGATION_POLICY_DECISION(decision));
        WebKitURIRequest* const request = webkit_navigation_action_get_request(action);
        const std::string address = webkit_uri_request_get_uri(request);
        // Scripts can click, too.
        const bool isTapped =
            webkit_navigation_action_is_user_gesture(action) &&
            (webkit_navigation_action_get_navigation_type(action) == WEBKIT_NAVIGATION_TYPE_LINK_CLICKED ||
             type == WEBKIT_POLICY_DECISION_TYPE_NEW_WINDOW_ACTION);
        const bool mayOpen = page->events_.mayOpen(address, isTapped);
        if (!mayOpen && !page->hasArrived_ && address.starts_with("http"))
            page->Finish(Forbidden, "it leads to a place that isn't shown");
        // There are no other windows: what wants one takes the place of the page.
        if (mayOpen && type == WEBKIT_POLICY_DECISION_TYPE_NEW_WINDOW_ACTION)
            webkit_web_view_load_request(view, request);
        if (mayOpen && type == WEBKIT_POLICY_DECISION_TYPE_NAVIGATION_ACTION)
            webkit_policy_decision_use(decision);
        else
            webkit_policy_decision_ignore(decision);
        return TRUE;
    }

    /// Of a script, after a touch. Links that want one are asked about above. One that a script would fill by itself
    /// doesn't take the place of the page.
    static WebKitWebView* OnNewWindow(WebKitWebView* view, WebKitNavigationAction* action, Page* page) {
        WebKitURIRequest* const request = webkit_navigation_action_get_request(action);
        const std::string address = webkit_uri_request_get_uri(request);
        const bool leadsSomewhere =
            !address.empty() && !address.starts_with("about:") && !address.starts_with("javascript:");
        if (leadsSomewhere && page->events_.mayOpen(address, webkit_navigation_action_is_user_gesture(action)))
            webkit_web_view_load_request(view, request);
        return nullptr;
    }

    static void OnLoadChanged(WebKitWebView* view, WebKitLoadEvent event, Page* page) {
        if (event == WEBKIT_LOAD_STARTED) {
            page->isOver_ = false;
            page->error_.clear();
        }
        WebKitWebResource* const resource = webkit_web_view_get_main_resource(view);
        WebKitURIResponse* const response = resource ? webkit_web_resource_get_response(resource) : nullptr;
        const int status = response ? int(webkit_uri_response_get_status_code(response)) : 0;
        // The page that posts a form has no answer of its own, and nobody has asked for it.
        if (page->isPosting_ && status == 0 && page->error_.empty()) return;
        if (event == WEBKIT_LOAD_COMMITTED) {
            const char* const address = webkit_web_view_get_uri(view);
            page->address_ = address ? address : "";
            page->hasArrived_ = true;
            page->isPosting_ = false;
        }
        if (event != WEBKIT_LOAD_FINISHED) return;
        status > 0 && page->error_.empty() ? page->Finish(status, "") : page->Finish(NoAnswer, page->error_);
    }

    /// "Finished" follows this one, too.
    static gboolean OnLoadFailed(WebKitWebView*, WebKitLoadEvent, const char*, GError* error, Page* page) {
        const bool isReplaced =
            g_error_matches(error, WEBKIT_NETWORK_ERROR, WEBKIT_NETWORK_ERROR_CANCELLED) ||
            g_error_matches(error, WEBKIT_POLICY_ERROR, WEBKIT_POLICY_ERROR_FRAME_LOAD_INTERRUPTED_BY_POLICY_CHANGE);
        if (isReplaced)
            page->isOver_ = true;
        else
            page->error_ = error->message;
        return TRUE;
    }

    static void OnEnded(WebKitWebView*, WebKitWebProcessTerminationReason, Page* page) {
        page->isOver_ = false;
        page->Finish(NoAnswer, "the page has crashed");
    }

    static gboolean OnDialog(WebKitWebView*, WebKitScriptDialog* dialog, Page* page) {
        const WebKitScriptDialogType type = webkit_script_dialog_get_dialog_type(dialog);
        if (type == WEBKIT_SCRIPT_DIALOG_BEFORE_UNLOAD_CONFIRM) {  // whoever leaves needn't say why
            webkit_script_dialog_confirm_set_confirmed(dialog, TRUE);
            return TRUE;
        }
        Question question;
        question.text = webkit_script_dialog_get_message(dialog);
        if (type == WEBKIT_SCRIPT_DIALOG_CONFIRM) question.kind = Question::Confirm;
        if (type == WEBKIT_SCRIPT_DIALOG_PROMPT) {
            question.kind = Question::Prompt;
            if (const char* const proposed = webkit_script_dialog_prompt_get_default_text(dialog))
                question.answer = proposed;
        }
        // Closed with its last owner, so that the page goes on whatever becomes of the question.
        const std::shared_ptr<WebKitScriptDialog> open(webkit_script_dialog_ref(dialog), [](WebKitScriptDialog* held) {
            webkit_script_dialog_close(held);
            webkit_script_dialog_unref(held);
        });
        page->events_.asked(question, [open, kind = question.kind](const Answer& answer) {
            if (kind == Question::Confirm) webkit_script_dialog_confirm_set_confirmed(open.get(), answer.isAccepted);
            if (kind == Question::Prompt && answer.isAccepted)
                webkit_script_dialog_prompt_set_text(open.get(), answer.text.c_str());
        });
        return TRUE;
    }

    static gboolean OnList(WebKitWebView*, WebKitOptionMenu* menu, WebKitRectangle*, Page* page) {
        Question question{.kind = Question::List};
        for (guint i = 0; i < webkit_option_menu_get_n_items(menu); ++i) {
            WebKitOptionMenuItem* const item = webkit_option_menu_get_item(menu, i);
            const char* const label = webkit_option_menu_item_get_label(item);
            question.choices.push_back({label ? label : "", bool(webkit_option_menu_item_is_group_label(item)),
                                        bool(webkit_option_menu_item_is_enabled(item)),
                                        bool(webkit_option_menu_item_is_selected(item))});
        }
        const std::shared_ptr<WebKitOptionMenu> open(WEBKIT_OPTION_MENU(g_object_ref(menu)),
                                                     [](WebKitOptionMenu* held) {
                                                         webkit_option_menu_close(held);
                                                         g_object_unref(held);
                                                     });
        page->events_.asked(question, [open](const Answer& answer) {
            if (answer.choice >= 0) webkit_option_menu_activate_item(open.get(), guint(answer.choice));
        });
        return TRUE;
    }

    /// Once for each load.
    void Finish(int status, const std::string& error) {
        if (!std::exchange(isOver_, true)) events_.finished(status, error);
    }

    std::vector<Page*>& all_;
    Events events_;
    Canvas* canvas_ = nullptr;
    wpe_view_backend_exportable_fdo* exportable_ = nullptr;
    WebKitWebView* view_ = nullptr;
    std::string address_, error_;
    bool isPainted_ = false;
    bool isPosting_ = false;
    bool hasArrived_ = false;  ///< since the last Load
    bool isOver_ = false;
};

/// WebKit ends the whole program when it can't make the one that it was asked for, as within some containers. Within
/// Docker it makes none.
bool CanMakeSandbox() {
    if (g_file_test("/.dockerenv", G_FILE_TEST_EXISTS)) return false;
    const char* const tries[][12] = {
        {"bwrap", "--ro-bind", "/", "/", "--proc", "/proc", "--dev", "/dev", "--unshare-pid", "--unshare-ipc", "true"},
        {"xdg-dbus-proxy", "--version"}};
    return std::all_of(std::begin(tries), std::end(tries), [](const auto& command) {
        int status = 1;
        const auto flags = GSpawnFlags(G_SPAWN_SEARCH_PATH | G_SPAWN_STDOUT_TO_DEV_NULL | G_SPAWN_STDERR_TO_DEV_NULL);
        return g_spawn_sync(nullptr, const_cast<char**>(command), nullptr, flags, nullptr, nullptr, nullptr, nullptr,
                            &status, nullptr) &&
               status == 0;
    });
}

class WpeEngine final : public engine::WebEngine {
public:
    static WpeEngine* Start() {
        // It would look for a backend with the name "default" otherwise.
        if (!wpe_loader_init("libWPEBackend-fdo-1.0.so.1") || !wpe_fdo_initialize_shm()) return nullptr;
        return new WpeEngine;
    }

    std::unique_ptr<WebPage> Open(WebPage::Events events) override {
        return std::make_unique<Page>(pages_, context_, std::move(events));
    }
    void Update() override {
        for (Page* const page : pages_) page->ShowNext();
        constexpr int MostSteps = 100;  // a page that never rests must not hold the frame
        for (int step = 0; step < MostSteps && g_main_context_iteration(nullptr, FALSE); ++step) {
        }
    }
    bool IsSandboxed() const override { return isSandboxed_; }
    void ForgetPlayer() override {
        webkit_website_data_manager_clear(webkit_web_context_get_website_data_manager(context_),
                                          WEBKIT_WEBSITE_DATA_ALL, 0, nullptr, nullptr, nullptr);
    }

private:
    /// Nothing that pages store outlives the program.
    WpeEngine() {
        WebKitWebsiteDataManager* const data = webkit_website_data_manager_new_ephemeral();
        context_ = webkit_web_context_new_with_website_data_manager(data);
        g_object_unref(data);
        g_signal_connect(context_, "download-started", G_CALLBACK(&WpeEngine::OnDownload), nullptr);
        isSandboxed_ = CanMakeSandbox();
        webkit_web_context_set_sandbox_enabled(context_, isSandboxed_);
    }

    /// A page would write into the player's own folders otherwise, without a question.
    static void OnDownload(WebKitWebContext*, WebKitDownload* download, gpointer) { webkit_download_cancel(download); }

    WebKitWebContext* context_;
    bool isSandboxed_;
    std::vector<Page*> pages_;
};

}  // namespace

extern "C" __attribute__((visibility("default"))) engine::WebEngine* MakeWebEngine() { return WpeEngine::Start(); }
