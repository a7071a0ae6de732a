#pragma once

#include "engine/net/NetworkTypes.h"
#include "engine/net/WireCodec.h"
#include "engine/net/WireFingerprint.h"

#include <functional>
#include <tuple>
#include <utility>

namespace Zolvan {

class NetworkComponent;

/// The part of a remote call that does not depend on its arguments. A call whose arguments do not
/// decode is dropped before its handler runs.
class RemoteCall {
public:
    RemoteCall(const RemoteCall&) = delete;
    RemoteCall& operator=(const RemoteCall&) = delete;

protected:
    enum class Route : uint8_t { OwnerToServer, AnyoneToServer, ToObservers, ToTarget };
    struct Receiver {
        std::function<void(WireReader&, const ConnectionPtr& sender)> run;
        void (*describe)(std::string& text);
    };

    RemoteCall(NetworkComponent& component, Route route, Channel channel, Receiver receiver);

    /// `handler` is a member function of `component`, and takes the sender first when asked to.
    template <bool WithSender, class... Args, class C, class Handler>
    static Receiver Bind(C& component, Handler handler)
    {
        WireFingerprint::Cover<C>();
        const auto run = [&component, handler](WireReader& reader, const ConnectionPtr& sender) {
            std::tuple<Args...> arguments{WireCodec::Read<Args>(reader)...};
            if (reader.Failed())
                return;
            const auto invoke = [&](Args&... each) {
                if constexpr (WithSender)
                    (component.*handler)(sender, std::move(each)...);
                else
                    (component.*handler)(std::move(each)...);
            };
            std::apply(invoke, arguments);
        };
        return {run, [](std::string& text) { (WireCodec::Describe<Args>(text), ...); }};
    }

    template <class... Args>
    void Send(const ConnectionPtr& target, const Args&... arguments) const
    {
        WireWriter& writer = EmptyArguments();
        (WireCodec::Write(writer, arguments), ...);
        Dispatch(target, writer.Bytes());
    }

private:
    friend class ClientSession;
    friend class NetworkComponent;
    friend class NetworkObject;
    friend class ServerSession;

    bool GoesToServer() const
    {
        return route == Route::OwnerToServer || route == Route::AnyoneToServer;
    }
    static WireWriter& EmptyArguments();
    /// Logs a warning and sends nothing when this peer may not make the call.
    void Dispatch(const ConnectionPtr& target, ByteSpan arguments) const;

    NetworkComponent& component;
    Route route;
    Channel channel;
    uint32_t index = 0;
    Receiver receiver;
};

/// From the owning client to the server. The handler runs only when the sender owns the object and
/// is authenticated and active, so inside it `Owner()` is the sender.
template <class... Args>
class ServerCall final : public RemoteCall {
public:
    template <class C, class Handler>
    ServerCall(C& component, Handler handler, Channel channel = Channel::Reliable)
        : RemoteCall(component, Route::OwnerToServer, channel,
                     Bind<false, Args...>(component, handler))
    {
    }

    void operator()(const Args&... arguments) const { Send(nullptr, arguments...); }
};

/// From any client to the server. The handler takes `const ConnectionPtr& sender` first; the sender
/// is authenticated, active and observes the object.
template <class... Args>
class OpenServerCall final : public RemoteCall {
public:
    template <class C, class Handler>
    OpenServerCall(C& component, Handler handler, Channel channel = Channel::Reliable)
        : RemoteCall(component, Route::AnyoneToServer, channel,
                     Bind<true, Args...>(component, handler))
    {
    }

    void operator()(const Args&... arguments) const { Send(nullptr, arguments...); }
};

/// From the server to every client, a host's own included.
template <class... Args>
class ObserversCall final : public RemoteCall {
public:
    template <class C, class Handler>
    ObserversCall(C& component, Handler handler, Channel channel = Channel::Reliable)
        : RemoteCall(component, Route::ToObservers, channel,
                     Bind<false, Args...>(component, handler))
    {
    }

    void operator()(const Args&... arguments) const { Send(nullptr, arguments...); }
};

/// From the server to one client. Nothing is sent to a null or inactive connection.
template <class... Args>
class TargetCall final : public RemoteCall {
public:
    template <class C, class Handler>
    TargetCall(C& component, Handler handler, Channel channel = Channel::Reliable)
        : RemoteCall(component, Route::ToTarget, channel, Bind<false, Args...>(component, handler))
    {
    }

    void operator()(const ConnectionPtr& target, const Args&... arguments) const
    {
        Send(target, arguments...);
    }
};

} // namespace Zolvan
