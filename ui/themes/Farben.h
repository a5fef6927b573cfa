#pragma once

#include "ui/core/stil/Theme.h"
#include "ui/themes/Themenwert.h"

/// The colours that several families of controls share. What only one of them uses stands beside it.
namespace Tervan::UI::Themes::Farben {

inline constexpr const Farbschluessel& TextAus = Theme::TextfarbeAus;
inline constexpr const Farbschluessel& FokusAussen = Theme::FokusAussen;

extern const Farbe TextPrimaer, TextSekundaer;
extern const Farbe FensterHintergrund;
extern const Farbe Flaeche, FlaecheUeber, FlaecheGedrueckt, FlaecheAus;
extern const Farbe Rand, RandUeber, RandUnten, RandStark, RandStarkAus;
extern const Farbe AltFlaeche, AltUeber, AltGedrueckt;
extern const Farbe Akzent, AkzentUeber, AkzentGedrueckt, AkzentAus, AkzentRand, AkzentRandUnten;
extern const Farbe TextAufAkzent, TextAufAkzentAus;
extern const Farbe FokusInnen;
extern const Farbe ToolTipFlaeche, ToolTipRand, LeisteFlaeche;
extern const Farbe EingabeAktiv, KnopfFlaeche;
extern const Farbe Kritisch, Erfolg, Warnung;
extern const Farbe SchaltflaecheText;

// Rows of lists, trees, menus and tables
extern const Farbe ZeileUeber, ZeileGewaehlt, ZeileGewaehltUeber, ZeileGewaehltText, ZeileMarke, ZeileFokus,
    ZeileFokusText;
extern const Farbe GitterKopf; // their lines: Layout::TableLayoutPanel::Gitterlinie
// What drops down or stands over the window
extern const Farbe KlappFlaeche, KlappRand, Trennlinie;

} // namespace Tervan::UI::Themes::Farben
