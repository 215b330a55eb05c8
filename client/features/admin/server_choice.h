#pragma once

#include <string>
#include <vector>

#include "client/features/admin/admin_rows.h"

namespace KestrowLib {

/// The lines of the general panel that choose another server. It counts from the next start on; whoever is logged in
/// stays with the one of before.
class ServerChoice : public virtual engine::Tracked {
public:
    struct Server {
        std::string name, host;
        int environment = 0;
    };
    /// The servers of a list that a login may be sent to. Empty for an answer that is no list: some networks answer
    /// everything.
    static std::vector<Server> Read(const std::string& answer);

    /// At the start, before anybody logs in.
    static void ForgetLoginOfFormerServer();
    /// Back to the one that was delivered.
    static void Forget();

    explicit ServerChoice(AdminRows& rows);

private:
    void Fetch();
    void Show(const std::vector<Server>& known);
    void OnServerChosen(int chosen);
    /// Only where a server answers: without one this device would never get as far as this window again.
    void SaveEnvironment();
    void Use(int environment, const std::string& host);
    void ResetEnvironment();

    std::vector<Server> environments_;
    engine::Ref<AdminRow> server_, host_;
};

}  // namespace KestrowLib
