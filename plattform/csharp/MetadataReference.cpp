/*
 * Makes library references from a file, from bytes in memory or from C# text. CreateFromFile looks
 * at the first two bytes and passes assemblies to AusBytes and text to CreateFromSource. The
 * content is parsed when the reference is created, and Baue makes a new Baugruppe from it for the
 * Welt that asks, so several can share one reference.
 */
#include "plattform/csharp/MetadataReference.h"

#include "basis/dateien/Datei.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/text/Text.h"
#include "plattform/csharp/Metagruppe.h"
#include "plattform/csharp/Quellgruppe.h"

namespace Tervan::CSharp {

namespace {

class Quellverweis final : public MetadataReference {
    TERVAN_KLASSE(Quellverweis, MetadataReference, u"Tervan.CSharp")
public:
    Quellverweis(std::u16string name, std::u16string text, Ref<DocumentationProvider> dokumentation)
        : MetadataReference(std::move(dokumentation)), name_(std::move(name)),
          baum_(SyntaxTree::ParseText(std::move(text))) {}
    const std::u16string& AssemblyName() const override { return name_; }
    std::unique_ptr<Baugruppe> Baue(Welt& welt) const override {
        // The group gets a plain pointer to the tree, which this reference goes on owning through
        // baum_.
        return std::make_unique<Quellgruppe>(welt, name_, std::vector<const SyntaxTree*>{baum_.get()},
                                             Documentation());
    }

private:
    std::u16string name_;
    Ref<SyntaxTree> baum_;
};

class Assemblyverweis final : public MetadataReference {
    TERVAN_KLASSE(Assemblyverweis, MetadataReference, u"Tervan.CSharp")
public:
    Assemblyverweis(Metadaten daten, Ref<DocumentationProvider> dokumentation)
        : MetadataReference(std::move(dokumentation)), daten_(std::move(daten)),
          name_(daten_.Text(Tabelle::Assembly, 1, 7)) {}
    const std::u16string& AssemblyName() const override { return name_; }
    std::unique_ptr<Baugruppe> Baue(Welt& welt) const override {
        return std::make_unique<Metagruppe>(welt, daten_, name_, Documentation());
    }

private:
    // Has to stand before name_: members are initialized in this order, and name_ is read from
    // daten_ after the parameter has been moved away.
    Metadaten daten_;
    std::u16string name_;
};

Ref<MetadataReference> AusBytes(Bytes bytes, Ref<DocumentationProvider> dokumentation) {
    std::optional<Metadaten> daten = Metadaten::Lies(std::move(bytes));
    // A debug file has metadata too, and a module can lack an Assembly row; without row 1 there is
    // no name to give the reference.
    if (!daten || daten->IstDebugdatei() || !daten->Zeilen(Tabelle::Assembly))
        return {};
    return Neu<Assemblyverweis>(std::move(*daten), std::move(dokumentation));
}

} // namespace

Ref<MetadataReference> MetadataReference::CreateFromFile(std::u16string_view path,
                                                         Ref<DocumentationProvider> documentation) {
    constexpr int64_t Grenze = 1 << 28;
    Bytes inhalt;
    try {
        inhalt = LiesDatei(path, Grenze);
    } catch (const Ausnahme&) {
        return {};
    }
    // Read with the low byte first, so M, 0x4D, ends up low. A file under two bytes reads as 0 and
    // goes on as text, while one that starts with MZ but fails in AusBytes isn't tried as text.
    if (Byteleser(inhalt).U16() == 0x5A4D) // "MZ"
        return AusBytes(std::move(inhalt), std::move(documentation));
    std::string_view text = AlsZeichen(inhalt);
    // A zero byte marks binary content; UTF-16 text with Latin letters is turned down by this too.
    if (text.find('\0') != text.npos)
        return {};
    std::u16string_view name = Pfad::Name(path);
    name.remove_suffix(Pfad::Endung(name).size());
    return CreateFromSource(std::u16string(name), VonUtf8(text), std::move(documentation));
}

Ref<MetadataReference> MetadataReference::CreateFromImage(std::span<const uint8_t> image,
                                                          Ref<DocumentationProvider> documentation) {
    return AusBytes(Bytes(std::vector<uint8_t>(image.begin(), image.end())), std::move(documentation));
}

Ref<MetadataReference> MetadataReference::CreateFromSource(std::u16string assemblyName, std::u16string text,
                                                           Ref<DocumentationProvider> documentation) {
    return Neu<Quellverweis>(std::move(assemblyName), std::move(text), std::move(documentation));
}

} // namespace Tervan::CSharp
