#include "ui/larix/Datenbindung.h"

#include "basis/fehler/Meldung.h"
#include "ui/larix/Werteleser.h"

namespace Tervan::UI::Markup::Laufzeit {

void Datenbindung::Beginne(Bindungsart art) {
    Uebernimm();
    if (art == Bindungsart::OneTime)
        return;
    datenabo_ = pfad_.Abonniere(*daten_, {this, &Datenbindung::Uebernimm});
    if (art == Bindungsart::TwoWay)
        if (auto ziel = ziel_.Hole())
            zielabo_ = static_cast<TervanObject&>(*ziel).Abonniere(*eigenschaft_.Feld,
                                                                   {this, &Datenbindung::Schreibe});
}

void Datenbindung::Dispose() {
    for (Ref<Griff>* abo : {&datenabo_, &zielabo_})
        if (*abo)
            std::exchange(*abo, nullptr)->Dispose();
}

void Datenbindung::Uebernimm() {
    auto ziel = ziel_.Hole();
    auto quelle = pfad_.TryGet(*daten_);
    if (beschaeftigt_ || !ziel)
        return;
    if (!quelle)
        return Leere(*ziel);
    auto wert = Werteleser::TryWandle(*quelle, eigenschaft_.Werttyp(), !*quelle && eigenschaft_.NimmtNull());
    if (!wert)
        return MeldeEinmal(u"LXL0106",
                           Formatiere(u"Der Wert „{0}“ aus „{1}“ passt nicht zu {2} ({3}).", *quelle, pfad_,
                                      eigenschaft_.Name(), eigenschaft_.Werttyp().Name()));
    beschaeftigt_ = true;
    try {
        eigenschaft_.Setze(*ziel, *wert);
    } catch (...) {
        MeldeEinmal(u"LXL0105", Formatiere(u"{0} liess sich nicht setzen: {1}", eigenschaft_.Name(),
                                           Beschreibe(std::current_exception()).Nachricht));
    }
    beschaeftigt_ = false;
}

/// The value of other data doesn't stay where these have none.
void Datenbindung::Leere(Objekt& ziel) {
    if (!eigenschaft_.Feld)
        return;
    beschaeftigt_ = true;
    Endlich([&] { static_cast<TervanObject&>(ziel).ClearValue(*eigenschaft_.Feld); },
            [&] { beschaeftigt_ = false; });
}

void Datenbindung::Schreibe() {
    auto ziel = ziel_.Hole();
    if (beschaeftigt_ || !ziel)
        return;
    const auto wert =
        LarixLaufzeitLeser::ZuDaten(eigenschaft_.Feld->LiesAus(static_cast<TervanObject&>(*ziel)));
    bool geschrieben = false;
    beschaeftigt_ = true;
    Endlich([&] { geschrieben = pfad_.TrySet(*daten_, wert); }, [&] { beschaeftigt_ = false; });
    if (!geschrieben)
        MeldeEinmal(u"LXL0106",
                    Formatiere(u"„{0}“ lässt sich nicht schreiben (fehlt ein Objekt auf dem Weg?).", pfad_));
    else if (auto ansicht = ansicht_.Hole())
        ansicht->Eingegeben(pfad_.ToString(), wert);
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
