#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

/// Glyphs as they stand in the `glyf` table.
namespace Tervan::Global::Fonts {

/// Where the glyphs lie.
struct GlyfTables {
    std::span<const uint8_t> Glyf;
    std::span<const uint8_t> Loca;
    bool HasLongLoca = false;
    int GlyphCount = 0;

    /// The bytes of a glyph, none of them for an empty one; nothing when it cannot be located.
    std::optional<std::span<const uint8_t>> Locate(int glyphe) const;
};

/// A `loca` table. `orte` is where each glyph begins, and at last where the last one ends.
std::vector<uint8_t> WriteLoca(std::span<const size_t> orte, bool lang);

struct GlyfPoint {
    /// The flags that say something about the glyph, not only about its storage.
    enum Flag : uint8_t { IsOnCurve = 0x01, Overlaps = 0x40 };

    int X = 0;
    int Y = 0;
    uint8_t Flags = 0;
    bool OnCurve() const { return Flags & IsOnCurve; }
};

struct SimpleGlyph {
    /// The number of the last point of each contour.
    std::vector<uint16_t> EndPoints;
    std::span<const uint8_t> Instructions;
    std::vector<GlyfPoint> Points;

    /// Reads the glyph at the start of `daten`; false when it is cut off or has more
    /// than `hoechstens` points. Memory of an earlier glyph is used again.
    bool Read(std::span<const uint8_t> daten, size_t hoechstens);
    /// Appends the glyph in its plainest form, with the box around its points.
    void Write(std::vector<uint8_t>& ziel) const;
};

/// Whether the glyph at the start of `daten` is made of others.
bool IsComposite(std::span<const uint8_t> daten);

/// Walks the components of a composite glyph:
///
///     CompositeReader teil(glyf);
///     while (teil.Next()) …
class CompositeReader {
public:
    enum Flag : uint16_t {
        ArgsAreWords = 0x0001,
        ArgsAreXY = 0x0002,
        HasScale = 0x0008,
        MoreComponents = 0x0020,
        HasXYScale = 0x0040,
        HasMatrix = 0x0080,
        HasInstructions = 0x0100,
    };

    /// How many bytes these flags announce behind the glyph id.
    static constexpr size_t ArgumentBytes(int flags) { return flags & ArgsAreWords ? 4 : 2; }
    static constexpr size_t ScaleBytes(int flags) {
        return flags & HasScale ? 2 : flags & HasXYScale ? 4 : flags & HasMatrix ? 8 : 0;
    }

    explicit CompositeReader(std::span<const uint8_t> glyf) : daten_(glyf) {}
    /// False after the last component, and where the glyph ends within one.
    bool Next();

    // The present component.
    uint16_t Flags = MoreComponents;
    int GlyphId = 0;
    /// An offset, or without ArgsAreXY two point numbers.
    int Arg1 = 0;
    int Arg2 = 0;
    std::span<const uint8_t> Scale;
    double XX = 1, XY = 0, YX = 0, YY = 1;

    /// Whether the glyph ended within a component.
    bool IsCutOff() const { return abgeschnitten_; }
    /// Where the last component ends.
    size_t Ende() const { return ort_; }

private:
    std::span<const uint8_t> daten_;
    size_t ort_ = 10;
    bool abgeschnitten_ = false;
};

} // namespace Tervan::Global::Fonts
