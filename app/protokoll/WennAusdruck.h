#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace Tervan::Studio {

/// What a context key can hold; the first stands for a key that isn't set.
using Kontextwert = std::variant<std::monostate, bool, int64_t, double, std::u16string>;

/// A condition over context keys, as manifests write it:
///
///     editorOffen && sprache.definition
///     !debuggen.laeuft || (ansicht == 'liste' && anzahl != 0)
class WennAusdruck {
public:
    static constexpr size_t MaxZeichen = 512;
    static constexpr int MaxTiefe = 16;

    /// Nothing if the text is no expression; `fehler` then says why.
    static std::optional<WennAusdruck> TryLies(std::u16string_view text, std::u16string* fehler = nullptr);

    /// Whether it holds, with the values that `lies` gives for the keys.
    bool Gilt(const std::function<Kontextwert(std::u16string_view)>& lies) const;

    const std::u16string& ToString() const { return text_; }

private:
    friend class WennLeser;
    enum class Art : uint8_t { Fest, Schluessel, Nicht, Und, Oder, Gleich, Ungleich };
    struct Knoten {
        Art art;
        Kontextwert wert; // the constant, or the key's name
        size_t links = 0, rechts = 0;
    };

    Kontextwert Wert(size_t knoten, const std::function<Kontextwert(std::u16string_view)>& lies) const;

    std::u16string text_;
    std::vector<Knoten> knoten_; // operands stand before what uses them, the root is the last
};

} // namespace Tervan::Studio
