/*
 * Keeps one shared pointer per thread, so setting a context on one thread never changes what
 * another sees.
 */
#include "basis/aufgaben/SynchronizationContext.h"

namespace Tervan {

namespace {
thread_local std::shared_ptr<SynchronizationContext> aktuell;
}

const std::shared_ptr<SynchronizationContext>& SynchronizationContext::Aktuell() { return aktuell; }

void SynchronizationContext::SetzeAktuell(std::shared_ptr<SynchronizationContext> kontext) {
    aktuell = std::move(kontext);
}

} // namespace Tervan
