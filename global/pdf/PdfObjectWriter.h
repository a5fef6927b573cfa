#pragma once

#include "global/pdf/PdfObject.h"

namespace Tervan::Global::Pdf {

/// Hides the content of a file from those who lack its key.
class IPdfEncryptor {
public:
    /// `object` is the object of the file in which the bytes stand.
    virtual std::string Transform(std::string_view bytes, PdfObjectId object) const = 0;

protected:
    ~IPdfEncryptor() = default;
};

struct PdfEncryption {
    const IPdfEncryptor& Encryptor;
    PdfObjectId Object;
};

/// Writes objects as they stand in a file.
class PdfObjectWriter {
public:
    static std::string ToBytes(const PdfObject& value);
    static void Write(const PdfObject& value, std::string& output, const PdfEncryption* encryption = nullptr);
};

class FlateEncoder {
public:
    /// A stream with these entries, packed unless they name a filter already.
    static PdfStream CompressStream(PdfDictionary baseDictionary, Bytes data);
};

} // namespace Tervan::Global::Pdf
