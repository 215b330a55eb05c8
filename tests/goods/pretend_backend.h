#pragma once

#include <deque>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "client/base/core/extensions/value_conversion.h"
#include "client/servers/net/rest/rest_client_service.h"

namespace test_support {

/// Answers the calls of the backend with what the test says.
class PretendBackend : public KestrowLib::IRestClientService {
public:
    using Table = engine::Table;
    using Service = KestrowLib::BackendWebService;
    using Completed = KestrowLib::OnRESTRequestCompleted;

    /// JSON by method and path, or a status: "404". What isn't there gives one.
    std::map<std::string, std::string> answers;
    /// "POST items/3/buy quantity=1".
    std::vector<std::string> calls;
    /// Calls wait until Release: all, or this one.
    bool holds = false;
    std::string held;

    void Release() {
        holds = false;
        held.clear();
        while (!held_.empty()) {
            const auto answer = std::move(held_.front());
            held_.pop_front();
            answer();
        }
    }
    std::vector<std::string> TakeCalls() { return std::exchange(calls, {}); }

    void Get(const std::string& path, const Table& query, const Table&, Service, Completed completed) override {
        Receive("GET " + path, query, completed);
    }
    void Post(const std::string& path, const Table& query, std::optional<std::string>, const Table&, Service,
              Completed completed) override {
        Receive("POST " + path, query, completed);
    }
    void Form(const std::string&, const Table&, const Table&, Service, Completed) override {}
    void Put(const std::string& path, const Table& query, const Table&, Service, Completed completed) override {
        Receive("PUT " + path, query, completed);
    }
    void Delete(const std::string& path, const Table& query, const Table&, Service, Completed completed) override {
        Receive("DELETE " + path, query, completed);
    }

private:
    void Receive(const std::string& call, const Table& query, const Completed& completed) {
        std::string asked = call;
        for (const auto& [key, value] : query) {
            const auto* list = value.If<engine::ValueList>();
            for (const engine::Value& text : list ? *list : engine::ValueList{value})
                asked += " " + key + "=" + *text.If<std::string>();
        }
        calls.push_back(asked);
        const auto answer = [this, call, completed] {
            using KestrowLib::WebResponse;
            const std::string& body = answers[call];
            const int status = body.empty() ? 404 : std::atoi(body.c_str());
            completed({nullptr,
                       status ? WebResponse::CreateError(status, "Refused") : WebResponse::CreateSuccess(200, body)});
        };
        if (holds || call == held)
            held_.push_back(answer);
        else
            answer();
    }

    std::deque<std::function<void()>> held_;
};

}  // namespace test_support
