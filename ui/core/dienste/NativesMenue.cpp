/*
 * Splits menu labels into text and access key, escapes literal texts so that Zerlege gives them
 * back, and leads from an entry's number to the entry.
 */
#include "ui/core/dienste/NativesMenue.h"

#include "basis/text/Unicode.h"

namespace Tervan::UI::Dienste {

void NativerMenueeintrag::Waehle() const {
    if (auto* element = Als<IMenueelement>(Element.get()); element && Kinder.empty())
        element->WaehleNativ();
}

NativesMenue::Beschriftung NativesMenue::Zerlege(std::u16string_view text, size_t hoechstens) {
    Beschriftung b;
    // The limit counts plain text only; Text may grow longer by its marks.
    for (size_t i = 0; i < text.size() && b.Klartext.size() < hoechstens; i++) {
        if (text[i] != u'_') {
            b.Text += text[i];
            b.Klartext += text[i];
            continue;
        }
        // A mark takes the next character with it; at the end it stands for itself, so "Ende_"
        // becomes "Ende__".
        const char16_t c = i + 1 < text.size() ? text[++i] : u'_';
        if (c == u'_') {
            b.Text += u'_';
        } else if (!b.Zugriffstaste && (IstBuchstabe(c) || IstZiffer(c))) {
            b.Text += u'_';
            b.Zugriffstaste = NachGross(c);
        }
        b.Text += c;
        b.Klartext += c;
    }
    return b;
}

std::u16string NativesMenue::Woertlich(std::u16string_view text) {
    std::u16string beschriftung;
    for (char16_t c : text)
        beschriftung.append(c == u'_' ? 2 : 1, c);
    return beschriftung;
}

const NativerMenueeintrag* NativesMenue::Finde(std::span<const NativerMenueeintrag> eintraege, int32_t id) {
    for (const NativerMenueeintrag& eintrag : eintraege) {
        if (eintrag.Id == id)
            return &eintrag;
        // Children have larger numbers than their parent, so this subtree is skipped when its root
        // is already past the number.
        if (id > eintrag.Id)
            if (const auto* kind = Finde(eintrag.Kinder, id))
                return kind;
    }
    return nullptr;
}

} // namespace Tervan::UI::Dienste
