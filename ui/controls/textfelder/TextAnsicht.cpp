#include "ui/controls/textfelder/TextAnsicht.h"

#include "ui/controls/textfelder/TextBoxBase.h"
#include "ui/core/stil/Theme.h"
#include "ui/media/DrawingContext.h"
#include "ui/media/PathBuilder.h"
#include "ui/media/schrift/TextZeichner.h"
#include "ui/text/TextElement.h"

namespace Tervan::UI::Controls {

using Media::TextAusrichtung;
using Pinsel = Ref<Media::Brush>;

TextAnsicht::TextAnsicht(TextBoxBase& feld)
    : feld_(&feld), satz_([&feld](int32_t von, int32_t bis, Zeichenfeld& ablage) {
          return feld.AnzeigeText(von, bis, ablage);
      }) {}

void TextAnsicht::Aufbau() {
    FrameworkElement::Aufbau();
    AddVisualChild(strich_);
    HoereMit();
}

void TextAnsicht::EigenschaftGeaendert(const TervanProperty<>& eigenschaft) {
    FrameworkElement::EigenschaftGeaendert(eigenschaft);
    if (&eigenschaft == &IsEnabledProperty)
        InvalidateVisual(); // the text has another colour
}

void TextAnsicht::ZeigeCaret(bool sichtbar) { strich_->Zeige(sichtbar); }

// Layout ----------------------------------------------------------------------------------------

void TextAnsicht::TextGeaendert(int32_t von, int32_t alteLaenge, int32_t neueLaenge) {
    satz_.Geaendert(von, alteLaenge, neueLaenge);
    InvalidateMeasure();
    InvalidateVisual();
}

void TextAnsicht::Verwirf() {
    satz_.Verwirf();
    InvalidateMeasure();
    InvalidateVisual();
}

void TextAnsicht::Setze(double breite) {
    breite_ = breite;
    const auto schrift = feld_ ? TextElement::LoeseSchrift(*feld_) : nullptr;
    gesetzt_ = schrift != nullptr;
    if (gesetzt_)
        satz_.Setze({schrift, TextElement::WirksameGroesse(*feld_), TextElement::WirksameBibliothek(*feld_),
                     feld_->FlowDirection() == UI::FlowDirection::RightToLeft, breite});
}

const Feldsatz* TextAnsicht::Satz() {
    Setze(breite_);
    return gesetzt_ ? &satz_ : nullptr;
}

Rect TextAnsicht::CaretBei(int32_t index) {
    if (!Satz())
        return {};
    const Rect dort = satz_.Caret(index);
    return {std::max(0.0, dort.X - 0.5), dort.Y, 1, dort.Height};
}

int32_t TextAnsicht::IndexBei(Point lokal) { return Satz() ? satz_.IndexBei(lokal + offset_) : 0; }
int32_t TextAnsicht::ZeichenBei(Point lokal) { return Satz() ? satz_.ZeichenBei(lokal + offset_) : 0; }

void TextAnsicht::SetOffset(Point offset) {
    if (offset == offset_)
        return;
    offset_ = offset;
    InvalidateMeasure(); // the viewer around this shows where it stands
    InvalidateVisual();
}

Size TextAnsicht::MeasureOverride(Size verfuegbar) {
    // The caret has room behind the last letter.
    const bool bricht = feld_ && feld_->TextWrapping() == TextWrapping::Wrap;
    Setze(bricht ? std::max(0.0, verfuegbar.Width - 1) : Unendlich);
    strich_->Measure(verfuegbar);
    if (!gesetzt_)
        return {};
    // No more than there is room for: it would be drawn whole.
    return {std::min(verfuegbar.Width, satz_.Breite() + 1), std::min(verfuegbar.Height, satz_.Hoehe())};
}

Size TextAnsicht::ArrangeOverride(Size endgueltig) {
    if (!feld_)
        return endgueltig;
    if (feld_->TextWrapping() == TextWrapping::Wrap)
        Setze(std::max(0.0, endgueltig.Width - 1));
    if (Satz()) {
        satz_.RichteAus(std::max(satz_.Breite(), endgueltig.Width - 1), feld_->TextAlignment());
        ganz_ = {satz_.Breite() + 1, satz_.Hoehe()};
    }
    Rect caret = CaretBei(feld_->Puffer().Caret());
    caret.X -= offset_.X;
    caret.Y -= offset_.Y;
    strich_->Arrange(caret);
    return endgueltig;
}

// Drawing -----------------------------------------------------------------------------------------

std::span<const Feldsatz::Absatz> TextAnsicht::Sichtbare() const {
    return satz_.Zwischen(offset_.Y, offset_.Y + ActualHeight());
}

void TextAnsicht::ZeichneText(Media::DrawingContext& zeichnung, const Pinsel& farbe) const {
    const Rect sicht{0, 0, ActualWidth(), ActualHeight()};
    for (auto& absatz : Sichtbare())
        Media::TextZeichner::DrawTextLayout(zeichnung, farbe, *absatz.Layout,
                                            {-offset_.X, absatz.Oberkante - offset_.Y}, &sicht);
}

/// Around a part of the text, or around everything else; null when there is no such part.
Ref<Media::PathGeometry> TextAnsicht::Umriss(int32_t von, int32_t bis, Seite seite) const {
    const Textbereich sicht = satz_.TextZwischen(offset_.Y, offset_.Y + ActualHeight());
    von = std::max(von, sicht.Anfang);
    bis = std::min(bis, sicht.Ende);
    std::vector<Rect> flaechen;
    if (von < bis)
        Feldsatz::Auswahl(Sichtbare(), von, bis, flaechen);
    if (flaechen.empty())
        return nullptr;
    if (seite == Seite::Aussen)
        flaechen.push_back({offset_.X, offset_.Y, ActualWidth(), ActualHeight()});
    Media::PathBuilder umriss;
    for (const Rect& r : flaechen) {
        const double links = r.X - offset_.X, oben = r.Y - offset_.Y;
        umriss.MoveTo(links, oben)
            .LineTo(links + r.Width, oben)
            .LineTo(links + r.Width, oben + r.Height)
            .LineTo(links, oben + r.Height)
            .Close();
    }
    return umriss.Build(Media::FillRule::EvenOdd);
}

/// Characters that only hold a place are paler.
void TextAnsicht::ZeichneGedaempft(Media::DrawingContext& zeichnung, const Pinsel& farbe,
                                   const Pinsel& blass) const {
    const int32_t laenge = feld_->Puffer().Laenge();
    for (int32_t von = 0, bis; von < laenge; von = bis) {
        const bool gedaempft = feld_->IstGedaempft(von);
        for (bis = von + 1; bis < laenge && feld_->IstGedaempft(bis) == gedaempft;)
            bis++;
        if (auto umriss = Umriss(von, bis)) {
            zeichnung.PushClip(umriss);
            ZeichneText(zeichnung, gedaempft ? blass : farbe);
            zeichnung.Pop();
        }
    }
}

void TextAnsicht::OnRender(Media::DrawingContext& zeichnung) {
    constexpr int32_t hoechstensGedaempft = 4096;
    if (!feld_ || !Satz())
        return;
    const TextPuffer& puffer = feld_->Puffer();
    const Pinsel vordergrund = TextElement::WirksamerVordergrund(*feld_);
    const Pinsel textfarbe =
        feld_->IsEnabled() ? vordergrund : feld_->Farbe(nullptr, UI::Theme::TextfarbeAus, vordergrund);
    strich_->SetzeFarbe(feld_->Farbe(feld_->CaretBrush(), TextBoxBase::Caretfarbe, textfarbe));

    if (const auto [von, bis] = feld_->KompositionsBereich(); von < bis) {
        std::vector<Rect> striche;
        Feldsatz::Auswahl(Sichtbare(), von, bis, striche);
        for (const Rect& r : striche)
            zeichnung.DrawRectangle(textfarbe, nullptr,
                                    {r.X - offset_.X, r.Bottom() - offset_.Y - 1, r.Width, 1});
    }

    static const Pinsel blau = Neu<Media::SolidColorBrush>(Media::Color{255, 0x00, 0x78, 0xD4});
    static const Pinsel weiss = Neu<Media::SolidColorBrush>(Media::Color{255, 255, 255, 255});
    const int32_t von = puffer.AuswahlAnfang(), bis = puffer.AuswahlEnde();
    const auto auswahl = feld_->IsFocused() ? Umriss(von, bis) : nullptr;
    if (auswahl) {
        zeichnung.DrawGeometry(feld_->Farbe(feld_->SelectionBrush(), TextBoxBase::Auswahlfarbe, blau),
                               nullptr, auswahl);
        zeichnung.PushClip(Umriss(von, bis, Seite::Aussen));
    }
    const Pinsel blass = feld_->HatGedaempfte() && puffer.Laenge() <= hoechstensGedaempft
                             ? feld_->Farbe(nullptr, TextBoxBase::Platzhalterfarbe, nullptr)
                             : nullptr;
    if (blass)
        ZeichneGedaempft(zeichnung, textfarbe, blass);
    else
        ZeichneText(zeichnung, textfarbe);
    if (auswahl) {
        zeichnung.Pop();
        zeichnung.PushClip(auswahl);
        ZeichneText(zeichnung, feld_->Farbe(nullptr, TextBoxBase::Auswahltextfarbe, weiss));
        zeichnung.Pop();
    }
}

} // namespace Tervan::UI::Controls
