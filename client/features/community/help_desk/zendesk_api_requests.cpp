#include "client/features/community/help_desk/zendesk_api_requests.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/util/text/uri_utils.h"
#include "client/servers/net/http/http_client.h"
#include "client/servers/net/rest/backend.h"
#include "client/servers/settings/project_settings.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "client/shell/neighbours/i_toasts.h"
#include "engine/culture/culture.h"

namespace KestrowLib::Model::Zendesk {
namespace {

constexpr int TimeOut = 60;
constexpr const char* English = "en-us";

[[noreturn]] void Fail(const std::string& error) {
    const ILocales& locales = ILocales::Current();
    KWLog::W(CommonLogCategories::Zendesk)(":Error getting zendesk articles: {0}", error);
    IToasts::Current().FireErrorToast(locales.Get("Zendesk.Help"), locales.Get("Zendesk.GenericError", {error}));
    throw engine::EngineException(error);
}

template <class Answer>
engine::Task<Answer> GenericGet(std::string url) {
    const engine::Table headers{{"Content-Type", "application/json"}};
    const WebResponse response = co_await HTTPClient::GetAsync(url, {}, TimeOut, headers);
    if (response.HasError()) Fail(response.Error());
    if (!response.GetResultHash()) Fail("no JSON");
    co_return Answer::CreateOrEmpty(*response.GetResultHash());
}

}  // namespace

void ZendeskArticleModel::UpdateObject(const ServerObject& source) {
    Id = source.GetLong("id", -1);
    Title = source.GetString("title");
    Body = source.GetString("body");
}

void ZendeskArticleList::UpdateObject(const ServerObject& source) {
    NumberOfArticles = source.GetInt("count", 0);
    source.Read("articles", Articles);
    source.Read("results", SearchResults);
}

void ZendeskCategory::UpdateObject(const ServerObject& source) {
    Id = source.GetLong("id", -1);
    CategoryName = source.GetString("name");
    Description = source.GetString("description");
}

void ZendeskSection::UpdateObject(const ServerObject& source) {
    Id = source.GetLong("id", -1);
    CategoryId = source.GetLong("category_id", -1);
    SectionName = source.GetString("name");
    Description = source.GetString("description");
}

void ZendeskLocales::UpdateObject(const ServerObject& source) {
    DefaultLocale = source.GetString("default_locale");
    Locales = source.GetStringArray("locales");
}

void ZendeskTicket::UpdateObject(const ServerObject& source) {
    Id = source.GetInt("id", -1);
    Subject = source.GetString("subject");
    Description = source.GetString("description");
}

std::string& ZendeskApiRequests::LocaleToUse() {
    static std::string locale = ILocales::Current().LocaleCode();
    return locale;
}

std::string ZendeskApiRequests::GetZendeskAPIUrl(ApiEndpoint endpoint, const std::string& argument) {
    std::string& locale = LocaleToUse();
    if (Extensions::MiscExt::ContainsIgnoreCase(locale, "en")) locale = English;
    const std::string base = Settings::DefaultGameServerSettings::Current().Configuration.ZendeskUrl;
    const std::string language = engine::Culture::Invariant().ToLower(locale);
    const std::string environment = ProjectSettings::GetEnvironmentLabel();
    const std::string ofLanguage = base + "/" + language;
    const std::string value = Kestrow::SDK::UriExtensions::UriUtils::EscapeDataString(argument);
    switch (endpoint) {
        case ApiEndpoint::Articles:
            return ofLanguage + "/articles.json?label_names=" + value;
        case ApiEndpoint::Sections:
            return ofLanguage + "/sections";
        case ApiEndpoint::Categories:
            return ofLanguage + "/categories";
        case ApiEndpoint::AllSectionsFromCategory:
            return ofLanguage + "/categories/" + value + "/sections";
        case ApiEndpoint::AllArticlesFromSection:
            return ofLanguage + "/sections/" + value + "/articles.json?label_names=" + environment;
        case ApiEndpoint::Search:
            return base + "/articles/search.json?locale=" + language + "&query=" + value +
                   "&label_names=" + environment;
        case ApiEndpoint::Locales:
            return base + "/locales";
    }
    return {};
}

engine::Task<ZendeskCategoryList> ZendeskApiRequests::GetAllCategories() {
    return GenericGet<ZendeskCategoryList>(GetZendeskAPIUrl(ApiEndpoint::Categories));
}

engine::Task<ZendeskSectionList> ZendeskApiRequests::GetAllSectionsFromCategory(std::int64_t category) {
    return GenericGet<ZendeskSectionList>(
        GetZendeskAPIUrl(ApiEndpoint::AllSectionsFromCategory, std::to_string(category)));
}

engine::Task<ZendeskArticleList> ZendeskApiRequests::GetAllArticlesFromSection(std::int64_t section) {
    return GenericGet<ZendeskArticleList>(
        GetZendeskAPIUrl(ApiEndpoint::AllArticlesFromSection, std::to_string(section)));
}

engine::Task<ZendeskArticleList> ZendeskApiRequests::SearchArticles(std::string query) {
    return GenericGet<ZendeskArticleList>(GetZendeskAPIUrl(ApiEndpoint::Search, query));
}

engine::Task<ZendeskLocales> ZendeskApiRequests::GetSupportedLocales() {
    return GenericGet<ZendeskLocales>(GetZendeskAPIUrl(ApiEndpoint::Locales));
}

/// In the body: a letter is longer than an address may be, and addresses end up in logs.
engine::Task<ZendeskTicket> ZendeskApiRequests::PostContactForm(engine::Table ticket) {
    const std::string game = ProjectSettings::GetGameName(), environment = ProjectSettings::GetEnvironmentLabel();
    std::string problem;
    try {
        const std::string path = RESTClient::MakePath("/zendesk/{0}/{1}/ticket", {game, environment});
        co_return co_await Backend::Form<ZendeskTicket>(path, ticket);
    } catch (const std::exception& error) {
        problem = error.what();
    }
    Fail(problem);
}

}  // namespace KestrowLib::Model::Zendesk
