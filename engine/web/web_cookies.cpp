#include "engine/web/web_cookies.h"

#include <curl/curl.h>

namespace engine {

WebCookies::WebCookies() : share_(curl_share_init(), [](void* share) { curl_share_cleanup(share); }) {
    curl_share_setopt(share_.get(), CURLSHOPT_SHARE, CURL_LOCK_DATA_COOKIE);
}

}  // namespace engine
