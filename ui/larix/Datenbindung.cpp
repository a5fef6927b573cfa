#include "ui/larix/Datenbindung.h"

#include "basis/fehler/Meldung.h"
#include "basis/fehler/Solange.h"
#include "ui/larix/Werteleser.h"

namespace Tervan::UI::Markup::Laufzeit {

void Datenbindung::Beginne(Bindungsart art) {
    const auto ziel = ziel_.Hole();
    if (eigenschaft_.Feld)
        if (auto& objekt = static_cast<TervanObject&>(*ziel); objekt.HasLocalValue(*eigenschaft_.Feld))
            vorher_ = eigenschaft_.Feld->LiesAus(objekt);
    Uebernimm();
    if (art == Bindungsart::OneTime) {
        offen_ = false;
        return;
    }
    inBeideRichtungen_ = art == Bindungsart::TwoWay;
    datenabo_ = pfad_.Abonniere(*daten_, {this, &Datenbindung::Uebernimm});
    if (eigenschaft_.Feld)
        zielabo_ = static_cast<TervanObject&>(*ziel).Abonniere(*eigenschaft_.Feld,
                                                               {this, &Datenbindung::ZielGeaendert});
}

void Datenbindung::Dispose() {
    for (Ref<Griff>* abo : {&datenabo_, &zielabo_})
        if (*abo)
            std::exchange(*abo, nullptr)->Dispose();
}

void Datenbindung::Uebernimm() {
    if (const auto ansicht = ansicht_.Hole(); ansicht && !beschaeftigt_)
        ansicht->FolgeDaten([this] { Setze(); });
}

void Datenbindung::HoleNach() {
    gemerkt_ = false;
    if (std::exchange(offen_, false) && pfad_.TryGet(*daten_))
        Setze();
}

void Datenbindung::Setze() {
    const auto ziel = ziel_.Hole();
    if (!ziel)
        return;
    const auto quelle = pfad_.TryGet(*daten_);
    auto wert = quelle ? Werteleser::TryWandle(*quelle, eigenschaft_.Werttyp(),
                                               !*quelle && eigenschaft_.NimmtNull())
                       : vorher_; // the value of other data doesn't stay where these have none
    if (quelle && !wert)
        return MeldeEinmal(u"LXL0106",
                           Formatiere(u"Der Wert „{0}“ aus „{1}“ passt nicht zu {2} ({3}).", *quelle, pfad_,
                                      eigenschaft_.Name(), eigenschaft_.Werttyp().Name()));
    const bool vorher = std::exchange(beschaeftigt_, true);
    try {
        if (wert)
            eigenschaft_.Setze(*ziel, *wert);
        else if (eigenschaft_.Feld)
            static_cast<TervanObject&>(*ziel).ClearValue(*eigenschaft_.Feld);
    } catch (...) {
        MeldeEinmal(u"LXL0105", Formatiere(u"{0} liess sich nicht setzen: {1}", eigenschaft_.Name(),
                                           Beschreibe(std::current_exception()).Nachricht));
    }
    beschaeftigt_ = vorher;
    offen_ = false;
    if (quelle && eigenschaft_.Feld && !eigenschaft_.Feld->Gilt(static_cast<TervanObject&>(*ziel), *wert))
        Merke();
}

/// The element lacks the value, which may depend on data that come later.
void Datenbindung::Merke() {
    offen_ = true;
    if (const auto ansicht = ansicht_.Hole(); ansicht && !std::exchange(gemerkt_, true))
        ansicht->offene_.push_back({this, &Datenbindung::HoleNach});
}

void Datenbindung::ZielGeaendert() {
    const auto ansicht = ansicht_.Hole();
    const auto ziel = ziel_.Hole();
    if (!ansicht || !ziel)
        return;
    if (ansicht->folgtDaten_)
        return Merke();
    offen_ = false;
    if (inBeideRichtungen_ && !beschaeftigt_)
        Schreibe(*ansicht, static_cast<TervanObject&>(*ziel));
}

void Datenbindung::Schreibe(LarixErgebnis& ansicht, const TervanObject& ziel) {
    const auto wert = LarixLaufzeitLeser::ZuDaten(eigenschaft_.Feld->LiesAus(ziel));
    bool geschrieben = false;
    Solange(beschaeftigt_, [&] { geschrieben = pfad_.TrySet(*daten_, wert); });
    if (geschrieben)
        ansicht.Eingegeben(pfad_.ToString(), wert);
    else
        MeldeEinmal(u"LXL0106",
                    Formatiere(u"„{0}“ lässt sich nicht schreiben (fehlt ein Objekt auf dem Weg?).", pfad_));
    // The program may have corrected what was typed.
    const auto jetzt = pfad_.TryGet(*daten_);
    if (geschrieben && jetzt && *jetzt != wert && !(*jetzt && wert && (*jetzt)->Equals(*wert)))
        Uebernimm();
}

void Datenbindung::MeldeEinmal(const char16_t* id, std::u16string text) {
    auto ansicht = ansicht_.Hole();
    if (ansicht && !std::exchange(gemeldet_, true))
        ansicht->Melde(id, ort_.Zeile, ort_.Spalte, std::move(text));
}

} // namespace Tervan::UI::Markup::Laufzeit
