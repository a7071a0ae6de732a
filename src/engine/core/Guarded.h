#pragma once

namespace Zolvan {

/// Logs the exception being handled on a line that begins "Unhandled exception:".
void ReportUnhandledException();

/// Runs a callback. An exception is logged and ends the callback, not the process.
template <class Callback>
void Guarded(Callback&& callback)
{
    try {
        callback();
    } catch (...) {
        ReportUnhandledException();
    }
}

} // namespace Zolvan
