/*
 * Splits a URL with libcurl's parser and copies the pieces into strings of its own.
 */
#include "engine/os/Url.h"

#include <curl/curl.h>

#include <memory>

namespace Zolvan {
namespace {

// Empty when the URL lacks the piece. libcurl allocates the text, so it is copied and then
// released with curl_free.
std::optional<std::string> Piece(CURLU* url, CURLUPart which, unsigned flags = 0)
{
    char* text = nullptr;
    if (curl_url_get(url, which, &text, flags) != CURLUE_OK)
        return std::nullopt;
    std::string piece(text);
    curl_free(text);
    return piece;
}

} // namespace

std::optional<Url> Url::Parse(const std::string& text)
{
    const std::unique_ptr<CURLU, void (*)(CURLU*)> parsed(curl_url(), curl_url_cleanup);
    // Without flags, text that has no scheme is refused, and so is a scheme that libcurl does not
    // support.
    if (curl_url_set(parsed.get(), CURLUPART_URL, text.c_str(), 0) != CURLUE_OK)
        return std::nullopt;

    Url url;
    url.scheme = Piece(parsed.get(), CURLUPART_SCHEME).value_or("");
    url.host = Piece(parsed.get(), CURLUPART_HOST).value_or("");
    // The flag fills in the default, such as 443 for https.
    url.port = Piece(parsed.get(), CURLUPART_PORT, CURLU_DEFAULT_PORT).value_or("");
    url.hasUserInfo =
        Piece(parsed.get(), CURLUPART_USER) || Piece(parsed.get(), CURLUPART_PASSWORD);
    // "[::1]" has 5 characters; the 3 from index 1 on are "::1".
    if (url.host.starts_with('['))
        url.host = url.host.substr(1, url.host.size() - 2);
    return url;
}

} // namespace Zolvan
