#pragma once

#include <set>
#include <string>
#include <string_view>

namespace Tervan::Studio {

/// Which extensions are switched off, kept in a file. Takes effect when the studio starts again. Belongs to
/// the UI thread.
class ErweiterungsSchalter {
public:
    explicit ErweiterungsSchalter(std::u16string datei);

    bool IstAus(std::u16string_view id) const { return aus_.contains(id); }
    /// Writes the file; false when nothing changed.
    bool Setze(std::u16string_view id, bool an);
    /// Why the file could not be read; all extensions are on then. Empty if it could.
    const std::u16string& Fehler() const { return fehler_; }

private:
    void Lies();

    std::u16string datei_;
    std::set<std::u16string, std::less<>> aus_;
    std::u16string fehler_;
};

} // namespace Tervan::Studio
