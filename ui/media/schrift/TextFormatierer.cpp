/*
 * Sets text into lines and returns them as a TextLayout. Formatiere checks its arguments, then a
 * Textsatz goes through the text paragraph by paragraph, breaks each into lines and stacks them by
 * adding to inhalt_.Hoehe. Horizontal alignment comes last, because lines without a width limit
 * are aligned within the widest one. Working memory belongs to the thread and is used again by its
 * next call.
 */
#include "ui/media/schrift/TextFormatierer.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/speicher/Grossseiten.h"
#include "ui/media/schrift/Schriftbibliothek.h"
#include "ui/media/schrift/Zeilensatz.h"
#include "ui/media/schrift/Zeilenumbruch.h"

namespace Tervan::UI::Media {

namespace {

constexpr double Groesstes = 1e6;

void PruefeGroesse(double groesse, const char16_t* parameter) {
    // Written as a negated condition so that NaN is refused too.
    if (!(groesse > 0 && groesse <= Groesstes))
        throw ArgumentOutOfRangeException(parameter, u"Die Grösse muss grösser als 0 und höchstens 1e6 sein.",
                                          WertText(groesse));
}

void Pruefe(std::span<const TextAbschnitt> abschnitte, double maxBreite, const AbsatzForm& form) {
    if (!std::isfinite(form.Einzug))
        throw ArgumentOutOfRangeException(u"form", u"Der Einzug muss endlich sein.");
    if (form.Zeilenhoehe < 0 || form.Zeilenhoehe > Groesstes)
        throw ArgumentOutOfRangeException(u"form", u"Die Zeilenhöhe muss 0 (aus der Schrift) bis 1e6 sein.");
    if (abschnitte.empty())
        throw ArgumentException(u"Es braucht mindestens einen Abschnitt.", u"abschnitte");
    for (auto& abschnitt : abschnitte) {
        if (!abschnitt.Schrift)
            throw ArgumentNullException(u"abschnitte", u"Ein Abschnitt hat keine Schrift.");
        if (abschnitt.Laenge < 0)
            throw ArgumentOutOfRangeException(u"abschnitte", u"Eine Abschnittslänge ist negativ.");
        PruefeGroesse(abschnitt.Groesse, u"abschnitte");
    }
    // Infinity is allowed and means no width limit; a negative width is later raised to 0.
    if (std::isnan(maxBreite))
        throw ArgumentOutOfRangeException(u"maxBreite", u"Die Breite darf nicht NaN sein.");
}

/// What a line measures above and below its baseline.
struct Hoehe {
    double Ueber = 0, Unter = 0;

    double Gesamt() const { return Ueber + Unter; }
    void Umfasse(const TextAbschnitt& abschnitt) { Umfasse(abschnitt, *abschnitt.Schrift); }
    void Umfasse(const TextAbschnitt& abschnitt, const Schrift& schrift) {
        // Half the line gap goes above and half below. With ascent 0.9, descent -0.2, gap 0.1 and
        // size 20, that is 19 above and 5 below. For a section with a Platz, Hebung moves the
        // Platz and not the font's own measures.
        const double hebung = abschnitt.Platz ? 0 : abschnitt.Hebung;
        Umfasse((schrift.LineGap() / 2 + schrift.Ascent()) * abschnitt.Groesse + hebung,
                (schrift.LineGap() / 2 - schrift.Descent()) * abschnitt.Groesse - hebung);
        if (abschnitt.Platz)
            Umfasse(abschnitt.Platz->Height + abschnitt.Hebung, -abschnitt.Hebung);
    }
    void Umfasse(double ueber, double unter) {
        Ueber = std::max(Ueber, ueber);
        Unter = std::max(Unter, unter);
    }
    void Setze(const AbsatzForm& form) {
        double mehr = form.Zeilenhoehe - Gesamt();
        // Spreads the difference evenly: 30 wanted for a line of 24 adds 3 on each side. A smaller
        // height applies only with Erzwingen; 20 then takes 2 from each side.
        if (form.Zeilenhoehe > 0 && (mehr > 0 || form.Erzwingen)) {
            Ueber += mehr / 2;
            Unter += mehr / 2;
        }
    }
};

/// Where a line may stand.
struct Platz {
    double X, Breite;
};

/// Memory that a thread keeps from text to text.
struct Werkstatt {
    Media::Absatz Absatz;
    Zeilensatz::Platz Zeile;
    std::vector<double> Breiten; // that the lines were given
};

/// Where a paragraph ends: a line break, or none at the end of the text. Its two characters can lie in
/// different sections.
struct Absatzende {
    int Umbruch;
    const TextAbschnitt &Erster, &Letzter;
};

/// One call.
class Textsatz {
public:
    Textsatz(const TextFormatierer& formatierer, std::u16string_view text, double maxBreite,
             TextAusrichtung ausrichtung, const AbsatzForm& form, Werkstatt& werkstatt)
        : formatierer_(formatierer), text_(text), maxBreite_(std::max(maxBreite, 0.0)),
          ausrichtung_(ausrichtung), form_(form), absatz_(werkstatt.Absatz), werkstatt_(werkstatt) {
        // The Werkstatt still holds the widths of the thread's previous text, and RichteAus needs
        // Breiten to match Zeilen index by index.
        werkstatt_.Breiten.clear();
        inhalt_.Text = text;
        ReserviereGross(inhalt_.Zeichen, text.size());
        ReserviereGross(inhalt_.Glyphen, text.size());
        ReserviereGross(inhalt_.Positionen, text.size());
    }

