#pragma once

#include "ui/controls/ansichten/Ablauf.h"
#include "ui/vorlagen/ContentControl.h"

namespace Tervan::UI::Controls {

/// How much of a sheet is seen.
enum class SheetZustand : uint8_t { Verborgen, Eingeklappt, Halb, Ganz };
TERVAN_AUFZAEHLUNG(SheetZustand, Verborgen, Eingeklappt, Halb, Ganz)

enum class SheetKante : uint8_t { Unten, Rechts, Links };
TERVAN_AUFZAEHLUNG(SheetKante, Unten, Rechts, Links)

/// Slides in from an edge, over what stands there. The user drags it to where it rests. Give it the whole
/// area in front of the content.
class Sheet : public ContentControl, public Eingabe::ITaktTeilnehmer {
    TERVAN_KLASSE(Sheet, ContentControl, u"Tervan.UI.Controls")
    TERVAN_STANDARDEREIGNIS(ZustandGeaendert)

public:
    TERVAN_EIGENSCHAFT(SheetZustand, Zustand)
    static const RoutedEvent<RoutedEventArgs> ZustandGeaendertEvent;
    TERVAN_EIGENSCHAFT(SheetKante, Kante)
    /// The rest of the area can't be used until the sheet is closed.
    TERVAN_EIGENSCHAFT(bool, IsModal)
    /// Over the rest of the area.
    TERVAN_EIGENSCHAFT(Ref<Media::Brush>, Schleier)
    /// What stays of one at the bottom when it is folded.
    TERVAN_EIGENSCHAFT(double, PeekHoehe)
    /// Of one at a side.
    TERVAN_EIGENSCHAFT(double, BlattBreite)

    bool Takt(int64_t zeit) override;

protected:
    void Aufbau() override;
    ControlTemplate* StandardVorlage() const override;
    void OnApplyTemplate() override;

private:
    class Flaeche;
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();

    bool IstUnten() const { return Kante() == SheetKante::Unten; }
    double AusdehnungVon(SheetZustand zustand) const;
    std::vector<SheetZustand> Erlaubt() const;
    void MassGeaendert();
    void Angeordnet(Size platz, double blatthoehe);
    void Stelle();
    void SetzeAusdehnung(double ausdehnung);
    void Gewechselt();
    void Bewege(double ziel);
    void Raste(double ziel);
    void Schliesse(RoutedEventArgs& e);

    double Entlang(Point weg) const;
    void BeimSchleier(UIElement&, Eingabe::PointerEventArgs& e);
    void BeginntZug(UIElement&, Eingabe::ManipulationStartedEventArgs& e);
    void Gezogen(UIElement&, Eingabe::ManipulationDeltaEventArgs& e);
    void Geschleudert(UIElement&, Eingabe::ManipulationInertiaStartingEventArgs& e);
    void Losgelassen(UIElement&, Eingabe::ManipulationCompletedEventArgs& e);
    void BeiTaste(Eingabe::KeyEventArgs& e);
    void MacheZiehbar(UIElement& teil, Eingabe::ManipulationModes dazu);
    void KlappeUm();
    void BeimGriff(UIElement&, Eingabe::TappedEventArgs& e);
    void BeiGrifftaste(UIElement&, Eingabe::KeyEventArgs& e);
    void BeiZurueck(RoutedEventArgs& e);

    Size platz_;            // of the last arrange
    double blatthoehe_ = 0; // that the content of one at the bottom wants
    double ausdehnung_ = 0; // so much of the sheet is seen
    double anfang_ = 0;     // the same when the finger took it
    bool zieht_ = false;
    double von_ = 0, nach_ = 0;
    Ablauf ablauf_;
};

class BottomSheet : public Sheet {
    TERVAN_KLASSE(BottomSheet, Sheet, u"Tervan.UI.Controls")
};

class SideSheet : public Sheet {
    TERVAN_KLASSE(SideSheet, Sheet, u"Tervan.UI.Controls")

private:
    static void RichteKlasseEin();
};

} // namespace Tervan::UI::Controls
