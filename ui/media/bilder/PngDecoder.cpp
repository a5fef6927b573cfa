/*
 * Turns a PNG file into rows of 8-bit RGBA. Decode lets ReadChunks take the file apart and then
 * treats the picture as a list of passes, one for a plain file and seven for an interlaced one.
 * For each pass Zeilenleser pulls inflated bytes from Datenstrom and undoes the row filters, and
 * Farbwandler writes the finished row to its places in the output. One compressed stream runs
 * through all passes, so they have to be read in table order, each to its last row. Errors leave
 * as exceptions, and no partial picture is returned.
 */
#include "ui/media/bilder/PngDecoder.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "ui/media/bilder/PngChunks.h"
#include "ui/media/bilder/PngFilter.h"

#include <zlib.h>

namespace Tervan::UI::Media {

namespace {

constexpr int64_t GroessteRohdaten = 128 << 20;

// Image data --------------------------------------------------------------------

/// The decompressed content of the IDAT chunks, read from front to back.
class Datenstrom {
public:
    // Keeps only a view of the chunk list, so the list and the file bytes must outlive the stream.
    explicit Datenstrom(std::span<const std::span<const uint8_t>> idat) : idat_(idat) {
        if (inflateInit(&z_) != Z_OK)
            throw OutOfMemoryException();
    }
    ~Datenstrom() { inflateEnd(&z_); }
    // The inner state of zlib points back to its z_stream, so a copied object would not work.
    Datenstrom(const Datenstrom&) = delete;
    Datenstrom& operator=(const Datenstrom&) = delete;

    /// Fills `ziel`. What the stream says after its last needed byte does not matter.
    void Lies(std::span<uint8_t> ziel) {
        z_.next_out = ziel.data();
        z_.avail_out = static_cast<uInt>(ziel.size());
        while (z_.avail_out > 0) {
            if (z_.avail_in == 0 && !idat_.empty()) {
                z_.next_in = const_cast<uint8_t*>(idat_[0].data());
                z_.avail_in = static_cast<uInt>(idat_[0].size());
                idat_ = idat_.subspan(1);
            }
            int stand = inflate(&z_, Z_NO_FLUSH);
            // Has to stand before the status checks, since inflate may fill the target and report
            // the end of the stream in the same call.
            if (z_.avail_out == 0)
                return;
            // Z_BUF_ERROR only says that no progress was possible. That is final once no chunk is
            // left; otherwise the loop supplies the next one.
            if (stand == Z_STREAM_END || (stand == Z_BUF_ERROR && idat_.empty()))
                throw InvalidDataException(u"PNG-Bilddaten zu kurz.");
            if (stand == Z_MEM_ERROR)
                throw OutOfMemoryException();
            if (stand != Z_OK && stand != Z_BUF_ERROR)
                throw InvalidDataException(
                    u"PNG-Bilddaten (Deflate) sind beschaedigt.",
                    std::make_exception_ptr(IOException(VonUtf8(z_.msg ? z_.msg : "inflate"))));
        }
    }

private:
    std::span<const std::span<const uint8_t>> idat_;
    z_stream z_{};
};

/// The pixels (x0 + i * dx, y0 + j * dy) of the picture, which are stored as a picture of their own.
struct Durchgang {
    int32_t x0, y0, dx, dy;

