#pragma once

#include "ui/controls/terminal/TerminalZeichner.h"
#include "ui/core/Visual.h"

namespace Tervan::UI::Controls {

class TerminalView;

/// One row of a terminal view. It stays with its line when that moves, and draws it only when something about
/// it has changed.
class TerminalZeilenBild final : public Visual {
    TERVAN_KLASSE(TerminalZeilenBild, Visual, u"Tervan.UI.Controls")

public:
    struct Stand {
        Ref<TerminalZeile> Zeile;
        int64_t Zeilenstand = -1;
        int64_t Generation = -1;
        TerminalSpanne Auswahl;
        bool BlinktAus = false;
        friend bool operator==(const Stand&, const Stand&) = default;
    };
    /// Needs the buffer's lock.
    void Zeige(Stand stand);
    const TerminalZeile* Zeile() const { return stand_.Zeile.get(); }
    bool Blinkt() const { return blinkt_; }

protected:
    void OnRender(Media::DrawingContext& ziel) override;

private:
    Stand stand_;
    bool blinkt_ = false;
};

/// The cursor, or the text that an input method puts together there.
class TerminalCursorBild final : public Visual {
    TERVAN_KLASSE(TerminalCursorBild, Visual, u"Tervan.UI.Controls")

public:
    bool Sichtbar = false;
    bool Ausgeblendet = false; ///< while it blinks
    std::u16string Vorlaeufig;

protected:
    void OnRender(Media::DrawingContext& ziel) override;

private:
    void ZeichneCursor(Media::DrawingContext& ziel, TerminalView& ansicht) const;
    void ZeichneVorlaeufig(Media::DrawingContext& ziel, TerminalView& ansicht) const;
};

} // namespace Tervan::UI::Controls