    TextLayout::Inhalt Setze(std::span<const TextAbschnitt> abschnitte);

private:
    void SetzeZeilen(const Absatzende& ende);
    int SetzeZeile(int ab, const Absatzende& ende);
    Hoehe HoeheVon(int ab, int bis) const;
    Platz SucheLuecke(Platz platz, double hoehe, double mindestens);
    double Zusatz(int ab, int sichtbar, double breite) const;
    void RichteAus();

    const TextFormatierer& formatierer_;
    std::u16string_view text_;
    double maxBreite_;
    TextAusrichtung ausrichtung_;
    const AbsatzForm& form_;
    Absatz& absatz_;
    Werkstatt& werkstatt_;
    TextLayout::Inhalt inhalt_;
};

/// Length of the line break at `ort`; 0 at the end of the text.
int UmbruchBei(std::u16string_view text, size_t ort) {
    return ort == text.size() ? 0 : text.substr(ort, 2) == u"\r\n" ? 2 : 1;
}

TextLayout::Inhalt Textsatz::Setze(std::span<const TextAbschnitt> abschnitte) {
    Abschnittsfolge folge(text_.empty() ? abschnitte.first(1) : abschnitte, text_.size());
    size_t ort = 0;
    // Starting with 1 makes the loop run at least once, so empty text still gets a line. It ends
    // after a paragraph without a break: "a\r\nb" gives paragraphs at 0 and 3, and "a\n" has an
    // empty second one.
    for (int umbruch = 1; umbruch > 0; ort += size_t(umbruch)) {
        size_t ende =
            std::find_if(text_.begin() + ort, text_.end(), Zeilenumbruch::IstHarterUmbruch) - text_.begin();
        absatz_.Lies(text_.substr(ort, ende - ort), static_cast<int>(ort), formatierer_, folge);
        umbruch = UmbruchBei(text_, ende);
        const TextAbschnitt& erster = folge.Bei(int64_t(ende));
        SetzeZeilen({umbruch, erster, umbruch == 2 ? folge.Bei(int64_t(ende) + 1) : erster});
        ort = ende;
    }
    RichteAus();
    return std::move(inhalt_);
}

void Textsatz::SetzeZeilen(const Absatzende& ende) {
    if (inhalt_.Laeufe.empty())
        inhalt_.Laeufe.reserve(absatz_.Stuecke(0, absatz_.Laenge()).size());
    int ab = 0;
    // The body runs once even for an empty paragraph, which also needs a line. Zeilenende must
    // return more than ab for a paragraph with content, or this would not end.
    do
        ab = SetzeZeile(ab, ende);
    while (ab < absatz_.Laenge());
}

/// White space at the end of a line, with the directional controls between it.
static bool HaengtUeber(char32_t c) {
    using namespace Global::Text;
    // Relies on the order of BidiClass, in which the directional controls start at LRE.
    return Zeilenumbruch::IstLeerraum(c) || Zeichenart::Von(c).Richtung() >= BidiClass::LRE;
}

/// Returns where the next line begins.
int Textsatz::SetzeZeile(int ab, const Absatzende& ende) {
    double einzug = inhalt_.Zeilen.empty() ? form_.Einzug : 0;
    // The indent applies to the first line of the whole text. It takes away width in both
    // directions but moves X only from left to right: 20 of 300 leaves 280, starting at 20 or at
    // 0.
    Platz platz{absatz_.RechtsNachLinks() ? 0 : einzug, maxBreite_ - einzug};
    if (!form_.Aussparungen.empty() && std::isfinite(maxBreite_)) {
        bool leer = absatz_.Laenge() == 0;
        // The line's height depends on where it breaks, and the break on the width of the gap. So
        // the gap is sought with the height of the section at the line's start, or of the break if
        // the paragraph is empty.
        auto& abschnitt = leer ? ende.Erster : *absatz_.Stuecke(ab, ab + 1)[0].Abschnitt;
        Hoehe hoehe;
        hoehe.Umfasse(abschnitt);
        hoehe.Setze(form_);
        platz = SucheLuecke(platz, hoehe.Gesamt(), abschnitt.Groesse);
    }

    // The line runs to bis, but white space between sichtbar and bis hangs over and takes no part
    // in justification.
    int bis = absatz_.Zeilenende(ab, platz.Breite), sichtbar = bis;
    while (sichtbar > ab && HaengtUeber(absatz_.Zeichen()[size_t(sichtbar) - 1]))
        sichtbar--;
    bool letzte = bis == absatz_.Laenge();
    const int umbruch = letzte ? ende.Umbruch : 0;
    Hoehe hoehe = HoeheVon(ab, bis);
    // The break's sections count towards the height as well; an empty line would otherwise have
    // none.
    if (umbruch > 0 || ab == bis) {
        hoehe.Umfasse(ende.Erster);
        hoehe.Umfasse(ende.Letzter);
    }
    hoehe.Setze(form_);

    TextZeile& zeile = inhalt_.Zeilen.emplace_back();
    zeile.X = platz.X;
    zeile.Oberkante = inhalt_.Hoehe;
    zeile.Grundlinie = inhalt_.Hoehe + hoehe.Ueber;
    zeile.Hoehe = hoehe.Gesamt();
    zeile.Start = absatz_.Ort(ab);
    // Includes the overhanging white space and the break.
    zeile.Laenge = absatz_.Ort(bis) - absatz_.Ort(ab) + umbruch;
    zeile.Umbruch = umbruch;
    zeile.RechtsNachLinks = absatz_.RechtsNachLinks();
    // Must come before zeile.Breite is read below, since nothing here sets it. The last line of a
    // paragraph is not stretched.
    Zeilensatz(absatz_, {ab, sichtbar, bis}, inhalt_, werkstatt_.Zeile)
        .Setze(letzte ? 0 : Zusatz(ab, sichtbar, platz.Breite));

    werkstatt_.Breiten.push_back(platz.Breite);
    inhalt_.Breite = std::max(inhalt_.Breite, einzug + zeile.Breite);
    inhalt_.Hoehe += zeile.Hoehe;
    return bis;
}

Hoehe Textsatz::HoeheVon(int ab, int bis) const {
    Hoehe hoehe;
    for (auto& stueck : absatz_.Stuecke(ab, bis)) {
        hoehe.Umfasse(*stueck.Abschnitt);
        // Faces that help out may be taller.
        if (stueck.Schrift != stueck.Abschnitt->Schrift)
            hoehe.Umfasse(*stueck.Abschnitt, *stueck.Schrift);
    }
    return hoehe;
}

/// What a line that is to fill `breite` adds to each white space.
double Textsatz::Zusatz(int ab, int sichtbar, double breite) const {
    constexpr double toleranz = 1e-9;
    if (ausrichtung_ != TextAusrichtung::Blocksatz)
        return 0;
    int leerraeume = 0;
    for (int i = ab; i < sichtbar; i++) {
        breite -= absatz_.Vorschub(i);
        leerraeume += Zeilenumbruch::IstLeerraum(absatz_.Zeichen()[size_t(i)]);
    }
    // With 200 to fill, 180 used and 4 white spaces, each gets 5. A line that is too wide is never
    // squeezed, and a rest within rounding error is ignored.
    return leerraeume > 0 && breite > toleranz ? breite / leerraeume : 0;
}

/// Moves down until the line finds a place beside the exclusions.
Platz Textsatz::SucheLuecke(Platz platz, double hoehe, double mindestens) {
    std::vector<Platz> luecken;
    // Each further try starts at the bottom of at least one exclusion, which then no longer
    // counts. After as many moves as there are exclusions none is left, so one more try is enough.
    for (size_t versuche = form_.Aussparungen.size() + 1; versuche > 0; versuche--) {
        double oben = inhalt_.Hoehe, unten = oben + hoehe;
        double naechstes = std::numeric_limits<double>::infinity(); // where the first exclusion ends
        luecken.assign(1, platz);
        for (const Rect& r : form_.Aussparungen) {
            if (r.IsEmpty() || r.Top() >= unten || r.Bottom() <= oben)
                continue;
            naechstes = std::min(naechstes, r.Bottom());
            // Goes backwards so that the inserted right part does not shift gaps still to be
            // visited. An exclusion from 100 to 160 cuts a place of 300 into 0 to 100 and 160 to
            // 300. One that reaches past an edge leaves a negative width, which can't meet
            // mindestens.
            for (size_t i = luecken.size(); i-- > 0;) {
                Platz luecke = luecken[i];
                double ende = luecke.X + luecke.Breite;
                if (r.Left() >= ende || r.Right() <= luecke.X)
                    continue;
                luecken[i] = {luecke.X, r.Left() - luecke.X};
                luecken.insert(luecken.begin() + ptrdiff_t(i) + 1, {r.Right(), ende - r.Right()});
            }
        }
        if (std::isinf(naechstes))
            return platz;
        auto breiteste = std::max_element(luecken.begin(), luecken.end(),
                                          [](auto& a, auto& b) { return a.Breite < b.Breite; });
        if (breiteste->Breite >= mindestens)
            return *breiteste;
        // Moves the layout itself down, which is why SetzeZeile takes Oberkante from inhalt_.Hoehe
        // only after this search.
        inhalt_.Hoehe = naechstes;
    }
    return platz;
}

void Textsatz::RichteAus() {
    for (size_t i = 0; i < inhalt_.Zeilen.size(); i++) {
        TextZeile& zeile = inhalt_.Zeilen[i];
        double breite = werkstatt_.Breiten[i];
        // The widest extent includes the first line's indent, which is taken off again for that
        // line. With an AnteilLinks of 0.5, a line of 80 in 200 moves by 60.
        if (std::isinf(breite))
            breite = inhalt_.Breite - (i == 0 ? form_.Einzug : 0);
        zeile.X += (breite - zeile.Breite) * zeile.AnteilLinks(ausrichtung_);
    }
}

} // namespace

Ref<TextLayout> TextFormatierer::Formatiere(std::u16string_view text, const Ref<Schrift>& schrift,
                                            double groesse, double maxBreite,
                                            TextAusrichtung ausrichtung) const {
    // Checked here, although the other overload checks sections too, so that the exception names
    // this method's own parameter.
    if (!schrift)
        throw ArgumentNullException(u"schrift");
    PruefeGroesse(groesse, u"groesse");
    TextAbschnitt alles{static_cast<int>(text.size()), schrift, groesse};
    return Formatiere(text, {&alles, 1}, maxBreite, ausrichtung);
}

Ref<TextLayout> TextFormatierer::Formatiere(std::u16string_view text,
                                            std::span<const TextAbschnitt> abschnitte, double maxBreite,
                                            TextAusrichtung ausrichtung, const AbsatzForm& form) const {
    constexpr size_t ungewoehnlich = 0x10000;
    Pruefe(abschnitte, maxBreite, form);
    // One per thread, so threads don't disturb each other. Setze must not lead back into this
    // method on the same thread, as both calls would write to the same Werkstatt.
    thread_local Werkstatt werkstatt;
    auto layout =
        Neu<TextLayout>(Textsatz(*this, text, maxBreite, ausrichtung, form, werkstatt).Setze(abschnitte));
    werkstatt.Absatz.Vergiss();
    // Beyond 65536 UTF-16 units, the memory is given back, so that one long text does not tie it
    // up for the life of the thread.
    if (text.size() > ungewoehnlich)
        werkstatt = {};
    return layout;
}

} // namespace Tervan::UI::Media
