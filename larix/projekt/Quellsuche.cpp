/*
 * Finds where a symbol is declared, as paths and positions. Fuer takes the places in the project's
 * own trees if there are any; otherwise it looks up the library's reference, lets the debug file
 * beside the assembly name the sources, and parses each of those to find the declaration by its
 * name. Assemblies and their debug files are kept in one cache for all calls, guarded by a lock. A
 * file that can't be opened leads to fewer places, not to an error.
 */
#include "larix/projekt/Quellsuche.h"

#include "basis/dateien/Datei.h"
#include "basis/dateien/Textdatei.h"
#include "basis/text/Text.h"
#include "plattform/csharp/Metadaten.h"

#include <list>
#include <mutex>

namespace Tervan::UI::Larix {

using namespace CSharp;

namespace {

constexpr int64_t MaxDatei = 268'435'456, MaxAlle = 536'870'912, MaxQuelle = 4'194'304;
constexpr size_t MaxDokumente = 16;

/// Of the list of a type's documents.
constexpr Guid TypDokumente = {0xBC, 0x74, 0x2E, 0x93, 0xA9, 0xDB, 0x78, 0x44,
                               0x8D, 0x46, 0x0F, 0x32, 0xA7, 0xBA, 0xB3, 0xD3};

/// An assembly and what its debug file tells.
struct Gespann {
    std::u16string Pfad;
    int64_t Schreibzeit = 0; // of the later one
    int64_t Laenge = 0;      // of both
    Metadaten Assembly, Debug;
};

/// Whoever came first goes first when there are too many.
class Gespanne {
public:
    // The debug file is sought beside the assembly: `Probe.dll` leads to `Probe.pdb`. Null when
    // either can't be opened or is too large, or when the two don't belong together.
    std::shared_ptr<const Gespann> Hole(const std::u16string& pfad) {
        try {
            Lesedatei assembly(pfad),
                debug(pfad.substr(0, pfad.size() - Pfad::Endung(pfad).size()) + u".pdb");
            if (assembly.Laenge() > MaxDatei || debug.Laenge() > MaxDatei)
                return nullptr;
            // The later time, so that rewriting either file makes the kept pair stale.
            const int64_t zeit = std::max(assembly.Schreibzeit(), debug.Schreibzeit());
            if (auto bekannt = Finde(pfad, zeit))
                return bekannt;
            auto a = Metadaten::Lies(assembly.Lies(assembly.Laenge())),
                 d = Metadaten::Lies(debug.Lies(debug.Laenge()));
            // Row numbers from the assembly are used in the debug file later on, which holds only
            // if both carry the same Kennung.
            if (!a || !d || !d->IstDebugdatei() || !a->Kennung() || a->Kennung() != d->Kennung())
                return nullptr;
            auto neu = std::make_shared<Gespann>(
                Gespann{pfad, zeit, assembly.Laenge() + debug.Laenge(), *std::move(a), *std::move(d)});
            Nimm(neu);
            return neu;
        } catch (const Ausnahme&) {
            return nullptr;
        }
    }

private:
    std::shared_ptr<const Gespann> Finde(const std::u16string& pfad, int64_t zeit) {
        std::lock_guard sperre(sperre_);
        for (const auto& g : alle_)
            if (g->Pfad == pfad && g->Schreibzeit == zeit)
                return g;
        return nullptr;
    }
    void Nimm(std::shared_ptr<const Gespann> neu) {
        std::lock_guard sperre(sperre_);
        alle_.remove_if([&](const auto& g) { return g->Pfad == neu->Pfad; });
        alle_.push_back(std::move(neu));
        int64_t laenge = 0;
        for (const auto& g : alle_)
            laenge += g->Laenge;
        // Drops the oldest until the rest fits: 300, 200 and 100 MiB make 600, so the 300 go. The
        // newest stays in any case, as two files of at most 256 MiB don't exceed the 512 of
        // MaxAlle. Whoever still holds a dropped one keeps it alive.
        for (; laenge > MaxAlle; alle_.pop_front())
            laenge -= alle_.front()->Laenge;
    }

