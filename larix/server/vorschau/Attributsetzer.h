#pragma once

#include "larix/server/XmlZerleger.h"

#include <optional>
#include <span>
#include <string>

namespace Tervan::UI::Larix::Sprachserver {

/// Replaces a part of a text; offsets.
struct Aenderung {
    size_t Von = 0, Bis = 0;
    std::u16string Neu;
    bool IstLeer() const { return Von == Bis && Neu.empty(); }
    bool operator==(const Aenderung&) const = default;
};

/// A markup text in its pieces. Its elements are named by the offsets of their names.
struct Markuptext {
    std::u16string_view Text;
    std::span<const Stueck> Stuecke;

    /// The piece with the name of a start tag; nothing if none begins there.
    std::optional<size_t> Element(size_t nameOffset) const;
    std::u16string_view An(const Stueck& s) const { return Text.substr(s.Anfang, s.Laenge); }
    /// Behind the last character before `ende` that is no white space.
    size_t NachLetztem(size_t ende) const;
    static bool IstLuecke(char16_t c) { return c == u' ' || c == u'\t' || c == u'\n' || c == u'\r'; }
};

/// Sets an attribute of a start tag.
class Attributsetzer {
public:
    /// Nothing where no whole tag stands, or the name or the value can't be written. Without a value, the
    /// attribute goes.
    static std::optional<Aenderung> Setze(const Markuptext& markup, size_t nameOffset,
                                          std::u16string_view name,
                                          const std::optional<std::u16string>& wert);
    /// The same for a value that may stand between tags; `inhalt` is the property that the element's own
    /// content sets. What can't stand there becomes an attribute.
    static std::optional<std::vector<Aenderung>> SetzeWert(const Markuptext& markup, size_t nameOffset,
                                                           std::u16string_view name,
                                                           const std::optional<std::u16string>& wert,
                                                           std::u16string_view inhalt = {});
    static bool GueltigerName(std::u16string_view name);
    static std::u16string Maskiere(std::u16string_view wert, char16_t quote);
    /// With its quotes; nothing without the attribute.
    static std::optional<std::u16string_view> Lies(const Markuptext& markup, size_t nameOffset,
                                                   std::u16string_view name);
};

/// Moves and sizes elements by their attributes.
class Verschieber {
public:
    using Aenderungen = std::vector<Aenderung>;
    /// Bound values stay as they are. Nothing unless a Canvas or an AnchorPanel holds the element, with a
    /// place that is a number or none.
    static std::optional<Aenderungen> Verschiebe(const Markuptext& markup, size_t nameOffset, double dx,
                                                 double dy);
    /// Only what isn't bound; nothing if both are.
    static std::optional<Aenderungen> Groesse(const Markuptext& markup, size_t nameOffset, double breite,
                                              double hoehe);
    static std::u16string Zahl(double x);

private:
    struct Paar {
        std::u16string_view Name;
        std::u16string Wert;
    };
    static std::optional<Aenderungen> Zusammen(const Markuptext& markup, size_t nameOffset,
                                               const std::vector<Paar>& paare);
    static std::optional<double> Wert(const Markuptext& markup, size_t nameOffset, std::u16string_view name);
    static std::u16string_view ElternTyp(const Markuptext& markup, size_t nameOffset);
};

} // namespace Tervan::UI::Larix::Sprachserver
