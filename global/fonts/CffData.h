#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>
#include <span>
#include <vector>

/// The two building blocks of `CFF ` and `CFF2` tables.
namespace Tervan::Global::Fonts {

/// An INDEX, a list of byte strings. An entry is looked up when it is asked for.
class CffIndex {
public:
    CffIndex() = default;
    /// `anzahl` + 1 offsets of `offSize` bytes each from `ort` on, the data behind them.
    /// The caller has tested that the offsets lie in the table.
    CffIndex(std::span<const uint8_t> tabelle, size_t ort, size_t anzahl, int offSize);
    /// Reads an INDEX of a `CFF ` table and moves `ort` behind it.
    static CffIndex Read(std::span<const uint8_t> tabelle, size_t& ort);

    size_t Count() const { return anzahl_; }
    /// Nothing when there is no such entry, or when it reaches beyond the table.
    std::optional<std::span<const uint8_t>> operator[](size_t i) const {
        if (i >= anzahl_)
            return {};
        size_t anfang = Offset(i);
        size_t ende = Offset(i + 1);
        if (anfang == 0 || ende < anfang || ende > daten_.size())
            return {};
        return daten_.subspan(anfang, ende - anfang);
    }

    /// What a charstring adds to the number of a subroutine of this INDEX.
    int Bias() const { return anzahl_ < 1240 ? 107 : anzahl_ < 33900 ? 1131 : 32768; }

private:
    size_t Offset(size_t i) const {
        size_t wert = 0;
        for (int k = 0; k < offSize_; k++)
            wert = wert << 8 | offsets_[i * size_t(offSize_) + size_t(k)];
        return wert;
    }

    const uint8_t* offsets_ = nullptr;
    /// From the byte in front of the first entry to the end of the table: offsets begin at 1.
    std::span<const uint8_t> daten_;
    size_t anzahl_ = 0;
    int offSize_ = 1;
};

/// Gathers byte strings for an INDEX.
struct CffIndexWriter {
    std::vector<uint8_t> Data;
    std::vector<size_t> Ends;

    /// Any row of bytes or characters.
    void Add(const auto& eintrag) {
        Data.insert(Data.end(), eintrag.begin(), eintrag.end());
        Ends.push_back(Data.size());
    }
    void Write(std::vector<uint8_t>& ziel) const;
};

/// Which Font DICT each glyph belongs to.
class FdSelect {
public:
    /// Every glyph belongs to the first.
    FdSelect() = default;
    FdSelect(std::span<const uint8_t> tabelle, size_t ort)
        : daten_(tabelle.subspan(std::min(ort, tabelle.size()))) {}

    bool IsKnown() const { return !daten_.empty() && (daten_[0] == 0 || daten_[0] == 3); }
    size_t operator[](int glyphe) const;

private:
    std::span<const uint8_t> daten_;
};

/// A DICT: operators with their operands, in the order of the file.
class CffDict {
public:
    /// Operators of two bytes, 12 and another, count as 1200 + the second.
    enum Operator {
        Charset = 15,
        Encoding = 16,
        CharStrings = 17,
        Private = 18,
        Subrs = 19,
        VsIndex = 22,
        VariationStore = 24,
        Ros = 1230,
        FDArray = 1236,
        FDSelect = 1237,
    };

    /// A damaged DICT raises an InvalidDataException …
    static CffDict Parse(std::span<const uint8_t> daten);
    /// … or gives what stands before the damage, and passes over bytes without a meaning.
    static CffDict ParseTolerant(std::span<const uint8_t> daten);

    struct Entry {
        int Operator;
        std::vector<double> Operands;
        std::span<const uint8_t> Bytes; // as read, operator and all
    };
    const std::vector<Entry>& Entries() const { return eintraege_; }

    bool Has(int op) const { return Finde(op, 0) != nullptr; }
    /// The last operand of the operator.
    std::optional<int> Single(int op) const;
    /// The first two operands of the operator.
    std::optional<std::pair<int, int>> Two(int op) const;

private:
    /// Reads up to the end or to the first fault; gives the message of the fault.
    const char16_t* Lies(std::span<const uint8_t> daten, bool tolerant);
    const Entry* Finde(int op, size_t operanden) const;

    std::vector<Entry> eintraege_;
};

} // namespace Tervan::Global::Fonts
