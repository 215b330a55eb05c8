#pragma once

#include "client/base/core/diagnostics/base_logger.h"

namespace KestrowLib {

/// The logger of everything between the start of the program and a player who is logged in.
class ConnectionLogger : public Kestrow::SDK::Diagnostics::BaseLogger<ConnectionLogger> {
public:
    using Category = Kestrow::SDK::Diagnostics::Category;

    static Category& Service() { return Instance().service_; }
    static Category& AppleSignin() { return Instance().appleSignin_; }
    static Category& Facebook() { return Instance().facebook_; }
    static Category& Huawei() { return Instance().huawei_; }
    static Category& GooglePlay() { return Instance().googlePlay_; }

private:
    Category service_{"Service", *this};
    Category appleSignin_{"AppleSignin", *this};
    Category facebook_{"Facebook", *this};
    Category huawei_{"Huawei", *this};
    Category googlePlay_{"GooglePlay", *this};
};

}  // namespace KestrowLib