    int32_t Breite(const PngChunks& png) const { return Anzahl(png.Width, x0, dx); }
    int32_t Hoehe(const PngChunks& png) const { return Anzahl(png.Height, y0, dy); }

private:
    // Counts the positions ab, ab + schritt and so on below laenge. A width of 10 with step 8 from
    // 0 gives 9 / 8 + 1 = 2, columns 0 and 8; a width of 4 from 4 gives 0.
    static int32_t Anzahl(int32_t laenge, int32_t ab, int32_t schritt) {
        return laenge <= ab ? 0 : (laenge - ab - 1) / schritt + 1;
    }
};
constexpr Durchgang Ganzes[] = {{0, 0, 1, 1}};
constexpr Durchgang Adam7[] = {{0, 0, 8, 8}, {4, 0, 8, 8}, {0, 4, 4, 8}, {2, 0, 4, 4},
                               {0, 2, 2, 4}, {1, 0, 2, 2}, {0, 1, 1, 2}};

/// Size of the decompressed data, with the filter byte in front of each row.
int64_t Rohgroesse(const PngChunks& png, std::span<const Durchgang> durchgaenge) {
    int64_t summe = 0;
    // A pass without columns has no filter bytes either and is skipped; one without rows adds 0 by
    // itself. A plain 2x1 grey picture of 8 bits needs (2 + 1) * 1 = 3 bytes.
    for (auto& d : durchgaenge)
        if (int32_t breite = d.Breite(png); breite > 0)
            summe += (png.Zeilenbytes(breite) + 1) * d.Hoehe(png);
    if (summe > GroessteRohdaten || int64_t{png.Channels()} * png.Width * png.Height > GroessteRohdaten)
        throw InvalidDataException(u"PNG-Bild ueberschreitet das Speicherbudget.");
    return summe;
}

/// Decompresses a good many rows at a time and undoes their filters.
class Zeilenleser {
public:
    // Filters work on whole bytes, so pixels smaller than a byte count as 1, while RGBA of 16 bits
    // has 8. The raw size is that of all passes together, as rest_ counts down across them.
    Zeilenleser(const PngChunks& png, int64_t rohgroesse)
        : strom_(png.Idat), rest_(rohgroesse), pixelbytes_(std::max(1, png.Channels() * png.BitDepth / 8)) {}

    // Call it only after all rows of the previous pass were read. The zeros go into zeile_ because
    // Lies swaps first, which makes them the row above the first one. roh_ is sized while zeilen_
    // is at its highest, so later batches fit.
    void BeginneDurchgang(size_t zeilenbytes, int32_t zeilen) {
        laenge_ = zeilenbytes;
        zeilen_ = zeilen;
        vorrat_ = 0;
        zeile_ = Feld<uint8_t>::Nullen(laenge_ + PngFilterUeberhang);
        oben_ = Feld<uint8_t>(laenge_ + PngFilterUeberhang);
        roh_ = Feld<uint8_t>(Schub() * (laenge_ + 1) + PngFilterUeberhang);
    }

    /// The next row, good until the one after it is read.
    const uint8_t* Lies() {
        if (vorrat_ == 0)
            FuelleVorrat();
        const uint8_t* roh = naechste_;
        naechste_ += laenge_ + 1;
        vorrat_--;
        if (*roh > 4)
            WirfFilterfehler(*roh);
        std::swap(zeile_, oben_);
        Unfilter(*roh, roh + 1, oben_.data(), zeile_.data(), laenge_, pixelbytes_);
        return zeile_.data();
    }

private:
    // As many rows as fit into 256 KiB, but at least one and at most those left, of which there
    // must be one. 900 RGBA pixels of 16 bits take 7201 bytes with the filter byte, so 262144 /
    // 7201 = 36 rows.
    size_t Schub() const { return std::clamp<size_t>((256 << 10) / (laenge_ + 1), 1, zeilen_); }

    void FuelleVorrat() {
        vorrat_ = Schub();
        zeilen_ -= vorrat_;
        naechste_ = roh_.data();
        LiesRoh(vorrat_ * (laenge_ + 1));
    }
    void LiesRoh(size_t anzahl) {
        strom_.Lies({roh_.data(), anzahl});
        rest_ -= anzahl;
    }

    /// Damage to the compressed data is the graver news, wherever it lies.
    [[noreturn]] void WirfFilterfehler(int typ) {
        // Inflating the rest throws from Datenstrom if the data is short or damaged; the filter
        // error follows only when all of it came through. The loop overwrites roh_, so typ has to
        // come as a value.
        while (rest_ > 0)
            LiesRoh(std::min<int64_t>(rest_, roh_.size()));
        throw InvalidDataException(Verbinde(u"Unbekannter PNG-Zeilenfilter ", typ, u"."));
    }