    std::mutex sperre_;
    std::list<std::shared_ptr<const Gespann>> alle_;
};

/// The row of a type, found from its outermost one inwards.
uint32_t Typzeile(const Metadaten& assembly, const INamedTypeSymbol& typ) {
    const INamedTypeSymbol aussen = typ.ContainingType();
    const uint32_t in = aussen ? Typzeile(assembly, aussen) : 0;
    // Without this, a nested type whose outer one isn't found would be sought with 0, among the
    // outermost types.
    if (aussen && !in)
        return 0;
    // The metadata name carries the number of type parameters, as in A`1 for A<T>. The row of a
    // nested type has no namespace, hence the empty `raum`.
    const std::string name = NachUtf8(typ.MetadataName());
    const std::string raum = aussen || typ.ContainingNamespace().IsGlobalNamespace()
                                 ? ""
                                 : NachUtf8(typ.ContainingNamespace().ToDisplayString());
    std::vector<uint32_t> umgebend(assembly.Zeilen(Tabelle::TypeDef) + 1);
    for (uint32_t i = 1; i <= assembly.Zeilen(Tabelle::NestedClass); i++)
        if (const uint32_t innen = assembly.Zahl(Tabelle::NestedClass, i, 0); innen < umgebend.size())
            umgebend[innen] = assembly.Zahl(Tabelle::NestedClass, i, 1);
    for (uint32_t i = 1; i < umgebend.size(); i++)
        if (umgebend[i] == in && assembly.Utf8(Tabelle::TypeDef, i, 1) == name &&
            assembly.Utf8(Tabelle::TypeDef, i, 2) == raum)
            return i;
    return 0;
}

/// Debug files write a path as its parts and what stands between them.
std::u16string Dokumentpfad(const Metadaten& debug, uint32_t dokument) {
    Byteleser name(debug.Blob(Tabelle::Document, dokument, 0));
    // The first byte is the separator, 0 for none; the offsets of the parts follow. '/' with the
    // parts "", "src" and "A.cs" gives /src/A.cs, the empty first part making the leading slash.
    const char trenner = static_cast<char>(name.U8());
    std::string pfad;
    for (bool erster = true; !name.IstEnde(); erster = false) {
        if (!erster && trenner)
            pfad += trenner;
        const auto teil = debug.Blob(name.Gepackt());
        pfad.append(teil.begin(), teil.end());
    }
    return VonUtf8(pfad);
}

// The paths come out of a debug file, so they are checked before anything is opened. The explicit
// length 3 brings the NUL into the set; a plain literal would end before it.
bool IstErlaubt(std::u16string_view pfad) {
    return pfad.size() >= 4 && pfad.size() <= 32'000 && Pfad::IstVoll(pfad) &&
           Endet(pfad, u".cs", GrossKlein::Egal) &&
           pfad.find_first_of(std::u16string_view(u"*?\0", 3)) == pfad.npos;
}

// Takes the type's own list of documents first, since a part without method bodies is named by no
// method, then the documents of its methods. Each path comes once, and there are at most
// MaxDokumente.
std::vector<std::u16string> Dokumente(const Gespann& gespann, const INamedTypeSymbol& typ) {
    const Metadaten& debug = gespann.Debug;
    std::vector<std::u16string> pfade;
    auto nimm = [&](uint32_t dokument) {
        if (pfade.size() >= MaxDokumente || !dokument || dokument > debug.Zeilen(Tabelle::Document))
            return;
        std::u16string pfad = Dokumentpfad(debug, dokument);
        if (IstErlaubt(pfad) && std::find(pfade.begin(), pfade.end(), pfad) == pfade.end())
            pfade.push_back(std::move(pfad));
    };
    const uint32_t zeile = Typzeile(gespann.Assembly, typ);
    if (!zeile)
        return pfade;
    const auto angaben = debug.Suche(Tabelle::CustomDebugInformation, 0, {Tabelle::TypeDef, zeile});
    for (uint32_t i = angaben.Von; i < angaben.Bis; i++)
        if (debug.LiesGuid(Tabelle::CustomDebugInformation, i, 1) == TypDokumente)
            for (Byteleser liste(debug.Blob(Tabelle::CustomDebugInformation, i, 2)); !liste.IstEnde();)
                nimm(liste.Gepackt());
    // The row of a method in the assembly is also its row in MethodDebugInformation, so `i` serves
    // for both.
    const auto methoden = gespann.Assembly.Liste(Tabelle::TypeDef, zeile, 5, Tabelle::MethodDef);
    for (uint32_t i = methoden.Von; i < methoden.Bis && pfade.size() < MaxDokumente; i++) {
        uint32_t dokument = debug.Zahl(Tabelle::MethodDebugInformation, i, 0);
        if (const auto punkte = debug.Blob(Tabelle::MethodDebugInformation, i, 1);
            !dokument && !punkte.empty()) {
            Byteleser leser(punkte); // of a method in several documents: behind its local variables
            leser.Gepackt();
            dokument = leser.Gepackt();
        }
        nimm(dokument);
    }
    return pfade;
}

/// Where a source declares the symbol.
std::optional<Quellstelle> Erklaerung(const std::u16string& pfad, const ISymbol& symbol,
                                      const INamedTypeSymbol& typ) {
    std::u16string text;
    try {
        text = TextVon(LiesDatei(pfad, MaxQuelle));
    } catch (const Ausnahme&) {
        return std::nullopt;
    }
    const auto baum = SyntaxTree::ParseText(std::move(text), {}, pfad);
    auto stelle = [&](TextSpan name) {
        const LinePositionSpan s = baum->GetLineSpan(name);
        return Quellstelle{pfad, s.StartLine, s.StartColumn, s.EndLine, s.EndColumn};
    };
    using Art = MemberDeclaration::Art;
    // Only simple names are compared: A<T> is found as A, and of overloads the first in the text
    // is taken. A type without the member doesn't end the search, as another part of a partial
    // class may have it.
    for (const TypeDeclaration& t : baum->Types()) {
        if (t.Name != typ.Name())
            continue;
        if (symbol.Kind() == SymbolKind::NamedType)
            return stelle(t.Identifier);
        for (const MemberDeclaration& m : t.Members)
            if (m.Name == symbol.Name() &&
                (m.Kind == Art::Property || m.Kind == Art::Method || m.Kind == Art::Event ||
                 m.Kind == Art::Field || m.Kind == Art::EnumMember))
                return stelle(m.Identifier);
    }
    return std::nullopt;
}

// Compares the file name without its ending, ignoring case: `Probe.dll` is the reference for
// Probe. The pointer leads into `stand` and lives no longer than its list.
const Referenz* FindeReferenz(const Projektstand& stand, std::u16string_view assembly) {
    for (const Referenz& r : stand.Info.Referenzen) {
        const std::u16string_view name = Pfad::Name(r.Pfad);
        if (Gleich(name.substr(0, name.size() - Pfad::Endung(name).size()), assembly, GrossKlein::Egal))
            return &r;
    }
    return nullptr;
}

} // namespace

std::vector<Quellstelle> Quellsuche::Fuer(const ISymbol& symbol, const Projektstand* stand) {
    static Gespanne gespanne;
    std::vector<Quellstelle> stellen;
    for (const Location& ort : symbol.Locations())
        if (const std::u16string& pfad = ort.SourceTree->FilePath(); !pfad.empty()) {
            const LinePositionSpan s = ort.SourceTree->GetLineSpan(ort.SourceSpan);
            stellen.push_back({pfad, s.StartLine, s.StartColumn, s.EndLine, s.EndColumn});
        }
    const INamedTypeSymbol selbst = symbol.As<INamedTypeSymbol>();
    const INamedTypeSymbol typ = selbst ? selbst : symbol.ContainingType();
    // Places in the project end the search. A symbol without a type, such as a namespace, can't be
    // looked up in a debug file.
    if (!stellen.empty() || !stand || !typ || !symbol.ContainingAssembly())
        return stellen;
    const Referenz* referenz = FindeReferenz(*stand, symbol.ContainingAssembly().Name());
    if (!referenz)
        return stellen;

    const std::u16string& datei =
        referenz->Implementierung.empty() ? referenz->Pfad : referenz->Implementierung;
    std::vector<std::u16string> dokumente;
    if (Endet(datei, u".cs", GrossKlein::Egal))
        dokumente = {datei}; // a library that is a text itself
    else if (const auto gespann = gespanne.Hole(datei))
        dokumente = Dokumente(*gespann, typ);
    for (const std::u16string& dokument : dokumente)
        if (auto stelle = Erklaerung(dokument, symbol, typ))
            stellen.push_back(*std::move(stelle));
    return stellen;
}

} // namespace Tervan::UI::Larix
