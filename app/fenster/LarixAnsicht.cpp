#include "app/fenster/LarixAnsicht.h"

#include "app/kern/ErweiterungsVerwaltung.h"
#include "app/protokoll/DatenWerte.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"
#include "ui/core/Nebenbei.h"
#include "ui/text/TextBlock.h"

namespace Tervan::Studio::App {

using namespace UI::Markup::Laufzeit;

void LarixAnsicht::Aufbau() {
    ContentControl::Aufbau();
    ZeigeText(u"Wird geladen…");
}

Aufgabe<> LarixAnsicht::LadeAsync() {
    const Ref ich(this);
    if (geschlossen_)
        co_return;
    const int32_t ladung = ++ladung_;
    IStudio& studio = studio_;
    const auto fenster = studio.Fenster();
    std::optional<InhaltErgebnis> inhalt;
    std::u16string fehler = u"Die Erweiterung ist nicht aktiv oder der Erweiterungs-Host fehlt.";
    try {
        inhalt = co_await studio.Erweiterungen().InhaltAsync(Ansicht().Id, instanz_, argument_);
    } catch (...) {
        fehler = Beschreibe(std::current_exception()).Nachricht;
    }
    if (geschlossen_ || ladung_ != ladung)
        co_return;
    if (inhalt)
        Baue(*inhalt);
    else if (studio.Host().IstAngehalten())
        ZeigeAngehalten();
    else
        Scheitere(fehler);
}

void LarixAnsicht::Baue(const InhaltErgebnis& inhalt) {
    if (!inhalt.Larix || inhalt.Larix->size() > MaxZeichen)
        return Scheitere(Verbinde(u"Das LARIX fehlt oder hat mehr als ", MaxZeichen, u" Zeichen."));
    const auto grund = DatenWerte::Pruefe(inhalt.Daten);
    const Ref<LarixObjekt> daten(grund.empty() ? Als<LarixObjekt>(JsonBruecke::Wandle(inhalt.Daten))
                                               : nullptr);
    if (!daten)
        return Scheitere(
            Verbinde(u"Die Daten der Ansicht sind ungültig: ", grund.empty() ? u"kein Objekt." : grund));
    LoeseAb();
    daten_ = daten;
    gebaute_ = LarixLaufzeitLeser::Lies(*inhalt.Larix, daten_, {this, &LarixAnsicht::BeiEreignis});
    const auto& meldungen = gebaute_->Meldungen();
    for (const LarixMeldung& meldung : meldungen)
        Schreibe(meldung);
    gebaute_->Gemeldet += {this, &LarixAnsicht::Schreibe};
    gebaute_->Eingegeben += {this, &LarixAnsicht::BeiEingabe};
    if (auto* wurzel = gebaute_->Wurzel())
        SetContent(Ref<Objekt>(wurzel));
    else if (meldungen.empty())
        Scheitere(u"Das LARIX ergibt keine Oberfläche.");
    else
        Scheitere(Verbinde(u"Zeile ", meldungen[0].Zeile, u", Spalte ", meldungen[0].Spalte, u": ",
                           meldungen[0].Text));
}

// What the user does -----------------------------------------------------------------------------------

void LarixAnsicht::BeiEreignis(const LarixEreignisFall& fall) {
    studio_.Host().MeldeEreignis({instanz_, fall.Handler, fall.ElementName});
}

void LarixAnsicht::BeiEingabe(const std::u16string& name, const Ref<Objekt>& wert) {
    try {
        studio_.Host().MeldeEingabe({instanz_, name, DatenWerte::ZuJson(JsonBruecke::Roh(wert.get()))});
    } catch (const Ausnahme& fehler) {
        Notiere(Verbinde(u": Eingabe „", name, u"“ nicht gesendet: ", fehler.Nachricht()));
    }
}

// What the extension does --------------------------------------------------------------------------------

void LarixAnsicht::UebernimmDaten(const DatenParameter& neue) {
    if (!daten_ || geschlossen_)
        return;
    const Json wert = neue.Wert.IstDa() ? neue.Wert : Json(nullptr); // which it may have been
    const auto grund = DatenWerte::Pruefe(wert);
    if (!grund.empty() || !JsonBruecke::Setze(*daten_, neue.Pfad, JsonBruecke::Wandle(wert)))
        Notiere(Verbinde(u": Daten für „", neue.Pfad, u"“ abgelehnt", grund.empty() ? u"" : u": ", grund));
}

void LarixAnsicht::ZeigeAngehalten() {
    if (geschlossen_)
        return;
    LoeseAb();
    ZeigeText(u"Der Erweiterungs-Host wurde nach 3 Abstürzen angehalten.");
}

void LarixAnsicht::Schliesse() {
    if (std::exchange(geschlossen_, true))
        return;
    LoeseAb();
    studio_.Host().MeldeGeschlossen(instanz_);
}

// Messages -------------------------------------------------------------------------------------------------

void LarixAnsicht::Schreibe(const LarixMeldung& meldung) {
    Notiere(Verbinde(u" ", meldung.Zeile, u":", meldung.Spalte, u" ", meldung.Id, u" ", meldung.Text));
}

void LarixAnsicht::Notiere(std::u16string_view text) {
    studio_.Melde(u"Erweiterungen", Verbinde(ansicht_.Erweiterung, u"/", Ansicht().Id, text));
}

void LarixAnsicht::Scheitere(std::u16string_view text) {
    LoeseAb();
    Notiere(Verbinde(u": ", text));
    ZeigeText(Verbinde(u"Die Ansicht lässt sich nicht zeigen.\n", text));
}

void LarixAnsicht::ZeigeText(std::u16string_view text) {
    auto block = Neu<UI::Controls::TextBlock>();
    block->SetText(std::u16string(text));
    block->SetTextWrapping(UI::Controls::TextWrapping::Wrap);
    block->SetMargin({8, 8, 8, 8});
    SetContent(Ref<Objekt>(block));
}

void LarixAnsicht::LoeseAb() {
    if (const auto alte = std::exchange(gebaute_, nullptr))
        alte->Dispose();
}

} // namespace Tervan::Studio::App
