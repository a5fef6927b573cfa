/*
 * Stores JSON values of 16 bytes each, with short content inside the value and longer content in
 * counted blocks on the heap. A value gets a block of its own or, through a Halde, a piece of a
 * larger one. Belege decides on the place, and Laenge, Inhalt and MeinBlock read back from form_
 * what it wrote, so these four have to change together. Copies share texts and digits but get
 * their own lists and objects, which lets the changing methods work in place. When a value goes,
 * Abgabe gives back what it held.
 */
#include "basis/json/Json.h"

#include "basis/json/Jsonhalde.h"

#include <algorithm>
#include <atomic>
#include <charconv>
#include <cmath>
#include <memory>

namespace Tervan {

// Stands in for what is missing: operator[] and Eintrag give a reference to it, so a path can go
// on.
static const Json Undefiniert;

// Memory --------------------------------------------------------------------------------

Json::Platz Json::NeuerBlock(size_t bytes) {
    auto* block = ::new (::operator new(sizeof(Block) + bytes)) Block{1};
    return {reinterpret_cast<std::byte*>(block + 1), 1};
}

// fetch_sub gives the count from before: if it equals anzahl, these were the last holders. Acquire
// and release make what other threads did with the block happen before it is freed.
void Json::Block::Gib(int64_t anzahl) {
    if (Halter.fetch_sub(anzahl, std::memory_order_acq_rel) == anzahl)
        ::operator delete(this);
}

// A textlaenge of 1000 gives blocks of 2000 bytes, and pieces above 500 bytes get a block of their
// own.
Json::Halde::Halde(size_t textlaenge) : groesse_(std::clamp<size_t>(2 * textlaenge, 256, 64 * 1024)) {}

Json::Platz Json::Halde::Nimm(size_t bytes) {
    bytes = (bytes + 7) & ~size_t(7);
    if (bytes > groesse_ / 4)
        return NeuerBlock(bytes);
    if (bytes > size_t(ende_ - frei_)) {
        Schliesse();
        // Holds are counted in advance, so handing out a piece needs no atomic step; Schliesse
        // gives back those that weren't used.
        block_ = ::new (::operator new(groesse_)) Block{Vorschuss};
        frei_ = reinterpret_cast<std::byte*>(block_ + 1);
        ende_ = reinterpret_cast<std::byte*>(block_) + groesse_;
    }
    vergeben_++;
    // Measured before frei_ moves on: the first piece has distance 1, and after 20 bytes, rounded
    // up to 24, the next has 4.
    const auto abstand = uint32_t((frei_ - reinterpret_cast<std::byte*>(block_)) / 8);
    return {std::exchange(frei_, frei_ + bytes), abstand};
}

/// From now on the values alone hold the block.
void Json::Halde::Schliesse() {
    if (block_)
        block_->Gib(Vorschuss - vergeben_);
    block_ = nullptr;
    vergeben_ = 0;
}

Json::Block& Json::MeinBlock() const {
    return *reinterpret_cast<Block*>(Lade<std::byte*>() - 8 * size_t(form_ >> Ausmass));
}

// In a block the length stands behind the address, otherwise above the flags: the text "abc" has
// form_ 5 | 3 << 5 = 101.
size_t Json::Laenge() const { return form_ & ImBlock ? Lade<uint32_t>(8) : form_ >> Ausmass; }
const std::byte* Json::Inhalt() const { return form_ & ImBlock ? Lade<const std::byte*>() : inhalt_; }

/// Where the content has to be written.
std::byte* Json::Belege(Form form, size_t laenge, size_t bytes, Halde* halde) {
    if (bytes <= Kurz && form < Form::Liste) {
        form_ = uint32_t(form) | uint32_t(laenge) << Ausmass;
        return inhalt_;
    }
    if (laenge > UINT32_MAX)
        throw std::bad_alloc();
    const Platz platz = halde ? halde->Nimm(bytes) : NeuerBlock(bytes);
    const auto kurz = uint32_t(laenge);
    std::memcpy(inhalt_, &platz.Ort, sizeof platz.Ort);
    std::memcpy(inhalt_ + 8, &kurz, sizeof kurz);
    // form_ changes last: if no memory is found, the value stays Undefiniert and has no block to
    // give back.
    form_ = uint32_t(form) | ImBlock | platz.Abstand << Ausmass;
    return platz.Ort;
}

template <typename T>
void Json::SetzeEintraege(Form form, std::span<T> eintraege, Halde* halde) {
    if (eintraege.empty())
        return Beginne(form);
    auto* ziel = reinterpret_cast<T*>(Belege(form, eintraege.size(), eintraege.size_bytes(), halde));
    std::uninitialized_move(eintraege.begin(), eintraege.end(), ziel);
}
template void Json::SetzeEintraege(Form, std::span<Json>, Halde*);
template void Json::SetzeEintraege(Form, std::span<Mitglied>, Halde*);

void Json::KopiereInhalt(const Json& anderer) {
    // Copies the entries first, each by its own copy constructor, and then moves them into a block
    // that fits exactly.
    auto kopiere = [&](auto eintraege) {
        std::vector kopie(eintraege.begin(), eintraege.end());
        SetzeEintraege(anderer.WelcheForm(), std::span(kopie));
    };
    if (anderer.IstListe())
        return kopiere(anderer.AlsListe());
    if (anderer.IstObjekt())
        return kopiere(anderer.AlsObjekt());
    UebernimmBytes(anderer);
    // Relaxed is enough, because anderer holds the block meanwhile.
    MeinBlock().Halter.fetch_add(1, std::memory_order_relaxed);
}

/// Values that were read together stand in one block: it hears of them together.
struct Json::Abgabe {
    ~Abgabe() { Melde(); }
    void Nimm(Json& wert) {
        if (!(wert.form_ & ImBlock))
            return;
        // Children go first: until the hold of this value is given back, its block stays and the
        // entries can be read. Their destructors don't run; this walk takes their place.
        if (wert.IstListe())
            for (const Json& eintrag : wert.AlsListe())
                Nimm(const_cast<Json&>(eintrag));
        for (const Mitglied& mitglied : wert.AlsObjekt()) {
            Nimm(const_cast<Mitglied&>(mitglied).Name.text_);
            Nimm(const_cast<Json&>(mitglied.Wert));
        }
        // Only a change of block costs an atomic step: a list with 100 long texts, all in one
        // block with it, gives back 101 holds at once.
        if (Block* block = &wert.MeinBlock(); block != Aus) {
            Melde();
            Aus = block;
        }
        Anzahl++;
    }
    void Melde() {
        if (Anzahl > 0)
            Aus->Gib(std::exchange(Anzahl, 0));
    }
    Block* Aus = nullptr;
    int64_t Anzahl = 0;
};

void Json::GibInhalt() { Abgabe().Nimm(*this); }

// Making values ---------------------------------------------------------------------------

void Json::SetzeText(std::u16string_view text, Halde* halde) {
    std::memcpy(Belege(Form::Text, text.size(), 2 * text.size(), halde), text.data(), 2 * text.size());
}
void Json::SetzeZiffern(std::string_view ziffern, Halde* halde) {
    std::memcpy(Belege(Form::Ziffern, ziffern.size(), ziffern.size(), halde), ziffern.data(), ziffern.size());
}

Json::Json(Liste wert) { SetzeEintraege(Form::Liste, std::span(wert)); }
Json::Json(Objekt wert) { SetzeEintraege(Form::Objekt, std::span(wert)); }

Json::Json(double wert) {
    if (!std::isfinite(wert))
        throw ArgumentException(u"Diese Zahl lässt sich in JSON nicht schreiben.", u"wert");
    char text[32];
    // to_chars writes the shortest digits that read back as the same double: 0.1 becomes "0.1".
    SetzeZiffern({text, std::to_chars(text, std::end(text), wert).ptr});
}

void Json::Setze(int64_t wert) {
    Beginne(Form::Ganzzahl);
    std::memcpy(inhalt_, &wert, sizeof wert);
}
void Json::Setze(uint64_t wert) { SetzeZiffern(std::to_string(wert)); }

// Reading -----------------------------------------------------------------------------------

std::string_view Json::Ziffern() const { return {reinterpret_cast<const char*>(Inhalt()), Laenge()}; }

std::optional<std::u16string_view> Json::AlsText() const {
    if (!IstText())
        return std::nullopt;
    return std::u16string_view(reinterpret_cast<const char16_t*>(Inhalt()), Laenge());
}

std::optional<bool> Json::AlsWahrheitswert() const {
    return WelcheForm() == Form::Wahrheitswert ? std::optional(inhalt_[0] != std::byte(0)) : std::nullopt;
}

std::optional<uint64_t> Json::AlsGrosseGanzzahl() const {
    if (WelcheForm() != Form::Ziffern)
        return std::nullopt;
    uint64_t zahl = 0;
    const std::string_view ziffern = Ziffern();
    const auto [ende, fehler] = std::from_chars(ziffern.begin(), ziffern.end(), zahl);
    // All digits have to be used up: "2.0" stops at the point and "-1" doesn't start at all, so
    // both give nothing.
    return fehler == std::errc() && ende == ziffern.end() ? std::optional(zahl) : std::nullopt;
}

std::optional<double> Json::AlsZahl() const {
    if (WelcheForm() == Form::Ganzzahl)
        return static_cast<double>(Lade<int64_t>());
    if (WelcheForm() != Form::Ziffern)
        return std::nullopt;
    // The text is a number already. Only its end is out of range: too large or next to nothing.
    const double zahl = std::strtod(std::string(Ziffern()).c_str(), nullptr);
    // 1e400 reads as infinite and gives nothing; 1e-400 comes out as 0 or close to it and counts.
    return std::isfinite(zahl) ? std::optional(zahl) : std::nullopt;
}

std::span<const Json> Json::AlsListe() const& {
    return IstListe() ? Eintraege<Json>() : std::span<const Json>();
}
std::span<const Json::Mitglied> Json::AlsObjekt() const& {
    return IstObjekt() ? Eintraege<Mitglied>() : std::span<const Mitglied>();
}

const Json& Json::operator[](std::u16string_view name) const {
    const auto* wert = const_cast<Json*>(this)->Finde(name);
    return wert ? *wert : Undefiniert;
}

const Json& Json::Eintrag(size_t ort) const {
    const auto liste = AlsListe();
    // A negative index has become a huge size_t and ends at Undefiniert, too.
    return ort < liste.size() ? liste[ort] : Undefiniert;
}

bool Json::operator==(const Json& anderer) const {
    if (WelcheForm() != anderer.WelcheForm())
        return false;
    switch (WelcheForm()) {
    case Form::Ganzzahl:
        return Lade<int64_t>() == anderer.Lade<int64_t>();
    case Form::Wahrheitswert:
        return inhalt_[0] == anderer.inhalt_[0];
    case Form::Ziffern:
        return Ziffern() == anderer.Ziffern();
    case Form::Text:
        return AlsText() == anderer.AlsText();
    case Form::Liste:
        return std::ranges::equal(AlsListe(), anderer.AlsListe());
    case Form::Objekt:
        // The order of members counts: {"a":1,"b":2} differs from {"b":2,"a":1}.
        return std::ranges::equal(AlsObjekt(), anderer.AlsObjekt());
    default:
        return true;
    }
}

// Changing ------------------------------------------------------------------------------------

Json* Json::Finde(std::u16string_view name) {
    for (const Mitglied& mitglied : AlsObjekt())
        if (mitglied.Name == name)
            return const_cast<Json*>(&mitglied.Wert);
    return nullptr;
}

/// Lists that have grown have room up to the next power of two.
template <typename T>
void Json::Haenge(T eintrag) {
    constexpr size_t Mindestens = 4;
    const size_t n = Laenge();
    // A list that hasn't grown has room for exactly its entries, so the flag decides whether the
    // power of two applies. Made with 3 entries, it gets room for 4 at the first append and for 8
    // at the second.
    if (!(form_ & Gewachsen) || n == std::max(std::bit_ceil(n), Mindestens)) {
        Json neu;
        const size_t platz = std::max(std::bit_ceil(n + 1), Mindestens);
        auto* ziel = reinterpret_cast<T*>(neu.Belege(WelcheForm(), n, platz * sizeof(T), nullptr));
        auto* alte = reinterpret_cast<T*>(const_cast<std::byte*>(Inhalt()));
        // Moving leaves Undefiniert behind, so when the old content goes, its entries give back
        // nothing more.
        std::uninitialized_move(alte, alte + n, ziel);
        neu.form_ |= Gewachsen;
        *this = std::move(neu);
    }
    ::new (Lade<T*>() + n) T(std::move(eintrag));
    const auto laenge = uint32_t(n + 1);
    std::memcpy(inhalt_ + 8, &laenge, sizeof laenge);
}

void Json::Haenge(Json wert) {
    if (!IstListe())
        *this = Liste();
    Haenge<Json>(std::move(wert));
}

void Json::Setze(std::u16string_view name, Json wert) {
    if (!IstObjekt())
        *this = Objekt();
    if (Json* alt = Finde(name))
        *alt = std::move(wert);
    else
        Haenge<Mitglied>({name, std::move(wert)});
}

bool Json::Entferne(std::u16string_view name) {
    if (!Finde(name))
        return false;
    // Leaves out every member with this name, not just the first. The rest keeps its order but has
    // no spare room, so the next Haenge makes a new block.
    Objekt rest;
    for (const Mitglied& mitglied : AlsObjekt())
        if (mitglied.Name != name)
            rest.push_back(std::move(const_cast<Mitglied&>(mitglied)));
    *this = std::move(rest);
    return true;
}

Json Json::Nimm(std::u16string_view name) {
    Json* wert = Finde(name);
    // The member stays with its name, so a later Setze fills the same place.
    return wert ? std::exchange(*wert, Json()) : Json();
}

} // namespace Tervan
