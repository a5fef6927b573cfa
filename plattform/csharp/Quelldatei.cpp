/*
 * Parses a source into declarations when constructed, and finds its line starts when first asked.
 */
#include "plattform/csharp/Quelldatei.h"

#include "basis/text/Text.h"
#include "plattform/csharp/Quellleser.h"

namespace Tervan::CSharp {

// Text is a view, so its owner must outlive this.
Quelldatei::Quelldatei(std::u16string_view text, const ParseOptions& optionen)
    : Text(text), Speicher(std::max<size_t>(text.size() / 4, 256)), Direktiven(text, optionen) {
    Quellleser(*this, optionen).Datei();
    Direktiven.SchliesseAb();
}

const std::vector<int32_t>& Quelldatei::Zeilen() const {
    std::call_once(gezaehlt_, [this] {
        zeilen_.push_back(0);
        // In \r\n the \n alone ends the line, so a\r\nb gives the starts 0 and 3.
        for (size_t i = 0; i < Text.size(); i++)
            if (IstZeilenende(Text[i]) && !(Text[i] == u'\r' && i + 1 < Text.size() && Text[i + 1] == u'\n'))
                zeilen_.push_back(static_cast<int32_t>(i + 1));
    });
    return zeilen_;
}

} // namespace Tervan::CSharp
