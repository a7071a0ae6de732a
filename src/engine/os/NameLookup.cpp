/*
 * Runs the blocking getaddrinfo on a detached thread and hands over its answer through a shared
 * future, which the owner polls.
 */
#include "engine/os/NameLookup.h"

#include <arpa/inet.h>
#include <netdb.h>

#include <thread>

namespace Zolvan {
namespace {

std::optional<std::string> Resolve(const std::string& host)
{
    addrinfo wanted{};
    wanted.ai_family = AF_INET;
    wanted.ai_socktype = SOCK_DGRAM;
    addrinfo* found = nullptr;
    if (getaddrinfo(host.c_str(), nullptr, &wanted, &found) != 0)
        return std::nullopt;

    char dotted[INET_ADDRSTRLEN] = {};
    // The cast holds because the hints ask for AF_INET alone.
    const auto* address = reinterpret_cast<const sockaddr_in*>(found->ai_addr);
    inet_ntop(AF_INET, &address->sin_addr, dotted, sizeof dotted);
    freeaddrinfo(found);
    return dotted;
}

} // namespace

NameLookup::NameLookup(std::string host)
{
    // The task owns the host's name, so the thread uses nothing of this object and may outlive it.
    std::packaged_task<std::optional<std::string>()> task(
        [host = std::move(host)] { return Resolve(host); });
    // Taken before the task is moved away. Unlike a future of std::async, this one does not wait
    // when destroyed.
    result = task.get_future();
    std::thread(std::move(task)).detach();
}

bool NameLookup::Done() const
{
    return result.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}

std::optional<std::string> NameLookup::FirstV4Address() const
{
    // Without the check, get() would block until the thread is done.
    return Done() ? result.get() : std::nullopt;
}

} // namespace Zolvan
