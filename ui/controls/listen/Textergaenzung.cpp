#include "ui/controls/listen/Textergaenzung.h"

#include "basis/text/Text.h"
#include "ui/controls/datum/Anzeigetext.h"
#include "ui/core/Anwendung.h"
#include "ui/vorlagen/ContentControl.h"

namespace Tervan::UI::Controls {

std::u16string Textergaenzung::TextVon(const Ref<Objekt>& element) {
    auto* control = Als<ContentControl>(element);
    const Ref<Objekt> inhalt = control ? control->Content() : element.get();
    if (Als<UIElement>(inhalt))
        return u"";
    return Anwendung::Versuche([&] { return Anzeigetext(inhalt.get()); }, u"");
}

bool Textergaenzung::BeginntMit(std::u16string_view text, std::u16string_view anfang, bool genau) {
    return Beginnt(text, anfang, genau ? GrossKlein::Zaehlt : GrossKlein::Egal);
}

namespace {

template <typename F>
int32_t Finde(const IList& elemente, F&& passt) {
    const int32_t anzahl = std::min(elemente.Count(), Textergaenzung::MaxSuche);
    for (int32_t i = 0; i < anzahl; i++)
        if (passt(Textergaenzung::TextVon(elemente.Item(i))))
            return i;
    return -1;
}

} // namespace

int32_t Textergaenzung::Suche(const IList& elemente, std::u16string_view anfang, bool genau) {
    if (anfang.empty())
        return -1;
    return Finde(elemente, [&](const std::u16string& text) { return BeginntMit(text, anfang, genau); });
}

int32_t Textergaenzung::SucheGleich(const IList& elemente, std::u16string_view text) {
    return Finde(elemente, [&](const std::u16string& anderer) { return anderer == text; });
}

} // namespace Tervan::UI::Controls
