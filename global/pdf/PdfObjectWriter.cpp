/*
 * Turns PDF values into the bytes of a file by visiting them: Write starts a Schreiber on the
 * outermost value, which visits nested values with itself and appends everything to one string.
 * Strings and stream data pass through the encryptor, if there is one, while names, numbers and
 * dictionary keys stay readable. FlateEncoder stands apart and packs the data of a stream before
 * it is written.
 */
#include "global/pdf/PdfObjectWriter.h"

#include "global/kompression/Kompression.h"

namespace Tervan::Global::Pdf {

namespace {

constexpr char Ziffern[] = "0123456789ABCDEF";

/// What each kind of object looks like in the file.
class Schreiber {
public:
    Schreiber(std::string& ziel, const PdfEncryption* schutz) : ziel_(ziel), schutz_(schutz) {}

    void operator()(const PdfInteger& zahl) { ziel_ += std::to_string(zahl.Value); }
    void operator()(const PdfName& name) { Name(name.Value()); }
    void operator()(const PdfReference& verweis) {
        ziel_ += std::to_string(verweis.Id.ObjectNumber) + " " + std::to_string(verweis.Id.Generation) + " R";
    }

    void operator()(const PdfString& text) {
        ziel_ += '(';
        // Encryption comes before escaping, as encrypted bytes can have any value and need the
        // escapes themselves.
        for (char c : schutz_ ? Geschuetzt(text.Bytes) : text.Bytes) {
            uint8_t b = static_cast<uint8_t>(c);
            if (b < 32 || b > 126) {
                // Three octal digits even for small values, so that a digit that follows is not
                // taken for part of the escape: 10 becomes \012 and 255 becomes \377.
                ziel_ += {'\\', Ziffern[b >> 6], Ziffern[b >> 3 & 7], Ziffern[b & 7]};
                continue;
            }
            if (c == '(' || c == ')' || c == '\\')
                ziel_ += '\\';
            ziel_ += c;
        }
        ziel_ += ')';
    }

    void operator()(const PdfArray& liste) {
        ziel_ += '[';
        for (const PdfObject& wert : liste.Items) {
            // Compares addresses, not values, to find the first item.
            if (&wert != &liste.Items.front())
                ziel_ += ' ';
            std::visit(*this, wert);
        }
        ziel_ += ']';
    }

    void operator()(const PdfDictionary& verzeichnis) {
        ziel_ += "<<";
        for (auto& [schluessel, wert] : verzeichnis.Entries())
            Eintrag(schluessel, wert);
        ziel_ += ">>";
    }

    void operator()(const PdfStream& strom) {
        // Owns the encrypted bytes that daten looks at until they are written.
        std::string geschuetzt;
        std::string_view daten = AlsZeichen(strom.Data);
        if (schutz_)
            daten = geschuetzt = Geschuetzt(daten);
        ziel_ += "<<";
        // A length among the entries is passed over, since the one written below counts the bytes
        // as they go out, after encryption.
        for (auto& [schluessel, wert] : strom.Dictionary.Entries())
            if (schluessel != "Length")
                Eintrag(schluessel, wert);
        Eintrag("Length", PdfInteger{static_cast<int64_t>(daten.size())});
        ziel_.append(">>\nstream\n").append(daten).append("\nendstream");
    }

private:
    void Eintrag(std::string_view schluessel, const PdfObject& wert) {
        Name(schluessel);
        ziel_ += ' ';
        std::visit(*this, wert);
    }

    void Name(std::string_view name) {
        ziel_ += '/';
        for (char c : name) {
            uint8_t b = static_cast<uint8_t>(c);
            // The # needs an escape as well, or "#20" in a name would be read back as a space.
            if (b < 33 || b > 126 || std::string_view("%()/<>[]{}#").find(c) != std::string_view::npos)
                ziel_ += {'#', Ziffern[b >> 4], Ziffern[b & 15]};
            else
                ziel_ += c;
        }
    }

    std::string Geschuetzt(std::string_view bytes) const {
        return schutz_->Encryptor.Transform(bytes, schutz_->Object);
    }

    std::string& ziel_;
    const PdfEncryption* schutz_;
};

} // namespace

std::string PdfObjectWriter::ToBytes(const PdfObject& value) {
    std::string bytes;
    Write(value, bytes);
    return bytes;
}

void PdfObjectWriter::Write(const PdfObject& value, std::string& output, const PdfEncryption* encryption) {
    // Appends to output, so what stands there already is kept.
    std::visit(Schreiber(output, encryption), value);
}

PdfStream FlateEncoder::CompressStream(PdfDictionary baseDictionary, Bytes data) {
    if (!baseDictionary.Contains("Filter")) {
        data = Bytes(Kompression::Zlib::Deflate(data));
        baseDictionary["Filter"] = PdfName("FlateDecode");
    }
    return {std::move(baseDictionary), std::move(data)};
}

} // namespace Tervan::Global::Pdf
