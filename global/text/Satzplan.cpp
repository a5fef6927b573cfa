/*
 * Binds a font's substitution and positioning engines to one feature list, working out both lookup
 * sequences once for repeated use.
 */
#include "global/text/Satzplan.h"

#include "global/fonts/TrueTypeFont.h"

namespace Tervan::Global::Text {

Satzplan::Satzplan(const Fonts::TrueTypeFont& font, const Merkmale& merkmale)
    : gsub_(font.Abgeleitet<GsubEngine>()), gpos_(font.Abgeleitet<GposEngine>()),
      ersetzen_(gsub_.Folge(merkmale.Gsub)), platzieren_(gpos_.Folge(merkmale.Gpos)) {}

} // namespace Tervan::Global::Text
