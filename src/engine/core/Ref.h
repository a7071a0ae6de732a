#pragma once

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <utility>

namespace Zolvan {

/// A shared flag that says whether something still exists. Main thread only.
class Lifeline {
public:
    Lifeline() = default;
    Lifeline(const Lifeline& other) : state(other.state)
    {
        if (state)
            ++state->holders;
    }
    Lifeline(Lifeline&& other) noexcept : state(std::exchange(other.state, nullptr)) {}
    Lifeline& operator=(Lifeline other) noexcept
    {
        std::swap(state, other.state);
        return *this;
    }
    ~Lifeline()
    {
        if (state)
            Release();
    }

    bool Alive() const { return state && state->alive; }
    bool operator==(const Lifeline&) const = default;

private:
    friend class Tracked;

    struct State {
        uint32_t holders = 1;
        bool alive = true;
    };

    void Release();

    State* state = nullptr;
};

/// The base of whatever a `Ref` can point to or an `Event` can call.
class Tracked {
public:
    Tracked() { life.state = new Lifeline::State; }
    Tracked(const Tracked&) = delete;
    Tracked& operator=(const Tracked&) = delete;
    ~Tracked() { Expire(); }

    const Lifeline& Life() const { return life; }

protected:
    /// Empties every reference and ends every subscription, ahead of the destructor.
    void Expire() { life.state->alive = false; }

private:
    Lifeline life;
};

[[noreturn]] void ThrowEmptyRef();

/// A reference that does not own. It is empty once its target is destroyed, and `->` on an empty
/// one throws. T may be only declared wherever the reference is merely stored, copied or tested.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}

    template <class U>
        requires std::convertible_to<U*, T*>
    Ref(U& object) : target(&object), life(object.Life())
    {
    }

    template <class U>
        requires std::convertible_to<U*, T*>
    Ref(U* object) : target(object), life(object ? object->Life() : Lifeline())
    {
    }

    template <class U>
        requires std::convertible_to<U*, T*>
    Ref(const Ref<U>& other) : target(other.Get()), life(other.Life())
    {
    }

    /// Points to an interface or a part of something tracked, for as long as that lives.
    Ref(T* part, Lifeline owner) : target(part), life(std::move(owner)) {}

    /// Null when empty. Do not keep the pointer beyond the current call.
    T* Get() const { return life.Alive() ? target : nullptr; }
    explicit operator bool() const { return Get() != nullptr; }

    T* operator->() const
    {
        if (!Get())
            ThrowEmptyRef();
        return target;
    }

    T& operator*() const { return *operator->(); }

    /// Empty when the target is not a U.
    template <class U>
    Ref<U> As() const
    {
        return {dynamic_cast<U*>(Get()), life};
    }

    const Lifeline& Life() const { return life; }

    template <class U>
    bool operator==(const Ref<U>& other) const
    {
        return Get() == other.Get();
    }

    bool operator==(const T* other) const { return Get() == other; }

private:
    T* target = nullptr;
    Lifeline life;
};

template <class T>
Ref(T&) -> Ref<T>;
template <class T>
Ref(T*) -> Ref<T>;
template <class T>
Ref(Ref<T>&) -> Ref<T>;
template <class T>
Ref(const Ref<T>&) -> Ref<T>;

} // namespace Zolvan
