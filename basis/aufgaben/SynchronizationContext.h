#pragma once

#include "basis/objekte/Einmalruf.h"

#include <memory>

namespace Tervan {

/// The way into a thread that takes work from others. A dispatcher sets its own
/// as the current one of its thread; what is awaited there goes on there.
///
/// It is shared with everybody who may still post, so it outlives its thread's
/// loop and cannot die inside a call from a foreign thread.
class SynchronizationContext {
public:
    virtual ~SynchronizationContext() = default;

    /// Runs `arbeit` on the thread, later. Any thread may call it. When the thread takes no more work,
    /// `arbeit` is dropped; a coroutine that waited for it ends there.
    virtual void Post(Einmalruf arbeit) = 0;
    /// Runs `arbeit` on the thread and returns when it has run; its error goes to the caller.
    virtual void Send(Einmalruf arbeit) = 0;

    /// That of the calling thread; empty when it has none.
    static const std::shared_ptr<SynchronizationContext>& Aktuell();
    static void SetzeAktuell(std::shared_ptr<SynchronizationContext> kontext);
};

} // namespace Tervan
