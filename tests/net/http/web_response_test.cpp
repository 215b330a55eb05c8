#include "client/servers/net/http/web_response.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "client/servers/net/http/http_utils.h"
#include "engine/web/web_request.h"

namespace KestrowLib {
namespace {

using testing::ElementsAre;
using testing::Pair;

TEST(WebResponse, ReadsItsBodyAsWhatItIs) {
    const auto object = WebResponse::CreateSuccess(200, "{\"id\":9007199254740993}");
    ASSERT_TRUE(object.GetResultHash());
    EXPECT_EQ((*object.GetResultHash())["id"], engine::Value(std::int64_t(9007199254740993)));
    EXPECT_FALSE(object.GetResultArray());
    EXPECT_EQ(WebResponse::CreateSuccess(200, "[1]").GetResultArray()->size(), 1u);
    for (const char* text : {"", "<html></html>", "{\"cut\":"}) {
        EXPECT_FALSE(WebResponse::CreateSuccess(200, text).GetResultHash()) << text;
        EXPECT_FALSE(WebResponse::CreateSuccess(200, text).GetResultArray()) << text;
    }
}

TEST(WebResponse, KeepsWhatTheServerSaidWithAnError) {
    const WebResponse response({.error = "Status 404",
                                .status = 404,
                                .headers = {{"X-Name", "1"}, {"x-name", "2"}},
                                .body = "{\"errorCode\":7}",
                                .url = "http://a/b"});
    EXPECT_TRUE(response.HasError());
    EXPECT_EQ(response.DisplayError(), "Error: Status 404");
    EXPECT_EQ(response.ResponseCode(), 404);
    EXPECT_EQ(response.Headers(), (engine::Table{{"x-name", "2"}, {"status", "HTTP/1.1 404 Not Found"}}));
    EXPECT_TRUE(response.GetResultHash());
    EXPECT_EQ(response.ResponseUrl(), "");
    EXPECT_EQ(WebResponse::CreateSuccess(304).DisplayError(), "Error: Successful");
}

TEST(HttpUtils, TakesQueriesApartAndPutsThemTogether) {
    const auto query = HttpUtils::ParseQueryString("?n=a+b& n = %62 &lone&m=1=2");
    EXPECT_THAT(query, ElementsAre(Pair("n", ElementsAre("a+b", "b")), Pair("m", ElementsAre("1"))));
    EXPECT_EQ(HttpUtils::ToQueryString({{"n", {"a", "b&c"}}, {" ", {"x"}}, {"none", {}}}), "?n=a&n=b%26c");
    EXPECT_EQ(HttpUtils::JoinUri("http://a/", {"/b/", "c"}), "http://a/b/c");
    EXPECT_EQ(HttpUtils::JoinUri(" ", {"b"}), "");
}

}  // namespace
}  // namespace KestrowLib
