#pragma once

#include <boost/describe.hpp>

#include <array>
#include <cstdint>

namespace Zolvan {

/// The Moscow day on which each kind of city event last paid; 0 for never.
struct CityEventRewards {
    int32_t quiz = 0;
    int32_t race = 0;
    int32_t boxing = 0;
    int32_t football = 0;

    /// 0 for an unknown kind.
    int Day(int kind) const { return IsKind(kind) ? this->*Days[kind] : 0; }

    void Set(int kind, int day)
    {
        if (IsKind(kind))
            this->*Days[kind] = day;
    }

    bool operator==(const CityEventRewards&) const = default;

private:
    static constexpr std::array Days{&CityEventRewards::quiz, &CityEventRewards::race,
                                     &CityEventRewards::boxing, &CityEventRewards::football};

    static bool IsKind(int kind) { return kind >= 0 && kind < std::ssize(Days); }
};
BOOST_DESCRIBE_STRUCT(CityEventRewards, (), (quiz, race, boxing, football))

} // namespace Zolvan