    Datenstrom strom_;
    int64_t rest_;
    int pixelbytes_;
    size_t laenge_ = 0;
    int32_t zeilen_ = 0; // of this pass, still compressed
    size_t vorrat_ = 0;  // rows ready in roh_, from naechste_
    const uint8_t* naechste_ = nullptr;
    Feld<uint8_t> roh_;
    Feld<uint8_t> zeile_, oben_;
};

// Colours -------------------------------------------------------------------------

struct Rgba {
    uint8_t r, g, b, a;
};

/// Turns rows of samples into pixels.
class Farbwandler {
public:
    // Types 0 and 3 go through a table of 256 colours, type 2 compares with one key colour, and
    // types 4 and 6 ignore tRNS. The key has alpha 255 because it is compared with pixels just
    // written as opaque.
    explicit Farbwandler(const PngChunks& png)
        : typ_(png.ColorType), tiefe_(png.BitDepth), bytes_(png.BitDepth / 8) {
        if (typ_ == 0)
            FuelleGrau(png.Transparency.value_or(Keine));
        else if (typ_ == 3)
            FuellePalette(*png.Palette, png.Transparency.value_or(Keine));
        else if (typ_ == 2 && png.Transparency && png.Transparency->size() >= 6)
            schluessel_ = {Achtbit(*png.Transparency, 0), Achtbit(*png.Transparency, 2),
                           Achtbit(*png.Transparency, 4), 255};
    }

    /// Writes `anzahl` pixels, each `schritt` behind the one before.
    void Wandle(const uint8_t* zeile, int32_t anzahl, Rgba* ziel, int32_t schritt) const {
        switch (typ_) {
        case 2: {
            // Samples of 16 bits have the high byte first, so these offsets hit the 8-bit value at
            // either depth.
            Jeden(anzahl, ziel, schritt, [&, b = bytes_](int32_t i) {
                const uint8_t* p = zeile + size_t{3} * b * i;
                return Rgba{p[0], p[b], p[2 * b], 255};
            });
            if (schluessel_)
                for (int32_t i = 0; i < anzahl; i++)
                    if (std::memcmp(&ziel[i * schritt], &*schluessel_, 4) == 0)
                        ziel[i * schritt].a = 0;
            return;
        }
        case 4:
            return Jeden(anzahl, ziel, schritt, [&, b = bytes_](int32_t i) {
                const uint8_t* p = zeile + size_t{2} * b * i;
                return Rgba{p[0], p[0], p[0], p[b]};
            });
        case 6:
            return Jeden(anzahl, ziel, schritt, [&, b = bytes_](int32_t i) {
                const uint8_t* p = zeile + size_t{4} * b * i;
                return Rgba{p[0], p[b], p[2 * b], p[3 * b]};
            });
        default:
            if (bytes_ > 0)
                return Jeden(anzahl, ziel, schritt,
                             [&](int32_t i) { return farben_[zeile[size_t(i) * bytes_]]; });
            return Jeden(anzahl, ziel, schritt, [&](int32_t i) { return farben_[ReadSubByte(zeile, i)]; });
        }
    }

private:
    static constexpr std::span<const uint8_t> Keine{};

    template <typename F>
    static void Jeden(int32_t anzahl, Rgba* ziel, int32_t schritt, F pixel) {
        if (schritt == 1)
            for (int32_t i = 0; i < anzahl; i++)
                ziel[i] = pixel(i);
        else
            for (int32_t i = 0; i < anzahl; i++)
                ziel[i * schritt] = pixel(i);
    }

    /// The leftmost sample lies in the highest bits.
    int ReadSubByte(const uint8_t* zeile, int32_t i) const {
        // With 2 bits and i = 5 the sample begins at bit 10, which is bit 2 of byte 1, and is
        // shifted down by 8 - 2 - 2 = 4.
        int bit = i * tiefe_ & 7;
        return zeile[size_t(i) * tiefe_ / 8] >> (8 - tiefe_ - bit) & ((1 << tiefe_) - 1);
    }

