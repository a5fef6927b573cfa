#include "ui/controls/listen/Auswahlmodell.h"

#include "ui/core/Anwendung.h"

#include <unordered_set>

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

// All items ---------------------------------------------------------------------------------------

const std::vector<Ref<Objekt>>& Gesamtheit::Lies() {
    if (const auto element = std::exchange(element_, nullptr)) {
        elemente_.reserve(size_t(anzahl_));
        for (int32_t i = 0; i < anzahl_; i++)
            elemente_.push_back(element(i));
    }
    return elemente_;
}

const Auswahlliste::Elemente& Auswahlliste::Liste() const {
    if (elemente_)
        return *elemente_;
    if (!gelesene_) {
        gelesene_.emplace();
        std::unordered_set<Ref<Objekt>, WertHash, WertGleich> schon(ohne_.begin(), ohne_.end());
        for (const auto& element : alle_->Lies())
            if (schon.insert(element).second)
                gelesene_->push_back(element);
    }
    return *gelesene_;
}

Ref<Gesamtheit> Auswahlmodell::Alle() {
    const auto alle = Neu<Gesamtheit>(anzahl_(), element_);
    std::erase_if(ausstehende_, [](const auto& alte) { return !alte.Hole(); });
    ausstehende_.push_back(alle);
    return alle;
}

void Auswahlmodell::LiesAusstehende() {
    LoeseAuf();
    for (const auto& ausstehende : std::exchange(ausstehende_, {}))
        if (const auto alle = ausstehende.Hole())
            alle->Lies();
}

/// Enters what so far was only known to be "all".
void Auswahlmodell::LoeseAuf() const {
    const Ref<Gesamtheit> alle = std::exchange(alle_, nullptr);
    if (!alle)
        return;
    const Elemente& elemente = alle->Lies();
    folge_.reserve(elemente.size());
    merkmale_.reserve(elemente.size());
    BaueTafel(elemente.size());
    for (const auto& element : elemente)
        if (const uint32_t streuwert = Streue(element); Finde(element, streuwert) < 0) {
            HaengeAn(element, streuwert, true);
            gewaehlte_++;
        }
}

const Auswahlmodell::Elemente& Auswahlmodell::Auswahl() const {
    LoeseAuf();
    if (!laeuft_)
        Verdichte();
    return folge_;
}

Ref<Objekt> Auswahlmodell::Erstes() const {
    while (erstes_ < folge_.size() && !merkmale_[erstes_].Ist)
        erstes_++;
    return erstes_ < folge_.size() ? folge_[erstes_] : alle_ ? element_(0) : nullptr;
}

// The set of selected items -------------------------------------------------------------------

int32_t Auswahlmodell::Finde(const Ref<Objekt>& element, uint32_t streuwert) const {
    if (tafel_.empty())
        return -1;
    const size_t maske = tafel_.size() - 1;
    for (size_t i = streuwert & maske;; i = (i + 1) & maske) {
        const int32_t ort = tafel_[i];
        if (ort == Frei ||
            (ort >= 0 && merkmale_[ort].Streuwert == streuwert && Gleich(folge_[ort], element)))
            return ort;
    }
}

/// Takes out an item that is no longer selected. Its place stays empty, so that the others keep theirs.
void Auswahlmodell::Vergiss(int32_t ort) {
    const size_t maske = tafel_.size() - 1;
    size_t i = merkmale_[ort].Streuwert & maske;
    while (tafel_[i] != ort)
        i = (i + 1) & maske;
    tafel_[i] = Geraeumt;
    folge_[ort] = nullptr;
    merkmale_[ort].Leer = true;
}

/// Leaves no empty places.
void Auswahlmodell::Verdichte() const {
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
    erstes_ = 0;
    BaueTafel(naechster);
}

/// With room for so many items, half full at most.
void Auswahlmodell::BaueTafel(size_t platz) const {
    tafel_.assign(std::bit_ceil(std::max<size_t>(2 * platz, 8)), Frei);
    const size_t maske = tafel_.size() - 1;
    for (size_t ort = 0; ort < merkmale_.size(); ort++) {
        if (merkmale_[ort].Leer)
            continue;
        size_t i = merkmale_[ort].Streuwert & maske;
        while (tafel_[i] >= 0)
            i = (i + 1) & maske;
        tafel_[i] = int32_t(ort);
    }
}

