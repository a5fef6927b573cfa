#pragma once

#include "ui/core/Anwendung.h"

namespace Tervan::UI::Controls {

/// Reports that a limit is reached. What lies beyond is left out.
inline void MeldeUeberlauf(std::u16string text) {
    Anwendung::MeldeAusnahme(std::make_exception_ptr(InvalidOperationException(std::move(text))));
}

/// Tells of changes whose handlers may make others: up to 16 inside each other, and what comes then together
/// at the end. When that never ends, the rest is left out.
class Meldefolge {
public:
    /// `melde()` tells what is pending, and answers whether there was anything.
    template <typename F, typename G>
    void Melde(F&& melde, G&& verwirf, const char16_t* ueberlauf) {
        if (tiefe_ >= Hoechstens)
            return;
        const Tiefer tiefer{tiefe_};
        melde();
        if (tiefe_ > 1)
            return;
        for (int i = 0; i < Hoechstens; i++)
            if (!melde())
                return;
        if (verwirf())
            MeldeUeberlauf(ueberlauf);
    }

private:
    static constexpr int Hoechstens = 16;
    struct Tiefer {
        explicit Tiefer(int& tiefe) : tiefe_(tiefe) { tiefe_++; }
        ~Tiefer() { tiefe_--; }
        int& tiefe_;
    };
    int tiefe_ = 0;
};

} // namespace Tervan::UI::Controls
