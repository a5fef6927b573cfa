#pragma once

#include <cstdint>

namespace Tervan {

/// For tests: as long as there is one, time stands still for the whole program until it is told to go on.
class Probeuhr {
public:
    Probeuhr();
    ~Probeuhr();
    Probeuhr(const Probeuhr&) = delete;

    /// What is due by then is called before this returns, on this thread.
    void Gehe(int64_t millisekunden);
};

} // namespace Tervan
