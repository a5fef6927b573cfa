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

bool LaeuftVonRechts(char16_t c) {
    return (c >= 0x590 && c < 0x900) || (c >= 0xFB1D && c < 0xFE00) || (c >= 0xFE70 && c < 0xFF00) ||
           c == 0xD802 || c == 0xD803 || c == 0xD83A || c == 0xD83B; // with the half that follows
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
    if (Verschiebe(von, altLaenge, neu))
        return;
    stuecke_.clear();
    Zerlege();
}

CodeZeilenSatz::CodeZeilenSatz(CodeZeilenSatz& alter, std::vector<Global::Sprachen::CodeAbschnitt> abschnitte)
    : zeile_(std::move(alter.zeile_)), abschnitte_(std::move(abschnitte)), schrift_(alter.schrift_),
      stuecke_(std::move(alter.stuecke_)), breite_(alter.breite_) {
    if (std::ranges::any_of(zeile_, LaeuftVonRechts))
        Zerlege();
    else
        for (auto& s : stuecke_)
            s.Layout = nullptr;
}

/// Where a piece of text has changed, those behind it move. False for all other changes.
bool CodeZeilenSatz::Verschiebe(int32_t von, int32_t altLaenge, std::u16string_view neu) {
    constexpr int32_t hoechstens = 2 * int32_t(Langstueck);
    auto s = std::ranges::upper_bound(stuecke_, von, {}, &Stueck::Anfang);
    if (s == stuecke_.begin() || neu.find(u'\t') != neu.npos)
        return false;
    --s;
    const int32_t versatz = int32_t(neu.size()) - altLaenge, laenge = s->Laenge + versatz;
    if (von + altLaenge > s->Anfang + s->Laenge || laenge <= 0 || laenge > hoechstens ||
        std::any_of(s, stuecke_.end(), [](auto& t) { return t.Art == Stueck::Tab; }))
        return false;
    const double vorher = s->Breite;
    *s = Gemessen(s->Anfang, laenge, s->X);
    const double weg = s->Breite - vorher;
    for (++s; s != stuecke_.end(); ++s)
        s->Anfang += versatz, s->X += weg;
    breite_ += weg;
    return true;
}

/// What has been measured before, between the same places, is as wide as it was.
void CodeZeilenSatz::Zerlege() {
    const auto alte = std::exchange(stuecke_, {});
    auto alt = alte.begin();
    breite_ = 0;
    const bool vonRechts = std::ranges::any_of(zeile_, LaeuftVonRechts);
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
        // A word from right to left would take along the signs and numbers behind its string.
        const size_t ende = StueckEnde(i, vonRechts ? AbschnittEnde(i) : zeile.size());
        alt = std::find_if(alt, alte.end(), [&](auto& s) { return s.Anfang >= int32_t(i); });
        if (alt != alte.end() && alt->Anfang == int32_t(i) && alt->Laenge == int32_t(ende - i))
            stuecke_.push_back({alt->Anfang, alt->Laenge, breite_, alt->Breite, alt->Art});
        else
            stuecke_.push_back(Gemessen(int32_t(i), int32_t(ende - i), breite_));
        breite_ += stuecke_.back().Breite;
        i = ende;
    }
}

/// Where the piece of text ends that begins here, at `hoechstens` at the latest.
size_t CodeZeilenSatz::StueckEnde(size_t von, size_t hoechstens) const {
    const auto zeile = std::u16string_view(zeile_).substr(0, hoechstens);
    if (schrift_->Zelle > 0 && SindZellen(zeile.substr(von, Zellenstueck + 1)))
        return std::min(von + Zellenstueck, zeile.size());
    // No further than needed: a long line has many pieces.
    const size_t tab = zeile.substr(von, Langstueck).find(u'\t');
    if (tab != zeile.npos)
        return von + tab;
    for (size_t i = von + Langstueck; i < zeile.size(); i++)
        if (zeile[i] == u'\t' || (IstZelle(zeile[i - 1]) && IstZelle(zeile[i])))
            return i;
    return zeile.size();
}

/// Where the kind of the text changes next.
size_t CodeZeilenSatz::AbschnittEnde(size_t von) const {
    auto a =
        std::ranges::upper_bound(abschnitte_, int32_t(von), {}, [](auto& x) { return x.Anfang + x.Laenge; });
    if (a == abschnitte_.end())
        return zeile_.size();
    return size_t(int32_t(von) < a->Anfang ? a->Anfang : a->Anfang + a->Laenge);
}

