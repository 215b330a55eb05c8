#include "client/features/community/help_desk/zendesk_menu.h"

#include <algorithm>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/features/lobby/doors.h"
#include "client/screens/views/named_screens.h"
#include "engine/culture/culture.h"

namespace KestrowLib::Model::Zendesk {
namespace {

constexpr const char* Menu = "ZendeskMenu";
constexpr const char* ContactFirst = "contactUs";

// Heights, in canvas units.
constexpr float HeaderHeight = 124, GreetingHeight = 156, SearchHeight = 104, ContactHeight = 130;
constexpr float LeastHeightOfGreeting = 1000;

std::string LanguageOf(const std::string& locale) { return locale.substr(0, locale.find('-')); }

/// The player's own language first, then the others in the order of the help desk; each once, by the name that the help
/// desk has for it: it may know "pt-br", but no "pt".
std::vector<std::string> ChooseLocales(const ZendeskLocales& supported) {
    std::vector<std::string> locales;
    for (const std::string& locale : supported.Locales)
        if (std::ranges::find(locales, LanguageOf(locale), LanguageOf) == locales.end()) locales.push_back(locale);
    const auto first = [&](const std::string& language) {
        const auto found = std::ranges::find(locales, language, LanguageOf);
        if (found == locales.end()) return false;
        std::rotate(locales.begin(), found, found + 1);
        return true;
    };
    if (!first(ILocales::Current().LocaleCode())) first(LanguageOf(supported.DefaultLocale));
    return locales;
}

// What the help desk answers, as lines

engine::Task<ZendeskEntries> Categories() {
    ZendeskEntries entries;
    const ZendeskCategoryList answer = co_await ZendeskApiRequests::GetAllCategories();
    for (const auto& category : answer.Categories)
        entries.push_back({ZendeskItemType::Category, category.Id, category.CategoryName});
    co_return entries;
}

engine::Task<ZendeskEntries> Sections(std::int64_t category) {
    ZendeskEntries entries;
    const ZendeskSectionList answer = co_await ZendeskApiRequests::GetAllSectionsFromCategory(category);
    for (const auto& section : answer.Sections)
        entries.push_back({ZendeskItemType::Section, section.Id, section.SectionName});
    co_return entries;
}

ZendeskEntries LinesOf(const std::vector<ZendeskArticleModel>& articles) {
    ZendeskEntries entries;
    for (const auto& article : articles)
        entries.push_back({ZendeskItemType::Article, article.Id, article.Title, article.Body});
    return entries;
}

engine::Task<ZendeskEntries> Articles(std::int64_t section) {
    const ZendeskArticleList answer = co_await ZendeskApiRequests::GetAllArticlesFromSection(section);
    co_return LinesOf(answer.Articles);
}

engine::Task<ZendeskEntries> Found(std::string text) {
    const ZendeskArticleList answer = co_await ZendeskApiRequests::SearchArticles(text);
    co_return LinesOf(answer.SearchResults);
}

}  // namespace

void ZendeskMenu::Describe(engine::ClassBuilder<ZendeskMenu>& type) {
    type.Base<BaseUIView>()
        .Field("backButton", &ZendeskMenu::backButton_)
        .Field("contactButton", &ZendeskMenu::contactButton_)
        .Field("retryButton", &ZendeskMenu::retryButton_)
        .Field("scrollContent", &ZendeskMenu::scrollContent_)
        .Field("article", &ZendeskMenu::article_)
        .Field("contactForm", &ZendeskMenu::contactForm_)
        .Field("navigationText", &ZendeskMenu::navigationText_)
        .Field("searchField", &ZendeskMenu::searchField_)
        .Field("greeting", &ZendeskMenu::greeting_)
        .Field("search", &ZendeskMenu::search_)
        .Field("noArticlesFoundText", &ZendeskMenu::noArticlesFoundText_)
        .Field("loadingObj", &ZendeskMenu::loadingObj_)
        .Field("localesDropdown", &ZendeskMenu::localesDropdown_);
}

void ZendeskMenu::ShowZendeskMenu(bool openContactUsFirst) {
    IPopups::Current().Open({.popup = Menu, .data = {{ContactFirst, openContactUsFirst}}, .unique = true});
}

engine::Task<> ZendeskMenu::Initialize(const Kestrow::SDK::Views::ViewParameters& parameters) {
    backButton_->OnClick.AddListener({*this, [this] { OnBackKey(); }});
    contactButton_->OnClick.AddListener<&ZendeskMenu::DisplayContactForm>(this);
    retryButton_->OnClick.AddListener(
        {*this, [this] { locales_.empty() ? void(InitLocales(false)) : DisplayAllCategories(); }});
    localesDropdown_->OnValueChanged.AddListener<&ZendeskMenu::OnLocaleChosen>(this);
    scrollContent_->OnButtonClick = [this](const ZendeskEntry& entry) { OnItemClicked(entry); };
    searchField_->SetPlaceholder(ILocales::Current().Get("Zendesk.SearchText"));
    searchField_->OnFocus({*this, [this](bool isFocused) {
                               if (!isFocused) SearchArticle();
                           }});
    const auto data = parameters.Get<engine::Table>(Kestrow::SDK::Views::NamedScreens::DATA_KEY);
    ShowPage();
    InitLocales(Extensions::MiscExt::GetBool(data, ContactFirst));
    return BaseUIView::Initialize(parameters);
}

// Languages

engine::Task<> ZendeskMenu::InitLocales(bool openContactUsFirst) {
    if (openContactUsFirst) DisplayContactForm();
    ShowLoading(true);
    try {
        const ZendeskLocales supported = co_await ZendeskApiRequests::GetSupportedLocales();
        locales_ = ChooseLocales(supported);
        std::vector<std::string> options;
        for (const std::string& locale : locales_)
            options.push_back(engine::Culture::Invariant().ToUpper(LanguageOf(locale)));
        localesDropdown_->SetOptions(options);
        if (!locales_.empty()) ZendeskApiRequests::LocaleToUse() = locales_.front();
        DisplayAllCategories();
    } catch (const std::exception& error) {
        KWLog::L(CommonLogCategories::Zendesk)(":Error with GetSupportedLocales: {0}", error.what());
        ShowLoading(false);  // the player has been told
    }
}

void ZendeskMenu::OnLocaleChosen(int index) {
    ZendeskApiRequests::LocaleToUse() = locales_[std::size_t(index)];
    pages_.clear();
    ShowPage();
    DisplayAllCategories();
}

// Pages

void ZendeskMenu::DisplayAllCategories() { Load(PageType::List, "", Categories()); }

void ZendeskMenu::OnItemClicked(const ZendeskEntry& entry) {
    if (entry.ItemType == ZendeskItemType::Category) Load(PageType::List, entry.Title, Sections(entry.Id));
    if (entry.ItemType == ZendeskItemType::Section) Load(PageType::List, entry.Title, Articles(entry.Id));
    if (entry.ItemType == ZendeskItemType::Article) Open({PageType::Article, entry.Title, {entry}});
}

void ZendeskMenu::DisplayContactForm() {
    contactForm_->Show();
    Open({PageType::ContactForm, ILocales::Current().Get("Zendesk.ContactUs"), {}});
}

void ZendeskMenu::SearchArticle() {
    const std::string& text = searchField_->Text();
    if (std::exchange(lastSearch_, text) == text) return;
    if (!text.empty()) {
        Load(PageType::Search, text, Found(text));
    } else if (!pages_.empty() && pages_.back().type == PageType::Search) {
        OnBackKey();
    }
}

engine::Task<> ZendeskMenu::Load(PageType type, std::string title, engine::Task<ZendeskEntries> answer) {
    const int load = ++loads_;
    const char* const failure = type == PageType::Search ? ":Error Searching articles: {0}"
                                : title.empty()          ? ":Error DisplayAllCategories: {0}"
                                                         : ":Error DisplaySectionsFromCategories: {0}";
    ShowLoading(true);
    try {
        ZendeskEntries entries = co_await answer;
        if (load != loads_) co_return;
        Page page{type, std::move(title), std::move(entries)};
        const bool isFirst = type == PageType::List && page.title.empty();
        if (isFirst && !pages_.empty()) {
            pages_.insert(pages_.begin(), std::move(page));  // the letter was wanted first
            ShowLoading(false);
        } else {
            Open(std::move(page));
        }
    } catch (const std::exception& error) {
        KWLog::L(CommonLogCategories::Zendesk)(failure, error.what());
        if (load != loads_) co_return;
        if (type == PageType::Search) lastSearch_.clear();  // the same words can be looked for again
        ShowLoading(false);                                 // the player has been told
    }
}

/// What is looked for next takes the place of what was found before.
void ZendeskMenu::Open(Page page) {
    if (!pages_.empty()) ++loads_;  // the topics are wanted in any case, behind a letter
    if (page.type == PageType::Search && !pages_.empty() && pages_.back().type == PageType::Search) pages_.pop_back();
    pages_.push_back(std::move(page));
    isLoading_ = false;
    ShowPage();
}

bool ZendeskMenu::OnBackKey() {
    ++loads_;
    const bool isLetter = !pages_.empty() && pages_.back().type == PageType::ContactForm;
    const bool staysHere = std::exchange(isLoading_, false) && !isLetter && !pages_.empty();
    if (pages_.size() < 2 && !staysHere) {
        Quit();
        return true;
    }
    if (!staysHere) pages_.pop_back();
    lastSearch_ = pages_.back().type == PageType::Search ? pages_.back().title : "";
    searchField_->SetText(lastSearch_);
    ShowPage();
    return true;
}

void ZendeskMenu::ShowPage() {
    const Page page = Extensions::MiscExt::GetLastOrDefault(pages_);
    const bool isList = page.type == PageType::List || page.type == PageType::Search;
    const bool isFirst = pages_.size() == 1 && isList;
    if (page.title.empty())
        navigationText_->SetLabelText("Zendesk.Help");
    else
        navigationText_->SetPlainText(page.title);
    search_->SetActive(isList && !pages_.empty());
    localesDropdown_->Object().SetActive(isFirst && locales_.size() > 1);
    scrollContent_->Object().SetActive(isList);
    Arrange();
    if (isList) scrollContent_->Show(page.entries);
    noArticlesFoundText_->SetActive(page.type == PageType::Search && page.entries.empty());
    article_->Object().SetActive(page.type == PageType::Article);
    if (page.type == PageType::Article) article_->Init(page.title, page.entries.front().Body);
    contactForm_->Object().SetActive(page.type == PageType::ContactForm);
    contactButton_->Object().SetActive(page.type != PageType::ContactForm);
    ShowLoading(isLoading_);
}

void ZendeskMenu::Frame() {
    const float height = dynamic_cast<const engine::RectTransform&>(Transform()).Size().y;
    if (std::exchange(height_, height) != height) Arrange();
}

/// The list begins below what is there; a screen that lies has no room for a greeting.
void ZendeskMenu::Arrange() {
    const bool isGreeted = pages_.size() == 1 && search_->IsActive() && height_ >= LeastHeightOfGreeting;
    greeting_->SetActive(isGreeted);
    const float top = HeaderHeight + (isGreeted ? GreetingHeight : 0);
    auto& search = search_->MakeTransform<engine::RectTransform>();
    search.SetAnchoredPosition({search.AnchoredPosition().x, -top - SearchHeight / 2});
    auto& list = scrollContent_->Object().MakeTransform<engine::RectTransform>();
    const float above = top + SearchHeight, below = ContactHeight;
    list.SetSizeDelta({list.SizeDelta().x, -above - below});
    list.SetAnchoredPosition({0, (below - above) / 2});
}

void ZendeskMenu::ShowLoading(bool isLoading) {
    isLoading_ = isLoading;
    loadingObj_->SetActive(isLoading && (pages_.empty() || pages_.back().type != PageType::ContactForm));
    retryButton_->Object().SetActive(!isLoading && pages_.empty());
}

// For others

void HelpDesk::Start() {
    Doors::Current().SetOpener("support", engine::Delegate<void()>::Free([] { ZendeskMenu::ShowZendeskMenu(true); }));
}

}  // namespace KestrowLib::Model::Zendesk
