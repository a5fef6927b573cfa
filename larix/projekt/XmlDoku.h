#pragma once

#include "larix/projekt/ProjektInfo.h"
#include "plattform/csharp/MetadataReference.h"

#include <unordered_map>

namespace Tervan::UI::Larix {

/// The documentation file of a library. It is read when somebody first asks.
class XmlDoku final : public CSharp::DocumentationProvider {
    TERVAN_KLASSE(XmlDoku, CSharp::DocumentationProvider, u"Tervan.UI.Larix")
public:
    explicit XmlDoku(std::u16string pfad) : pfad_(std::move(pfad)) {}
    /// The one beside a library, or beside the assembly with its code; null when there is none.
    static Ref<XmlDoku> Neben(const Referenz& referenz);

    std::u16string GetDocumentation(std::u16string_view id) override;

private:
    void Lade();

    const std::u16string pfad_;
    bool geladen_ = false;
    std::u16string text_;
    std::unordered_map<std::u16string, std::u16string_view> glieder_; // parts of the text
};

} // namespace Tervan::UI::Larix
