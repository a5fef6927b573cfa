#pragma once

#include "ui/editor/CodeDokument.h"

namespace Tervan::UI::Controls {

/// Keeps what stood on lines that are gone, until the change is taken back that has removed them. A `T` has a
/// number of a line, `Zeile`.
template <typename T>
class Zeilenablage {
public:
    /// `eintrag` stands on a line that `verschiebung` removes.
    void Lege(T eintrag, const CodeZeilenVerschiebung& verschiebung) {
        eintrag.Zeile = verschiebung.Anfaengliche(eintrag.Zeile);
        if (verschiebung.Schritt != 0)
            abgelegte_.emplace_back(verschiebung.Schritt, std::move(eintrag));
    }
    /// What is back with its line. To be asked first, since a change can remove other lines as well.
    std::vector<T> Hole(const CodeZeilenVerschiebung& verschiebung) {
        std::vector<T> geholte;
        if (std::ranges::any_of(verschiebung.Stellen, [](auto& s) { return s.Delta > 0; }))
            std::erase_if(abgelegte_, [&](auto& abgelegt) {
                const bool zurueck = abgelegt.first == verschiebung.Schritt;
                if (zurueck)
                    geholte.push_back(std::move(abgelegt.second));
                return zurueck;
            });
        return geholte;
    }
    void Leere() { abgelegte_.clear(); }

private:
    std::vector<std::pair<int32_t, T>> abgelegte_; // with the number of the step
};

} // namespace Tervan::UI::Controls
