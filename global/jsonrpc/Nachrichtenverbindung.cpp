/*
 * Runs the reading loop of a connection and keeps the list of its open requests. Frage enters a
 * request under a number and sends it; an answer, a cancellation or the disconnection then takes
 * it out, and whoever gets it settles it, so that happens once. Trenne is where every ending
 * meets, whether the stream ran out, a write failed or the owner disposed the object. The lock
 * guards the list only and is released before anything is settled or sent.
 */
#include "global/jsonrpc/Nachrichtenverbindung.h"

#include "basis/aufgaben/Hintergrund.h"
#include "basis/text/Text.h"

namespace Tervan::Global {

Nachrichtenverbindung::Nachrichtenverbindung(const char* name, Ref<Strom> ein, Ref<Strom> aus,
                                             Protokoll protokoll)
    : name_(name), ein_(std::move(ein)), aus_(std::move(aus)), leser_(ein_), schreiber_(aus_),
      protokoll_(std::move(protokoll)) {}

void Nachrichtenverbindung::Starte() {
    // The thread holds a reference to the object, which therefore outlives its owner's until the
    // loop ends.
    if (!gestartet_.exchange(true))
        StarteFaden(name_, [ich = Ref(this)] { ich->Lesen(); });
}

void Nachrichtenverbindung::Dispose() {
    Trenne();
    ein_->Schliesse();
    aus_->Schliesse();
}

void Nachrichtenverbindung::Lesen() {
    while (!getrennt_) {
        auto [art, inhalt, fehler] = leser_.Lies();
        if (art == LeseArt::Ende)
            break;
        gehoert_ = JetztMs();
        if (art == LeseArt::Uebersprungen) {
            Protokolliere({u"Rahmen: ", fehler});
            // For a damaged frame inhalt is empty; only one that is too large brings its
            // beginning.
            BeiZuLanger(inhalt);
            continue;
        }
        try {
            LiesNachricht(inhalt);
        } catch (...) {
            Protokolliere({u"Nachricht: ", Angaben(std::current_exception())});
        }
    }
    Trenne();
}

void Nachrichtenverbindung::LiesNachricht(std::string_view inhalt) {
    Json nachricht;
    try {
        nachricht = Json::Lies(inhalt, {.Tiefe = Hoechsttiefe});
    } catch (const JsonException&) {
        return BeiKeinemJson();
    }
    // Outside the try, so that a JsonException from the handling isn't answered as broken JSON but
    // logged in Lesen.
    Verarbeite(std::move(nachricht));
}

Aufgabe<Json> Nachrichtenverbindung::Frage(std::u16string name, Json inhalt, CancellationToken abbruch) {
    const Ref ich(this);
    abbruch.Pruefe();
    Aufgabenquelle<Json> quelle;
    int64_t nummer;
    {
        // Whoever disconnects sets the mark first and then takes the lock: no request is left behind.
        std::lock_guard halt(sperre_);
        if (getrennt_)
            std::rethrow_exception(Trennfehler(std::move(name)));
        nummer = NaechsteNummer();
        // Entered before it is sent, since the answer may arrive on the reading thread before
        // SendeFrage returns.
        offene_.emplace(nummer, Offene{name, quelle});
    }
    SendeFrage(nummer, name, inhalt);
    auto anmeldung = abbruch.BeiAbbruch([this, ich, nummer] {
        // If the answer was faster, nothing is found and the other side isn't told anything.
        if (auto offene = NimmOffene(nummer)) {
            offene->Quelle.BrichAb();
            BeiVerzicht(nummer);
        }
    });
    co_return co_await quelle.HoleAufgabe();
}

std::optional<Nachrichtenverbindung::Offene> Nachrichtenverbindung::NimmOffene(int64_t nummer) {
    std::lock_guard halt(sperre_);
    auto knoten = offene_.extract(nummer);
    return knoten ? std::optional(std::move(knoten.mapped())) : std::nullopt;
}

void Nachrichtenverbindung::Sende(std::string_view nachricht) {
    if (getrennt_)
        return;
    schreiber_.Schreibe(nachricht);
    if (schreiber_.Getrennt())
        Trenne();
}

void Nachrichtenverbindung::Trenne() {
    // Only the first caller gets past this, so later calls from Lesen, Sende or Dispose do
    // nothing.
    if (getrennt_.exchange(true))
        return;
    std::unordered_map<int64_t, Offene> offene;
    {
        std::lock_guard halt(sperre_);
        offene.swap(offene_);
    }
    for (auto& [nummer, offen] : offene)
        offen.Quelle.SetzeFehler(Trennfehler(std::move(offen.Name)));
    BeiTrennung();
    try {
        Getrennt();
    } catch (...) {
        Protokolliere({u"Getrennt: ", Beschreibe(std::current_exception()).Nachricht});
    }
}

void Nachrichtenverbindung::Protokolliere(std::initializer_list<std::u16string_view> teile) noexcept {
    if (!protokoll_)
        return;
    std::u16string zeile = u'[' + VonUtf8(name_) + u"] ";
    for (auto teil : teile)
        zeile += teil;
    try {
        protokoll_(zeile);
    } catch (...) { // there is nobody left to tell
    }
}

std::u16string Nachrichtenverbindung::Angaben(const std::exception_ptr& fehler) {
    auto [typ, nachricht] = Beschreibe(fehler);
    return typ + u": " + nachricht;
}

} // namespace Tervan::Global
