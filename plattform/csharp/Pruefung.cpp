/*
 * Collects diagnostics for the sources of a compilation: those of the syntax, and an error for
 * type names in declarations that cannot be resolved. For one tree, Pruefung visits its types and
 * their members, sets ort_ to the place from which names are looked up, and descends through the
 * type expressions. The current tree and the errors found are kept as state, so it works on one
 * tree at a time.
 */
#include "plattform/csharp/Quellgruppe.h"

#include <algorithm>

/// What can be said of sources without compiling them.
namespace Tervan::CSharp {

namespace {

class Pruefung {
public:
    Pruefung(Quellgruppe& gruppe, bool lueckenhaft) : gruppe_(gruppe), lueckenhaft_(lueckenhaft) {}

    std::vector<Diagnostic> Pruefe(const SyntaxTree& baum) {
        fehler_ = baum.GetDiagnostics();
        baum_ = &baum;
        gepruefte_.clear();
        // With lueckenhaft_ just the errors of the syntax are reported, no unresolved names.
        if (lueckenhaft_)
            return std::move(fehler_);
        for (const Typerklaerung* typ : baum.Datei().Typen) {
            // Bases are left out of the lookup while the base list itself is checked; after that
            // they count.
            ort_ = {.Baum = &baum, .Raum = typ->Raum, .In = gruppe_.TypVon(*typ), .OhneBasen = true};
            if (!ort_.In)
                continue;
            Alle(typ->Basen);
            ort_.OhneBasen = false;
            Typ(typ->Rueckgabe);
            Grenzen(typ->Bedingungen);
            Parameter(typ->Parameter);
            // Glieder covers all parts, so a second part in this tree must not report them again;
            // members from other trees are passed over in Glied.
            if (!gepruefte_.insert(ort_.In).second)
                continue; // the members of all its parts
            for (const Daten* d : Welt::Glieder(*ort_.In))
                if (d->Art != SymbolKind::NamedType)
                    Glied(static_cast<const CSharp::Glied&>(*d));
        }
        return std::move(fehler_);
    }

private:
    void Glied(const CSharp::Glied& g) {
        if (g.Baum != baum_ || !g.Syntax)
            return;
        // Set first so that a method's own T is found, and cleared again before the next type is
        // checked.
        ort_.Methodenparameter = g.Typparameter;
        Typ(g.Syntax->Typ);
        Typ(g.Syntax->Schnittstelle);
        Parameter(g.Syntax->Parameter);
        Grenzen(g.Syntax->Bedingungen);
        ort_.Methodenparameter = {};
    }
    void Parameter(std::span<const Parametererklaerung> parameter) {
        for (const Parametererklaerung& p : parameter)
            Typ(p.Typ);
    }
    void Grenzen(std::span<const Grenzerklaerung> grenzen) {
        for (const Grenzerklaerung& g : grenzen)
            Alle(g.Typen);
    }
    void Alle(std::span<const Typausdruck* const> typen) {
        for (const Typausdruck* typ : typen)
            Typ(typ);
    }

    /// The innermost names that mean nothing.
    void Typ(const Typausdruck* a) {
        if (!a)
            return;
        Alle(a->Argumente);
        if (a->Art != Typausdruck::Form::Name)
            return Typ(a->Links);
        if (gruppe_.Deute(*a, ort_) || gruppe_.Binde(a, ort_)->Form != TypeKind::Error)
            return;
        // If the left side is unknown too, the error belongs there: in Foo.Bar.Baz with no Foo,
        // just Foo is reported. The alias global is not asked for by itself.
        if (a->Links && !(a->Links->Alias && a->Links->Name == u"global") && !gruppe_.Deute(*a->Links, ort_))
            return Typ(a->Links);
        auto ende = a->Ort + static_cast<int32_t>(a->Name.size());
        fehler_.push_back({DiagnosticSeverity::Error, u"CS0246",
                           u"Den Typ oder Namensraum „" + std::u16string(a->Name) + u"“ gibt es hier nicht.",
                           baum_->GetMappedLineSpan({a->Ort, ende})});
    }

    Quellgruppe& gruppe_;
    const bool lueckenhaft_;
    const SyntaxTree* baum_ = nullptr;
    Bindungsort ort_;
    std::unordered_set<const CSharp::Typ*> gepruefte_;
    std::vector<Diagnostic> fehler_;
};

} // namespace

std::vector<Diagnostic> Compilation::GetDiagnostics() const {
    std::vector<Diagnostic> alle;
    Pruefung pruefung(Quellgruppe::Von(*this), options_.Lueckenhaft);
    for (const Ref<SyntaxTree>& baum : SyntaxTrees()) {
        Aufwand::Beginne(); // each source may cost as much
        std::vector<Diagnostic> neue = pruefung.Pruefe(*baum);
        std::ranges::move(neue, std::back_inserter(alle));
    }
    return alle;
}

} // namespace Tervan::CSharp
