#include "app/werkzeuge/HaltepunkteFenster.h"

#include "app/werkzeuge/Werkzeugtabelle.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "ui/controls/tabelle/spalten/DataGridCheckBoxColumn.h"
#include "ui/controls/tabelle/zeilen/DataGridZeilenbereich.h"
#include "ui/core/automation/AutomationDaten.h"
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
    tabelle_->Automation().SetName(u"Haltepunkte");
    MacheNiedrig(*tabelle_);
    tabelle_->SetCanUserSortColumns(false);
    tabelle_->Columns().Add(Spalte<E, DataGridCheckBoxColumn>(
        u"", 32, [](E& e) { return e.Punkt.Aktiv; },
        [this](E& e, const bool& aktiv) { Aendere(e, [&](Haltepunkt& p) { p.Aktiv = aktiv; }); }));
    tabelle_->Columns().Add(Spalte<E>(u"Ort", 240, &E::Ort));
    FuegeTextspalte(u"Bedingung", &Haltepunkt::Bedingung);
    FuegeTextspalte(u"Trefferzahl", &Haltepunkt::Trefferzahl);
    FuegeTextspalte(u"Protokollmeldung", &Haltepunkt::Protokoll);
    tabelle_->Flaeche().AddHandler(TappedEvent, [this](UIElement&, UI::Eingabe::TappedEventArgs&) {
        const auto eintrag = GewaehlteZeile<E>(*tabelle_);
        if (!eintrag || tabelle_->Bearbeitung.IstOffen())
            return;
        Geoeffnet(eintrag->Punkt);
        tabelle_->Focus(); // the next click may begin to edit
    });
    tabelle_->AddHandler(PreviewKeyDownEvent, [this](UIElement&, UI::Eingabe::KeyEventArgs& e) {
        const auto eintrag = GewaehlteZeile<E>(*tabelle_);
        if (e.Key != UI::Eingabe::Key::Delete || !eintrag || tabelle_->Bearbeitung.IstOffen())
            return;
        e.Handled = true;
        punkte_->Entferne(eintrag->Punkt.Datei, eintrag->Punkt.Zeile);
    });
    SetContent(Ref<Objekt>(tabelle_));
}

/// White space alone is nothing.
void HaltepunkteFenster::FuegeTextspalte(const char16_t* kopf,
                                         std::optional<std::u16string> Haltepunkt::*text) {
    using E = HaltepunktEintrag;
    const auto lies = [text](E& e) { return (e.Punkt.*text).value_or(u""); };
    const auto schreibe = [this, text](E& e, const std::u16string& wert) {
        Aendere(e, [&](Haltepunkt& p) {
            const std::u16string rest(Trimme(wert));
            p.*text = rest.empty() ? std::nullopt : std::optional(rest);
        });
    };
    tabelle_->Columns().Add(Spalte<E>(kopf, 160, lies, schreibe));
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

void HaltepunkteFenster::Aktualisiere() {
    std::vector<Ref<HaltepunktEintrag>> zeilen;
    for (const Haltepunkt& p : punkte_->Alle())
        zeilen.push_back(
            Neu<HaltepunktEintrag>(p, punkte_->Stand(p.Datei, p.Zeile).value_or(HaltepunktStand())));
    ZeigeZeilen(*tabelle_, zeilen,
                [](const HaltepunktEintrag& e) { return std::tie(e.Punkt.Datei, e.Punkt.Zeile); });
}

} // namespace Tervan::Studio::App
