#pragma once

namespace Zolvan {

/// Registers every scene, template and catalog under the name that the game asks for it by.
/// Nothing is built yet. Calling it again does nothing.
void RegisterContent();

} // namespace Zolvan
