#include "ui/larix/Datenbindung.h"

#include "basis/fehler/Meldung.h"
#include "basis/fehler/Solange.h"
#include "ui/larix/Werteleser.h"

namespace Tervan::UI::Markup::Laufzeit {

namespace {

thread_local bool eingabe = false; // the running step began with what somebody has entered

/// Records that are sent once more are others, though they say the same.
bool SagenDasselbe(const Ref<Objekt>& a, const Ref<Objekt>& b) {
    if (const auto* alt = Als<LarixObjekt>(a), *neu = Als<LarixObjekt>(b); alt && neu)
        return std::ranges::equal(alt->Eintraege(), neu->Eintraege(), [](const auto& x, const auto& y) {
            return x.Schluessel == y.Schluessel && SagenDasselbe(x.Wert, y.Wert);
        });
    const auto *alte = Als<LarixListe>(a), *neue = Als<LarixListe>(b);
    if (!alte || !neue)
        return Gleich(a, b);
    int32_t i = 0;
    while (i < alte->Count() && i < neue->Count() && SagenDasselbe(alte->Item(i), neue->Item(i)))
        i++;
    return i == alte->Count() && i == neue->Count();
}

/// Whether the row's item has another row in the other list, and not only a namesake there.
bool StehtWoanders(int32_t zeile, const LarixListe& liste, const LarixListe& andere) {
    const auto element = liste.Item(zeile);
    int32_t dort = 0;
    while (dort < andere.Count() && !SagenDasselbe(andere.Item(dort), element))
        dort++;
    return dort < andere.Count() && !SagenDasselbe(liste.Item(dort), element);
}

/// Whether there is another item in the row now, and not the same one with a new name.
bool HatAnderes(int32_t zeile, const LarixListe& alte, const LarixListe& neue) {
    if (SagenDasselbe(alte.Item(zeile), neue.Item(zeile)))
        return false;
    return neue.Count() != alte.Count() || StehtWoanders(zeile, neue, alte) ||
           StehtWoanders(zeile, alte, neue);
}

} // namespace

void Datenbindung::Beginne(Bindungsart art) {
    const auto ziel = ziel_.Hole();
    if (eigenschaft_.Feld && static_cast<TervanObject&>(*ziel).HasLocalValue(*eigenschaft_.Feld))
        vorher_ = eigenschaft_.LiesAus(*ziel);
    Uebernimm();
    if (art == Bindungsart::OneTime)
        return;
    inBeideRichtungen_ = art == Bindungsart::TwoWay;
    datenabo_ = pfad_.Abonniere(*daten_, {this, &Datenbindung::Uebernimm});
    if (eigenschaft_.Feld)
        zielabo_ = static_cast<TervanObject&>(*ziel).Abonniere(*eigenschaft_.Feld,
                                                               {this, &Datenbindung::ZielGeaendert});
    // What it has chosen before, such as the first tab. What others of its kind begin with is no choice.
    if (inBeideRichtungen_ && vorher_ && !pfad_.TryGet(*daten_) &&
        !eigenschaft_.Hat(*ziel->GetType().Erzeuge(), *vorher_))
        ZielGeaendert();
}

void Datenbindung::Dispose() {
    for (Ref<Griff>* abo : {&datenabo_, &zielabo_})
        if (*abo)
            std::exchange(*abo, nullptr)->Dispose();
    stand_ = Stand::Gleich;
}

// From the data to the element ----------------------------------------------------------------

void Datenbindung::Uebernimm() {
    const auto ansicht = ansicht_.Hole();
    const auto ziel = ziel_.Hole();
    if (!ansicht || !ziel || setzt_ || schreibt_)
        return;
    if (LarixSchritt::Wiederholt() && !durchListe_ && !HatDatenwert(*ziel))
        return; // the program hasn't heard yet of what somebody has entered here
    LarixSchritt::FuehreAus([&] {
        stand_ = Stand::Wartet;
        Merke();
        Setze();
        while (const auto wartende = ansicht->wartende_.extract(ziel.get()))
            wartende.mapped()();
    });
}

std::optional<Ref<Objekt>> Datenbindung::Datenwert() const {
    const auto quelle = pfad_.TryGet(*daten_);
    return quelle
               ? Werteleser::TryWandle(*quelle, eigenschaft_.Werttyp(), !*quelle && eigenschaft_.NimmtNull())
               : std::nullopt;
}

bool Datenbindung::HatDatenwert(const Objekt& ziel) const {
    const auto wert = Datenwert();
    return !eigenschaft_.Feld || (wert && eigenschaft_.Hat(ziel, *wert));
}

void Datenbindung::Setze() {
    const auto ansicht = ansicht_.Hole();
    const auto ziel = ziel_.Hole();
    if (!ansicht || !ziel)
        return;
    auto wert = Datenwert();
    if (!wert) {
        stand_ = Stand::Gleich;
        if (const auto quelle = pfad_.TryGet(*daten_))
            return MeldeEinmal(u"LXL0106",
                               Formatiere(u"Der Wert „{0}“ aus „{1}“ passt nicht zu {2} ({3}).", *quelle,
                                          pfad_, eigenschaft_.Name(), eigenschaft_.Werttyp().Name()));
        wert = vorher_; // the value of other data doesn't stay where these have none
    }
    auto wechsel = ansicht->listenwechsel_;
    if (auto* liste = wert && eigenschaft_.Feld ? Als<LarixListe>(*wert) : nullptr)
        wechsel = {ziel.get(), Als<LarixListe>(eigenschaft_.LiesAus(*ziel)), liste};
    std::swap(wechsel, ansicht->listenwechsel_);
    const bool vorher = std::exchange(setzt_, true);
    try {
        if (wert)
            eigenschaft_.Setze(*ziel, *wert);
        else if (eigenschaft_.Feld)
            static_cast<TervanObject&>(*ziel).ClearValue(*eigenschaft_.Feld);
    } catch (...) {
        MeldeEinmal(u"LXL0105", Formatiere(u"{0} liess sich nicht setzen: {1}", eigenschaft_.Name(),
                                           Beschreibe(std::current_exception()).Nachricht));
    }
    setzt_ = vorher;
    std::swap(wechsel, ansicht->listenwechsel_);
}

// The end of a step -----------------------------------------------------------------------------

/// For the end of the step. Wakes a binding that waits, too: its element may take the value now.
void Datenbindung::Merke() {
    if (stand_ == Stand::Wartet)
        stand_ = Stand::Neu;
    LarixSchritt::Danach({this, &Datenbindung::HoleNach});
}

void Datenbindung::HoleNach() {
    durchListe_ = false;
    const auto ziel = ziel_.Hole();
    if (!ziel || stand_ == Stand::Gleich || stand_ == Stand::Wartet)
        return;
    LarixSchritt::Danach({this, &Datenbindung::Vergleiche});
    if (stand_ == Stand::Eigener)
        return;
    stand_ = stand_ == Stand::Neu ? Stand::Wartet : Stand::Eigener; // unless it works now
    if (!HatDatenwert(*ziel))
        Setze();
}

void Datenbindung::Vergleiche() {
    const auto ansicht = ansicht_.Hole();
    const auto ziel = ziel_.Hole();
    if (!ansicht || !ziel || (stand_ != Stand::Wartet && stand_ != Stand::Eigener))
        return;
    // An entry may have narrowed another field's limits: what that one has now was entered, too.
    const auto wert = Datenwert();
    const bool beengt = eingabe && stand_ == Stand::Eigener && wert &&
                        !eigenschaft_.Feld->Gilt(static_cast<TervanObject&>(*ziel), *wert);
    if (HatDatenwert(*ziel) && !beengt)
        stand_ = Stand::Gleich;
    else if (stand_ == Stand::Wartet && datenabo_)
        ansicht->wartende_.insert({ziel.get(), {this, &Datenbindung::Merke}});
    else if (inBeideRichtungen_)
        Schreibe(*ansicht, *ziel);
}

// From the element to the data ----------------------------------------------------------------

void Datenbindung::ZielGeaendert() {
    const auto ansicht = ansicht_.Hole();
    const auto ziel = ziel_.Hole();
    if (!ansicht || !ziel || setzt_)
        return;
    const auto& [element, alte, neue] = ansicht->listenwechsel_;
    durchListe_ = element == ziel.get();
    if (durchListe_ && (stand_ == Stand::Gleich || stand_ == Stand::Verloren) && BehaeltZeile(alte, *neue))
        stand_ = Stand::Verloren;
    else if (stand_ != Stand::Neu && (stand_ != Stand::Wartet || !durchListe_))
        stand_ = Stand::Eigener;
    if (LarixSchritt::Laeuft())
        return Merke();
    ansicht->wartende_.erase(ziel.get()); // somebody has gone on there
    if (inBeideRichtungen_ && !Schreibe(*ansicht, *ziel))
        MeldeEinmal(u"LXL0106",
                    Formatiere(u"„{0}“ lässt sich nicht schreiben (fehlt ein Objekt auf dem Weg?).", pfad_));
}

/// With another list, the element goes on with the same item, if that is still there. True if it isn't, but
/// the row says what it did, or the same under a new name.
bool Datenbindung::BehaeltZeile(const Ref<LarixListe>& alte, const LarixListe& neue) const {
    const auto wert = Datenwert();
    const auto* zeile = wert ? Entpacke<int32_t>(*wert) : nullptr;
    if (!zeile || !alte || *zeile < 0 || *zeile >= alte->Count())
        return false;
    const auto element = alte->Item(*zeile);
    const int32_t jetzt = neue.IndexOf(element);
    // Another item of that name was there already: ours was only renamed.
    const bool umbenannt = jetzt >= 0 && neue.Count() == alte->Count() && Gleich(alte->Item(jetzt), element);
    if (jetzt >= 0 && !umbenannt)
        return jetzt == *zeile;
    // Another item there isn't chosen: who takes out what is clicked would go on with the next one.
    return *zeile < neue.Count() && !HatAnderes(*zeile, *alte, neue);
}

/// False where the data have no place for it.
bool Datenbindung::Schreibe(LarixErgebnis& ansicht, const Objekt& ziel) {
    const auto wert = LarixLaufzeitLeser::ZuDaten(eigenschaft_.LiesAus(ziel));
    bool geschrieben = false;
    auto schritt = [&] {
        stand_ = Stand::Gleich;
        Solange(schreibt_, [&] { geschrieben = pfad_.TrySet(*daten_, wert); });
        if (!geschrieben) {
            stand_ = Stand::Eigener;
            return;
        }
        ansicht.Eingegeben(pfad_.ToString(), wert); // before what follows from it
        // The program may have corrected what was typed.
        const auto jetzt = pfad_.TryGet(*daten_);
        if (jetzt && *jetzt != wert && !(*jetzt && wert && (*jetzt)->Equals(*wert)))
            Uebernimm();
    };
    Solange(eingabe, [&] { LarixSchritt::FuehreAus(schritt); });
    return geschrieben;
}

void Datenbindung::MeldeEinmal(const char16_t* id, std::u16string text) {
    auto ansicht = ansicht_.Hole();
    if (ansicht && !std::exchange(gemeldet_, true))
        ansicht->Melde(id, ort_.Zeile, ort_.Spalte, std::move(text));
}

} // namespace Tervan::UI::Markup::Laufzeit
