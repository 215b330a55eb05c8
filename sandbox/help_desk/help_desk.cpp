#include "sandbox/help_desk/help_desk.h"

#include <memory>

#include "engine/culture/unicode.h"
#include "engine/data/json.h"
#include "sandbox/backend/backend_services.h"
#include "sandbox/backend/json_reading.h"

namespace sandbox {
namespace {

using engine::Table;
using engine::Value;
using engine::ValueList;
using httplib::Request;
using httplib::Response;

/// What the file says of one language: categories with sections with articles.
class Shelf {
public:
    Shelf(const std::string& file, const std::string& language) {
        const Table all = ReadJsonTable(file);
        for (const auto& [name, categories] : all) {
            languages_.push_back(name);
            if (name == language) categories_ = sandbox::ListIn(all, name);
        }
    }
    bool IsThere() const { return !categories_.empty(); }
    const ValueList& Languages() const { return languages_; }
    const ValueList& Categories() const { return categories_; }
    ValueList Sections(std::int64_t category) const { return ListIn(categories_, category, "sections"); }
    ValueList Articles(std::int64_t section) const {
        return ListIn(AllIn(categories_, "sections"), section, "articles");
    }
    ValueList Search(const std::string& words) const {
        ValueList found;
        const std::string wanted = engine::FoldCase(words);
        for (const Value& article : AllIn(AllIn(categories_, "sections"), "articles")) {
            const std::string text = TextIn(TableOf(article), "title") + "\n" + TextIn(TableOf(article), "body");
            if (engine::FoldCase(text).find(wanted) != text.npos) found.push_back(article);
        }
        return found;
    }

private:
    static ValueList ListIn(const ValueList& entries, std::int64_t id, const char* name) {
        for (const Value& entry : entries)
            if (NumberIn(TableOf(entry), "id") == id) return sandbox::ListIn(TableOf(entry), name);
        return {};
    }
    static ValueList AllIn(const ValueList& entries, const char* name) {
        ValueList all;
        for (const Value& entry : entries)
            for (const Value& inner : sandbox::ListIn(TableOf(entry), name)) all.push_back(inner);
        return all;
    }

    ValueList categories_, languages_;
};

/// Without what lies below it.
ValueList Titles(const ValueList& entries) {
    ValueList titles;
    for (const Value& entry : entries)
        titles.push_back(Table{{"id", TableOf(entry)["id"]}, {"name", TableOf(entry)["name"]}});
    return titles;
}

void Send(Response& response, const Table& answer) {
    response.set_content(engine::WriteJson(answer).value(), "application/json;charset=utf-8");
}

std::int64_t Id(const Request& request) { return std::atoll(request.matches[2].str().c_str()); }

}  // namespace

void AddHelpDesk(BackendServices& services, std::string articlesFile) {
    using Answer = std::function<Table(const Shelf& shelf, const Request& request)>;
    const std::pair<const char*, Answer> reads[] = {
        {"/help/([^/]+)/categories",
         [](const Shelf& shelf, const auto&) {
             return Table{{"categories", Titles(shelf.Categories())}};
         }},
        {"/help/([^/]+)/categories/(\\d+)/sections",
         [](const Shelf& shelf, const auto& request) {
             return Table{{"sections", Titles(shelf.Sections(Id(request)))}};
         }},
        {"/help/([^/]+)/sections/(\\d+)/articles.json", [](const Shelf& shelf, const auto& request) {
             return Table{{"articles", shelf.Articles(Id(request))}};
         }}};
    for (const auto& [path, answer] : reads)
        services.Add("GET", path, [articlesFile, answer = answer](const Request& request, Response& response) {
            const Shelf shelf(articlesFile, request.matches[1]);
            if (!shelf.IsThere()) return void(response.status = 404);
            Send(response, answer(shelf, request));
        });
    services.Add("GET", "/help/articles/search.json", [articlesFile](const Request& request, Response& response) {
        const Shelf shelf(articlesFile, request.get_param_value("locale"));
        const ValueList found = shelf.Search(request.get_param_value("query"));
        Send(response, {{"count", std::int64_t(found.size())}, {"results", found}});
    });
    services.Add("GET", "/help/locales", [articlesFile](const Request&, Response& response) {
        Send(response, {{"default_locale", "en-us"}, {"locales", Shelf(articlesFile, "").Languages()}});
    });
    const auto letters = std::make_shared<std::int32_t>(4'710);
    services.AddForPlayer(
        "POST", "/web/zendesk/[^/]+/[A-Z]+/ticket", [letters](PlayerRecord&, const Request& request) -> BackendReply {
            const bool isWhole =
                !BackendServices::Field(request, "email").empty() && !BackendServices::Field(request, "body").empty();
            if (!isWhole) return {.body = Table{{"message", "Who writes, and what?"}}, .status = 400};
            return {.body = Table{{"id", ++*letters}}};
        });
}

}  // namespace sandbox
