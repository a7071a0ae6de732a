#pragma once

#include "engine/net/NetworkTypes.h"
#include "engine/net/WireCodec.h"
#include "engine/net/WireFingerprint.h"

#include <functional>
#include <type_traits>
#include <utility>
#include <vector>

namespace Zolvan {

class NetworkComponent;

/// How a value is replicated.
struct Replication {
    Readers readers = Readers::All;
    /// Seconds between sends. At 0 a change goes at the next tick, together with all the others.
    float interval = 0;
};

/// The part of a replicated value that does not depend on its type.
class ReplicatedValue {
public:
    ReplicatedValue(const ReplicatedValue&) = delete;
    ReplicatedValue& operator=(const ReplicatedValue&) = delete;

protected:
    ReplicatedValue(NetworkComponent& component, Replication replication);
    ~ReplicatedValue() = default;

    /// False, with a warning, on a client's copy of a spawned object.
    bool MayWrite() const;
    /// Encodes the value; true when that differs from its last encoding.
    bool Reencode();
    void QueueForSending();
    /// Runs the change callback; an exception in it goes no further.
    void Announce();

private:
    friend class ClientSession;
    friend class NetworkComponent;
    friend class NetworkObject;
    friend class ServerSession;

    virtual void Describe(std::string& text) const = 0;
    virtual void Encode(WireWriter& writer) const = 0;
    /// Takes a value off the wire without raising the callback; false when nothing changed.
    virtual bool Decode(WireReader& reader) = 0;
    virtual void RaiseChanged() = 0;
    virtual void Reset() = 0;

    bool DueAt(double now) const { return queued && now >= nextSendAt; }
    void WriteNumbered(WireWriter& writer) const;
    void MarkSent(double now);

    NetworkComponent& component;
    Replication replication;
    /// Changes are told by their bytes, so records need no comparison of their own.
    WireWriter encoded;
    uint32_t index = 0;
    bool queued = false;
    double nextSendAt = 0;
};

/// A value that the server writes and clients read. The optional change callback is a member
/// function taking nothing, or the previous and the new value. It runs at once on the server, and
/// on a client after all the changes that arrived together are in place.
template <class T>
class Replicated : public ReplicatedValue {
public:
    template <class C>
    explicit Replicated(C& component, Replication replication = {}, T declared = {})
        : ReplicatedValue(component, replication), declared(declared), previous(declared),
          value(std::move(declared))
    {
        WireFingerprint::Cover<C>();
        Reencode();
    }

    template <class C>
    Replicated(C& component, Readers readers) : Replicated(component, Replication{readers})
    {
    }

    template <class C, class... Params>
    Replicated(C& component, void (C::*onChanged)(Params...), Replication replication = {},
               T declared = {})
        : Replicated(component, replication, std::move(declared))
    {
        changed = [&component, onChanged]([[maybe_unused]] const T& before,
                                          [[maybe_unused]] const T& after) {
            if constexpr (sizeof...(Params) == 0)
                (component.*onChanged)();
            else
                (component.*onChanged)(T(before), T(after));
        };
    }

    template <class C, class... Params>
    Replicated(C& component, void (C::*onChanged)(Params...), Readers readers)
        : Replicated(component, onChanged, Replication{readers})
    {
    }

    const T& Value() const { return value; }
    const T* operator->() const { return &value; }

    /// On the server, or before the object is spawned. An equal value changes nothing.
    void Set(T next)
    {
        if (!MayWrite() || !Replace(std::move(next)))
            return;
        QueueForSending();
        Announce();
    }

    /// Changes some fields as one write: `state.Edit([](State& s) { s.jobs += 1; })`.
    template <class Change>
    void Edit(Change change)
    {
        T next = value;
        change(next);
        Set(std::move(next));
    }

private:
    bool Replace(T next)
    {
        previous = std::exchange(value, std::move(next));
        return Reencode();
    }

    void Describe(std::string& text) const override { WireCodec::Describe<T>(text); }

    void Encode(WireWriter& writer) const override { WireCodec::Write(writer, value); }

    bool Decode(WireReader& reader) override
    {
        T next = WireCodec::Read<T>(reader);
        return !reader.Failed() && Replace(std::move(next));
    }

    void RaiseChanged() override
    {
        if (changed)
            changed(previous, value);
    }

    void Reset() override { Replace(declared); }

    T declared;
    T previous;
    T value;
    std::function<void(const T&, const T&)> changed;
};

/// A short list, sent whole. Clients see all the edits of one server frame as one change.
template <class T>
class ReplicatedList final : public Replicated<std::vector<T>> {
public:
    using Replicated<std::vector<T>>::Replicated;

    int Count() const { return static_cast<int>(this->Value().size()); }
    const T& operator[](int index) const { return this->Value().at(static_cast<size_t>(index)); }
    auto begin() const { return this->Value().begin(); }
    auto end() const { return this->Value().end(); }

    void SetAt(int index, const T& element)
    {
        this->Edit([&](std::vector<T>& list) { list.at(static_cast<size_t>(index)) = element; });
    }

    void Add(const T& element)
    {
        this->Edit([&](std::vector<T>& list) { list.push_back(element); });
    }

    void Clear() { this->Set({}); }
};

} // namespace Zolvan
