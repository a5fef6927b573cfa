#pragma once

#include <cstdint>
#include <optional>
#include <vector>

namespace Tervan::Studio {

/// At line `Ab`, lines have come in, or gone if `Delta` is negative. With `Bis`, those from `Ab` to `Mitte`
/// and those from there to `Bis` have changed places instead.
struct Zeilenschritt {
    int32_t Ab, Delta;
    int32_t Mitte = 0, Bis = 0;
    bool operator==(const Zeilenschritt&) const = default;

    /// Nothing for a line that has gone.
    std::optional<int32_t> Danach(int32_t zeile) const;
    Zeilenschritt Umkehrung() const;
};

/// How the lines of a text have moved since a program was started that was made from it.
class Zeilenverlauf {
public:
    void Nimm(const Zeilenschritt& schritt);
    bool IstLeer() const { return schritte_.empty(); }
    /// Nothing for a line that is newer than the program.
    std::optional<int32_t> Damals(int32_t zeile) const;
    /// Nothing for a line that has gone since.
    std::optional<int32_t> Jetzt(int32_t zeile) const;

private:
    std::vector<Zeilenschritt> schritte_;
};

} // namespace Tervan::Studio
