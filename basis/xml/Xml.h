#pragma once

#include "basis/fehler/Ausnahme.h"

#include <cstdint>
#include <memory>
#include <memory_resource>
#include <span>
#include <string_view>

/// XML 1.0 with namespaces, read from UTF-16 node by node, with exact positions.
namespace Tervan {

/// White space as XML knows it, which is less than Unicode's.
constexpr bool XmlLeerraum(char16_t c) { return c == ' ' || c == '\n' || c == '\t' || c == '\r'; }

/// The namespace of the attributes that declare namespaces.
inline constexpr std::u16string_view XmlnsNamensraum = u"http://www.w3.org/2000/xmlns/";

/// The text is not well-formed.
class XmlException : public Ausnahme {
public:
    XmlException(std::u16string nachricht, size_t stelle) : Ausnahme(std::move(nachricht)), stelle_(stelle) {}
    /// Offset of the first character that cannot stand where it stands.
    size_t Stelle() const { return stelle_; }
    const char* Typname() const noexcept override { return "XmlException"; }

private:
    size_t stelle_;
};

struct XmlAttribut {
    std::u16string_view Praefix;
    std::u16string_view Name; // without the prefix
    std::u16string_view Ns;
    std::u16string_view Wert;
    size_t Stelle;     // first character of the name as written, with its prefix
    size_t WertStelle; // behind the opening quote
    bool Unveraendert; // the value stands in the text exactly so, nothing in it was replaced
};

enum class XmlArt : uint8_t {
    Element,
    EndElement,
    Text,
    CData,
    Leerraum, // a text of white space alone
};

struct XmlKnoten {
    XmlArt Art;
    bool IstLeer; // `<a/>`: no EndElement follows
    std::u16string_view Praefix;
    std::u16string_view Name; // without the prefix
    std::u16string_view Ns;
    std::span<const XmlAttribut> Attribute; // in the order written, declarations of namespaces among them
    std::u16string_view Wert;               // of texts
    size_t Stelle;                          // first character of the name or of the text
    size_t Anfang, Ende;                    // where the node with its markup begins and ends
};

/// The text of an XML file, in the encoding of its byte order mark or the one that it names, else UTF-8.
/// Throws XmlException for bytes that mean nothing in it.
std::u16string XmlText(std::span<const uint8_t> datei);

enum class Dokumenttyp : uint8_t {
    Verboten,
    Uebergangen, ///< what it declares is unknown afterwards: text that refers to it is a fault
};

/// Passes over comments and processing instructions, which part the text around
/// them, and over white space outside the root. Time and memory are linear in the
/// text, whatever it holds.
///
///     XmlLeser leser(text);
///     while (const XmlKnoten* knoten = leser.Lies())
///         …
class XmlLeser {
public:
    /// All that the nodes hand out are pieces of `text`, or of `speicher` where something had to be
    /// replaced. Without a `speicher` the latter live as long as the reader.
    explicit XmlLeser(std::u16string_view text, std::pmr::memory_resource* speicher = nullptr,
                      Dokumenttyp dokumenttyp = Dokumenttyp::Verboten);
    ~XmlLeser();

    /// The next node, valid until the next call; null at the end. Throws XmlException.
    const XmlKnoten* Lies();

private:
    class Zerteiler;
    std::unique_ptr<Zerteiler> zerteiler_;
};

} // namespace Tervan
