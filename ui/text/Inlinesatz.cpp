#include "ui/text/Inlinesatz.h"

#include "ui/media/DrawingContext.h"
#include "ui/media/schrift/Schrift.h"
#include "ui/media/schrift/TextZeichner.h"
#include "ui/text/TextBlock.h"
#include "ui/text/TextElement.h"

namespace Tervan::UI::Controls {

using Media::TextAbschnitt;
using Media::TextLayout;
using Stueck = Inlinetext::Stueck;

namespace {

constexpr double Kleiner = 0.65; // what is raised or lowered

/// The inline itself, or the nearest one around it, that satisfies the condition; or null.
template <typename F>
const Inline* Naechstes(const Inline& ab, F&& bedingung) {
    const Inline* eines = &ab;
    while (eines && !bedingung(*eines))
        eines = Als<Inline>(eines->Eltern());
    return eines;
}

/// What is set on the inline or around it, and otherwise holds for the block.
template <typename T>
Lesart<T> Wert(const Inline& eines, const TextBlock& block, const TervanProperty<T>& eigenschaft) {
    auto* traeger = Naechstes(eines, [&](auto& i) { return i.HasLocalValue(eigenschaft); });
    return traeger ? traeger->GetValue(eigenschaft) : block.GetValue(eigenschaft);
}

/// What a part of the text covers in its lines, without white space that hangs over their ends. Where text
/// runs in both directions, neighbours are joined: between them a seam would show.
template <typename F>
void JeZeile(const TextLayout& layout, int von, int bis, F&& tue) {
    constexpr double beruehrt = 1e-6;
    std::vector<Rect> teile;
    layout.Auswahl(von, bis, teile);
    std::sort(teile.begin(), teile.end(),
              [](auto& a, auto& b) { return std::pair(a.Y, a.X) < std::pair(b.Y, b.X); });
    auto zeile = layout.Zeilen().begin();
    for (size_t i = 0; i < teile.size();) {
        const Rect& erster = teile[i];
        double rechts = erster.Right();
        while (++i < teile.size() && teile[i].Y == erster.Y && teile[i].X <= rechts + beruehrt)
            rechts = std::max(rechts, teile[i].Right());
        while (zeile->Oberkante < erster.Y)
            ++zeile;
        const double links = std::max(erster.X, zeile->X);
        rechts = std::min(rechts, zeile->X + zeile->Breite);
        if (links < rechts)
            tue(*zeile, Rect{links, erster.Y, rechts - links, erster.Height});
    }
}

/// Calls `tue` for each longest stretch of the text that looks the same throughout.
template <typename F, typename G>
void JeStrecke(std::span<const Stueck> stuecke, F&& aussehen, G&& tue) {
    for (size_t i = 0, ende; i < stuecke.size(); i = ende) {
        const auto gemeinsames = aussehen(i);
        for (ende = i + 1; ende < stuecke.size() && aussehen(ende) == gemeinsames;)
            ende++;
        tue(gemeinsames, stuecke[i].Start, stuecke[ende - 1].Start + stuecke[ende - 1].Laenge);
    }
}

} // namespace

// Reading -------------------------------------------------------------------------------------

Inlinesatz::Inlinesatz(TextBlock& block) : Inlines(block), block_(block), verweise_(block) {}

void Inlinesatz::Geaendert() {
    veraltet_ = true;
    verweise_.InlinesGeaendert();
    GibElementeFrei();
}

std::u16string Inlinesatz::NeuesterText() const {
    if (!veraltet_)
        return text_.Text;
    Inlinetext neuester;
    Inlines.Sammle(neuester);
    return neuester.Text;
}

bool Inlinesatz::Lies() {
    const bool neuerText = std::exchange(veraltet_, false);
    if (neuerText) {
        text_ = {};
        Inlines.Sammle(text_);
        abschnitte_.resize(text_.Stuecke.size()); // also for drawing after an element has failed
        TauscheElemente();
    }
    std::vector<TextAbschnitt> neue;
    neue.reserve(text_.Stuecke.size() + 1);
    for (auto& stueck : text_.Stuecke)
        neue.push_back(Abschnitt(stueck));
    if (neue.empty())
        neue.push_back({0, TextElement::LoeseSchrift(block_), TextElement::WirksameGroesse(block_)});
    if (std::any_of(neue.begin(), neue.end(), [](auto& abschnitt) { return !abschnitt.Schrift; }))
        neue.clear();
    neue.swap(abschnitte_);
    return neuerText || neue != abschnitte_;
}

TextAbschnitt Inlinesatz::Abschnitt(const Stueck& stueck) const {
    auto wert = [&](auto& eigenschaft) -> decltype(auto) {
        return Wert(*stueck.Quelle, block_, eigenschaft);
    };
    TextAbschnitt abschnitt{
        .Laenge = stueck.Laenge,
        .Schrift = TextElement::LoeseSchrift(
            block_, wert(TextElement::FontFamilyProperty), wert(TextElement::FontWeightProperty),
            wert(TextElement::FontStyleProperty), wert(TextElement::FontStretchProperty),
            wert(TextElement::FontVariationsProperty)),
        .Groesse = GroesseVon(*stueck.Quelle),
        .Kennung = int(&stueck - text_.Stuecke.data()),
    };
    const auto lage = wert(Inline::BaselineAlignmentProperty);
    if (Als<InlineUIContainer>(stueck.Quelle)) {
        abschnitt.Platz = Size();
        if (UIElement* element = ElementIn(stueck)) {
            element->Measure({Unendlich, Unendlich});
            abschnitt.Platz = element->DesiredSize();
        }
        if (abschnitt.Schrift)
            abschnitt.Hebung =
                ((abschnitt.Schrift->Ascent() + abschnitt.Schrift->Descent()) * abschnitt.Groesse -
                 abschnitt.Platz->Height) /
                2;
    } else if (lage != BaselineAlignment::Baseline) {
        abschnitt.Hebung = (lage == BaselineAlignment::Superscript ? 0.35 : -0.1) * abschnitt.Groesse;
        abschnitt.Groesse *= Kleiner;
    }
    return abschnitt;
}

double Inlinesatz::GroesseVon(const Inline& eines) const {
    return TextElement::WirksameGroesse(block_, Wert(eines, block_, TextElement::FontSizeProperty));
}

// Elements ------------------------------------------------------------------------------------

/// The element that stands in the text for a part of it, or null. One that hangs elsewhere is none of ours.
UIElement* Inlinesatz::ElementIn(const Stueck& stueck) const {
    auto* behaelter = Als<InlineUIContainer>(stueck.Quelle);
    UIElement* element = behaelter ? behaelter->Child() : nullptr;
    return element && element->VisualParent() == &block_ ? element : nullptr;
}

bool Inlinesatz::HatElemente() const {
    return std::any_of(abschnitte_.begin(), abschnitte_.end(),
                       [](auto& abschnitt) { return abschnitt.Platz; });
}

void Inlinesatz::TauscheElemente() {
    elemente_.clear();
    auto fehlt = [&](UIElement* element) {
        return std::ranges::find(elemente_, element, &Element::Kind) == elemente_.end();
    };
    for (auto& stueck : text_.Stuecke)
        if (auto* behaelter = Als<InlineUIContainer>(stueck.Quelle))
            if (UIElement* element = behaelter->Child(); element && fehlt(element))
                elemente_.push_back({behaelter, element});
    for (UIElement& kind : block_.Kinder<UIElement>())
        if (!Als<Verweisflaeche>(&kind) && fehlt(&kind))
            block_.RemoveVisualChild(&kind);
    size_t stelle = 0;
    Sammler fehler;
    for (auto& element : std::vector(elemente_)) {
        if (element.Kind->VisualParent() != &block_)
            fehler.Versuche([&] { block_.InsertVisualChild(stelle, element.Kind); });
        stelle += element.Kind->VisualParent() == &block_;
    }
    fehler.Wirf();
}

/// Whoever takes an element out of the text may put it elsewhere at once.
void Inlinesatz::GibElementeFrei() {
    for (auto& [behaelter, kind] : std::vector(elemente_))
        if (kind->VisualParent() == &block_ && (behaelter->Child() != kind || behaelter->Wurzel() != &block_))
            block_.RemoveVisualChild(kind.get());
}

void Inlinesatz::Ordne(const Ref<TextLayout>& layout, Size groesse) {
    if (layout)
        OrdneElemente(*layout);
    verweise_.Ordne(text_, layout, groesse);
}

void Inlinesatz::OrdneElemente(const TextLayout& layout) {
    std::vector<Rect> ort;
    for (size_t i = 0; i < text_.Stuecke.size(); i++) {
        UIElement* element = ElementIn(text_.Stuecke[i]);
        if (!element)
            continue;
        const int index = text_.Stuecke[i].Start;
        ort.assign(1, layout.Caret(index)); // counts for an element without width
        layout.Auswahl(index, index + 1, ort);
        const double grundlinie = layout.Zeilen()[size_t(layout.ZeileVon(index))].Grundlinie;
        const Size platz = *abschnitte_[i].Platz;
        element->Arrange(
            {ort.back().X, grundlinie - abschnitte_[i].Hebung - platz.Height, platz.Width, platz.Height});
    }
}

// Drawing ---------------------------------------------------------------------------------------

void Inlinesatz::Zeichne(Media::DrawingContext& zeichnung, const TextLayout& layout) const {
    const auto vordergrund = TextElement::WirksamerVordergrund(block_);
    std::vector<Ref<Media::Brush>> pinsel;
    pinsel.reserve(text_.Stuecke.size());
    for (auto& stueck : text_.Stuecke)
        pinsel.push_back(PinselFuer(*stueck.Quelle, vordergrund));
    Unterlege(zeichnung, layout);
    Media::TextZeichner::DrawTextLayout(zeichnung, pinsel, layout, {});
    Verziere(zeichnung, layout, pinsel);
    UnterstreicheVerweise(zeichnung, layout, vordergrund);
}

Ref<Media::Brush> Inlinesatz::PinselFuer(const Inline& eines, const Ref<Media::Brush>& vordergrund) const {
    auto* traeger = Naechstes(eines, [](auto& i) {
        return i.HasLocalValue(TextElement::ForegroundProperty) || IstGenau<Hyperlink>(&i);
    });
    if (!traeger)
        return vordergrund;
    const Ref<Media::Brush> pinsel = traeger->HasLocalValue(TextElement::ForegroundProperty)
                                         ? TextElement::GetForeground(*traeger)
                                         : static_cast<const Hyperlink*>(traeger)->Farbe(block_);
    return pinsel ? pinsel : vordergrund;
}

void Inlinesatz::Unterlege(Media::DrawingContext& zeichnung, const TextLayout& layout) const {
    auto grund = [&](size_t i) {
        return Ref<Media::Brush>(Wert(*text_.Stuecke[i].Quelle, block_, Inline::BackgroundProperty));
    };
    JeStrecke(text_.Stuecke, grund, [&](const Ref<Media::Brush>& pinsel, int von, int bis) {
        if (pinsel)
            JeZeile(layout, von, bis,
                    [&](auto&, const Rect& teil) { zeichnung.DrawRectangle(pinsel, nullptr, teil); });
    });
}

void Inlinesatz::Verziere(Media::DrawingContext& zeichnung, const TextLayout& layout,
                          std::span<const Ref<Media::Brush>> pinsel) const {
    struct Verzierung {
        TextDecorations Art = TextDecorations::None;
        Ref<Media::Brush> Pinsel;
        double Groesse, Mitte; // how far the middle of small letters is above the baseline
        bool operator==(const Verzierung&) const = default;
    };
    auto verzierung = [&](size_t i) {
        const Inline& quelle = *text_.Stuecke[i].Quelle;
        Verzierung v{.Pinsel = pinsel[i],
                     .Groesse = GroesseVon(quelle),
                     .Mitte = abschnitte_[i].Hebung + 0.28 * abschnitte_[i].Groesse};
        // Lines through and under a word don't exclude each other.
        Naechstes(quelle, [&](auto& eines) { return v.Art |= eines.TextDecorations(), false; });
        return v;
    };
    JeStrecke(text_.Stuecke, verzierung, [&](const Verzierung& v, int von, int bis) {
        if (Hat(v.Art, TextDecorations::Underline))
            Ziehe(zeichnung, layout, von, bis, v.Pinsel, v.Groesse / 10, v.Groesse);
        if (Hat(v.Art, TextDecorations::Strikethrough))
            Ziehe(zeichnung, layout, von, bis, v.Pinsel, -v.Mitte, v.Groesse);
        if (Hat(v.Art, TextDecorations::Overline))
            Ziehe(zeichnung, layout, von, bis, v.Pinsel, -v.Groesse, v.Groesse);
    });
}

void Inlinesatz::UnterstreicheVerweise(Media::DrawingContext& zeichnung, const TextLayout& layout,
                                       const Ref<Media::Brush>& vordergrund) const {
    for (auto& flaeche : verweise_.Alle()) {
        const Hyperlink& verweis = flaeche->Verweis();
        const double groesse = GroesseVon(verweis);
        if (verweis.IstUnterstrichen())
            Ziehe(zeichnung, layout, flaeche->Start(), flaeche->Ende(), PinselFuer(verweis, vordergrund),
                  groesse / 10, groesse);
    }
}

/// A line along a part of the text, on whole pixels as the letters are.
void Inlinesatz::Ziehe(Media::DrawingContext& zeichnung, const TextLayout& layout, int von, int bis,
                       const Ref<Media::Brush>& pinsel, double unterGrundlinie, double groesse) const {
    const double skalierung = block_.Skalierung();
    const double dicke = std::max(UIElement::AufPixel(groesse / 14, skalierung), 1 / skalierung);
    JeZeile(layout, von, bis, [&](const Media::TextZeile& zeile, const Rect& teil) {
        // A line of nothing but small raised letters is lower than the letters around them would be.
        const double y = Begrenze(UIElement::AufPixel(zeile.Grundlinie + unterGrundlinie, skalierung),
                                  zeile.Oberkante, zeile.Oberkante + zeile.Hoehe - dicke);
        zeichnung.DrawRectangle(pinsel, nullptr, {teil.X, y, teil.Width, dicke});
    });
}

} // namespace Tervan::UI::Controls
