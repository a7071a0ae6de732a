#include "content/Content.h"

#include <utility>

namespace Zolvan {

void RegisterContent()
{
    static bool registered = false;
    if (std::exchange(registered, true))
        return;
}

} // namespace Zolvan
