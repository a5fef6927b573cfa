#include "ui/controls/listen/Auswahlmodell.h"

#include "ui/core/Anwendung.h"

namespace Tervan::UI::Controls {

using Eingabe::ModifierKeys;

namespace {

bool MitStrg(ModifierKeys tasten) { return Hat(tasten, ModifierKeys::Control); }
bool MitUmschalt(ModifierKeys tasten) { return Hat(tasten, ModifierKeys::Shift); }

/// Addresses and small numbers differ in few bits; these spread them.
uint32_t Streue(const Ref<Objekt>& element) {
    return uint32_t(Streuwert(element) * 0x9E37'79B9'7F4A'7C15 >> 32);
}

} // namespace

Auswahlmodell::Auswahlmodell(std::function<int32_t()> anzahl, std::function<Ref<Objekt>(int32_t)> element)
    : anzahl_(std::move(anzahl)), element_(std::move(element)) {
    if (!anzahl_)
        throw ArgumentNullException(u"anzahl");
    if (!element_)
        throw ArgumentNullException(u"element");
}

void Auswahlmodell::Pruefe() const {
    if (FadenId() != faden_)
        throw InvalidOperationException(u"Das Auswahlmodell gehört dem Thread, der es angelegt hat.");
}

// The set of selected items -------------------------------------------------------------------

int32_t Auswahlmodell::Finde(const Ref<Objekt>& element, uint32_t streuwert) const {
    if (tafel_.empty())
        return -1;
    const size_t maske = tafel_.size() - 1;
    for (size_t i = streuwert & maske;; i = (i + 1) & maske) {
        const int32_t ort = tafel_[i];
        if (ort < 0 || (merkmale_[ort].Streuwert == streuwert && Gleich(folge_[ort], element)))
            return ort;
    }
}

/// With room for so many items, half full at most.
void Auswahlmodell::BaueTafel(size_t platz) {
    tafel_.assign(std::bit_ceil(std::max<size_t>(2 * platz, 8)), -1);
    const size_t maske = tafel_.size() - 1;
    for (size_t ort = 0; ort < merkmale_.size(); ort++) {
        size_t i = merkmale_[ort].Streuwert & maske;
        while (tafel_[i] >= 0)
            i = (i + 1) & maske;
        tafel_[i] = int32_t(ort);
    }
}

bool Auswahlmodell::Enthaelt(const Ref<Objekt>& element) const {
    const int32_t ort = gewaehlte_ ? Finde(element, Streue(element)) : -1;
    return ort >= 0 && merkmale_[ort].Ist;
}

void Auswahlmodell::Merke(int32_t ort, bool gewaehlt) {
    Merkmal& merkmal = merkmale_[ort];
    if (merkmal.Ist == gewaehlt)
        return;
    merkmal.Ist = gewaehlt;
    gewaehlte_ += gewaehlt ? 1 : -1;
    if (!std::exchange(merkmal.Beruehrt, true))
        beruehrt_.push_back(ort);
}

void Auswahlmodell::Nimm(Ref<Objekt> element) {
    const uint32_t streuwert = Streue(element);
    if (const int32_t ort = Finde(element, streuwert); ort >= 0)
        return Merke(ort, true);
    if (2 * (folge_.size() + 1) > tafel_.size())
        BaueTafel(2 * (folge_.size() + 1));
    const size_t maske = tafel_.size() - 1;
    size_t i = streuwert & maske;
    while (tafel_[i] >= 0)
        i = (i + 1) & maske;
    tafel_[i] = int32_t(folge_.size());
    folge_.push_back(std::move(element));
    merkmale_.push_back({.Streuwert = streuwert, .War = false, .Ist = false, .Beruehrt = false});
    Merke(tafel_[i], true);
}

void Auswahlmodell::Lass(const Ref<Objekt>& element) {
    if (const int32_t ort = Finde(element, Streue(element)); ort >= 0)
        Merke(ort, false);
}

void Auswahlmodell::LassAlle() {
    for (size_t ort = 0; ort < folge_.size(); ort++)
        Merke(int32_t(ort), false);
}

// Operations ------------------------------------------------------------------------------------

/// Runs a step and tells what it has changed. One inside another belongs to the outer one.
template <typename F>
void Auswahlmodell::Aktion(F&& schritt) {
    Pruefe();
    if (laeuft_)
        return schritt();
    const Orte vorher = orte_;
    laeuft_ = true;
    auto versuche = [&] {
        try {
            schritt();
        } catch (...) {
            for (const int32_t ort : beruehrt_)
                Merke(ort, merkmale_[ort].War);
            orte_ = vorher;
            Schliesse();
            throw;
        }
    };
    if (!Anwendung::Versuche(versuche))
        return;
    Elemente dazu, weg;
    for (const int32_t ort : beruehrt_)
        if (const Merkmal& merkmal = merkmale_[ort]; merkmal.Ist != merkmal.War)
            (merkmal.Ist ? dazu : weg).push_back(folge_[ort]);
    Schliesse();
    if (!dazu.empty() || !weg.empty())
        Geaendert(dazu, weg);
}

/// Only now do items leave their places, all at once.
void Auswahlmodell::Schliesse() {
    for (const int32_t ort : beruehrt_) {
        merkmale_[ort].War = merkmale_[ort].Ist;
        merkmale_[ort].Beruehrt = false;
    }
    beruehrt_.clear();
    laeuft_ = false;
    if (gewaehlte_ == folge_.size())
        return;
    size_t naechster = 0;
    for (size_t ort = 0; ort < folge_.size(); ort++)
        if (merkmale_[ort].Ist) {
            if (naechster != ort)
                folge_[naechster] = std::move(folge_[ort]);
            merkmale_[naechster++] = merkmale_[ort];
        }
    folge_.resize(naechster);
    merkmale_.resize(naechster);
    BaueTafel(naechster);
}

void Auswahlmodell::NurNoch(const Ref<Objekt>& element, int32_t index) {
    LassAlle();
    Nimm(element);
    orte_.Zuletzt = index;
}

void Auswahlmodell::Schalte(int32_t index) {
    const Ref<Objekt> element = element_(index);
    if (Enthaelt(element))
        return Lass(element);
    Nimm(element);
    orte_.Zuletzt = index;
}

void Auswahlmodell::NimmBereich(int32_t von, int32_t bis, bool behalte) {
    if (!behalte)
        LassAlle();
    const size_t platz = folge_.size() + size_t(bis - von + 1);
    folge_.reserve(platz);
    merkmale_.reserve(platz);
    beruehrt_.reserve(platz);
    if (2 * platz > tafel_.size())
        BaueTafel(platz);
    for (int32_t i = von; i <= bis; i++)
        Nimm(element_(i));
    orte_.Zuletzt = -1;
}

// What the user does ------------------------------------------------------------------------------

void Auswahlmodell::Klicke(int32_t index, ModifierKeys tasten) {
    if (!Gueltig(index))
        return;
    Aktion([&] {
        const bool erweitert = modus_ == SelectionMode::Extended;
        const bool bereich = erweitert && MitUmschalt(tasten) && orte_.Anker >= 0;
        if (bereich)
            NimmBereich(std::min(orte_.Anker, index), std::max(orte_.Anker, index), MitStrg(tasten));
        else if (modus_ == SelectionMode::Multiple || (erweitert && MitStrg(tasten)))
            Schalte(index);
        else if (const Ref<Objekt> element = element_(index); MitStrg(tasten) && Enthaelt(element))
            Lass(element);
        else
            NurNoch(element, index);
        orte_.Aktuell = index;
        if (!bereich)
            orte_.Anker = index;
    });
}

void Auswahlmodell::Navigiere(int32_t index, ModifierKeys tasten) {
    const int32_t anzahl = anzahl_();
    if (anzahl <= 0)
        return;
    Aktion([&] {
        const int32_t ziel = orte_.Aktuell = std::clamp(index, 0, anzahl - 1);
        if (modus_ == SelectionMode::Multiple) {
            if (!MitUmschalt(tasten))
                orte_.Anker = ziel;
        } else if (modus_ == SelectionMode::Extended && MitUmschalt(tasten) && orte_.Anker >= 0) {
            NimmBereich(std::min(orte_.Anker, ziel), std::max(orte_.Anker, ziel), MitStrg(tasten));
        } else if (modus_ == SelectionMode::Single || !MitStrg(tasten)) {
            NurNoch(element_(ziel), ziel);
            orte_.Anker = ziel;
        }
    });
}

void Auswahlmodell::Leertaste(ModifierKeys tasten) {
    const int32_t index = orte_.Aktuell;
    if (!Gueltig(index))
        return;
    Aktion([&] {
        if (modus_ == SelectionMode::Multiple || (modus_ == SelectionMode::Extended && MitStrg(tasten)))
            Schalte(index);
        else
            NurNoch(element_(index), index);
        orte_.Anker = index;
    });
}

void Auswahlmodell::AlleAuswaehlen() {
    if (const int32_t anzahl = anzahl_(); modus_ != SelectionMode::Single && anzahl > 0)
        Aktion([&] { NimmBereich(0, anzahl - 1, false); });
}

// What programs do ----------------------------------------------------------------------------------

void Auswahlmodell::SetModus(SelectionMode modus) {
    Pruefe();
    modus_ = modus;
    if (modus == SelectionMode::Single && folge_.size() > 1)
        Aktion([&] { NurNoch(folge_.front(), -1); });
}

void Auswahlmodell::Waehle(const Ref<Objekt>& element, int32_t index) {
    Aktion([&] {
        NurNoch(element, index);
        if (Gueltig(index))
            orte_.Aktuell = orte_.Anker = index;
    });
}

void Auswahlmodell::Fuege(const Ref<Objekt>& element) {
    if (modus_ == SelectionMode::Single)
        return Waehle(element, -1);
    Aktion([&] { Nimm(element); });
}

void Auswahlmodell::Entferne(const Ref<Objekt>& element) {
    Aktion([&] { Lass(element); });
}

void Auswahlmodell::Leere() {
    Aktion([&] { LassAlle(); });
}

// What becomes of the items ---------------------------------------------------------------------------

bool Auswahlmodell::Setze(int32_t& ort, int32_t index) {
    Pruefe();
    const bool gueltig = Gueltig(index);
    ort = gueltig ? index : -1;
    return gueltig;
}

void Auswahlmodell::Verschiebe(int32_t ab, int32_t um) {
    Pruefe();
    for (int32_t* ort : {&orte_.Aktuell, &orte_.Anker, &orte_.Zuletzt})
        if (*ort >= ab)
            *ort = um < 0 && *ort < ab - um ? ab - 1 : *ort + um;
}

void Auswahlmodell::Bereinige(const Elemente* entfernte, const Frage& nochDa,
                              const std::function<int32_t()>& ersatz) {
    Aktion([&] {
        const int32_t anzahl = anzahl_();
        orte_.Aktuell = std::min(orte_.Aktuell, anzahl - 1);
        orte_.Anker = std::min(orte_.Anker, anzahl - 1);
        if (!entfernte || orte_.Zuletzt >= anzahl)
            orte_.Zuletzt = -1;
        for (size_t i = 0; i < (entfernte ? *entfernte : folge_).size(); i++)
            if (const Ref<Objekt> element = (entfernte ? *entfernte : folge_)[i];
                Enthaelt(element) && !nochDa(element))
                Lass(element);
        if (const int32_t index = gewaehlte_ || !ersatz ? -1 : ersatz(); Gueltig(index))
            NurNoch(element_(index), index);
    });
}

} // namespace Tervan::UI::Controls