bool Auswahlmodell::Enthaelt(const Ref<Objekt>& element) const {
    LoeseAuf();
    const int32_t ort = gewaehlte_ ? Finde(element, Streue(element)) : -1;
    return ort >= 0 && merkmale_[ort].Ist;
}

void Auswahlmodell::Merke(int32_t ort, bool gewaehlt) {
    Merkmal& merkmal = merkmale_[ort];
    if (merkmal.Ist == gewaehlt)
        return;
    merkmal.Ist = gewaehlt;
    bereich_.reset();
    gewaehlte_ += gewaehlt ? 1 : -1;
    if (gewaehlt)
        erstes_ = std::min(erstes_, size_t(ort));
    if (!std::exchange(merkmal.Beruehrt, true))
        beruehrt_.push_back(ort);
}

void Auswahlmodell::HaengeAn(Ref<Objekt> element, uint32_t streuwert, bool gewaehlt) const {
    if (2 * (folge_.size() + 1) > tafel_.size())
        BaueTafel(2 * (folge_.size() + 1));
    const size_t maske = tafel_.size() - 1;
    size_t i = streuwert & maske;
    while (tafel_[i] >= 0)
        i = (i + 1) & maske;
    tafel_[i] = int32_t(folge_.size());
    folge_.push_back(std::move(element));
    merkmale_.push_back(
        {.Streuwert = streuwert, .War = gewaehlt, .Ist = gewaehlt, .Beruehrt = false, .Leer = false});
}

void Auswahlmodell::Nimm(Ref<Objekt> element) {
    LoeseAuf();
    const uint32_t streuwert = Streue(element);
    int32_t ort = Finde(element, streuwert);
    if (ort < 0) {
        ort = int32_t(folge_.size());
        HaengeAn(std::move(element), streuwert, false);
        merkmale_[ort].War = bool(abgewaehlte_); // then it was one of them
    }
    Merke(ort, true);
}

void Auswahlmodell::Lass(const Ref<Objekt>& element) {
    LoeseAuf();
    if (const int32_t ort = Finde(element, Streue(element)); ort >= 0)
        Merke(ort, false);
}

void Auswahlmodell::LassAlle() {
    if (alle_)
        abgewaehlte_ = std::exchange(alle_, nullptr);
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
    const Ref<Gesamtheit> alleVorher = alle_;
    laeuft_ = true;
    auto versuche = [&] {
        try {
            schritt();
        } catch (...) {
            for (const int32_t ort : beruehrt_)
                Merke(ort, merkmale_[ort].War);
            orte_ = vorher;
            alle_ = alleVorher;
            abgewaehlte_ = nullptr;
            Schliesse();
            throw;
        }
    };
    if (Anwendung::Versuche(versuche))
        MeldeAktion();
}

void Auswahlmodell::MeldeAktion() {
    constexpr size_t Wenige = 1000;
    const Ref<Gesamtheit> abgewaehlte = std::exchange(abgewaehlte_, nullptr);
    Elemente dazu, weg;
    for (const int32_t ort : beruehrt_)
        if (const Merkmal& merkmal = merkmale_[ort];
            merkmal.Ist != merkmal.War && (merkmal.Ist || !abgewaehlte))
            (merkmal.Ist ? dazu : weg).push_back(folge_[ort]);
    Schliesse();
    if (!abgewaehlte) {
        if (!dazu.empty() || !weg.empty())
            Geaendert(dazu, weg);
        return;
    }
    const Auswahlliste uebrige(abgewaehlte, Auswahl());
    if (!dazu.empty() || folge_.size() <= Wenige || uebrige.size() > 0)
        Geaendert(dazu, uebrige);
}

