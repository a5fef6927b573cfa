#pragma once

#include "larix/dokument/Textfehler.h"

#include <memory>
#include <optional>
#include <string_view>
#include <vector>

/// Markup extensions, the attribute values in braces: "{Binding Name, Mode=TwoWay}".
/// All offsets count from the start of the value.
namespace Tervan::UI::Larix {

struct Erweiterung;

/// A text or a nested extension.
struct ErwArgument {
    std::u16string Text;
    std::shared_ptr<const Larix::Erweiterung> Erweiterung;
    size_t Anfang = 0;
};

struct Erweiterung {
    std::u16string Praefix;
    std::u16string Name;
    size_t Anfang = 0; // of the opening brace
    std::vector<ErwArgument> Positionen;
    std::vector<std::pair<std::u16string, ErwArgument>> Benannt; // in the order written

    /// The argument of this name, or null.
    const ErwArgument* Hole(std::u16string_view name) const;
};

class ErweiterungsLeser {
public:
    static bool IstErweiterung(std::u16string_view text) {
        return text.starts_with(u'{') && !text.starts_with(u"{}");
    }
    /// The value without the "{}" that lets it begin with a brace.
    static std::u16string_view Woertlich(std::u16string_view text) {
        return text.starts_with(u"{}") ? text.substr(2) : text;
    }

    /// The whole text as one extension. Nothing if it is none; then `fehler` tells the first fault.
    static std::optional<Erweiterung> Lies(std::u16string_view text, Textfehler& fehler);
    /// The extension that begins at `pos`, which moves behind it, inside `tiefe` others.
    static std::optional<Erweiterung> LiesErweiterung(std::u16string_view text, size_t& pos, int tiefe,
                                                      Textfehler& fehler);
};

} // namespace Tervan::UI::Larix
