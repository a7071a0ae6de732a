/*
 * Rethrows the exception in flight to learn its type, so it must be called while a catch block is
 * handling one.
 */
#include "engine/core/Guarded.h"

#include "engine/core/Log.h"

namespace Zolvan {

void ReportUnhandledException()
{
    try {
        throw;
    } catch (const std::exception& exception) {
        Log::Error("Unhandled exception: {}", exception.what());
    } catch (...) {
        Log::Error("Unhandled exception: of an unknown type");
    }
}

} // namespace Zolvan
