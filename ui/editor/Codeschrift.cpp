#include "ui/editor/Codeschrift.h"

#include "ui/media/schrift/Schrift.h"
#include "ui/media/schrift/Schriftbibliothek.h"
#include "ui/media/schrift/TextFormatierer.h"

namespace Tervan::UI::Controls {

namespace {

constexpr std::u16string_view FesteBreite[] = {
    u"Cascadia Mono",    u"Consolas",       u"SF Mono",         u"Menlo",       u"JetBrains Mono",
    u"DejaVu Sans Mono", u"Noto Sans Mono", u"Liberation Mono", u"Courier New",
};
constexpr int32_t Normalbreit = 5;

Ref<Media::Schrift> Finde(const FrameworkElement& element, Media::Schriftbibliothek& bibliothek) {
    const int32_t gewicht = TextElement::GetFontWeight(element);
    if (TextElement::GetFontFamily(element).empty())
        for (auto familie : FesteBreite)
            if (auto schrift = bibliothek.Finde(familie, gewicht, Normalbreit, false))
                return schrift;
    return TextElement::LoeseSchrift(element, TextElement::GetFontFamily(element), gewicht,
                                     FontStyle::Normal);
}

double Zellbreite(const Media::Schrift& schrift, double groesse) {
    const auto& font = schrift.Font();
    const int breite = font.AdvanceWidth(font.GidForCodepoint('M'));
    for (char32_t c = ' '; c < 0x7F; c++)
        if (!schrift.KannZeichnen(c) || font.AdvanceWidth(font.GidForCodepoint(c)) != breite)
            return 0;
    return groesse * breite / schrift.UnitsPerEm();
}

} // namespace

bool Codeschrift::GiltFuer(const FrameworkElement& element) const {
    return TextElement::WirksameBibliothek(element) == Bibliothek &&
           TextElement::WirksameGroesse(element) == Groesse && Finde(element, *Bibliothek) == Schrift;
}

Codeschrift Codeschrift::Lies(const FrameworkElement& element, int32_t tabSize) {
    Codeschrift neu;
    neu.Bibliothek = TextElement::WirksameBibliothek(element);
    neu.Schrift = Finde(element, *neu.Bibliothek);
    neu.Groesse = TextElement::WirksameGroesse(element);
    if (!neu.Schrift)
        return neu;
    auto miss = [&](std::u16string_view text) {
        return Media::TextFormatierer{neu.Bibliothek}.Formatiere(text, neu.Schrift, neu.Groesse, Unendlich,
                                                                 Media::TextAusrichtung::Anfang);
    };
    const auto m = miss(u"M");
    neu.Zeilenhoehe = std::ceil(m->Hoehe());
    neu.Grundlinie = m->Zeilen()[0].Grundlinie;
    neu.BreiteM = m->Breite();
    neu.BreiteLeer = miss(u"M M")->Breite() - miss(u"MM")->Breite();
    if (!(neu.BreiteLeer > 0))
        neu.BreiteLeer = neu.BreiteM;
    neu.Tabweite = tabSize * neu.BreiteLeer;
    neu.Zelle = Zellbreite(*neu.Schrift, neu.Groesse);
    return neu;
}

} // namespace Tervan::UI::Controls
