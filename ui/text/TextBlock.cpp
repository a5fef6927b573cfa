#include "ui/text/TextBlock.h"

#include "basis/text/Unicode.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/media/DrawingContext.h"
#include "ui/media/schrift/Schrift.h"
#include "ui/media/schrift/Schriftbibliothek.h"
#include "ui/media/schrift/TextZeichner.h"
#include "ui/text/Inlinesatz.h"
#include "ui/text/TextElement.h"

#include <numeric>

namespace Tervan::UI::Controls {

using Media::TextAusrichtung;
using Media::TextLayout;

namespace {

constexpr char16_t Auslassung = u'…';

bool IstUmgebrochen(const TextLayout& layout) {
    const auto zeilen = layout.Zeilen();
    return std::any_of(zeilen.begin(), zeilen.end() - 1, [](auto& zeile) { return zeile.Umbruch == 0; });
}

struct Gekuerzt {
    Ref<TextLayout> Layout;
    int Laenge; // of the text before the ellipsis
};
/// The longest beginning of a text that fits with an ellipsis behind it. `setze` lays out a text.
template <typename F>
Gekuerzt Kuerze(std::u16string_view text, const TextLayout& ganzes, double breite, F&& setze) {
    auto setzeAnfang = [&](int laenge) {
        while (laenge > 0 && IstWhiteSpace(text[size_t(laenge) - 1]))
            laenge--;
        return Gekuerzt{setze(std::u16string(text.substr(0, size_t(laenge))) + Auslassung), laenge};
    };
    Gekuerzt bester = setzeAnfang(0);
    const auto zeilen = ganzes.Zeilen();
    const auto zeile =
        std::find_if(zeilen.begin(), zeilen.end() - 1, [&](auto& z) { return z.Breite > breite; });
    const double frei = breite - bester.Layout->Breite();
    int schaetzung =
        ganzes.IndexBei({zeile->RechtsNachLinks ? zeile->Breite - frei : frei, zeile->Oberkante});

    // The guess is a letter off at most, unless the text runs in both directions.
    int passt = 0, zuLang = int(text.size());
    for (int versuch = 0; versuch < 32 && zuLang - passt > 1; versuch++) {
        const int laenge =
            versuch < 2 ? std::clamp(schaetzung, passt + 1, zuLang - 1) : std::midpoint(passt, zuLang);
        const int ganzeZeichen = ganzes.GraphemAnfang(laenge);
        if (ganzeZeichen <= passt) {
            passt = laenge;
            continue;
        }
        Gekuerzt neuer = setzeAnfang(ganzeZeichen);
        if (neuer.Layout->Breite() <= breite) {
            bester = std::move(neuer);
            passt = laenge;
            schaetzung = laenge + 1;
        } else {
            zuLang = ganzeZeichen;
            schaetzung = ganzeZeichen - 1;
        }
    }
    return bester;
}

/// Short texts on one line that blocks show already: buttons, menus and rows often say the same.
class Satztafel {
public:
    /// `setze` lays out the text when it is new.
    template <typename F>
    static Ref<TextLayout> Suche(const Media::TextFormatierer& f, const std::u16string& text,
                                 const Ref<Media::Schrift>& schrift, double groesse, F&& setze) {
        thread_local std::array<Eintrag, 256> tafel;
        Eintrag& e = tafel[std::hash<std::u16string>()(text) % tafel.size()];
        if (e.Text == text && e.Schrift == schrift.get() && e.Bibliothek == f.Bibliothek.get() &&
            e.Groesse == groesse && e.RechtsNachLinks == f.RechtsNachLinks)
            if (auto layout = e.Layout.Hole())
                return layout;
        Ref<TextLayout> layout = setze();
        e = {text, schrift, f.Bibliothek, groesse, f.RechtsNachLinks, layout};
        return layout;
    }

private:
    struct Eintrag {
        std::u16string Text;
        Schwach<Media::Schrift> Schrift;
        Schwach<Media::Schriftbibliothek> Bibliothek;
        double Groesse = 0;
        bool RechtsNachLinks = false;
        Schwach<TextLayout> Layout;
    };
};

} // namespace

TERVAN_DEFINIERE(TextBlock, TextProperty, .Changed = &TextBlock::TextGeaendert);
TERVAN_DEFINIERE(TextBlock, TextWrappingProperty, .Changed = &TextBlock::Verwirf,
                 .Validate = IstMitglied<Controls::TextWrapping>);
TERVAN_DEFINIERE(TextBlock, TextTrimmingProperty, .Changed = &TextBlock::Verwirf,
                 .Validate = IstMitglied<Controls::TextTrimming>);
TERVAN_DEFINIERE(TextBlock, TextAlignmentProperty, .DefaultValue = TextAusrichtung::Anfang,
                 .Changed = &TextBlock::Verwirf, .Validate = IstMitglied<TextAusrichtung>);

TextBlock::TextBlock() = default;
TextBlock::~TextBlock() = default;

// Content -----------------------------------------------------------------------------------

InlineCollection& TextBlock::Inlines() {
    if (!inlines_)
        inlines_ = std::make_unique<Inlinesatz>(*this);
    return inlines_->Inlines;
}

bool TextBlock::HatInlines() const { return inlines_ && inlines_->Inlines.Count() > 0; }

std::u16string TextBlock::GanzerText() const { return HatInlines() ? inlines_->NeuesterText() : Text(); }

std::u16string TextBlock::Inhalt() const {
    std::u16string text = GanzerText();
    if (!veraltet_ && gekuerztAuf_ >= 0)
        text.replace(size_t(gekuerztAuf_), text.npos, 1, Auslassung);
    return text;
}

/// The text is set anew at the next measure. Until then the block knows what it covers on the screen.
void TextBlock::Verwirf() {
    veraltet_ = true;
    InvalidateMeasure();
    InvalidateVisual();
}

void TextBlock::TextGeaendert() {
    if (HatInlines())
        return;
    Verwirf();
    if (IstVorgestellt())
        Automation().SetName(Text());
}

void TextBlock::InlinesGeaendert() {
    inlines_->Geaendert();
    Verwirf();
}

void TextBlock::VerweisGeaendert(Hyperlink& verweis) { inlines_->VerweisGeaendert(verweis); }

void TextBlock::StelleVor(UI::Automation::AutomationDaten& daten) {
    daten.SetRolle(UI::Automation::AutomationRolle::Text);
    daten.SetName(GanzerText());
}

// Layout ------------------------------------------------------------------------------------

Size TextBlock::MeasureOverride(Size verfuegbar) {
    Setze(verfuegbar.Width);
    if (!gesetzt_)
        return {};
    const double breite = gesetzt_->Breite();
    return Genuegt({std::min(breite, verfuegbar.Width), gesetzt_->Hoehe()},
                   breite <= verfuegbar.Width && PasstIn(Unendlich) && !HatInlines());
}

Size TextBlock::ArrangeOverride(Size endgueltig) {
    if (!PasstIn(endgueltig.Width))
        SetzeNeu(endgueltig.Width);
    if (gesetzt_)
        RichteAus(endgueltig.Width);
    if (inlines_)
        inlines_->Ordne(HatInlines() ? gesetzt_ : nullptr, endgueltig);
    return endgueltig;
}

/// Sets the text for a width, unless it stands there already.
void TextBlock::Setze(double breite) {
    const bool neueInlines = inlines_ && inlines_->Lies();
    // Whatever makes for another font asks for a new measure; another size of the window does not.
    const bool neueSchrift = !HatInlines() && (!gesetzt_ || IstLayoutOffen()) && LiesSchrift();
    if (veraltet_ || neueInlines || neueSchrift || !PasstIn(breite))
        SetzeNeu(breite);
    if (neueInlines && IstVorgestellt())
        Automation().SetName(GanzerText());
}

void TextBlock::SetzeNeu(double breite) {
    if (gesetzt_)
        InvalidateVisual(); // where the old text stands
    gesetzt_ = Formatiere(breite);
    veraltet_ = false;
    InvalidateVisual();
}

bool TextBlock::LiesSchrift() {
    auto schrift = TextElement::LoeseSchrift(*this);
    const double groesse = TextElement::WirksameGroesse(*this);
    const bool neu = schrift != schrift_ || groesse != groesse_;
    schrift_ = std::move(schrift);
    groesse_ = groesse;
    return neu;
}

/// Lines that were wrapped or cut for one width stay the same down to that which they need.
bool TextBlock::PasstIn(double breite) const {
    constexpr double ungenauigkeit = 0.01; // of widths that parents have calculated
    if (!gesetzt_ || (TextWrapping() == TextWrapping::NoWrap && TextTrimming() == TextTrimming::None))
        return true;
    return breite == platz_ || (breite >= gesetzt_->Breite() - ungenauigkeit && breite <= platz_);
}

Ref<TextLayout> TextBlock::Formatiere(double breite) {
    platz_ = Unendlich;
    gekuerztAuf_ = -1;
    const Media::TextAbschnitt alles{int(Text().size()), schrift_, groesse_};
    const auto abschnitte = HatInlines() ? inlines_->Abschnitte() : std::span(&alles, schrift_ ? 1 : 0);
    if (abschnitte.empty())
        return nullptr;

    // Lines are aligned when the final width is known, but what fills them must be known when they are set.
    const auto ausrichtung =
        TextAlignment() == TextAusrichtung::Blocksatz ? TextAusrichtung::Blocksatz : TextAusrichtung::Links;
    const Media::TextFormatierer formatierer{TextElement::WirksameBibliothek(*this),
                                             FlowDirection() == UI::FlowDirection::RightToLeft};
    const std::u16string& text = HatInlines() ? inlines_->Text() : Text();
    const bool bricht = TextWrapping() == TextWrapping::Wrap;
    auto setze = [&] {
        return formatierer.Formatiere(text, abschnitte, bricht ? breite : Unendlich, ausrichtung);
    };
    constexpr size_t kurz = 64;
    const bool teilbar =
        !HatInlines() && !bricht && text.size() <= kurz && ausrichtung == TextAusrichtung::Links;
    auto ganzes = teilbar ? Satztafel::Suche(formatierer, text, schrift_, groesse_, setze) : setze();
    if (bricht ? IstUmgebrochen(*ganzes) : ganzes->Breite() > breite)
        platz_ = breite;
    if (bricht || platz_ == Unendlich || TextTrimming() == TextTrimming::None ||
        (HatInlines() && inlines_->HatElemente()))
        return ganzes;
    auto gekuerzt = Kuerze(text, *ganzes, breite, [&](const std::u16string& anfang) {
        return formatierer.Formatiere(anfang, abschnitte, Unendlich, ausrichtung);
    });
    gekuerztAuf_ = gekuerzt.Laenge;
    return gekuerzt.Layout;
}

void TextBlock::RichteAus(double breite) {
    const auto ausrichtung = TextAlignment();
    const bool linksbuendig =
        ausrichtung == TextAusrichtung::Links ||
        (ausrichtung == TextAusrichtung::Anfang && FlowDirection() == UI::FlowDirection::LeftToRight);
    const bool frei = linksbuendig && TextWrapping() == TextWrapping::NoWrap;
    auto neu = gesetzt_->Ausgerichtet(frei ? gesetzt_->Breite() : breite, ausrichtung);
    if (neu == gesetzt_)
        return;
    InvalidateVisual();
    gesetzt_ = std::move(neu);
    InvalidateVisual();
}

// Drawing -----------------------------------------------------------------------------------

void TextBlock::OnRender(Media::DrawingContext& zeichnung) {
    if (!gesetzt_)
        return;
    const bool zuEng = gekuerztAuf_ == 0 && gesetzt_->Breite() > ActualWidth(); // even for "…"
    if (zuEng)
        zeichnung.PushClip(Kasten());
    if (HatInlines())
        inlines_->Zeichne(zeichnung, *gesetzt_);
    else
        Media::TextZeichner::DrawTextLayout(zeichnung, TextElement::WirksamerVordergrund(*this), *gesetzt_,
                                            {});
    if (zuEng)
        zeichnung.Pop();
}

/// Text that is too wide goes on over the edge, and letters reach a little beyond their place.
Rect TextBlock::Zeichenbereich() const {
    Rect bereich = FrameworkElement::Zeichenbereich();
    if (!gesetzt_)
        return bereich;
    for (auto& zeile : gesetzt_->Zeilen()) {
        bereich = bereich.Union({zeile.X, zeile.Oberkante, zeile.Breite, zeile.Hoehe});
        for (auto& lauf : gesetzt_->Laeufe(zeile)) {
            const double ueberhang = lauf.Groesse / 4;
            bereich = bereich.Union({zeile.X + lauf.X - ueberhang,
                                     zeile.Grundlinie - lauf.Schrift->Ascent() * lauf.Groesse,
                                     lauf.Breite + 2 * ueberhang,
                                     (lauf.Schrift->Ascent() - lauf.Schrift->Descent()) * lauf.Groesse});
        }
    }
    return bereich;
}

} // namespace Tervan::UI::Controls
