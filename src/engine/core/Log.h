#pragma once

#include "engine/core/Event.h"
#include "engine/core/MathFormat.h"

#include <string_view>

/// Lines go to standard output after the time, flushed one by one. Any thread may write.
namespace Zolvan::Log {

enum class Level : uint8_t { Info, Warning, Error };

void Write(Level level, std::string_view line);

/// Raised for every line that the main thread writes.
Event<Level, std::string_view>& Written();

namespace Detail {
void Format(Level level, fmt::string_view format, fmt::format_args arguments);
}

template <class... Args>
void Info(fmt::format_string<Args...> format, Args&&... args)
{
    Detail::Format(Level::Info, format, fmt::make_format_args(args...));
}

template <class... Args>
void Warning(fmt::format_string<Args...> format, Args&&... args)
{
    Detail::Format(Level::Warning, format, fmt::make_format_args(args...));
}

template <class... Args>
void Error(fmt::format_string<Args...> format, Args&&... args)
{
    Detail::Format(Level::Error, format, fmt::make_format_args(args...));
}

} // namespace Zolvan::Log
