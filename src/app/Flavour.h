#pragma once

namespace Zolvan {

/// All that differs between the three executables. Each links one file of app/flavours/.
struct Flavour {
    bool development;
    bool mayServe;
};

extern const Flavour BuildFlavour;

} // namespace Zolvan
