/*
 * Lets fmt print vectors, quaternions and colours as tuples. fmt calls the inherited `parse`
 * first, which keeps the number format, and then `format`, which hands the components to `Print`.
 * One stored format therefore serves every component.
 */
#pragma once

#include "engine/core/Color.h"
#include "engine/core/Quat.h"

#include <fmt/format.h>

namespace Zolvan {

/// Prints numbers as "(0.00, 1.00)". A format such as "{:.1f}" replaces the two decimals.
class TupleFormatter {
public:
    constexpr auto parse(fmt::format_parse_context& context)
    {
        // For "{}" the range is empty or starts at the closing brace, so `number` stays unparsed
        // and unused. For "{:.1f}" it starts at the dot, and `number` reads the rest.
        custom = context.begin() != context.end() && *context.begin() != '}';
        return custom ? number.parse(context) : context.begin();
    }

protected:
    auto Print(std::initializer_list<float> values, fmt::format_context& context) const
    {
        const char* lead = "(";
        for (const float value : values) {
            context.advance_to(fmt::format_to(context.out(), "{}", lead));
            // `number.format` writes at the context's own position, so the context must be moved
            // on after each piece.
            context.advance_to(custom ? number.format(value, context)
                                      : fmt::format_to(context.out(), "{:.2f}", value));
            lead = ", ";
        }
        return fmt::format_to(context.out(), ")");
    }

private:
    fmt::formatter<float> number;
    bool custom = false;
};

} // namespace Zolvan

template <>
struct fmt::formatter<Zolvan::Vec2> : Zolvan::TupleFormatter {
    auto format(Zolvan::Vec2 v, format_context& context) const
    {
        return Print({v.x, v.y}, context);
    }
};

template <>
struct fmt::formatter<Zolvan::Vec3> : Zolvan::TupleFormatter {
    auto format(Zolvan::Vec3 v, format_context& context) const
    {
        return Print({v.x, v.y, v.z}, context);
    }
};

template <>
struct fmt::formatter<Zolvan::Quat> : Zolvan::TupleFormatter {
    auto format(Zolvan::Quat q, format_context& context) const
    {
        // The real part comes last: the identity prints as "(0.00, 0.00, 0.00, 1.00)".
        return Print({q.x, q.y, q.z, q.w}, context);
    }
};

template <>
struct fmt::formatter<Zolvan::Color> : Zolvan::TupleFormatter {
    auto format(Zolvan::Color c, format_context& context) const
    {
        return Print({c.r, c.g, c.b, c.a}, context);
    }
};
