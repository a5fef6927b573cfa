#pragma once

#include "ui/controls/dialoge/Dialogkarten.h"

namespace Tervan::UI::Controls {

/// The sign of a task. From SchildBlau on, a coloured band stands above the text.
enum class TaskDialogIcon : uint8_t {
    None,
    Information,
    Warning,
    Error,
    Shield,
    SchildBlau,
    SchildGrau,
    SchildGelb,
    SchildRot,
    SchildGruen,
};

/// What a task card shows. Empty texts have no place on it.
struct Aufgabenseite {
    TaskDialogIcon Symbol = TaskDialogIcon::None;
    std::u16string Ueberschrift, Text;
    std::vector<std::u16string> Wahlen; // of which one can be chosen
    bool MitFortschritt = false;
    std::vector<MessageBoxResult> Antworten{MessageBoxResult::Ok}; // the first one for Enter

    std::u16string Details; // seen on demand
    bool DetailsImFuss = false;
    std::u16string Bestaetigung; // beside a check box: "Nicht mehr fragen"
    TaskDialogIcon Fusssymbol = TaskDialogIcon::None;
    std::u16string Fusszeile;
};

/// A task with choices and details:
///
///     auto karte = Neu<Aufgabenkarte>();
///     karte->SetSeite({.Ueberschrift = u"Wohin damit?", .Wahlen = {u"Hierher", u"Daneben"}});
///     if (co_await karte->ZeigeAsync(*fenster) == MessageBoxResult::Ok && karte->Wahl() == 1) …
class Aufgabenkarte : public Dialogkarte {
    TERVAN_KLASSE(Aufgabenkarte, Dialogkarte, u"Tervan.UI.Controls")

public:
    const Aufgabenseite& Seite() const { return seite_; }
    void SetSeite(Aufgabenseite seite);
    /// In percent; open while nobody knows how long it takes.
    TERVAN_EIGENSCHAFT(double, Fortschritt)

    // What the user has done on the page -------------------------------------------------

    /// Of the choices; -1 for none.
    TERVAN_EIGENSCHAFT(int32_t, Wahl)
    TERVAN_EIGENSCHAFT(bool, IstBestaetigt)
    TERVAN_EIGENSCHAFT(bool, ZeigtDetails)

    static Kartenzeichen Symbol(TaskDialogIcon symbol);

protected:
    ControlTemplate* StandardVorlage() const override;
    std::u16string Ansage() const override {
        return seite_.Ueberschrift.empty() ? seite_.Text : seite_.Ueberschrift;
    }

private:
    static void RichteKlasseEin();
    void Umgeschaltet(RoutedEventArgs& e);
    void Geklappt(RoutedEventArgs& e);

    Aufgabenseite seite_;
};

} // namespace Tervan::UI::Controls
