/*
 * Collects the places in one syntax tree where a name is used and returns them ordered by start,
 * without repeats. Suche goes through the types and their members, skips those that Enthaelt
 * rejects, and has each stretch of code read again from its stored position by the inherited
 * reader. All steps share the reader's state: the current token, the scope in ort_ and the stack
 * of names in lokale_. So the scope must be set before a type or expression is read, and lokale_
 * is cut back after it.
 */
#include "plattform/csharp/Codeleser.h"

#include <algorithm>

namespace Tervan::CSharp {

namespace {

/// Finds a name in one source: in its declarations and in the code of their members.
class Verweissuche : Codeleser {
public:
    Verweissuche(Quellgruppe& gruppe, const SyntaxTree& baum, std::u16string_view name,
                 std::u16string_view anderer)
        : Codeleser(gruppe, baum, name, anderer), baum_(baum) {}

    std::vector<Compilation::Verweis> Suche();

private:
    void Attribute(std::span<const Attributausdruck> attribute);
    void Parameter(std::span<const Parametererklaerung> parameter);
    void Glied(const Gliederklaerung& g);
    void Zugriffe(const Gliederklaerung& g);

    const SyntaxTree& baum_;
};

std::vector<Compilation::Verweis> Verweissuche::Suche() {
    for (const Typerklaerung* typ : baum_.Datei().Typen) {
        if (!Enthaelt(typ->Ganz))
            continue;
        ort_ = {.Baum = &baum_, .Raum = typ->Raum, .In = gruppe_.TypVon(*typ)};
        lokale_.clear();
        for (const Typausdruck* basis : typ->Basen)
            Typnamen(basis);
        Attribute(typ->Attribute);
        Parameter(typ->Parameter);
        // Parameters of the type itself lie below this mark and stay visible in its members; what
        // a member adds lies above and goes when it is done.
        size_t davor = lokale_.size();
        for (const Gliederklaerung* g : typ->Glieder)
            if (!g->Innen && Enthaelt(g->Ganz)) {
                Glied(*g);
                lokale_.resize(davor);
                ort_.Methodenparameter = {};
            }
    }
    auto stelle = [](const Compilation::Verweis& v) { return v.Span.Start; };
    // std::unique drops only neighbours, so the sort must come first. Being stable, it leaves the
    // earliest find in front of its repeats.
    std::ranges::stable_sort(gefunden_, {}, stelle);
    gefunden_.erase(std::unique(gefunden_.begin(), gefunden_.end(),
                                [](const auto& a, const auto& b) { return a.Span == b.Span; }),
                    gefunden_.end());
    // A member is not moved by a plain return; this avoids the copy and leaves the searcher spent.
    return std::move(gefunden_);
}

void Verweissuche::Attribute(std::span<const Attributausdruck> attribute) {
    for (const Attributausdruck& a : attribute) {
        Typnamen(a.Typ);
        if (a.Argumente < 0)
            continue;
        Beginne(a.Argumente);
        // The first Weiter skips the token at which the list begins, the later ones skip the comma
        // that kept the loop going.
        do {
            Weiter();
            if (t_.Art == Tokenart::Name && IstZuweisung(Danach(t_))) { // belongs to the attribute
                // In "[A(1, Name = 2)]" this passes over "Name" and "=", so that Argument sees
                // just the 2.
                Weiter();
                Weiter();
            }
            Argument();
        } while (t_ == u',');
    }
}

void Verweissuche::Parameter(std::span<const Parametererklaerung> parameter) {
    for (const Parametererklaerung& p : parameter) {
        Typnamen(p.Typ);
        Attribute(p.Attribute);
        lokale_.push_back({p.Name, gruppe_.Binde(p.Typ, ort_)});
        if (p.Vorgabe >= 0) {
            Beginne(p.Vorgabe);
            Wert();
        }
    }
}

void Verweissuche::Glied(const Gliederklaerung& g) {
    // Must precede everything that binds types, or a T of the method itself would not be known.
    // Comparing the syntax node tells overloads of one name apart.
    if (ort_.In && !g.Typparameter.empty())
        for (const Daten* d : Welt::Glieder(*ort_.In))
            if (d->Art == SymbolKind::Method && static_cast<const CSharp::Glied*>(d)->Syntax == &g)
                ort_.Methodenparameter = static_cast<const CSharp::Glied*>(d)->Typparameter;
    ende_ = g.Ganz.End;
    Attribute(g.Attribute);
    Typnamen(g.Typ);
    Typnamen(g.Schnittstelle);
    Parameter(g.Parameter);
    for (const Grenzerklaerung& grenze : g.Bedingungen)
        std::ranges::for_each(grenze.Typen, [&](const Typausdruck* t) { Typnamen(t); });
    if (g.Fest) { // "fixed int a[Anzahl]"
        Beginne(g.Bezeichner.End);
        Klammerliste(u']');
    }
    if (g.Rumpf >= 0) {
        Beginne(g.Rumpf);
        if (Nimm(u':'))
            Wert();
        if (Nimm(Token::Pfeil))
            Wert();
        else if (t_ == u'{' && g.Art != MemberDeclaration::Art::Method &&
                 (g.Get.Da || g.Set.Da || g.Art == MemberDeclaration::Art::Event))
            Zugriffe(g);
        else if (t_ == u'{')
            Anweisung();
    }
    if (g.Wert >= 0) {
        Beginne(g.Wert);
        // A bare "{ 1, 2 }" is no expression of its own, so it is read as a list.
        if (t_ == u'{')
            Liste(nullptr);
        else
            Wert();
    }
}

/// "{ get { … } private set => … }"
void Verweissuche::Zugriffe(const Gliederklaerung& g) {
    Weiter();
    // True while the last name read was not "get". In "private set => x" both names leave it true,
    // so "value" is known when the arrow comes; a ";" makes it false again.
    bool setzt = false;
    while (!IstEnde() && t_.Start < ende_ && !(t_ == u'}')) {
        size_t davor = lokale_.size();
        if (setzt)
            lokale_.push_back({u"value", gruppe_.Binde(g.Typ, ort_)});
        if (t_ == u'{') {
            Anweisung();
        } else if (Nimm(Token::Pfeil)) {
            Wert();
        } else {
            setzt = t_.Art == Tokenart::Name && !IstName(t_, u"get");
            Weiter();
        }
        lokale_.resize(davor);
    }
}

} // namespace

std::vector<Compilation::Verweis> Compilation::Verweise(const SyntaxTree& tree, std::u16string_view name,
                                                        std::u16string_view anderer) const {
    // A text without the name cannot yield a find, which saves reading it. The empty name needs
    // its own test, since find would report it at 0.
    if (name.empty() || tree.Text().find(name) == std::u16string::npos)
        return {};
    Aufwand::Beginne(); // each source may cost as much
    return Verweissuche(Quellgruppe::Von(*this), tree, name, anderer).Suche();
}

} // namespace Tervan::CSharp
