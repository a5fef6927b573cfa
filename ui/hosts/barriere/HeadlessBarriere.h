#pragma once

#include "ui/hosts/IHostWindow.h"
#include "ui/hosts/barriere/BarriereKnoten.h"

namespace Tervan::UI::Hosts {

class BarriereStand;

/// A snapshot as text, one line for each element, such as
///
///     Fenster "Einstellungen"
///       Gruppe "Schrift"
///         Schieberegler "Größe" = 12 Fokussiert [BereichSetzen]
///         Kontrollkaestchen "Fett" Angekreuzt [Umschalten]
///       Schaltflaeche "OK" Inaktiv
///
/// with its role, name, value, states, and what can be done with it.
std::string AlsText(const BarriereStand& stand);

/// The assistive program of a window without a screen.
class HeadlessBarriere : public IHostBarriere {
public:
    ~HeadlessBarriere();
    void SetzeBarriere(Barrierebaum* baum) override;
    Barrierebaum* Barriere() const { return baum_.get(); }

    /// All that was told since the tree became active.
    std::vector<BarriereEreignis> Barriereereignisse;

protected:
    /// The window as AlsText shows it. An inactive tree stays so.
    std::string LiesVor() const;

private:
    Ref<Barrierebaum> baum_;
    Rueckruf<const BarriereStand&, std::span<const BarriereEreignis>> hoere_ =
        [this](const BarriereStand&, std::span<const BarriereEreignis> neue) {
            Barriereereignisse.insert(Barriereereignisse.end(), neue.begin(), neue.end());
        };
};

} // namespace Tervan::UI::Hosts
