#pragma once

#include "engine/core/Guarded.h"
#include "engine/core/Ref.h"

#include <functional>
#include <memory>
#include <vector>

namespace Zolvan {

/// Calls its subscribers in the order they came. A subscription ends with its subscriber.
/// A handler may subscribe, unsubscribe, throw, or destroy the event itself.
template <class... Args>
class Event {
public:
    Event() = default;
    Event(const Event&) = delete;
    Event& operator=(const Event&) = delete;

    void Subscribe(const Tracked& subscriber, std::function<void(Args...)> handler)
    {
        auto next = Without({});
        next->push_back(
            std::make_shared<Subscription>(Subscription{subscriber.Life(), std::move(handler)}));
        subscriptions = std::move(next);
    }

    /// `wallet->Changed.Subscribe(*this, &Hud::Refresh)`.
    template <class Subscriber, class Owner, class Result, class... Parameters>
    void Subscribe(Subscriber& subscriber, Result (Owner::*method)(Parameters...))
    {
        Subscribe(subscriber,
                  [&subscriber, method](Args... args) { (subscriber.*method)(args...); });
    }

    void Unsubscribe(const Tracked& subscriber) { subscriptions = Without(subscriber.Life()); }

    void Clear()
    {
        if (const auto ended = std::exchange(subscriptions, nullptr))
            for (const auto& subscription : *ended)
                subscription->subscriber = {};
    }

    /// Nobody has subscribed, so whatever would be raised need not be worked out.
    bool Empty() const { return !subscriptions || subscriptions->empty(); }

    void Raise(Args... args) const
    {
        if (const auto current = subscriptions)
            for (const auto& subscription : *current)
                if (subscription->subscriber.Alive())
                    Guarded([&] { subscription->handler(args...); });
    }

private:
    struct Subscription {
        Lifeline subscriber;
        std::function<void(Args...)> handler;
    };
    using List = std::vector<std::shared_ptr<Subscription>>;

    /// The list is replaced, never changed, so that a raise in progress keeps the one it began
    /// with.
    std::shared_ptr<List> Without(const Lifeline& leaving)
    {
        auto next = std::make_shared<List>();
        if (!subscriptions)
            return next;
        for (const auto& subscription : *subscriptions) {
            if (subscription->subscriber == leaving)
                subscription->subscriber = {};
            if (subscription->subscriber.Alive())
                next->push_back(subscription);
        }
        return next;
    }

    std::shared_ptr<const List> subscriptions;
};

} // namespace Zolvan
