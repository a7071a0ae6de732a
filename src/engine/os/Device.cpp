#include "engine/os/Device.h"

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <thread>

namespace Zolvan::Device {
namespace {

bool pretendsToBePhone = false;

} // namespace

bool IsPhone()
{
    return pretendsToBePhone;
}

void PretendToBePhone(bool phone)
{
    pretendsToBePhone = phone;
}

bool OpenUrl(const std::string& url)
{
    if (!url.starts_with("https://"))
        return false;

    std::string opener = "xdg-open";
    std::string page = url;
    char* arguments[] = {opener.data(), page.data(), nullptr};
    pid_t child = 0;
    if (posix_spawnp(&child, opener.c_str(), nullptr, nullptr, arguments, environ) != 0)
        return false;
    std::thread([child] { waitpid(child, nullptr, 0); }).detach();
    return true;
}

} // namespace Zolvan::Device
