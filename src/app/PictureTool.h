#pragma once

namespace Zolvan {

/// Development only: draws templates, scenes or the city without running the game, writes the
/// pictures that the command line asks for, and returns the exit status. Needs an open window.
int RunPictureTool();

} // namespace Zolvan
