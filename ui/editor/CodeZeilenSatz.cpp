#include "ui/editor/CodeZeilenSatz.h"

#include "basis/zahlen/Arithmetik.h"
#include "ui/media/schrift/Schrift.h"
#include "ui/media/schrift/TextFormatierer.h"
#include "ui/media/schrift/TextZeichner.h"

#include <algorithm>

namespace Tervan::UI::Controls {

using Media::TextLayout;

namespace {

/// Pieces that are set at once: of plain text, and of any other, which is better not cut at all.
constexpr size_t Zellenstueck = 256, Langstueck = 4096;

constexpr bool IstZelle(char16_t c) { return uint16_t(c - u' ') < 0x7F - ' '; }

/// Written so that the compiler takes many characters at once.
bool SindZellen(std::u16string_view text) {
    uint16_t fremd = 0;
    for (char16_t c : text)
        fremd |= uint16_t(!IstZelle(c));
    return fremd == 0;
}

/// What would end a line stands there as a character that says so.
bool WuerdeBrechen(char16_t c) { return c < u' ' || c == 0x7F || c == 0x85 || c == 0x2028 || c == 0x2029; }

} // namespace

CodeZeilenSatz::CodeZeilenSatz(std::u16string_view zeile,
                               std::vector<Global::Sprachen::CodeAbschnitt> abschnitte,
                               std::shared_ptr<const Codeschrift> schrift)
    : zeile_(zeile), abschnitte_(std::move(abschnitte)), schrift_(std::move(schrift)) {
    Zerlege();
}

CodeZeilenSatz::CodeZeilenSatz(CodeZeilenSatz& alter, int32_t von, int32_t altLaenge, std::u16string_view neu)
    : zeile_(std::move(alter.zeile_)), abschnitte_(std::move(alter.abschnitte_)), schrift_(alter.schrift_),
      stuecke_(std::move(alter.stuecke_)), breite_(alter.breite_) {
    zeile_.replace(size_t(von), size_t(altLaenge), neu);
    const int32_t bis = von + altLaenge, versatz = int32_t(neu.size()) - altLaenge;
    auto a = std::ranges::lower_bound(abschnitte_, von, {}, [](auto& x) { return x.Anfang + x.Laenge; });
    for (; a != abschnitte_.end(); ++a) {
        const int32_t ende = a->Anfang + a->Laenge;
        const int32_t neuerAnfang = a->Anfang >= bis ? a->Anfang + versatz : std::min(a->Anfang, von);
        const int32_t neuesEnde = ende >= bis ? ende + versatz : std::max(neuerAnfang, von);
        *a = {neuerAnfang, neuesEnde - neuerAnfang, a->Art};
    }
    if (!Verschiebe(von, altLaenge, neu)) {
        stuecke_.clear();
        breite_ = 0;
        Zerlege();
    }
}

/// Where only cells have changed in a piece of them, those behind it move. False for all other changes.
bool CodeZeilenSatz::Verschiebe(int32_t von, int32_t altLaenge, std::u16string_view neu) {
    constexpr int32_t hoechstens = 4 * int32_t(Zellenstueck);
    auto s = std::ranges::upper_bound(stuecke_, von, {}, &Stueck::Anfang);
    if (s == stuecke_.begin() || !SindZellen(neu))
        return false;
    --s;
    const int32_t versatz = int32_t(neu.size()) - altLaenge, laenge = s->Laenge + versatz;
    if (s->Art != Stueck::Zellen || von + altLaenge > s->Anfang + s->Laenge || laenge <= 0 ||
        laenge > hoechstens || std::any_of(s, stuecke_.end(), [](auto& t) { return t.Art == Stueck::Tab; }))
        return false;
    const double weg = versatz * schrift_->Zelle;
    s->Laenge = laenge;
    s->Breite += weg;
    s->Layout = nullptr;
    for (++s; s != stuecke_.end(); ++s)
        s->Anfang += versatz, s->X += weg;
    breite_ += weg;
    return true;
}

void CodeZeilenSatz::Zerlege() {
    const double weite = schrift_->Tabweite;
    const std::u16string_view zeile = zeile_;
    for (size_t i = 0; i < zeile.size();) {
        if (zeile[i] == u'\t') {
            constexpr double knapp = 1e-9; // a tab that stands on a stop reaches to the next one
            const double stopp = weite > 0 ? weite * (std::floor(breite_ / weite + knapp) + 1) : breite_;
            stuecke_.push_back({int32_t(i), 1, breite_, stopp - breite_, Stueck::Tab});
            breite_ = stopp;
            i++;
            continue;
        }
        const size_t ende = StueckEnde(i);
        Fuege(i, ende);
        i = ende;
    }
}

/// Where the piece of text ends that begins here.
size_t CodeZeilenSatz::StueckEnde(size_t von) const {
    const std::u16string_view zeile = zeile_;
    if (schrift_->Zelle > 0 && SindZellen(zeile.substr(von, Zellenstueck + 1)))
        return std::min(von + Zellenstueck, zeile.size());
    const size_t tab = std::min(zeile.find(u'\t', von), zeile.size());
    if (tab - von <= Langstueck)
        return tab;
    for (size_t i = von + Langstueck; i < tab; i++)
        if (IstZelle(zeile[i - 1]) && IstZelle(zeile[i]))
            return i;
    return tab;
}

void CodeZeilenSatz::Fuege(size_t von, size_t bis) {
    Stueck neu{int32_t(von), int32_t(bis - von), breite_, 0, Stueck::Zellen};
    if (schrift_->Zelle > 0 && SindZellen(std::u16string_view(zeile_).substr(von, bis - von))) {
        neu.Breite = neu.Laenge * schrift_->Zelle;
    } else {
        neu.Art = Stueck::Gesetzt;
        neu.Layout = Setze(neu.Anfang, neu.Laenge);
        // White space at the end counts, too.
        neu.Breite = std::max(neu.Layout->Breite(), neu.Layout->Caret(neu.Laenge).X);
    }
    breite_ += neu.Breite;
    stuecke_.push_back(std::move(neu));
}

Ref<TextLayout> CodeZeilenSatz::Setze(int32_t anfang, int32_t laenge) const {
    std::u16string text = zeile_.substr(size_t(anfang), size_t(laenge));
    std::ranges::replace_if(text, WuerdeBrechen, u'\uFFFD');
    std::vector<Media::TextAbschnitt> teile;
    int32_t hier = anfang;
    const int32_t ende = anfang + laenge;
    auto bis = [&](int32_t ort, int kennung) {
        if (ort > hier)
            teile.push_back({ort - hier, schrift_->Schrift, schrift_->Groesse, kennung});
        hier = std::max(hier, ort);
    };
    auto a = std::ranges::upper_bound(abschnitte_, anfang, {}, [](auto& x) { return x.Anfang + x.Laenge; });
    for (; a != abschnitte_.end() && a->Anfang < ende; ++a) {
        bis(a->Anfang, 0);
        bis(std::min(a->Anfang + a->Laenge, ende), int(a->Art));
    }
    bis(ende, 0);
    return Media::TextFormatierer{schrift_->Bibliothek}.Formatiere(text, teile, Unendlich,
                                                                   Media::TextAusrichtung::Anfang);
}

double CodeZeilenSatz::CaretX(int32_t index) const {
    index = std::clamp(index, 0, Laenge());
    // On the border of two pieces the second one counts.
    auto s = std::ranges::upper_bound(stuecke_, index, {}, &Stueck::Anfang);
    if (s == stuecke_.begin())
        return breite_;
    --s;
    const int32_t darin = index - s->Anfang;
    switch (s->Art) {
    case Stueck::Tab:
        return s->X + (darin > 0 ? s->Breite : 0);
    case Stueck::Zellen:
        return s->X + darin * schrift_->Zelle;
    default:
        return s->X + s->Layout->Caret(darin).X;
    }
}

int32_t CodeZeilenSatz::SpalteBei(double x) const {
    if (!(x > 0))
        return 0;
    auto s = std::ranges::upper_bound(stuecke_, x, {}, [](auto& t) { return t.X + t.Breite; });
    if (s == stuecke_.end())
        return Laenge();
    x -= s->X;
    switch (s->Art) {
    case Stueck::Tab:
        return s->Anfang + (x >= s->Breite / 2);
    case Stueck::Zellen:
        return s->Anfang + std::min(GanzInt(x / schrift_->Zelle + 0.5), s->Laenge);
    default:
        return s->Anfang + std::clamp(s->Layout->IndexBei({x, 0}), 0, s->Laenge);
    }
}

void CodeZeilenSatz::Zeichne(Media::DrawingContext& ziel, std::span<const Ref<Media::Brush>> pinsel,
                             Media::Point ort, double links, double rechts) const {
    auto s = std::ranges::upper_bound(stuecke_, links, {}, [](auto& t) { return t.X + t.Breite; });
    for (; s != stuecke_.end() && s->X < rechts; ++s) {
        if (s->Art == Stueck::Tab)
            continue;
        if (!s->Layout)
            s->Layout = Setze(s->Anfang, s->Laenge);
        Media::TextZeichner::DrawTextLayout(ziel, pinsel, *s->Layout, {ort.X + s->X, ort.Y});
    }
}

} // namespace Tervan::UI::Controls
