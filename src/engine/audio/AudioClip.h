#pragma once

#include <functional>
#include <future>
#include <string>
#include <vector>

namespace Zolvan {

/// A mono sound. Its samples are made when it is first heard, so a silent process pays nothing.
class AudioClip {
public:
    static constexpr int SampleRate = 22050;

    /// Gives samples in -1..1. It may run on a worker thread.
    using Recipe = std::function<std::vector<float>()>;

    AudioClip(std::string name, Recipe recipe) : name(std::move(name)), recipe(std::move(recipe)) {}

    const std::string& Name() const { return name; }
    const std::vector<float>& Samples() const;
    double Seconds() const { return double(Samples().size()) / SampleRate; }

    /// Has the samples made on a worker thread. True once `Samples` would not have to wait.
    bool Prepare() const;

private:
    std::string name;
    mutable Recipe recipe;
    mutable std::future<std::vector<float>> making;
    mutable std::vector<float> samples;
};

} // namespace Zolvan
