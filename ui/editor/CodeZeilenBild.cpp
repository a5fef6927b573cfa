#include "ui/editor/CodeZeilenBild.h"

#include "basis/zahlen/Arithmetik.h"
#include "ui/media/DrawingContext.h"
#include "ui/media/PathBuilder.h"
#include "ui/media/Pen.h"
#include "ui/media/schrift/TextZeichner.h"

namespace Tervan::UI::Controls {

using Media::DrawingContext;
using Media::TextZeichner;
using Pinsel = Ref<Media::Brush>;

void CodeZeilenBild::Zeige(CodeReihe reihe) {
    if (reihe == reihe_)
        return;
    reihe_ = std::move(reihe);
    InvalidateVisual();
}

void CodeZeilenBild::OnRender(DrawingContext& ziel) {
    const auto& r = reihe_;
    if (!r.Satz)
        return;
    const bool verdeckt = r.Textanfang < r.Randbreite; // some of it, by the gutter
    if (verdeckt)
        ziel.PushClip(Rect{r.Randbreite, 0, std::max(0.0, Lage().Width - r.Randbreite), Lage().Height});
    for (auto& flaeche : r.Flaechen)
        ZeichneFlaeche(ziel, flaeche);
    r.Satz->Zeichne(ziel, r.Farben->Text, {r.Textanfang, 0}, r.Randbreite - r.Textanfang,
                    Lage().Width - r.Textanfang);
    if (r.Auslassung)
        ZeichneAuslassung(ziel);
    if (verdeckt)
        ziel.Pop();
    if (r.Nummer)
        TextZeichner::DrawTextLayout(ziel, r.Farben->Nummer, *r.Nummer,
                                     {r.Randbreite - r.Faltrand - Nummernabstand - r.Nummer->Breite(), 0});
    if (r.Falte != CodeReihe::Falte::Keine)
        ZeichneFalte(ziel);
    for (auto art : r.Marken)
        ZeichneMarke(ziel, art);
    if (r.Schwerste) {
        const Pinsel pinsel[] = {r.Farben->Hinweis, r.Farben->Warnung, r.Farben->Fehler};
        ziel.DrawRectangle(pinsel[size_t(*r.Schwerste)], nullptr,
                           {2, RundeGerade((Lage().Height - 6) / 2), 6, 6});
    }
}

void CodeZeilenBild::ZeichneMarke(DrawingContext& ziel, CodeMarkenArt art) const {
    static const auto pinsel = [](uint8_t r, uint8_t g, uint8_t b) -> Pinsel {
        return Neu<Media::SolidColorBrush>(Media::Color{255, r, g, b});
    };
    static const Pinsel rot = pinsel(0xE5, 0x14, 0), grau = pinsel(0x91, 0x91, 0x91),
                        weiss = pinsel(255, 255, 255), gelb = pinsel(255, 0xD4, 0),
                        gruen = pinsel(0x3C, 0xA0, 0x3C), rand = pinsel(0x50, 0x50, 0x50);
    const double c = Lage().Height / 2, r = std::min(6.0, std::floor(c) - 1);
    const Point mitte{8, c};
    switch (art) {
    case CodeMarkenArt::Haltepunkt:
        return ziel.DrawEllipse(rot, nullptr, mitte, r, r);
    case CodeMarkenArt::HaltepunktBedingt: {
        const auto stift = Neu<Media::Pen>(weiss, 1.5);
        ziel.DrawEllipse(rot, nullptr, mitte, r, r);
        ziel.DrawLine(stift, mitte - Point{r / 2, 0}, mitte + Point{r / 2, 0});
        return ziel.DrawLine(stift, mitte - Point{0, r / 2}, mitte + Point{0, r / 2});
    }
    case CodeMarkenArt::HaltepunktInaktiv:
    case CodeMarkenArt::HaltepunktUnbestaetigt:
        return ziel.DrawEllipse(nullptr,
                                Neu<Media::Pen>(art == CodeMarkenArt::HaltepunktInaktiv ? rot : grau, 1.5),
                                mitte, r - 0.75, r - 0.75);
    default: {
        const double a = r - 1.5;
        Media::PathBuilder pfeil;
        pfeil.MoveTo(3, c - a / 2).LineTo(13 - a, c - a / 2).LineTo(13 - a, c - a).LineTo(13, c);
        pfeil.LineTo(13 - a, c + a).LineTo(13 - a, c + a / 2).LineTo(3, c + a / 2).Close();
        ziel.DrawGeometry(art == CodeMarkenArt::Ausfuehrung ? gelb : gruen, Neu<Media::Pen>(rand, 1),
                          pfeil.Build(Media::FillRule::Nonzero));
    }
    }
}

void CodeZeilenBild::ZeichneFlaeche(DrawingContext& ziel, const CodeFlaeche& flaeche) const {
    const auto& farben = *reihe_.Farben;
    const double von = reihe_.Textanfang + flaeche.Von, bis = reihe_.Textanfang + flaeche.Bis;
    auto fuelle = [&](const Pinsel& pinsel, double links, double rechts) {
        ziel.DrawRectangle(pinsel, nullptr, {links, 0, rechts - links, Lage().Height});
    };
    // Of long dots and waves only what is seen. 12 is whole steps of either.
    const double ab = von + 12 * std::floor(std::max(0.0, reihe_.Randbreite - von) / 12);
    const double ende = std::min(bis, Lage().Width + 4);
    switch (flaeche.Art) {
    case CodeFlaeche::Ausfuehrung:
        return fuelle(farben.Ausfuehrung, reihe_.Randbreite, Lage().Width);
    case CodeFlaeche::Aufrufer:
        return fuelle(farben.Aufrufer, reihe_.Randbreite, Lage().Width);
    case CodeFlaeche::Treffer:
        return fuelle(farben.Treffer, von, bis);
    case CodeFlaeche::Auswahl:
        return fuelle(farben.Auswahl, von, bis);
    case CodeFlaeche::Strich:
        return fuelle(farben.Text[0], von - 1, von + 1);
    case CodeFlaeche::Haarstrich:
        return fuelle(farben.Text[0], von - 0.5, von + 0.5);
    case CodeFlaeche::Klammer:
        return fuelle(farben.Klammer, von, std::max(bis, von + 1));
    case CodeFlaeche::Hinweis:
        for (double x = ab; x < ende; x += 3)
            ziel.DrawRectangle(farben.Hinweis, nullptr, {x, Lage().Height - 2, 1, 1});
        return;
    case CodeFlaeche::Warnung:
        return ZeichneWelle(ziel, farben.Warnung, ab, ende);
    case CodeFlaeche::Fehler:
        return ZeichneWelle(ziel, farben.Fehler, ab, ende);
    }
}

void CodeZeilenBild::ZeichneWelle(DrawingContext& ziel, const Pinsel& pinsel, double von, double bis) const {
    const double unten = Lage().Height - 1;
    if (von >= bis)
        return;
    Media::PathBuilder welle;
    welle.MoveTo(von, unten);
    bool oben = true;
    for (double x = von; x < bis; oben = !oben) {
        x = std::min(x + 2, bis);
        welle.LineTo(x, oben ? unten - 2 : unten);
    }
    ziel.DrawGeometry(nullptr, Neu<Media::Pen>(pinsel, 1), welle.Build(Media::FillRule::Nonzero));
}

void CodeZeilenBild::ZeichneAuslassung(DrawingContext& ziel) const {
    const auto& farbe = reihe_.Farben->Nummer;
    const double x = RundeGerade(reihe_.Textanfang + reihe_.Satz->Breite() + reihe_.Satz->Leerbreite());
    ziel.DrawRectangle(
        nullptr, Neu<Media::Pen>(farbe, 1),
        {x + 0.5, 1.5, std::ceil(reihe_.Auslassung->Breite()) + 4, std::max(0.0, Lage().Height - 3)});
    TextZeichner::DrawTextLayout(ziel, farbe, *reihe_.Auslassung, {x + 2.5, 0});
}

/// A box with a minus, or with a plus when the lines are hidden.
void CodeZeilenBild::ZeichneFalte(DrawingContext& ziel) const {
    const double seite = std::min(9.0, std::floor(Lage().Height) - 2);
    const double links = RundeGerade(reihe_.Randbreite - reihe_.Faltrand + (reihe_.Faltrand - seite) / 2);
    const double oben = RundeGerade((Lage().Height - seite) / 2);
    const double mitteX = links + 0.5 + seite / 2, mitteY = oben + 0.5 + seite / 2;
    const auto stift = Neu<Media::Pen>(reihe_.Farben->Nummer, 1);
    ziel.DrawRectangle(nullptr, stift, {links + 0.5, oben + 0.5, seite, seite});
    ziel.DrawLine(stift, {links + 2.5, mitteY}, {links + seite - 1.5, mitteY});
    if (reihe_.Falte == CodeReihe::Falte::Zu)
        ziel.DrawLine(stift, {mitteX, oben + 2.5}, {mitteX, oben + seite - 1.5});
}

} // namespace Tervan::UI::Controls
