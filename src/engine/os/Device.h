#pragma once

#include <string>

/// What the game may ask about the machine it runs on.
namespace Zolvan::Device {

/// A phone is steered by touch and starts on lighter graphics.
bool IsPhone();
/// Lets a development build on a desktop take the phone's paths.
void PretendToBePhone(bool phone);

/// Whether there is a sound server or a sound card. A server may take long to answer.
bool HasSpeakers();

/// For logs. The names are "unknown" where the system does not tell.
std::string Model();
std::string Processor();
int MemoryMegabytes();

} // namespace Zolvan::Device
