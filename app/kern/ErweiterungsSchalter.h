#pragma once

#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <set>
#include <string>
#include <string_view>

namespace Tervan::Studio {

/// Which extensions are switched off, kept in a file. Takes effect when the studio starts again.
class ErweiterungsSchalter {
public:
    /// Reads the file.
    explicit ErweiterungsSchalter(std::u16string datei);

    bool IstAus(std::u16string_view id) const;
    /// It counts at once; Speicherung() writes it. False when nothing changed.
    bool Setze(std::u16string_view id, bool an);
    /// Writes what was set, one after the other; to be called where one can wait for a disk.
    std::function<void()> Speicherung() const;
    /// Why the file could not be read; all extensions are on then. Empty if it could.
    const std::u16string& Fehler() const { return fehler_; }

private:
    using Kennungen = std::set<std::u16string, std::less<>>;
    struct Stand {
        std::mutex Sperre; // guards what follows
        Kennungen Aus;
        std::map<std::u16string, bool, std::less<>> Gesetzte; // whether they are on; not written yet
    };
    static Kennungen Lies(const std::u16string& datei);
    static void Speichere(const std::u16string& datei, Stand& stand);

    const std::u16string datei_;
    const std::shared_ptr<Stand> stand_ = std::make_shared<Stand>();
    std::u16string fehler_;
};

} // namespace Tervan::Studio
