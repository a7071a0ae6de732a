#pragma once

#include <functional>
#include <string>
#include <vector>

namespace Zolvan {

/// A mono sound. Its samples are made when it is first heard, so a silent process pays nothing.
class AudioClip {
public:
    static constexpr int SampleRate = 22050;

    /// Gives samples in -1..1.
    using Recipe = std::function<std::vector<float>()>;

    AudioClip(std::string name, Recipe recipe) : name(std::move(name)), recipe(std::move(recipe)) {}

    const std::string& Name() const { return name; }
    const std::vector<float>& Samples() const;
    double Seconds() const { return double(Samples().size()) / SampleRate; }

private:
    std::string name;
    mutable Recipe recipe;
    mutable std::vector<float> samples;
};

} // namespace Zolvan
