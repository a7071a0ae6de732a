/*
 * Hands out shared clips by reference; AudioClip is only declared, which keeps this header light.
 */
#pragma once

#include <memory>

namespace Zolvan {

class AudioClip;

namespace ConflictSounds {

const std::shared_ptr<AudioClip>& Shot();
const std::shared_ptr<AudioClip>& Hit();
const std::shared_ptr<AudioClip>& Siren();
const std::shared_ptr<AudioClip>& BankAlarm();

} // namespace ConflictSounds

} // namespace Zolvan
