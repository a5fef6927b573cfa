#pragma once

#include "basis/objekte/Objekt.h"

#include <memory>
#include <span>

namespace Tervan::CSharp {

class Baugruppe;
class Welt;

/// Gives the documentation of a library's members.
class DocumentationProvider : public Objekt {
    TERVAN_KLASSE(DocumentationProvider, Objekt, u"Tervan.CSharp")
public:
    /// `<member …>…</member>` for "T:N.Type", or an empty text.
    virtual std::u16string GetDocumentation(std::u16string_view id) = 0;
};

/// A library that sources refer to: an assembly, or C# text with declarations whose bodies don't matter.
/// It never changes; compilations share what they read from it.
class MetadataReference : public Objekt {
    TERVAN_KLASSE(MetadataReference, Objekt, u"Tervan.CSharp")
public:
    /// Tells the two kinds apart by their content; a text is named after its file. Nothing when the file
    /// can't be read or is neither.
    static Ref<MetadataReference> CreateFromFile(std::u16string_view path,
                                                 Ref<DocumentationProvider> documentation = {});
    /// Nothing when the bytes are no assembly.
    static Ref<MetadataReference> CreateFromImage(std::span<const uint8_t> image,
                                                  Ref<DocumentationProvider> documentation = {});
    static Ref<MetadataReference> CreateFromSource(std::u16string assemblyName, std::u16string text,
                                                   Ref<DocumentationProvider> documentation = {});

    virtual const std::u16string& AssemblyName() const = 0;
    const Ref<DocumentationProvider>& Documentation() const { return documentation_; }
    virtual std::unique_ptr<Baugruppe> Baue(Welt& welt) const = 0; // for this library

protected:
    explicit MetadataReference(Ref<DocumentationProvider> documentation)
        : documentation_(std::move(documentation)) {}

private:
    Ref<DocumentationProvider> documentation_;
};

} // namespace Tervan::CSharp
