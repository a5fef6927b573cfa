/*
 * Keeps a text as a list of paragraphs, each with its start, its top and its own layout. Geaendert
 * replaces the touched entries and widens the open range from offenAb_ to offenBis_; Setze then
 * lays out what has no layout there and moves the rest up or down. Questions about places first
 * find the paragraph by index or height, ask its layout in local coordinates and add the
 * paragraph's start or top. They need a Setze after the last change, because they use layouts
 * without checking for null.
 */
#include "ui/controls/textfelder/Feldsatz.h"

namespace Tervan::UI::Controls {

using Media::Point;
using Media::Rect;
using Media::TextAusrichtung;

// Paragraphs --------------------------------------------------------------------------------

size_t Feldsatz::AbsatzBei(int32_t index) const {
    // The search leaves out the first paragraph, so the result is at least 0 even for an index
    // before the text. With starts 0, 5 and 9, index 4 gives paragraph 0 and index 5 gives
    // paragraph 1.
    auto hinter = std::upper_bound(absaetze_.begin() + 1, absaetze_.end(), index,
                                   [](int32_t i, const Absatz& absatz) { return i < absatz.Start; });
    return size_t(hinter - absaetze_.begin()) - 1;
}

size_t Feldsatz::AbsatzAuf(double y) const {
    auto hinter = std::upper_bound(absaetze_.begin() + 1, absaetze_.end(), y,
                                   [](double ort, const Absatz& absatz) { return ort < absatz.Oberkante; });
    return size_t(hinter - absaetze_.begin()) - 1;
}

int32_t Feldsatz::EndeVon(size_t absatz) const {
    return absatz + 1 < absaetze_.size() ? absaetze_[absatz + 1].Start : laenge_;
}

void Feldsatz::Geaendert(int32_t von, int32_t alteLaenge, int32_t neueLaenge) {
    const size_t erster = AbsatzBei(von), letzter = AbsatzBei(von + alteLaenge);
    const int32_t versatz = neueLaenge - alteLaenge, start = absaetze_[erster].Start;
    // Has to come before laenge_ changes: for the last paragraph EndeVon returns laenge_, and the
    // shift would count twice.
    const int32_t ende = EndeVon(letzter) + versatz;
    const bool amEnde = letzter + 1 == absaetze_.size();
    laenge_ += versatz;
    for (size_t i = erster; i <= letzter; i++)
        if (absaetze_[i].Breite == breite_)
            breite_ = -1; // it has to be found among all

    Zeichenfeld ablage;
    const std::u16string_view text = lies_(start, ende, ablage);
    std::vector<Absatz> neue{{.Start = start}};
    // A break at the very end of what was read opens a paragraph only at the end of the text;
    // elsewhere the one behind it is already in the list.
    for (size_t i = text.find(u'\n'); i != text.npos; i = text.find(u'\n', i + 1))
        if (i + 1 < text.size() || amEnde)
            neue.push_back({.Start = start + int32_t(i) + 1});

    // Entries are overwritten as far as both lists reach, then the rest is inserted or erased.
    // Joining "ab\ncd\nef" at its first break turns the starts 0, 3, 6 into 0, 5.
    const size_t gleiche = std::min(neue.size(), letzter + 1 - erster);
    auto hier = std::move(neue.begin(), neue.begin() + gleiche, absaetze_.begin() + erster);
    if (gleiche < neue.size())
        hier = absaetze_.insert(hier, neue.begin() + gleiche, neue.end()) + (neue.size() - gleiche);
    else
        hier = absaetze_.erase(hier, absaetze_.begin() + letzter + 1);
    for (; hier != absaetze_.end(); ++hier)
        hier->Start += versatz;

    const size_t neuesEnde = erster + neue.size();
    // An open range that reaches past the change moves with the number of paragraphs: an end of 5
    // becomes 6 if three paragraphs up to index 2 become four.
    offenBis_ = offenBis_ > letzter ? offenBis_ + neuesEnde - (letzter + 1) : neuesEnde;
    offenAb_ = std::min(offenAb_, erster);
}

void Feldsatz::Verwirf() {
    for (Absatz& absatz : absaetze_)
        absatz.Layout = nullptr;
    offenAb_ = 0;
    offenBis_ = absaetze_.size();
    // Everything is open now, so the maximum can grow from 0 again without a second search.
    breite_ = 0;
}

void Feldsatz::Setze(const Form& form) {
    if (!(form == form_)) {
        Verwirf();
        form_ = form;
    }
    if (offenAb_ < offenBis_)
        SetzeOffene();
}

void Feldsatz::SetzeOffene() {
    const Media::TextFormatierer formatierer{form_.Bibliothek, form_.RechtsNachLinks};
    Zeichenfeld ablage;
    double y = 0;
    // The paragraph in front of the open range is sure to have a layout and a valid top.
    if (offenAb_ > 0)
        y = absaetze_[offenAb_ - 1].Oberkante + absaetze_[offenAb_ - 1].Layout->Hoehe();
    for (size_t i = offenAb_; i < offenBis_; i++) {
        Absatz& absatz = absaetze_[i];
        if (!absatz.Layout) {
            std::u16string_view text = lies_(absatz.Start, EndeVon(i), ablage);
            // The break counts as part of the paragraph but is not laid out: "ab\r\n" is formatted
            // as "ab".
            if (text.ends_with(u'\n'))
                text.remove_suffix(text.ends_with(u"\r\n") ? 2 : 1);
            absatz.Layout = formatierer.Formatiere(text, form_.Schrift, form_.Groesse, form_.Breite,
                                                   TextAusrichtung::Links);
            absatz.Breite = absatz.Layout->Breite();
        }
        if (breite_ >= 0)
            breite_ = std::max(breite_, absatz.Breite);
        absatz.Oberkante = y;
        y += absatz.Layout->Hoehe();
    }
    // How far the first paragraph behind the open range has to move, or the end of the text if
    // none follows. If 20 of height become 40, all below moves by 20.
    const double versatz = y - (offenBis_ < absaetze_.size() ? absaetze_[offenBis_].Oberkante : hoehe_);
    if (versatz != 0)
        for (Absatz& absatz : std::span(absaetze_).subspan(offenBis_))
            absatz.Oberkante += versatz;
    hoehe_ += versatz;
    if (breite_ < 0)
        breite_ = std::ranges::max(absaetze_, {}, &Absatz::Breite).Breite;
    // An empty range, turned round so that the next change sets both ends by itself.
    offenAb_ = absaetze_.size();
    offenBis_ = 0;
}

const Feldsatz::Absatz& Feldsatz::Ausgerichtet(size_t absatz) const {
    // The aligned layout replaces the stored one, which is why a const method needs absaetze_ to
    // be mutable.
    Ref<Media::TextLayout>& layout = absaetze_[absatz].Layout;
    layout = layout->Ausgerichtet(platz_, ausrichtung_);
    return absaetze_[absatz];
}

// Places --------------------------------------------------------------------------------------

Rect Feldsatz::Caret(int32_t index) const {
    const Absatz& absatz = Ausgerichtet(AbsatzBei(index));
    Rect caret = absatz.Layout->Caret(index - absatz.Start);
    caret.Y += absatz.Oberkante;
    return caret;
}

int32_t Feldsatz::IndexBei(Point ort) const {
    const Absatz& absatz = Ausgerichtet(AbsatzAuf(ort.Y));
    return absatz.Start + absatz.Layout->IndexBei({ort.X, ort.Y - absatz.Oberkante});
}

int32_t Feldsatz::ZeichenBei(Point ort) const {
    const Absatz& absatz = Ausgerichtet(AbsatzAuf(ort.Y));
    return absatz.Start + absatz.Layout->ZeichenBei({ort.X, ort.Y - absatz.Oberkante});
}

bool Feldsatz::IstRechtsNachLinks(int32_t index) const {
    const Absatz& absatz = absaetze_[AbsatzBei(index)];
    return absatz.Layout->Zeilen()[size_t(absatz.Layout->ZeileVon(index - absatz.Start))].RechtsNachLinks;
}

Textbereich Feldsatz::ZeileVon(int32_t index) const {
    const Absatz& absatz = absaetze_[AbsatzBei(index)];
    const Media::TextLayout& layout = *absatz.Layout;
    const int nummer = layout.ZeileVon(index - absatz.Start);
    const Media::TextZeile& zeile = layout.Zeilen()[size_t(nummer)];
    int ende = zeile.Start + zeile.Laenge - zeile.Umbruch;
    // If a wrapped line covers 0 to 4, place 5 already belongs to the next line, so the last place
    // here is the start of the grapheme that holds 4.
    if (layout.ZeileVon(ende) != nummer) // where a line is wrapped, the next one begins
        ende = layout.GraphemAnfang(ende - 1);
    return {absatz.Start + zeile.Start, absatz.Start + ende};
}

std::span<const Feldsatz::Absatz> Feldsatz::Zwischen(double oben, double unten) const {
    const size_t erster = AbsatzAuf(oben), letzter = AbsatzAuf(unten);
    for (size_t i = erster; i <= letzter; i++)
        Ausgerichtet(i);
    return std::span(absaetze_).subspan(erster, letzter + 1 - erster);
}

Textbereich Feldsatz::ZeileAuf(double y) const {
    const Absatz& absatz = absaetze_[AbsatzAuf(y)];
    const auto zeilen = absatz.Layout->Zeilen();
    const auto hinter =
        std::partition_point(zeilen.begin() + 1, zeilen.end(),
                             [&](const Media::TextZeile& z) { return z.Oberkante <= y - absatz.Oberkante; });
    const Media::TextZeile& zeile = *(hinter - 1);
    return {absatz.Start + zeile.Start, absatz.Start + zeile.Start + zeile.Laenge};
}

Textbereich Feldsatz::TextZwischen(double oben, double unten) const {
    return {ZeileAuf(oben).Anfang, ZeileAuf(unten).Ende};
}

void Feldsatz::Auswahl(std::span<const Absatz> absaetze, int32_t von, int32_t bis, std::vector<Rect>& ziel) {
    for (const Absatz& absatz : absaetze) {
        if (bis <= absatz.Start)
            return;
        const size_t vorher = ziel.size();
        // A selection from 3 to 8 covers 0 to 3 in a paragraph that starts at 5. Since ziel may
        // already hold rectangles, only those added here are moved down.
        absatz.Layout->Auswahl(std::max(von - absatz.Start, 0), bis - absatz.Start, ziel);
        for (Rect& r : std::span(ziel).subspan(vorher))
            r.Y += absatz.Oberkante;
    }
}

} // namespace Tervan::UI::Controls
