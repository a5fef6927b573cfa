#pragma once

#include "larix/server/Kontextleser.h"
#include "larix/server/Schnappschuss.h"
#include "larix/server/vorschau/Attributsetzer.h"
#include "larix/vorschau/Vorschaunachrichten.h"
#include "plattform/csharp/Compilation.h"

namespace Tervan::UI::Larix::Sprachserver {

/// Where an element stands in the text.
struct ElementText {
    size_t TagAnfang = 0, TagEnde = 0;    // of the start tag: "<", and ">" or "/>"
    bool Leer = false;                    // "/>"
    bool OhneInhalt = true;               // neither children nor text
    size_t EndTag = 0;                    // "</"; none for an empty element
    std::optional<size_t> InhaltsElement; // the name of the property element that sets the content
};

/// New elements from the toolbox.
class Ablage {
public:
    using Typ = CSharp::INamedTypeSymbol;

    /// For a page of the class `klasse`.
    static std::vector<VorschauWerkzeug> Werkzeuge(const CSharp::Compilation& kompilation,
                                                   std::u16string_view klasse);
    /// None unless the toolbox has it.
    static Typ InWerkzeugkiste(const CSharp::Compilation& kompilation, std::u16string_view typ,
                               std::u16string_view klasse);
    /// The project's own types, without those in others.
    static std::vector<Typ> Projekttypen(const CSharp::Compilation& kompilation);

    /// Whether the element takes a child. `ohneInhalt`: it has no content yet.
    static bool Nimmt(const CSharp::Compilation& kompilation, const CSharp::ITypeSymbol& eltern,
                      const Typ& kind, bool ohneInhalt);
    static std::optional<ElementText> Finde(const Markuptext& markup, size_t nameOffset,
                                            std::u16string_view inhaltsEigenschaft);

    /// The text between tags that sets a property, where no attribute may set it again.
    struct Kindtext {
        size_t Von, Bis;
        size_t GanzVon, GanzBis; // with the tags that say nothing else
        bool HatElemente;        // such as a binding
    };
    /// `inhalt` is the content property of the element.
    static std::optional<Kindtext> Kindwert(const Markuptext& markup, size_t nameOffset,
                                            std::u16string_view name, std::u16string_view inhalt);

    /// Where a new element is dropped: the element under the pointer, and the place in it.
    struct Ziel {
        size_t NameOffset;
        CSharp::ITypeSymbol Typ;
        double X, Y;
    };
    struct Ergebnis {
        std::vector<Lsp::TextEdit> Edits;
        Lsp::Range Auswahl;
    };
    /// An element as it is written goes into another one, or behind that or one around it: where there is
    /// room for it first. Nothing when there is none in the whole page.
    static std::optional<Ergebnis> FuegeEin(const CSharp::Compilation& kompilation,
                                            const Schnappschuss& stand, size_t nameOffset,
                                            const std::u16string& kopie, const std::u16string& einheit);
    /// Of a text that is one whole element and nothing else.
    static std::optional<std::u16string_view> Elementname(std::u16string_view text);
    /// Nothing when the element doesn't take the new one.
    static std::optional<Ergebnis> Lege(const CSharp::Compilation& kompilation, const Schnappschuss& stand,
                                        std::span<const Stueck> stuecke, const Ziel& ziel, const Typ& typ,
                                        int32_t tabSize, bool insertSpaces);

    static bool GueltigeVorgabe(std::u16string_view text, std::u16string_view left, std::u16string_view top);
    /// The white space with which the line begins.
    static std::u16string_view Einzug(std::u16string_view text, size_t offset);
    static size_t ZeilenAnfang(std::u16string_view text, size_t offset);
    static std::u16string Einheit(int32_t tabSize, bool insertSpaces);

private:
    static std::optional<ElementText> Platz(const CSharp::Compilation& kompilation, const Markuptext& markup,
                                            size_t nameOffset, const CSharp::ITypeSymbol& eltern,
                                            const Typ& kind);
    struct Position {
        std::u16string Left, Top; // the attributes
        int32_t X, Y;
    };
    static std::u16string Kind(std::u16string_view name, const Typ& typ,
                               const std::optional<Position>& position);
    static std::u16string Vorgabe(const Typ& typ, const std::optional<Position>& position);
    static Aenderung Dahinter(std::u16string_view text, const ElementText& element,
                              const std::u16string& kind, size_t& kindOffset);
    static Aenderung Einfuegen(std::u16string_view text, const ElementText& ziel, const std::u16string& kind,
                               const std::u16string& einheit, size_t& kindOffset);
};

} // namespace Tervan::UI::Larix::Sprachserver
