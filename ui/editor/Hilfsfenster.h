#pragma once

#include "basis/text/Text.h"
#include "ui/controls/ueberlagerung/Popup.h"

#include <numeric>

namespace Tervan::UI::Controls {

class CodeEditor;

/// What the small windows over a code editor have in common.
struct Hilfsfenster {
    /// Opens one beside the line of a character, never on it.
    static void OeffneBei(int32_t ort, const CodeEditor& editor, Popup& popup);

    /// Moves an open one along when the text was scrolled. False when its line is out of sight.
    static bool Folge(int32_t ort, const CodeEditor& editor, Popup* popup);

    /// Shows as much of a text in an open one as there is room for; an ellipsis stands for the rest. `setze`
    /// puts a text into it.
    template <typename F>
    static void ZeigeWasPasst(const Popup& popup, std::u16string_view text, F&& setze) {
        constexpr double hoechstens = 240;
        constexpr size_t mehrPasstNie = 8'192;
        UIElement& inhalt = *popup.Child();
        const double hoehe = std::min(popup.Hoechsthoehe(), hoechstens);
        auto passt = [&](size_t laenge) {
            const std::u16string anfang(Kuerze(text, laenge));
            setze(laenge < text.size() ? anfang + u"…" : anfang);
            inhalt.Measure({Unendlich, Unendlich});
            return inhalt.DesiredSize().Height <= hoehe;
        };
        if (passt(text.size()))
            return;
        size_t kurz = 0, lang = std::min(text.size(), mehrPasstNie);
        while (lang - kurz > 1) {
            const size_t mitte = std::midpoint(kurz, lang);
            (passt(mitte) ? kurz : lang) = mitte;
        }
        passt(kurz);
    }
};

} // namespace Tervan::UI::Controls
