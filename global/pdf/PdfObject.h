#pragma once

#include "basis/speicher/Bytes.h"

#include <string>
#include <string_view>
#include <variant>
#include <vector>

/// What PDF files are made of, as plain values:
///
///     PdfDictionary schrift{{"Type", PdfName("Font")}, {"FirstChar", PdfInteger{32}}};
///     schrift["Widths"] = PdfArray{{PdfInteger{500}, PdfInteger{250}}};
///
/// PDF text is bytes, not characters; it lives in std::string.
namespace Tervan::Global::Pdf {

struct PdfObject;

/// Names an object of the file, so that others can refer to it.
struct PdfObjectId {
    int ObjectNumber = 0;
    int Generation = 0;

    std::u16string ToString() const;
    bool operator==(const PdfObjectId&) const = default;
};

struct PdfInteger {
    int64_t Value = 0;

    std::u16string ToString() const;
};

class PdfName {
public:
    /// In UTF-8, without the slash that stands in front of names in files.
    explicit PdfName(std::string value);

    const std::string& Value() const { return value_; }
    std::u16string ToString() const;

private:
    std::string value_;
};

struct PdfString {
    std::string Bytes;

    std::u16string ToString() const;
};

struct PdfReference {
    PdfObjectId Id;

    std::u16string ToString() const { return Id.ToString(); }
};

struct PdfArray {
    std::vector<PdfObject> Items;
};

/// Keeps its entries in the order in which they were first set.
class PdfDictionary {
public:
    struct Entry;

    PdfDictionary() = default;
    PdfDictionary(std::initializer_list<Entry> entries);

    const std::vector<Entry>& Entries() const { return entries_; }
    bool Contains(std::string_view key) const;
    /// The value of the key, which is added if it is missing.
    PdfObject& operator[](std::string_view key);

private:
    std::vector<Entry> entries_;
};

struct PdfStream {
    PdfDictionary Dictionary;
    Tervan::Bytes Data;
};

struct PdfObject
    : std::variant<PdfInteger, PdfName, PdfString, PdfArray, PdfDictionary, PdfStream, PdfReference> {
    using variant::variant;
};

struct PdfDictionary::Entry {
    std::string Key;
    PdfObject Value;
};

// Text and bytes ----------------------------------------------------------------

/// Four digits, in upper case.
void HaengeHexAn(std::string& text, uint16_t wert);

} // namespace Tervan::Global::Pdf
