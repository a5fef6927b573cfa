/*
 * Reads a source text once, in the constructor, into a Quelldatei and answers all later questions
 * from it. Declarations are copied out as plain structs whose names are views. Diagnostics get
 * their places from GetMappedLineSpan(), which applies #line directives on top of GetLineSpan().
 */
#include "plattform/csharp/SyntaxTree.h"

#include "basis/text/Text.h"
#include "basis/zahlen/Kultur.h"
#include "basis/zahlen/Zahl.h"
#include "plattform/csharp/Quelldatei.h"

#include <algorithm>
#include <cmath>

namespace Tervan::CSharp {

int32_t ParseOptions::LiesLanguageVersion(std::u16string_view name) {
    name = Trimme(name);
    if (Gleich(name, u"ISO-1", GrossKlein::EgalAscii))
        return 10;
    if (Gleich(name, u"ISO-2", GrossKlein::EgalAscii))
        return 20;
    double zahl = LiesZahl(name, Kultur::Invariant()).value_or(0);
    // Text that is no number arrives as 0 and fails here. Written as a negation, the test also
    // catches NaN, for which every comparison is false.
    if (!(zahl >= 1 && zahl * 10 <= Neueste))
        return Neueste;
    // Rounded because 7.3 has no exact binary form and cutting off could give 72.
    auto version = static_cast<int32_t>(std::lround(zahl * 10));
    // Whole versions and 7.1 to 7.3 are accepted: "7.2" gives 72, while "7.5" and "8.1" give the
    // default.
    return version % 10 == 0 || (version > 70 && version <= 73) ? version : Neueste;
}

SyntaxTree::SyntaxTree(std::u16string text, ParseOptions options, std::u16string path)
    : text_(std::move(text)), path_(std::move(path)), options_(std::move(options)) {
    try {
        // Lives only inside the try block, so it is already gone when the handler reads the text
        // anew.
        const CSharp::Aufwand aufwand(CSharp::Aufwand::JeText);
        datei_ = std::make_unique<Quelldatei>(text_, options_);
        aufwand_ = aufwand.Verbraucht();
    } catch (const ZuAufwendig&) {
        // Reading the empty text leaves datei_ set in this case too, which the other methods rely
        // on. aufwand_ stays empty, as the exception skipped its assignment.
        text_.clear();
        datei_ = std::make_unique<Quelldatei>(text_, options_);
    }
}

SyntaxTree::~SyntaxTree() = default;

Ref<SyntaxTree> SyntaxTree::ParseText(std::u16string text, ParseOptions options, std::u16string path) {
    return Neu<SyntaxTree>(std::move(text), std::move(options), std::move(path));
}

TypeDeclaration Syntax(const Typerklaerung& typ) {
    TypeDeclaration aus{.Name = typ.Name, .Identifier = typ.Bezeichner, .Span = typ.Ganz};
    // A negative offset means that the brace is missing, and the optional stays empty.
    if (typ.Auf >= 0)
        aus.OpenBrace = typ.Auf;
    if (typ.Zu >= 0)
        aus.CloseBrace = typ.Zu;
    for (const Gliederklaerung* g : typ.Glieder)
        aus.Members.push_back({g->Art, g->Name, g->Bezeichner, g->Ganz});
    return aus;
}

std::vector<TypeDeclaration> SyntaxTree::Types() const {
    std::vector<TypeDeclaration> typen;
    typen.reserve(datei_->Typen.size());
    for (const Typerklaerung* typ : datei_->Typen)
        typen.push_back(Syntax(*typ));
    return typen;
}

std::vector<Diagnostic> SyntaxTree::GetDiagnostics() const {
    std::vector<Direktiven::Fehler> alle = datei_->Fehler;
    const auto& weitere = datei_->Direktiven.AlleFehler();
    alle.insert(alle.end(), weitere.begin(), weitere.end());
    // Stable, so at the same place the errors of the file stay ahead of those of its directives.
    std::ranges::stable_sort(alle, {}, [](const auto& f) { return f.Ort.Start; });
    std::vector<Diagnostic> aus;
    for (Direktiven::Fehler& f : alle)
        aus.push_back({f.Schwere, f.Id, std::move(f.Text), GetMappedLineSpan(f.Ort)});
    return aus;
}

LinePositionSpan SyntaxTree::GetLineSpan(TextSpan span) const {
    const std::vector<int32_t>& zeilen = datei_->Zeilen();
    auto zeile = [&](int32_t ort) {
        return static_cast<int32_t>(std::ranges::upper_bound(zeilen, ort) - zeilen.begin()) - 1;
    };
    int32_t von = zeile(span.Start), bis = zeile(span.End);
    return {von, span.Start - zeilen[von], bis, span.End - zeilen[bis]};
}

FileLinePositionSpan SyntaxTree::GetMappedLineSpan(TextSpan span) const {
    LinePositionSpan hier = GetLineSpan(span);
    const auto& angaben = datei_->Direktiven.Zeilenangaben();
    auto naechste = std::ranges::upper_bound(angaben, span.Start, {}, &Direktiven::Zeilenangabe::Ort);
    // The last directive at or before the start decides. If there is none, or its Zeile is
    // negative, the tree's own path and lines hold.
    if (naechste == angaben.begin() || std::prev(naechste)->Zeile < 0)
        return {path_, hier};
    const Direktiven::Zeilenangabe& angabe = *std::prev(naechste);
    int32_t erste = GetLineSpan({angabe.Ort, angabe.Ort}).StartLine + 1;
    std::u16string pfad(angabe.Pfad.empty() ? std::u16string_view(path_) : angabe.Pfad);
    if (angabe.Spalte < 0) {
        int32_t versatz = angabe.Zeile - erste;
        return {std::move(pfad),
                {hier.StartLine + versatz, hier.StartColumn, hier.EndLine + versatz, hier.EndColumn}};
    }
    // With a span, the whole statement stands for the text between the two places.
    return {std::move(pfad), {angabe.Zeile, angabe.Spalte, angabe.Endzeile, angabe.Endspalte}};
}

} // namespace Tervan::CSharp