/// Only now do items leave their places: one by one, or all at once when half of them are empty.
void Auswahlmodell::Schliesse() {
    const bool einzeln = 2 * gewaehlte_ >= folge_.size();
    for (const int32_t ort : beruehrt_) {
        Merkmal& merkmal = merkmale_[ort];
        merkmal.War = merkmal.Ist;
        merkmal.Beruehrt = false;
        if (einzeln && !merkmal.Ist)
            Vergiss(ort);
    }
    beruehrt_.clear();
    laeuft_ = false;
    if (!einzeln)
        Verdichte();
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
    const auto bisher = behalte ? std::nullopt : std::exchange(bereich_, std::nullopt);
    if (bisher && von <= bisher->Bis && bis >= bisher->Von)
        AendereBereich(*bisher, {von, bis});
    else
        NimmNeuenBereich(von, bis, behalte);
    orte_.Zuletzt = -1;
    if (!behalte && !alle_ && gewaehlte_ == size_t(bis - von + 1))
        bereich_ = {von, bis};
}

/// One that grows or shrinks costs what changes.
void Auswahlmodell::AendereBereich(Bereich alt, Bereich neu) {
    for (int32_t i = alt.Von; i < neu.Von; i++)
        Lass(element_(i));
    for (int32_t i = neu.Bis + 1; i <= alt.Bis; i++)
        Lass(element_(i));
    for (int32_t i = neu.Von; i < alt.Von; i++)
        Nimm(element_(i));
    for (int32_t i = alt.Bis + 1; i <= neu.Bis; i++)
        Nimm(element_(i));
}

void Auswahlmodell::NimmNeuenBereich(int32_t von, int32_t bis, bool behalte) {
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
    const int32_t anzahl = anzahl_();
    if (modus_ == SelectionMode::Single || anzahl <= 0)
        return;
    Pruefe();
    constexpr size_t Wenige = 1000;
    if (laeuft_ || (!alle_ && (gewaehlte_ > Wenige || !DarfWarten || !DarfWarten())))
        return Aktion([&] { NimmBereich(0, anzahl - 1, false); });
    orte_.Zuletzt = -1;
    if (alle_)
        return;
    Verdichte();
    bereich_.reset();
    alle_ = Alle();
    Geaendert(Auswahlliste(alle_, folge_), Elemente());
}

// What programs do ----------------------------------------------------------------------------------

void Auswahlmodell::SetModus(SelectionMode modus) {
    if (modus > SelectionMode::Extended)
        throw ArgumentOutOfRangeException(u"value");
    Pruefe();
    modus_ = modus;
    if (modus == SelectionMode::Single && (alle_ || gewaehlte_ > 1))
        Aktion([&] { NurNoch(Erstes(), -1); });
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
    bereich_.reset();
    const bool gueltig = Gueltig(index);
    ort = gueltig ? index : -1;
    return gueltig;
}

void Auswahlmodell::Verschiebe(int32_t ab, int32_t um) {
    Pruefe();
    bereich_.reset();
    for (int32_t* ort : {&orte_.Aktuell, &orte_.Anker, &orte_.Zuletzt})
        if (*ort >= ab)
            *ort = um < 0 && *ort < ab - um ? ab - 1 : *ort + um;
}

void Auswahlmodell::Bewege(int32_t von, int32_t nach) {
    Pruefe();
    bereich_.reset();
    for (int32_t* ort : {&orte_.Aktuell, &orte_.Anker, &orte_.Zuletzt})
        if (*ort == von)
            *ort = nach;
        else
            *ort += (*ort >= nach && *ort < von) - (*ort > von && *ort <= nach);
}

void Auswahlmodell::Bereinige(const Elemente* entfernte, const Frage& nochDa,
                              const std::function<int32_t()>& ersatz) {
    bereich_.reset();
    Aktion([&] {
        LoeseAuf();
        const int32_t anzahl = anzahl_();
        orte_.Aktuell = std::min(orte_.Aktuell, anzahl - 1);
        orte_.Anker = std::min(orte_.Anker, anzahl - 1);
        if (!entfernte || orte_.Zuletzt >= anzahl)
            orte_.Zuletzt = -1;
        const Elemente& fragliche = entfernte ? *entfernte : folge_;
        for (size_t i = 0; i < fragliche.size(); i++)
            if (const Ref<Objekt> element = fragliche[i]; Enthaelt(element) && !nochDa(element))
                Lass(element);
        if (const int32_t index = gewaehlte_ || !ersatz ? -1 : ersatz(); Gueltig(index))
            NurNoch(element_(index), index);
    });
}

} // namespace Tervan::UI::Controls
