#pragma once

#include <string>
#include <vector>

#include "client/servers/net/records/server_object_wrapper.h"
#include "engine/tasks/task.h"

namespace KestrowLib::Model::Zendesk {

// What the help desk knows: articles in sections, sections in categories.

struct ZendeskArticleModel : ServerObjectWrapper<ZendeskArticleModel> {
    std::int64_t Id = -1;
    std::string Title, Body;  ///< the body in HTML

    void UpdateObject(const ServerObject& source);
};

struct ZendeskArticleList : ServerObjectWrapper<ZendeskArticleList> {
    std::int32_t NumberOfArticles = 0;
    std::vector<ZendeskArticleModel> Articles, SearchResults;  ///< whichever was asked for

    void UpdateObject(const ServerObject& source);
};

struct ZendeskCategory : ServerObjectWrapper<ZendeskCategory> {
    std::int64_t Id = -1;
    std::string CategoryName, Description;

    void UpdateObject(const ServerObject& source);
};

struct ZendeskCategoryList : ServerObjectWrapper<ZendeskCategoryList> {
    std::vector<ZendeskCategory> Categories;

    void UpdateObject(const ServerObject& source) { source.Read("categories", Categories); }
};

struct ZendeskSection : ServerObjectWrapper<ZendeskSection> {
    std::int64_t Id = -1, CategoryId = -1;
    std::string SectionName, Description;

    void UpdateObject(const ServerObject& source);
};

struct ZendeskSectionList : ServerObjectWrapper<ZendeskSectionList> {
    std::vector<ZendeskSection> Sections;

    void UpdateObject(const ServerObject& source) { source.Read("sections", Sections); }
};

/// The languages that it speaks: "en-us", "es".
struct ZendeskLocales : ServerObjectWrapper<ZendeskLocales> {
    std::string DefaultLocale;
    std::vector<std::string> Locales;

    void UpdateObject(const ServerObject& source);
};

/// A letter that has arrived there.
struct ZendeskTicket : ServerObjectWrapper<ZendeskTicket> {
    std::int32_t Id = -1;
    std::string Subject, Description;

    void UpdateObject(const ServerObject& source);
};

/// Asks the help desk, which is no server of ours, and writes to it by way of the backend. A call that fails tells the
/// player so, and throws.
class ZendeskApiRequests {
public:
    enum class ApiEndpoint {
        Articles,
        Sections,
        Categories,
        AllSectionsFromCategory,
        AllArticlesFromSection,
        Search,
        Locales
    };

    /// The language of all that is read; that of the player until somebody chooses another one.
    static std::string& LocaleToUse();

    static engine::Task<ZendeskCategoryList> GetAllCategories();
    static engine::Task<ZendeskSectionList> GetAllSectionsFromCategory(std::int64_t category);
    static engine::Task<ZendeskArticleList> GetAllArticlesFromSection(std::int64_t section);
    static engine::Task<ZendeskArticleList> SearchArticles(std::string query);
    static engine::Task<ZendeskLocales> GetSupportedLocales();
    /// The fields of a letter are texts by their names.
    static engine::Task<ZendeskTicket> PostContactForm(engine::Table ticket);

    /// The argument is an id, or what is looked for.
    static std::string GetZendeskAPIUrl(ApiEndpoint endpoint, const std::string& argument = {});
};

}  // namespace KestrowLib::Model::Zendesk
