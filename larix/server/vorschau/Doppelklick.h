#pragma once

#include "larix/projekt/Projektstand.h"
#include "larix/server/Schnappschuss.h"

namespace Tervan::UI::Larix::Sprachserver {

/// The event that a double click on an element gives a handler.
struct PrimaeresEreignis {
    std::u16string Name;
    std::vector<std::pair<CSharp::ITypeSymbol, std::u16string>> Parameter; // of the handler
};

/// Handlers in the code-behind.
class Doppelklick {
public:
    /// As DefaultEvent of the class or its nearest base says.
    static std::optional<PrimaeresEreignis> Ereignis(const CSharp::Compilation& kompilation,
                                                     const CSharp::ITypeSymbol& typ);
    /// One that neither the class has nor `vergeben`.
    static std::u16string HandlerName(std::u16string_view basis, std::u16string_view ereignis,
                                      const CSharp::INamedTypeSymbol& klasse,
                                      const std::vector<std::u16string>& vergeben);
    /// That in the file beside the markup if there is one, else the first.
    static std::optional<CSharp::INamedTypeSymbol::Declaration>
    Erklaerung(const CSharp::INamedTypeSymbol& klasse, const Projektstand& stand, std::u16string_view pfad);
    /// Where the class itself has a method.
    static std::optional<Lsp::Location> Vorhanden(const CSharp::INamedTypeSymbol& klasse,
                                                  std::u16string_view name, const Projektstand& stand);

    struct NeueMethode {
        Lsp::TextEdit Edit;
        Lsp::Position Cursor; // after the edit, in the empty body
    };
    static NeueMethode Methode(const CSharp::Compilation& kompilation,
                               const CSharp::INamedTypeSymbol::Declaration& klasse, std::u16string_view name,
                               const PrimaeresEreignis& ereignis, int32_t tabSize, bool insertSpaces);
};

} // namespace Tervan::UI::Larix::Sprachserver
