#include "ui/controls/textfelder/Feldsatz.h"

namespace Tervan::UI::Controls {

using Media::Point;
using Media::Rect;
using Media::TextAusrichtung;

// Paragraphs --------------------------------------------------------------------------------

size_t Feldsatz::AbsatzBei(int32_t index) const {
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
    const int32_t ende = EndeVon(letzter) + versatz;
    const bool amEnde = letzter + 1 == absaetze_.size();
    laenge_ += versatz;
    offen_ = true;

    Zeichenfeld ablage;
    const std::u16string_view text = lies_(start, ende, ablage);
    std::vector<Absatz> neue{{.Start = start}};
    for (size_t i = text.find(u'\n'); i != text.npos; i = text.find(u'\n', i + 1))
        if (i + 1 < text.size() || amEnde)
            neue.push_back({.Start = start + int32_t(i) + 1});

    const size_t gleiche = std::min(neue.size(), letzter + 1 - erster);
    auto hier = std::move(neue.begin(), neue.begin() + gleiche, absaetze_.begin() + erster);
    if (gleiche < neue.size())
        hier = absaetze_.insert(hier, neue.begin() + gleiche, neue.end()) + (neue.size() - gleiche);
    else
        hier = absaetze_.erase(hier, absaetze_.begin() + letzter + 1);
    for (; hier != absaetze_.end(); ++hier)
        hier->Start += versatz;
}

void Feldsatz::Verwirf() {
    for (Absatz& absatz : absaetze_)
        absatz.Layout = nullptr;
    offen_ = true;
}

void Feldsatz::Setze(const Form& form) {
    if (!(form == form_)) {
        Verwirf();
        form_ = form;
    }
    if (!std::exchange(offen_, false))
        return;
    const Media::TextFormatierer formatierer{form_.Bibliothek, form_.RechtsNachLinks};
    Zeichenfeld ablage;
    breite_ = hoehe_ = 0;
    for (size_t i = 0; i < absaetze_.size(); i++) {
        Absatz& absatz = absaetze_[i];
        if (!absatz.Layout) {
            std::u16string_view text = lies_(absatz.Start, EndeVon(i), ablage);
            if (text.ends_with(u'\n'))
                text.remove_suffix(text.ends_with(u"\r\n") ? 2 : 1);
            absatz.Layout = formatierer.Formatiere(text, form_.Schrift, form_.Groesse, form_.Breite,
                                                   TextAusrichtung::Links);
            platz_ = -1; // it has yet to be aligned
        }
        absatz.Oberkante = hoehe_;
        hoehe_ += absatz.Layout->Hoehe();
        breite_ = std::max(breite_, absatz.Layout->Breite());
    }
}

void Feldsatz::RichteAus(double platz, TextAusrichtung ausrichtung) {
    if (platz == platz_ && ausrichtung == ausrichtung_)
        return;
    platz_ = platz;
    ausrichtung_ = ausrichtung;
    for (Absatz& absatz : absaetze_)
        absatz.Layout = absatz.Layout->Ausgerichtet(platz, ausrichtung);
}

// Places --------------------------------------------------------------------------------------

Rect Feldsatz::Caret(int32_t index) const {
    const Absatz& absatz = absaetze_[AbsatzBei(index)];
    Rect caret = absatz.Layout->Caret(index - absatz.Start);
    caret.Y += absatz.Oberkante;
    return caret;
}

int32_t Feldsatz::IndexBei(Point ort) const {
    const Absatz& absatz = absaetze_[AbsatzAuf(ort.Y)];
    return absatz.Start + absatz.Layout->IndexBei({ort.X, ort.Y - absatz.Oberkante});
}

bool Feldsatz::IstRechtsNachLinks(int32_t index) const {
    const Absatz& absatz = absaetze_[AbsatzBei(index)];
    return absatz.Layout->Zeilen()[size_t(absatz.Layout->ZeileVon(index - absatz.Start))].RechtsNachLinks;
}

std::span<const Feldsatz::Absatz> Feldsatz::Zwischen(double oben, double unten) const {
    const size_t erster = AbsatzAuf(oben);
    return std::span(absaetze_).subspan(erster, AbsatzAuf(unten) + 1 - erster);
}

void Feldsatz::Auswahl(std::span<const Absatz> absaetze, int32_t von, int32_t bis, std::vector<Rect>& ziel) {
    for (const Absatz& absatz : absaetze) {
        if (bis <= absatz.Start)
            return;
        const size_t vorher = ziel.size();
        absatz.Layout->Auswahl(std::max(von - absatz.Start, 0), bis - absatz.Start, ziel);
        for (Rect& r : std::span(ziel).subspan(vorher))
            r.Y += absatz.Oberkante;
    }
}

} // namespace Tervan::UI::Controls
