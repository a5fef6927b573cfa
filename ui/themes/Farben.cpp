#include "ui/themes/Farben.h"

#include "ui/layout/TableLayoutPanel.h"
#include "ui/text/Hyperlink.h"
#include "ui/vorlagen/PathIcon.h"

namespace Tervan::UI::Themes::Farben {

const Farbe TextPrimaer{u"Fluent.TextPrimaer", 0xE4000000, 0xFFFFFFFF};
const Farbe TextSekundaer{u"Fluent.TextSekundaer", 0x9E000000, 0xC5FFFFFF};
const Farbwert textAus{TextAus, 0x5C000000, 0x5DFFFFFF};
const Farbe FensterHintergrund{u"Fluent.FensterHintergrund", 0xFFF3F3F3, 0xFF202020};

const Farbe Flaeche{u"Fluent.Flaeche", 0xB3FFFFFF, 0x0FFFFFFF};
const Farbe FlaecheUeber{u"Fluent.FlaecheUeber", 0x80F9F9F9, 0x15FFFFFF};
const Farbe FlaecheGedrueckt{u"Fluent.FlaecheGedrueckt", 0x4DF9F9F9, 0x08FFFFFF};
const Farbe FlaecheAus{u"Fluent.FlaecheAus", 0x4DF9F9F9, 0x0BFFFFFF};
const Farbe Rand{u"Fluent.Rand", 0x0F000000, 0x12FFFFFF};
const Farbe RandUeber{u"Theme.RandUeber", 0x0F000000, 0x12FFFFFF};
const Farbe RandUnten{u"Fluent.RandUnten", 0x29000000, 0x18FFFFFF};
const Farbe RandStark{u"Fluent.RandStark", 0x72000000, 0x8BFFFFFF};
const Farbe RandStarkAus{u"Fluent.RandStarkAus", 0x37000000, 0x28FFFFFF};
const Farbe AltFlaeche{u"Fluent.AltFlaeche", 0x06000000, 0x19000000};
const Farbe AltUeber{u"Fluent.AltUeber", 0x0F000000, 0x0BFFFFFF};
const Farbe AltGedrueckt{u"Fluent.AltGedrueckt", 0x18000000, 0x12FFFFFF};

const Farbe Akzent{u"Fluent.Akzent", Akzentfarbe};
const Farbe AkzentUeber{u"Fluent.AkzentUeber", Akzentfarbe, uint8_t(0xE6)};
const Farbe AkzentGedrueckt{u"Fluent.AkzentGedrueckt", Akzentfarbe, uint8_t(0xCC)};
const Farbe AkzentAus{u"Fluent.AkzentAus", 0x37000000, 0x28FFFFFF};
const Farbe AkzentRand{u"Fluent.AkzentRand", 0x14FFFFFF, 0x14FFFFFF};
const Farbe AkzentRandUnten{u"Fluent.AkzentRandUnten", 0x66000000, 0x24000000};
const Farbe TextAufAkzent{u"Fluent.TextAufAkzent", 0xFFFFFFFF, 0xFF000000};
const Farbe TextAufAkzentAus{u"Fluent.TextAufAkzentAus", 0xFFFFFFFF, 0x87FFFFFF};

const Farbwert fokusAussen{FokusAussen, 0xE4000000, 0xFFFFFFFF};
const Farbe FokusInnen{u"Fluent.FokusInnen", 0xB3FFFFFF, 0xB3000000};
const Farbe ToolTipFlaeche{u"Fluent.ToolTipFlaeche", 0xFFF9F9F9, 0xFF2C2C2C};
const Farbe ToolTipRand{u"Fluent.ToolTipRand", 0x0F000000, 0x33000000};
const Farbe LeisteFlaeche{u"Fluent.LeisteFlaeche", 0xE6F9F9F9, 0xE62C2C2C};
const Farbe EingabeAktiv{u"Fluent.EingabeAktiv", 0xFFFFFFFF, 0xFF1E1E1E};
const Farbe Kritisch{u"Fluent.Kritisch", 0xFFC42B1C, 0xFFFF99A4};
const Farbe Erfolg{u"Fluent.Erfolg", 0xFF0F7B0F, 0xFF6CCB5F};
const Farbe Warnung{u"Fluent.Warnung", 0xFF9D5D00, 0xFFFCE100};
const Farbe KnopfFlaeche{u"Fluent.KnopfFlaeche", 0xFFFFFFFF, 0xFF454545};
const Farbe SchaltflaecheText{u"Theme.SchaltflaecheText", 0xE4000000, 0xFFFFFFFF};

const Farbe ZeileUeber{u"Theme.ZeileUeber", 0x0F000000, 0x0BFFFFFF};
const Farbe ZeileGewaehlt{u"Theme.ZeileGewaehlt", 0x0F000000, 0x0BFFFFFF};
const Farbe ZeileGewaehltUeber{u"Theme.ZeileGewaehltUeber", 0x18000000, 0x12FFFFFF};
const Farbe ZeileGewaehltText{u"Theme.ZeileGewaehltText", TextPrimaer};
const Farbe ZeileMarke{u"Theme.ZeileMarke", Akzent};
const Farbe ZeileFokus{u"Theme.ZeileFokus", ZeileUeber};
const Farbe ZeileFokusText{u"Theme.ZeileFokusText", TextPrimaer};
const Farbwert gitterLinie{Layout::TableLayoutPanel::Gitterlinie, 0x14000000, 0x1AFFFFFF};
const Farbe GitterKopf{u"Theme.GitterKopf", 0x0F000000, 0x14FFFFFF};
const Farbe KlappFlaeche{u"Theme.KlappFlaeche", 0xFFF9F9F9, 0xFF2C2C2C};
const Farbe KlappRand{u"Theme.KlappRand", 0x0F000000, 0x33000000};
const Farbe Trennlinie{u"Theme.Trennlinie", 0x0F000000, 0x12FFFFFF};

const Farbwert icon{Controls::PathIcon::Farbe, TextPrimaer};
const Farbwert iconAus{Controls::PathIcon::FarbeAus, TextAus};

// Links keep their colours whatever the accent.
const Farbwert verweis{Controls::Hyperlink::Verweisfarbe, 0xFF0067C0, 0xFF99EBFF};
const Farbwert verweisUeber{Controls::Hyperlink::VerweisfarbeUeber, 0xFF003E92, 0xFF60CDFF};
const Farbwert verweisGedrueckt{Controls::Hyperlink::VerweisfarbeGedrueckt, 0xFF005FB8, 0xFF4CC2FF};
const Farbwert verweisBesucht{Controls::Hyperlink::VerweisfarbeBesucht, 0xFF5C2D91, 0xFFB79CED};

} // namespace Tervan::UI::Themes::Farben
