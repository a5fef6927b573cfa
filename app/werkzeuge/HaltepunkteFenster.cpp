#include "app/werkzeuge/HaltepunkteFenster.h"

#include "app/werkzeuge/Spalten.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "ui/controls/tabelle/zeilen/DataGridZeilenbereich.h"
#include "ui/core/eingabe/GestenEventArgs.h"
#include "ui/core/eingabe/KeyEventArgs.h"

namespace Tervan::Studio::App {

using namespace UI::Controls;

static const Werkzeug<HaltepunkteFenster> werkzeug({.Id = u"debuggen.haltepunkte",
                                                    .Titel = u"Haltepunkte",
                                                    .Platz = Werkzeugplatz::Rechts,
                                                    .Rang = 30,
                                                    .Befehl = u"debuggen.fenster.haltepunkte"});

std::u16string HaltepunktEintrag::Ort() const {
    return Verbinde(Pfad::Name(Punkt.Datei), u", Zeile ", Punkt.Zeile + 1);
}

void HaltepunkteFenster::Aufbau() {
    Werkzeugfenster::Aufbau();
    using E = HaltepunktEintrag;
    MacheNiedrig(*tabelle_);
    tabelle_->SetCanUserSortColumns(false);
    tabelle_->Columns().Add(Spalte<DataGridCheckBoxColumn>(
        u"", 32, u"Aktiv", +[](E& e) { return bool(e.Punkt.Aktiv); },
        [this](E& e, const bool& aktiv) { Aendere(e, [&](Haltepunkt& p) { p.Aktiv = aktiv; }); }));
    tabelle_->Columns().Add(Spalte<DataGridTextColumn>(
        u"Ort", 240, u"Ort", +[](E& e) { return e.Ort(); }));
    FuegeTextspalte(u"Bedingung", u"Bedingung", &Haltepunkt::Bedingung);
    FuegeTextspalte(u"Trefferzahl", u"Trefferzahl", &Haltepunkt::Trefferzahl);
    FuegeTextspalte(u"Protokollmeldung", u"Protokoll", &Haltepunkt::Protokoll);
    tabelle_->Flaeche().AddHandler(TappedEvent, [this](UIElement&, UI::Eingabe::TappedEventArgs&) {
        const Ref<HaltepunktEintrag> eintrag(Gewaehlter());
        if (!eintrag || tabelle_->Bearbeitung.IstOffen())
            return;
        Geoeffnet(eintrag->Punkt);
        tabelle_->Focus(); // the next click may begin to edit
    });
    tabelle_->AddHandler(PreviewKeyDownEvent, [this](UIElement&, UI::Eingabe::KeyEventArgs& e) {
        const Ref<HaltepunktEintrag> eintrag(Gewaehlter());
        if (e.Key != UI::Eingabe::Key::Delete || !eintrag || tabelle_->Bearbeitung.IstOffen())
            return;
        e.Handled = true;
        punkte_->Entferne(eintrag->Punkt.Datei, eintrag->Punkt.Zeile);
    });
    SetContent(Ref<Objekt>(tabelle_));
}

/// White space alone is nothing.
void HaltepunkteFenster::FuegeTextspalte(const char16_t* kopf, const char16_t* name,
                                         std::optional<std::u16string> Haltepunkt::*text) {
    using E = HaltepunktEintrag;
    auto spalte = Neu<DataGridTextColumn>();
    spalte->SetHeader(Verpacke(kopf));
    spalte->SetWidth(UI::Layout::GridLength::Pixel(160));
    spalte->SetBinding(Zellbindung::Aus(UI::Bindung::BindingPath::Stufe<E, std::u16string>(
                                            name, [text](E& e) { return (e.Punkt.*text).value_or(u""); },
                                            [this, text](E& e, const std::u16string& wert) {
                                                Aendere(e, [&](Haltepunkt& p) {
                                                    const auto rest = Trimme(wert);
                                                    p.*text = rest.empty()
                                                                  ? std::nullopt
                                                                  : std::optional(std::u16string(rest));
                                                });
                                            }),
                                        true));
    tabelle_->Columns().Add(spalte);
}

template <typename F>
void HaltepunkteFenster::Aendere(HaltepunktEintrag& eintrag, F&& aendere) {
    const Haltepunkt vorher = eintrag.Punkt;
    aendere(eintrag.Punkt);
    if (eintrag.Punkt != vorher)
        punkte_->Setze(eintrag.Punkt);
}

void HaltepunkteFenster::Setze(Ref<Haltepunkte> punkte) {
    punkte_ = std::move(punkte);
    Aktualisiere();
}

/// What was selected stays so.
void HaltepunkteFenster::Aktualisiere() {
    const Ref<HaltepunktEintrag> gewaehlter(Gewaehlter());
    auto zeilen = Neu<UI::ObservableCollection>();
    int32_t index = -1;
    for (const Haltepunkt& p : punkte_->Alle()) {
        if (gewaehlter && gewaehlter->Punkt.Datei == p.Datei && gewaehlter->Punkt.Zeile == p.Zeile)
            index = zeilen->Count();
        zeilen->Add(Neu<HaltepunktEintrag>(p, punkte_->Stand(p.Datei, p.Zeile).value_or(HaltepunktStand())));
    }
    tabelle_->SetItemsSource(zeilen);
    tabelle_->SetSelectedIndex(index);
}

HaltepunktEintrag* HaltepunkteFenster::Gewaehlter() const {
    return Als<HaltepunktEintrag>(tabelle_->ZeileBei(tabelle_->SelectedIndex()));
}

} // namespace Tervan::Studio::App
