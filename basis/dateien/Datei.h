#pragma once

#include "basis/prozesse/Deskriptor.h"
#include "basis/speicher/Bytes.h"

#include <string>
#include <string_view>

/// Files and folders. Paths may be relative to the current folder and may lead through links. Failures are
/// IOException with its kinds and UnauthorizedAccessException.
namespace Tervan {

enum class Dateiart : uint8_t {
    Fehlt, ///< or cannot be reached
    Datei,
    Ordner,
    Anderes, ///< pipes, devices, sockets: reading them may block or do something
};
Dateiart ArtVon(std::u16string_view pfad);

/// A regular file, open for reading. Anything else is refused without being opened.
class Lesedatei {
public:
    explicit Lesedatei(std::u16string_view pfad);

    int64_t Laenge() const { return laenge_; }
    /// When it was last written, in steps of 100 ns since the beginning of the year 1, UTC.
    int64_t Schreibzeit() const { return schreibzeit_; }

    /// The next bytes, as many as asked for; an EndOfStreamException if there are fewer.
    Bytes Lies(int64_t anzahl);
    /// The same from `ort` on; the next bytes stay the next.
    Bytes LiesAb(int64_t ort, int64_t anzahl) const;
    /// The whole file without reading it: its parts come into memory when somebody looks at them. If the
    /// file gets shorter meanwhile, looking there ends the program.
    Bytes Abbild() const;
    /// Whether the file belongs to the system, which replaces files as a whole: an image of it stays good.
    bool IstBestaendig() const { return bestaendig_; }

private:
    std::u16string pfad_;
    Deskriptor deskriptor_;
    int64_t stelle_ = 0;
    int64_t laenge_;
    int64_t schreibzeit_;
    bool bestaendig_;
};

/// The whole file, or an IOException if it is longer than `hoechstens`.
Bytes LiesDatei(std::u16string_view pfad, int64_t hoechstens);

enum class Schreibschutz : bool { Achten, Uebergehen };
/// Whether a file is protected against writing, and the user may pass over that.
bool IstSchreibgeschuetzt(std::u16string_view pfad);
/// Puts a new file into the place of the old one, in one step: whatever fails or dies, there is the old
/// content or the new one. Rights, attributes and, where allowed, the owner stay; a link goes on leading to
/// the file. Only a file with several names, or one in a folder that may not be changed, is written itself;
/// if that is cut off, the new content lies in the Notablage.
void ErsetzeDatei(std::u16string_view pfad, std::span<const uint8_t> inhalt,
                  Schreibschutz schutz = Schreibschutz::Achten);

/// A file that is made here; an IOException if there is anything of its name already.
class Neudatei {
public:
    explicit Neudatei(std::u16string_view pfad, bool ausfuehrbar = false);
    void Schreibe(std::span<const uint8_t> daten);

private:
    std::u16string pfad_;
    Deskriptor deskriptor_;
};

struct Ordnereintrag {
    std::u16string pfad;
    bool istOrdner;  ///< or a link to one
    bool istVerweis; ///< whoever follows links to folders may go round in circles
};
/// Hidden entries too; ordered by name, so that results are the same everywhere.
std::vector<Ordnereintrag> LiesOrdner(std::u16string_view pfad);
/// With all folders above it. One that is there already is fine.
void LegeOrdnerAn(std::u16string_view pfad);

/// A file, or a folder with everything in it. Links go, what they lead to stays. What is missing is fine.
void Loesche(std::u16string_view pfad);

/// Gives a file or folder another place on the same disk; a file or an empty folder there is replaced.
void Verschiebe(std::u16string_view von, std::u16string_view nach);

} // namespace Tervan
