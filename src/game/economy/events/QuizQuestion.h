#pragma once

#include <string>

namespace Zolvan {

struct QuizQuestion {
    std::string text;
    std::string a;
    std::string b;
    std::string c;
    int correct = 0; ///< 0 for `a`, 1 for `b`, 2 for `c`.
    std::string explanation;
    std::string topic;

    const std::string& Answer(int index) const { return index == 0 ? a : (index == 1 ? b : c); }
};

} // namespace Zolvan