    /// A transparent colour is stored in 16 bits and compared in the form that samples end up in.
    uint8_t Achtbit(std::span<const uint8_t> farbe, size_t ort) const {
        return farbe[ort + (tiefe_ == 16 ? 0 : 1)];
    }

    void FuelleGrau(std::span<const uint8_t> durchsichtig) {
        // With 2 bits the largest value is 3 and the levels become 0, 85, 170 and 255. Samples of
        // 16 bits share the table of 8, indexed by their high byte.
        int groesster = (1 << std::min(tiefe_, 8)) - 1;
        for (int v = 0; v <= groesster; v++) {
            auto grau = static_cast<uint8_t>(v * 255 / groesster);
            farben_[v] = {grau, grau, grau, 255};
        }
        // The mask keeps the index within the levels of the depth: with 4 bits a stored 0x5A marks
        // level 10.
        if (durchsichtig.size() >= 2)
            farben_[Achtbit(durchsichtig, 0) & groesster].a = 0;
    }

    /// Indexes beyond the palette are opaque black.
    void FuellePalette(std::span<const uint8_t> palette, std::span<const uint8_t> alpha) {
        farben_.fill({0, 0, 0, 255});
        for (size_t i = 0; i < std::min<size_t>(palette.size() / 3, 256); i++)
            farben_[i] = {palette[3 * i], palette[3 * i + 1], palette[3 * i + 2],
                          i < alpha.size() ? alpha[i] : uint8_t{255}};
    }

    int typ_;
    int tiefe_;
    int bytes_; // of a sample, 0 where several share one
    std::optional<Rgba> schluessel_;
    std::array<Rgba, 256> farben_;
};

} // namespace

// Pictures --------------------------------------------------------------------------

RgbaImage::RgbaImage(int32_t width, int32_t height, Feld<uint8_t> rgba)
    : width_(width), height_(height), rgba_(std::move(rgba)) {
    if (width <= 0)
        throw ArgumentOutOfRangeException(u"width");
    if (height <= 0)
        throw ArgumentOutOfRangeException(u"height");
    if (int64_t erwartet = int64_t{width} * height * 4; std::cmp_not_equal(erwartet, rgba_.size()))
        throw ArgumentException(
            Verbinde(u"Erwartet ", erwartet, u" RGBA-Bytes, erhalten ", rgba_.size(), u"."), u"rgba");
}

bool PngDecoder::IsPng(std::span<const uint8_t> bytes) {
    constexpr uint8_t Signatur[] = {0x89, 'P', 'N', 'G', '\r', '\n', 0x1A, '\n'};
    return bytes.size() >= sizeof Signatur && std::memcmp(bytes.data(), Signatur, sizeof Signatur) == 0;
}

// png must live as long as leser, which reads through its spans. The returned picture has memory
// of its own and no longer needs bytes.
RgbaImage PngDecoder::Decode(std::span<const uint8_t> bytes) {
    PngChunks png = ReadChunks(bytes);
    std::span<const Durchgang> durchgaenge = Ganzes;
    if (png.Interlaced)
        durchgaenge = Adam7;
    Zeilenleser leser(png, Rohgroesse(png, durchgaenge));
    Farbwandler wandler(png);
    Feld<uint8_t> rgba(size_t{4} * png.Width * png.Height);
    auto pixel = reinterpret_cast<Rgba*>(rgba.data());
    for (auto& d : durchgaenge) {
        int32_t breite = d.Breite(png), hoehe = d.Hoehe(png);
        // An empty pass has no bytes in the stream. An interlaced 3x3 picture lacks the second
        // pass, which starts at column 4, and the third, which starts at row 4.
        if (breite == 0 || hoehe == 0)
            continue;
        leser.BeginneDurchgang(png.Zeilenbytes(breite), hoehe);
        for (int32_t i = 0; i < hoehe; i++)
            wandler.Wandle(leser.Lies(), breite, pixel + size_t(d.y0 + i * d.dy) * png.Width + d.x0, d.dx);
    }
    return RgbaImage(png.Width, png.Height, std::move(rgba));
}

} // namespace Tervan::UI::Media
