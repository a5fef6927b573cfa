#include "ui/editor/Codeablage.h"

#include "global/sprachen/CodeSprache.h"
#include "ui/core/Anwendung.h"
#include "ui/core/dienste/Datei.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"

namespace Tervan::UI::Controls {

using Eingabe::EingabeVerwaltung;

bool Codeablage::Schreibe(const UIElement& element, std::u16string_view text) {
    auto* eingabe = EingabeVerwaltung::Von(element);
    return eingabe && eingabe->Zwischenablage &&
           Anwendung::Versuche([&] { return eingabe->Zwischenablage->SchreibeText(text); }, false);
}

std::optional<std::u16string> Codeablage::Lies(const UIElement& element) {
    auto* eingabe = EingabeVerwaltung::Von(element);
    if (!eingabe || !eingabe->Zwischenablage)
        return {};
    return Anwendung::Versuche([&] { return eingabe->Zwischenablage->LeseText(); }, std::nullopt);
}

std::vector<std::u16string> Codeablage::Zeilen(std::u16string_view text) {
    std::vector<std::u16string> zeilen;
    for (size_t ort = 0; ort != text.npos;)
        zeilen.emplace_back(Global::Sprachen::NimmZeile(text, ort));
    if (zeilen.size() > 1 && zeilen.back().empty())
        zeilen.pop_back();
    return zeilen;
}

} // namespace Tervan::UI::Controls