CodeZeilenSatz::Stueck CodeZeilenSatz::Gemessen(int32_t von, int32_t laenge, double x) const {
    Stueck neu{von, laenge, x, 0, Stueck::Zellen};
    if (schrift_->Zelle > 0 && SindZellen(std::u16string_view(zeile_).substr(size_t(von), size_t(laenge)))) {
        neu.Breite = laenge * schrift_->Zelle;
    } else {
        neu.Art = Stueck::Gesetzt;
        // White space at the end counts, too.
        neu.Breite = std::max(Layout(neu).Breite(), Layout(neu).Caret(laenge).X);
    }
    return neu;
}

const TextLayout& CodeZeilenSatz::Layout(const Stueck& stueck) const {
    if (!stueck.Layout)
        stueck.Layout = Setze(stueck.Anfang, stueck.Laenge);
    return *stueck.Layout;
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
    return Media::TextFormatierer{.Bibliothek = schrift_->Bibliothek, .LinksNachRechts = true}.Formatiere(
        text, teile, Unendlich, Media::TextAusrichtung::Anfang);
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
        return s->X + Layout(*s).Caret(darin).X;
    }
}

std::vector<std::pair<double, double>> CodeZeilenSatz::Strecken(int32_t von, int32_t bis) const {
    std::vector<std::pair<double, double>> strecken;
    auto fuege = [&](double links, double rechts) {
        constexpr double knapp = 0.01;
        if (!strecken.empty() && std::abs(strecken.back().second - links) < knapp)
            strecken.back().second = rechts;
        else if (rechts > links)
            strecken.push_back({links, rechts});
    };
    auto s = std::ranges::upper_bound(stuecke_, von, {}, [](auto& t) { return t.Anfang + t.Laenge; });
    for (; s != stuecke_.end() && s->Anfang < bis; ++s) {
        const int32_t ab = std::max(von - s->Anfang, 0), ende = std::min(bis - s->Anfang, s->Laenge);
        if (ende - ab == s->Laenge) {
            fuege(s->X, s->X + s->Breite);
        } else if (s->Art == Stueck::Zellen) {
            fuege(s->X + ab * schrift_->Zelle, s->X + ende * schrift_->Zelle);
        } else {
            std::vector<Media::Rect> flaechen;
            Layout(*s).Auswahl(ab, ende, flaechen);
            for (auto& f : flaechen)
                fuege(s->X + f.X, s->X + f.Right());
        }
    }
    if (bis > Laenge())
        fuege(breite_, breite_ + schrift_->BreiteLeer);
    return strecken;
}

auto CodeZeilenSatz::StueckBei(double x) const -> std::vector<Stueck>::const_iterator {
    return std::ranges::upper_bound(stuecke_, x, {}, [](auto& t) { return t.X + t.Breite; });
}

int32_t CodeZeilenSatz::ZeichenBei(double x) const {
    if (!(x > 0))
        return 0;
    const auto s = StueckBei(x);
    if (s == stuecke_.end())
        return Laenge();
    x -= s->X;
    switch (s->Art) {
    case Stueck::Tab:
        return s->Anfang;
    case Stueck::Zellen:
        return s->Anfang + std::min(GanzInt(x / schrift_->Zelle), s->Laenge - 1);
    default:
        return s->Anfang + std::clamp(Layout(*s).ZeichenBei({x, 0}), 0, s->Laenge);
    }
}

int32_t CodeZeilenSatz::SpalteBei(double x) const {
    if (!(x > 0))
        return 0;
    const auto s = StueckBei(x);
    if (s == stuecke_.end())
        return Laenge();
    x -= s->X;
    switch (s->Art) {
    case Stueck::Tab:
        return s->Anfang + (x >= s->Breite / 2);
    case Stueck::Zellen:
        return s->Anfang + std::min(GanzInt(x / schrift_->Zelle + 0.5), s->Laenge);
    default:
        return s->Anfang + std::clamp(Layout(*s).IndexBei({x, 0}), 0, s->Laenge);
    }
}

void CodeZeilenSatz::Zeichne(Media::DrawingContext& ziel, std::span<const Ref<Media::Brush>> pinsel,
                             Media::Point ort, double links, double rechts) const {
    for (auto s = StueckBei(links); s != stuecke_.end() && s->X < rechts; ++s) {
        if (s->Art == Stueck::Tab)
            continue;
        // Other fonts may be taller, but all letters stand on one line.
        const double tiefer = schrift_->Grundlinie - Layout(*s).Zeilen()[0].Grundlinie;
        Media::TextZeichner::DrawTextLayout(ziel, pinsel, Layout(*s), {ort.X + s->X, ort.Y + tiefer});
    }
}

} // namespace Tervan::UI::Controls
