#pragma once

#include <string>

/// What the game may ask about the machine it runs on.
namespace Zolvan::Device {

/// A phone is steered by touch and starts on lighter graphics.
bool IsPhone();
/// Lets a development build on a desktop take the phone's paths.
void PretendToBePhone(bool phone);

/// For logs. The names are "unknown" where the system does not tell.
std::string Model();
std::string Processor();
int MemoryMegabytes();

/// Opens an https page in the user's browser. False when it is another kind of URL, or when no
/// browser could be started.
bool OpenUrl(const std::string& url);

} // namespace Zolvan::Device
