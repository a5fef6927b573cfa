#pragma once

#include "ui/controls/dateidialog/Dateiliste.h"
#include "ui/controls/dateidialog/Orte.h"
#include "ui/controls/fenster/Window.h"
#include "ui/core/DispatcherTimer.h"
#include "ui/core/dienste/Datei.h"

namespace Tervan::UI::Layout {
class Panel;
}

namespace Tervan::UI::Controls {

class AutoCompleteBox;
class CheckBox;
class ComboBox;
class FluentGlyphe;
class ListBox;
class TextBlock;

/// What a dialog asks for.
struct Dialogplan {
    bool Ordner = false; // else files
    std::u16string Titel;
    bool Mehrfach = false;
    std::vector<Dienste::Dateityp> Dateitypen{}; // the first is shown at the beginning; none: all files
    std::u16string Startpfad;                    // where there is none, the home folder
};

/// Lets the user choose files or folders that exist. No disk, however slow, holds up the window: whatever
/// asks one does so on another thread.
class Dateidialog final : public Window {
    TERVAN_KLASSE(Dateidialog, Window, u"Tervan.UI.Controls")

public:
    explicit Dateidialog(Dialogplan plan) : plan_(std::move(plan)) {}

    /// The full paths of what was chosen, 10,000 at most; none when the dialog was closed otherwise.
    /// Cancelling closes it.
    static Aufgabe<std::vector<std::u16string>> FrageAsync(Ref<Window> besitzer, Dialogplan plan,
                                                           CancellationToken abbruch);

    /// The folder that is shown.
    const std::u16string& Ordner() const { return verlauf_[stelle_]; }
    void Gehe(std::u16string_view pfad);

protected:
    void Aufbau() override;
    void OnClosed() override;

private:
    // The parts
    Ref<UIElement> Kopf();
    Ref<UIElement> Ortsleiste();
    Ref<UIElement> Dateien();
    Ref<UIElement> Spaltenkoepfe();
    Ref<UIElement> Fuss();
    Ref<Button> Symbolknopf(const Ref<Media::PathGeometry>& symbol, const std::u16string& name,
                            void (Dateidialog::*klick)());
    void BaueTypen(Layout::Panel& leiste);

    // Going about
    void Zurueck() { Blaettere(-1); }
    void Vor() { Blaettere(1); }
    void Hinauf();
    void Blaettere(int weite);
    /// Reads the folder, and selects what has that name.
    void Lies(std::u16string_view auswahl = {});
    void LiesNeu();
    void Nimm(const Ordnerlieferung& lieferung);
    void GeduldVorbei(DispatcherTimer&);
    void WaehleGewuenschtes();
    Aufgabe<> FindeOrte();
    void MarkiereOrt();

    // What is shown
    void Filtere();
    void OrdneNach(Dateispalte spalte);
    void ZeigeOrdnung();
    void ZeigeStand();
    /// Stays until the user goes on.
    void Melde(std::u16string meldung);

    // Keys
    void VorTaste(Eingabe::KeyEventArgs& e);
    bool Kurzbefehl(const Eingabe::KeyEventArgs& e);
    bool Listentaste(const Eingabe::KeyEventArgs& e);
    bool Pfadtaste(const Eingabe::KeyEventArgs& e);
    void ZumPfad();
    void SchalteVerborgene();
    void BeiText(Eingabe::TextInputEventArgs& e);
    Aufgabe<> ErgaenzePfad();

    // Choosing
    /// In the order in which they stand.
    std::vector<Ref<Dateieintrag>> Gewaehlte() const;
    void Bestaetige();
    Aufgabe<> PruefeAsync(std::vector<std::u16string> pfade);
    bool OeffneGewaehltenOrdner();
    void Schliesse(std::vector<std::u16string> pfade);
    std::u16string Vollstaendig(std::u16string_view text) const;
    Aufgabe<> OeffneAsync();
    Aufgabe<std::vector<std::u16string>> Gemeinte(const std::u16string& text) const;
    Aufgabe<Ref<IEnumerable>> SchlageVor(std::u16string text);
    void NeuerOrdner();
    Aufgabe<> NeuerOrdnerAsync();

    const Dialogplan plan_;
    std::vector<std::u16string> ergebnis_;
    std::vector<std::u16string> verlauf_{u"/"};
    size_t stelle_ = 0;

    CancellationTokenSource lauf_; // of the reading
    const Ref<DispatcherTimer> geduld_ = Neu<DispatcherTimer>();
    bool veraltet_ = false; // the list still shows the folder before
    bool fertig_ = false;
    std::u16string fehler_, meldung_, wunsch_;
    const Ref<Dateiliste> eintraege_ = Neu<Dateiliste>();

    Ref<Button> zurueck_, vor_, hinauf_, oeffnen_;
    Ref<AutoCompleteBox> pfad_;
    std::optional<Aufgabe<>> ergaenzung_; // of the text that stands there
    Ref<ListBox> orte_, liste_;
    Ref<ComboBox> typen_;
    Ref<CheckBox> verborgene_;
    Ref<TextBlock> leer_, stand_;
    std::vector<std::pair<Dateispalte, Ref<FluentGlyphe>>> pfeile_; // in the headers
    bool markiertOrt_ = false;
};

/// A window's service for choosing files, where the system has none.
class Dateiauswahl final : public Objekt, public Dienste::IDateiauswahl {
    TERVAN_KLASSE(Dateiauswahl, Objekt, u"Tervan.UI.Controls")

public:
    explicit Dateiauswahl(Window& besitzer) : besitzer_(besitzer) {}
    /// Gives it to all windows that are shown from now on.
    static void Biete();

    Aufgabe<std::vector<Ref<Dienste::Datei>>> OeffneAsync(Dienste::DateiOeffnenOptionen optionen,
                                                          CancellationToken abbruch) override;
    Aufgabe<std::vector<Ref<Dienste::Ordner>>> WaehleOrdnerAsync(Dienste::OrdnerOptionen optionen,
                                                                 CancellationToken abbruch) override;

private:
    Window& besitzer_; // it holds this
};

} // namespace Tervan::UI::Controls
