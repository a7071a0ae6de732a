#include "engine/os/HttpRequest.h"

#include "engine/core/Log.h"
#include "engine/os/Url.h"

#include <curl/curl.h>

#include <map>

namespace Zolvan {
namespace {

/// Shared so that connections are reused. It lives as long as the process, since requests may be
/// owned by objects that are destroyed after this file's statics.
CURLM* Pool()
{
    static CURLM* const pool = (curl_global_init(CURL_GLOBAL_DEFAULT), curl_multi_init());
    return pool;
}

bool HasLineBreak(const std::string& text)
{
    return text.find_first_of("\r\n") != std::string::npos;
}

/// Callers try again and again, so trouble with a server is logged when it begins or changes.
void LogTrouble(const std::string& server, const std::string& trouble)
{
    static std::map<std::string, std::string> known;
    if (std::exchange(known[server], trouble) != trouble && !trouble.empty())
        Log::Warning("ZOLVAN_HTTP_UNANSWERED {}: {}.", server, trouble);
}

} // namespace

struct HttpRequest::Transfer {
    CURLM* pool = Pool();
    CURL* handle = curl_easy_init();
    curl_slist* headers = nullptr;
    size_t maximumBytes = 0;
    bool done = false;
    int64_t status = 0;
    std::string body;
    std::string error;
    std::string reached;
    std::string server; ///< For the log, which sees no more of the URL.
    char detail[CURL_ERROR_SIZE] = "";

    ~Transfer()
    {
        curl_multi_remove_handle(pool, handle);
        curl_easy_cleanup(handle);
        curl_slist_free_all(headers);
    }

    void Fail(std::string reason)
    {
        done = true;
        body.clear();
        error = std::move(reason);
    }

    void Finish(CURLcode result)
    {
        long code = 0;
        long port = 0;
        const char* address = "";
        curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &code);
        curl_easy_getinfo(handle, CURLINFO_PRIMARY_IP, &address);
        curl_easy_getinfo(handle, CURLINFO_PRIMARY_PORT, &port);
        reached = fmt::format("{}:{}", address, port);
        if (result == CURLE_OK)
            status = code;
        else // The detail tells an expired certificate from a wrong name. Others hold timings.
            Fail(result == CURLE_PEER_FAILED_VERIFICATION ? detail : curl_easy_strerror(result));
        done = true;
        LogTrouble(server, error);
    }

    static size_t Receive(char* data, size_t, size_t count, void* context)
    {
        Transfer& self = *static_cast<Transfer*>(context);
        if (self.body.size() + count > self.maximumBytes)
            return 0;
        self.body.append(data, count);
        return count;
    }
};

HttpRequest::HttpRequest(const Options& options) : transfer(std::make_unique<Transfer>())
{
    // Without this, a large body waits for a "100 Continue" first.
    transfer->headers = curl_slist_append(nullptr, "Expect:");
    for (const auto& [name, value] : options.headers) {
        const std::string line = name + ": " + value;
        if (HasLineBreak(line)) {
            transfer->Fail("a header holds a line break");
            return;
        }
        transfer->headers = curl_slist_append(transfer->headers, line.c_str());
    }
    transfer->maximumBytes = options.maximumResponseBytes;
    if (const std::optional<Url> url = Url::Parse(options.url))
        transfer->server = url->host + ":" + url->port;

    CURL* handle = transfer->handle;
    curl_easy_setopt(handle, CURLOPT_URL, options.url.c_str());
    curl_easy_setopt(handle, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(handle, CURLOPT_CUSTOMREQUEST, options.method.c_str());
    curl_easy_setopt(handle, CURLOPT_HTTPHEADER, transfer->headers);
    curl_easy_setopt(handle, CURLOPT_TIMEOUT_MS, static_cast<long>(options.timeoutSeconds * 1000));
    curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
    // Abandon a name lookup that is still running instead of holding up the frame for it.
    curl_easy_setopt(handle, CURLOPT_QUICK_EXIT, 1L);
    // Plain HTTP is for this machine and its own network; a proxy would see its secrets.
    if (options.url.starts_with("http://"))
        curl_easy_setopt(handle, CURLOPT_PROXY, "");
    curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, &Transfer::Receive);
    curl_easy_setopt(handle, CURLOPT_WRITEDATA, transfer.get());
    curl_easy_setopt(handle, CURLOPT_PRIVATE, transfer.get());
    curl_easy_setopt(handle, CURLOPT_ERRORBUFFER, transfer->detail);
    if (options.body) {
        curl_easy_setopt(handle, CURLOPT_POSTFIELDSIZE, static_cast<long>(options.body->size()));
        curl_easy_setopt(handle, CURLOPT_COPYPOSTFIELDS, options.body->data());
    }
    if (curl_multi_add_handle(Pool(), handle) != CURLM_OK)
        transfer->Fail("the request could not be started");
}

HttpRequest::~HttpRequest() = default;

bool HttpRequest::Poll()
{
    if (transfer->done)
        return true;

    int count = 0;
    curl_multi_perform(Pool(), &count);
    while (const CURLMsg* message = curl_multi_info_read(Pool(), &count)) {
        Transfer* finished = nullptr;
        curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &finished);
        finished->Finish(message->data.result);
    }
    return transfer->done;
}

int64_t HttpRequest::Status() const
{
    return transfer->status;
}

const std::string& HttpRequest::Body() const
{
    return transfer->body;
}

const std::string& HttpRequest::Error() const
{
    return transfer->error;
}

const std::string& HttpRequest::Reached() const
{
    return transfer->reached;
}

} // namespace Zolvan
