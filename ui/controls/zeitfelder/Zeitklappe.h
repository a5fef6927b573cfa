#pragma once

#include "basis/objekte/Wert.h"
#include "basis/zahlen/DateTime.h"
#include "ui/layout/DockPanel.h"

namespace Tervan::UI::Layout {
class Grid;
}

namespace Tervan::UI::Controls {

class Button;
class Calendar;
class Walze;

/// What drops down from a field for times: drums for hours and minutes, a calendar, or both. With drums, the
/// choice counts when it is confirmed.
class Zeitklappe final : public Layout::DockPanel {
    TERVAN_KLASSE(Zeitklappe, Layout::DockPanel, u"Tervan.UI.Controls")

public:
    explicit Zeitklappe(bool mitKalender);

    /// How the drums divide the day.
    struct Einteilung {
        bool Zwoelf = false, Sekunden = false;
        int32_t Schritt = 1; // of the minutes
        std::u16string Vormittag{}, Nachmittag{};
        TERVAN_VERBUND(Einteilung, Zwoelf, Sekunden, Schritt, Vormittag, Nachmittag)
    };
    void Stelle(Einteilung einteilung);
    /// What of it is shown: at least one of the two.
    void Teile(bool mitKalender, bool mitZeit);
    bool ZeigtZeit() const { return zeigtZeit_; }

    /// Shows a moment and takes the focus.
    void Oeffne(std::optional<DateTime> tag, TimeSpan uhrzeit);
    TimeSpan Uhrzeit() const;
    void Zeige(TimeSpan uhrzeit);
    /// Null without one.
    Calendar* Kalender() const { return kalender_.get(); }

    /// Nothing for the day where there is no calendar, and midnight where there are no drums.
    Ereignis<std::optional<DateTime>, TimeSpan> Uebernommen;
    Ereignis<> Abgebrochen;

protected:
    void Aufbau() override;

private:
    void Uebernimm();
    void KnopfGeklickt(UIElement& knopf, RoutedEventArgs& e);
    void TagBestaetigt(DateTime) {
        if (!zeigtZeit_)
            Uebernimm();
    }
    void BeiTaste(UIElement&, Eingabe::KeyEventArgs& e);
    Ref<Walze> NeueWalze(Ref<Walze> walze, std::u16string name);

    const Ref<Calendar> kalender_;
    const Ref<Layout::Grid> walzen_, leiste_;
    const Ref<Button> ja_, nein_;
    std::optional<Einteilung> einteilung_; // for which there are drums
    Ref<Walze> stunde_, minute_, sekunde_, tageszeit_;
    bool zeigtKalender_ = false, zeigtZeit_ = true;
};

} // namespace Tervan::UI::Controls
