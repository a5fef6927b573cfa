/*
 * Holds the data behind a view and tells others when they change. A changed value in a LarixObjekt
 * is announced inside a LarixSchritt, which first runs the change, then the follow-up work and
 * last the events, so that handlers find finished data. The state of the running step is kept for
 * each thread, and steps begun inside it join it. LarixPfad finds, writes and watches values
 * through nested objects.
 */
#include "ui/larix/LarixObjekt.h"

#include "basis/fehler/Meldung.h"
#include "basis/fehler/Solange.h"
#include "basis/text/Text.h"
#include "ui/core/SignalArgs.h"
#include "ui/core/daten/BindingPath.h"

namespace Tervan::UI::Markup::Laufzeit {

bool LarixDatenGrenzen::IstErlaubt(const Objekt* wert) {
    if (!wert)
        return true;
    const Typ& typ = wert->GetType();
    // Compares exact types, so a 32-bit int or a float is refused and has to be converted first.
    return typ == TypVon<std::u16string>() || typ == TypVon<bool>() || typ == TypVon<double>() ||
           typ == TypVon<int64_t>() || typ == LarixObjekt::Klasse() || typ == LarixListe::Klasse();
}

void LarixDatenGrenzen::Pruefe(const Objekt* wert) {
    if (!IstErlaubt(wert))
        throw ArgumentException(
            Verbinde(u"Der Wert vom Typ ", wert->GetType().Name(),
                     u" ist in LARIX-Daten nicht erlaubt (nur Text, Wahrheitswert, Zahl, Objekt, Liste)."),
            u"wert");
}

// LarixSchritt ------------------------------------------------------------------------

namespace {

thread_local bool laeuft = false, erzaehlt = false;
thread_local bool meldet = false;     // somebody hears of a change: what he only repeats is no news
thread_local bool wiederholt = false; // what he hears of was so before
thread_local std::vector<Rueckruf<>> folgen;

struct Erzaehlung {
    const void* Wem;
    Rueckruf<> Ereignis;
    void operator()() const { Ereignis(); }
};
thread_local std::vector<Erzaehlung> ereignisse;

/// Also calls what comes by that. Whoever fails doesn't keep the others from what has changed.
template <typename T>
void RufeAlle(std::vector<T>& rufe, Sammler& fehler) {
    constexpr int MaxRunden = 16; // lists or handlers that contradict each other would never end
    // Takes the whole list out before calling, so a call may add new entries; those run in the
    // next round.
    for (int runde = 0; runde < MaxRunden && !rufe.empty(); runde++)
        for (const T& ruf : std::exchange(rufe, {}))
            SignalArgs::Versuche(fehler, ruf);
    rufe.clear(); // what the limit has left
}

} // namespace

bool LarixSchritt::Laeuft() { return laeuft; }
bool LarixSchritt::Wiederholt() { return wiederholt; }
void LarixSchritt::Danach(Rueckruf<> folge) { folgen.push_back(std::move(folge)); }

void LarixSchritt::Erzaehle(const void* wem, Rueckruf<> ereignis) {
    if (!laeuft)
        return ereignis();
    // An older event of the same sender is dropped and the new one goes to the end, so its place
    // in the order changes too.
    std::erase_if(ereignisse, [&](const Erzaehlung& e) { return e.Wem == wem; });
    ereignisse.push_back({wem, std::move(ereignis)});
}

void LarixSchritt::FuehreAus(const std::function<void()>& aenderung) {
    // A change within a running step joins it. Follow-ups, events and errors are left to the
    // outermost call.
    if (laeuft)
        return aenderung();
    SignalArgs::Bereich bereich;
    Sammler fehler;
    Solange(laeuft, [&] {
        fehler.Versuche(aenderung);
        RufeAlle(folgen, fehler);
    });
    // Here laeuft is off again, so a handler that sets data starts a step of its own. The events
    // of that step are only queued, since erzaehlt is on, and the loop that is already running
    // picks them up.
    if (!erzaehlt)
        Solange(erzaehlt, [&] { RufeAlle(ereignisse, fehler); });
    // Thrown only now, when the others have had their calls.
    fehler.Wirf();
}

// LarixObjekt -------------------------------------------------------------------------

std::optional<Ref<Objekt>> LarixObjekt::TryGet(std::u16string_view schluessel) const {
    auto stelle = stellen_.find(std::u16string(schluessel));
    return stelle == stellen_.end() ? std::nullopt : std::optional(eintraege_[stelle->second].Wert);
}

void LarixObjekt::Setze(std::u16string_view schluessel, const Objektgabe& gabe) {
    const Ref<Objekt>& wert = gabe;
    LarixDatenGrenzen::Pruefe(wert.get());
    // The map holds positions in eintraege_. A new name gets the current size, which is the place
    // of the entry pushed right after.
    auto [stelle, neu] = stellen_.emplace(schluessel, eintraege_.size());
    if (neu)
        eintraege_.push_back({stelle->first, nullptr});
    Ref<Objekt>& platz = eintraege_[stelle->second].Wert;
    // In a step, a new list may have taken from elements what is said here once more.
    const bool gleich = !neu && Gleich(platz, wert);
    // An equal value ends here outside a step or while a change is being announced; the latter
    // stops handlers that answer each other with the same value. Otherwise it is announced again,
    // marked as repeated.
    if (gleich && (!laeuft || meldet))
        return;
    // Stored before anyone is told. The reference isn't used after that, because a handler can add
    // names and so move the entries.
    platz = wert;
    const bool vorher = std::exchange(wiederholt, gleich);
    const auto melde = [&] { Solange(meldet, [&] { PropertyChanged(*this, schluessel); }); };
    Endlich([&] { LarixSchritt::FuehreAus(melde); }, [&] { wiederholt = vorher; });
}

// LarixListe --------------------------------------------------------------------------

void LarixListe::Insert(int32_t index, const Objektgabe& wert) {
    LarixDatenGrenzen::Pruefe(wert.get());
    ObservableCollection::Insert(index, wert);
}

void LarixListe::Replace(int32_t index, const Objektgabe& wert) {
    LarixDatenGrenzen::Pruefe(wert.get());
    ObservableCollection::Replace(index, wert);
}

// LarixPfad ---------------------------------------------------------------------------

std::optional<LarixPfad> LarixPfad::Lies(std::u16string_view text) {
    if (text.size() > MaxZeichen)
        return std::nullopt;
    LarixPfad pfad;
    pfad.text_ = text;
    for (std::u16string_view stufe : Teile(text, u'.')) {
        // The count is checked before the step is added, so 16 steps pass and the 17th fails.
        if (stufe.empty() || stufe.size() > MaxStufenzeichen || pfad.stufen_.size() == MaxStufen)
            return std::nullopt;
        pfad.stufen_.emplace_back(stufe);
    }
    return pfad;
}

// Stops one step before the end: for "kunde.adresse.ort" it returns the object at adresse, for a
// single step the root. An unknown name, null or a value that is no object gives null and ends the
// loop.
LarixObjekt* LarixPfad::Vorletztes(LarixObjekt& wurzel) const {
    LarixObjekt* objekt = &wurzel;
    for (size_t i = 0; objekt && i + 1 < stufen_.size(); i++)
        objekt = Als<LarixObjekt>(objekt->TryGet(stufen_[i]).value_or(nullptr));
    return objekt;
}

std::optional<Ref<Objekt>> LarixPfad::TryGet(LarixObjekt& wurzel) const {
    LarixObjekt* objekt = Vorletztes(wurzel);
    return objekt ? objekt->TryGet(stufen_.back()) : std::nullopt;
}

bool LarixPfad::TrySet(LarixObjekt& wurzel, const Ref<Objekt>& wert) const {
    // Holds the object itself, since a handler called by Setze may take it off the path.
    Ref<LarixObjekt> objekt = Vorletztes(wurzel);
    if (objekt)
        objekt->Setze(stufen_.back(), wert);
    return bool(objekt);
}

Ref<Griff> LarixPfad::Abonniere(LarixObjekt& wurzel, Rueckruf<> geaendert) const {
    Bindung::BindingPath::Glieder glieder;
    // One link for each step, with its own copy of the name, so the subscription doesn't need the
    // path to live on.
    for (const std::u16string& stufe : stufen_)
        glieder.push_back({[stufe](Objekt& objekt, const Rueckruf<>& gerufen) {
                               auto abo = Neu<Bindung::BindingPath::StufenAbo>(stufe, gerufen);
                               abo->Haenge(Als<LarixObjekt>(&objekt));
                               return abo;
                           },
                           [stufe](Objekt& objekt) {
                               auto* daten = Als<LarixObjekt>(&objekt);
                               return daten ? daten->TryGet(stufe).value_or(nullptr) : nullptr;
                           }});
    auto abo = Bindung::BindingPath::NeuesAbo(glieder, geaendert);
    abo->Haenge(&wurzel);
    return abo;
}

} // namespace Tervan::UI::Markup::Laufzeit
