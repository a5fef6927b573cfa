#pragma once

#include "basis/prozesse/Deskriptor.h"
#include "basis/speicher/Bytes.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Tervan {

/// A content that has no safe place yet: it is just being written into its file, or there was no time to ask
/// where it goes. It lies on the disk, where only the user can read it, and outlives the program and the
/// machine: in the home, or in /var/tmp where the home takes nothing.
class Notablage {
public:
    /// On the disk when this returns. `pfad` is that of the file which the content is for. `grundlage` is the
    /// caller's word for what that file holds now, without a slash.
    static Notablage Lege(std::u16string_view pfad, std::span<const uint8_t> inhalt,
                          std::u16string_view grundlage = {});
    /// Those whose programs are gone, the newest first. While they are held here, no other program gets them.
    static std::vector<Notablage> Verwaiste();

    const std::u16string& Pfad() const { return pfad_; }
    const std::u16string& Grundlage() const { return grundlage_; }
    /// When it was last written, as that of a Lesedatei.
    int64_t Zeit() const { return zeit_; }
    /// Reads it from the disk.
    Bytes Inhalt() const;
    /// Puts a newer content into its place; whatever fails, there is the old one or the new one.
    void Erneuere(std::span<const uint8_t> inhalt, std::u16string_view grundlage = {});
    void Verwirf();

private:
    /// Locks it. Empty when somebody else has done that, or it is gone.
    static std::optional<Notablage> Nimm(const std::u16string& datei);
    void Schreibe(const std::u16string& ordner, std::span<const uint8_t> inhalt);

    std::u16string datei_, pfad_, grundlage_;
    int64_t zeit_ = 0; // of one that was left behind
    Deskriptor sperre_;
};

} // namespace Tervan
