/*
 * Writes a type the way source at a given position could name it, leaving out qualifiers that name
 * lookup there makes needless. ToMinimalDisplayString turns the position into a binding place and
 * a nullable setting and hands both to a Typschreiber, whose hooks ask the Quellgruppe what a name
 * means there. Where no shorter form leads to the right namespace, the full name follows global::.
 */
#include "plattform/csharp/Anzeige.h"
#include "plattform/csharp/Quellgruppe.h"

/// Types as short as a place in the sources allows.
namespace Tervan::CSharp {

namespace {

class Kurzschreiber final : public Typschreiber {
public:
    Kurzschreiber(std::u16string& aus, Quellgruppe& gruppe, const Bindungsort& ort, bool mitFragen)
        : Typschreiber(aus), gruppe_(gruppe), ort_(ort), mitFragen_(mitFragen) {}

protected:
    void Name(std::u16string_view name) override { aus_ += SyntaxFacts::Maskiere(name); }
    bool ZeigtFragen() const override { return mitFragen_; }

    void Vorsatz(const Typ& typ) override {
        const Typ* hier = gruppe_.SucheNamen(typ.Name, typ.Argumente.size(), ort_).Typ;
        // Definitions alone would equate Outer<int>.Inner with Outer<string>.Inner, so the outer
        // types have to agree too.
        if (hier && hier->Definition == typ.Definition && Gleich(hier->Aussen, typ.Aussen))
            return;
        if (typ.Aussen) {
            Schreibe(*typ.Aussen);
            aus_ += u'.';
        } else {
            Raum(typ.Raum->Voll);
        }
    }

private:
    /// As few parts of the namespace as still mean it.
    void Raum(std::u16string_view voll) {
        Raumpaar gesucht = gruppe_.Welt().Raum(voll);
        // For A.B.C this tries C, then B.C, then A.B.C; an empty namespace skips the loop and gets
        // a bare global::.
        for (size_t ab = voll.size(); !voll.empty();) {
            size_t punkt = voll.substr(0, ab).rfind(u'.');
            ab = punkt == voll.npos ? 0 : punkt + 1;
            std::u16string_view teil = voll.substr(ab), erstes = teil.substr(0, teil.find(u'.'));
            Raumpaar raum = gruppe_.SucheNamen(erstes, 0, ort_).Raum;
            // Lookup from the place in the source applies to the first part; the others must be
            // children of what it found.
            for (size_t i = erstes.size(); raum && i < teil.size();) {
                size_t ende = std::min(teil.find(u'.', i + 1), teil.size());
                raum = gruppe_.Welt().Kind(raum, teil.substr(i + 1, ende - i - 1));
                i = ende;
            }
            if (raum && raum == gesucht) {
                Teile(teil);
                return;
            }
            if (ab == 0)
                break;
            ab--;
        }
        aus_ += u"global::";
        Teile(voll);
    }

    void Teile(std::u16string_view raum) {
        while (!raum.empty()) {
            std::u16string_view name = raum.substr(0, raum.find(u'.'));
            // The last part has no dot behind it, so its size plus one would go past the end.
            raum.remove_prefix(std::min(name.size() + 1, raum.size()));
            Name(name);
            aus_ += u'.';
        }
    }

    Quellgruppe& gruppe_;
    const Bindungsort& ort_;
    bool mitFragen_;
};

} // namespace

std::u16string ISymbol::ToMinimalDisplayString(const Compilation& compilation, const SyntaxTree& tree,
                                               int32_t position) const {
    if (!ITypeSymbol::Ist(Kind()))
        return ToDisplayString();
    auto& gruppe = Quellgruppe::Von(compilation);
    Bindungsort ort = gruppe.OrtBei(tree, position);
    // A nullable directive in force at the position outweighs the compilation's option.
    bool mitFragen = tree.Datei().Direktiven.Nullbar(position).value_or(compilation.Options().Nullable);
    std::u16string aus;
    Kurzschreiber(aus, gruppe, ort, mitFragen).Schreibe(*static_cast<const Typ*>(Daten()));
    return aus;
}

} // namespace Tervan::CSharp
