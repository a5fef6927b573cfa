#pragma once

#include "basis/zahlen/DateTime.h"

namespace Tervan {

/// The clock on the wall, where the user is.
struct Ortszeit {
    static DateTime Jetzt();
    static DateTime Heute() { return Jetzt().Datum(); }
    /// How long it takes until another day begins; in nights when clocks change, too.
    static TimeSpan BisMorgen();
};

/// Stops that clock on this thread, at seconds since 1970 (UTC), as long as it lives. For tests.
class Zeithalt {
public:
    explicit Zeithalt(int64_t sekunden);
    ~Zeithalt();
    Zeithalt(const Zeithalt&) = delete;
};

} // namespace Tervan
