#pragma once

#include "basis/objekte/Einmalruf.h"

#include <cstdint>
#include <memory>

namespace Tervan {

/// Tells work whether it is still wanted. A token made without a source never cancels.
class CancellationToken {
public:
    /// Keeps a callback registered as long as it lives.
    class Anmeldung {
    public:
        Anmeldung() = default;
        Anmeldung(Anmeldung&&) noexcept = default;
        Anmeldung& operator=(Anmeldung&& a) noexcept;
        ~Anmeldung() { Dispose(); }
        /// Does not wait for a callback that runs on another thread just now.
        void Dispose() noexcept;

    private:
        friend class CancellationToken;
        std::shared_ptr<class Abbruchstand> stand_;
        uint64_t nummer_ = 0;
    };

    CancellationToken() = default;

    bool KannAbbrechen() const { return stand_ != nullptr; }
    bool IstAbgebrochen() const;
    /// Raises an OperationCanceledException once cancelled.
    void Pruefe() const;
    /// Calls `ruf` on the thread that cancels; here and at once when that has happened.
    [[nodiscard]] Anmeldung BeiAbbruch(Einmalruf ruf) const;

    friend bool operator==(const CancellationToken&, const CancellationToken&) = default;

private:
    friend class CancellationTokenSource;
    std::shared_ptr<Abbruchstand> stand_;
};

/// Cancels the work that was given its token. Copies are the same source.
class CancellationTokenSource {
public:
    CancellationTokenSource();

    const CancellationToken& Token() const { return token_; }
    /// Calls every callback, even if one fails; the first error comes out at the end. Again, it does nothing.
    void BrichAb() const;
    /// Cancels after that many milliseconds, in place of an earlier time-out. The callbacks run in the pool
    /// then.
    void BrichAbNach(int64_t dauer) const;

    friend bool operator==(const CancellationTokenSource&, const CancellationTokenSource&) = default;

private:
    CancellationToken token_;
};

} // namespace Tervan
