#include "ui/editor/Codeworte.h"

#include "ui/editor/CodeEditor.h"

namespace Tervan::UI::Controls {

using Global::Sprachen::ICodeVorschlaege;

Codeworte::Codeworte(const CodeEditor& editor)
    : dokument_(editor.Document()),
      quelle_(dynamic_cast<ICodeVorschlaege*>(editor.CompletionProvider() ? editor.CompletionProvider()
                                                                          : editor.Language())) {}

bool Codeworte::IstZeichen(char16_t zeichen) const {
    return quelle_ ? quelle_->IstWortzeichen(zeichen) : ICodeVorschlaege::IstStandardWortzeichen(zeichen);
}

int32_t Codeworte::Anfang(int32_t ort) const {
    const int32_t anfang = dokument_.Anfang(dokument_.ZeileVon(ort));
    while (ort > anfang && IstZeichen(dokument_.Puffer()[ort - 1]))
        ort--;
    return ort;
}

int32_t Codeworte::Ende(int32_t ort) const {
    const int32_t ende = dokument_.ZeilenEnde(dokument_.ZeileVon(ort));
    while (ort < ende && IstZeichen(dokument_.Puffer()[ort]))
        ort++;
    return ort;
}

} // namespace Tervan::UI::Controls
