/*
 * Declares the part of the translator that writes styles, setters and triggers. BaueStil is the
 * way in for a whole style; the other public methods are the checks and value readers that
 * templates use as well. Everything works on the one Uebersetzer held by reference, which carries
 * the frames' variables, the messages and the written lines, so Stilbau has no state of its own.
 * Failures are reported there and come back as null, false or an empty optional.
 */
#pragma once

#include "larix/uebersetzer/Rahmen.h"

namespace Tervan::UI::Larix {

// A forward declaration is enough, as just a reference is held; the sources include the full
// class.
class Uebersetzer;

/// Makes C# of the styles in a page, with their setters and triggers.
class Stilbau {
public:
    // The page has to outlive this object.
    explicit Stilbau(Uebersetzer& seite) : seite_(seite) {}

    // Gives the variable of the style with its target type and depth, or nothing when TargetType
    // or BasedOn fails.
    std::optional<Wert> BaueStil(const LxKnoten& knoten, Rahmen& eltern);

    // What templates and their triggers say in the same way ------------------------------------------------
    const Steckbrief* Zieltyp(const LxKnoten& knoten, const Rahmen& rahmen, std::u16string_view basis);
    const Ziel* StilEigenschaft(const LxAttribut& attribut, const Steckbrief& zieltyp, const Rahmen& rahmen);
    // For names that aren't a whole attribute value. The name is taken as it stands, whereas the
    // overload above trims it first.
    const Ziel* StilEigenschaft(std::u16string_view name, Ort ort, const Steckbrief& zieltyp,
                                const Rahmen& rahmen);
    struct Setterwert {
        std::u16string Ausdruck;
        // Set when Ausdruck is the key of a dynamic resource instead of the value itself.
        bool IstSchluessel = false; // of a resource
    };
    // Takes a changeable frame, because an element in Setter.Value is built within it.
    std::optional<Setterwert> StilWert(const LxKnoten& setter, const Ziel& ziel, Rahmen& rahmen);
    // With data triggers ziel is null: the value is then read by the type at the end of the path.
    std::optional<std::u16string> TriggerWert(const LxAttribut& attribut, const Steckbrief& typ,
                                              const Ziel* ziel, const Rahmen& rahmen, std::u16string_view id);
    // anzahl is the number of conditions before `weitere` is added.
    bool PruefeAnzahl(const LxKnoten& weitere, std::u16string_view art, size_t anzahl);
    bool KeinText(const LxKnoten& knoten, std::u16string_view wo, std::u16string_view id);
    void KeineAttribute(const LxKnoten& knoten, std::u16string_view id);
    void NurAttribute(std::u16string_view id, const LxKnoten& knoten,
                      std::initializer_list<std::u16string_view> erlaubt);

private:
    // basis may already be overwritten when this returns false, so it must not be used then.
    bool LiesBasis(const LxAttribut& attribut, const Steckbrief& zieltyp, const Rahmen& rahmen, Wert& basis);
    void BaueStilteil(const LxKnoten& kind, std::u16string_view stil, const Steckbrief& zieltyp,
                      Rahmen& rahmen);
    void BaueSetter(const LxKnoten& knoten, std::u16string_view besitzer, const Steckbrief& zieltyp,
                    Rahmen& rahmen);
    std::optional<Setterwert> StilSchluessel(const Erweiterung& erweiterung, const LxAttribut& attribut,
                                             const Ziel& ziel, const Rahmen& rahmen);
    const LxKnoten* Wertelement(const LxKnoten& setter);
    bool IstElementwert(const LxKnoten& setter, const Rahmen& rahmen);

    // Stilbau_ausloeser.cpp: triggers ----------------------------------------------------------------------
    struct Bedingung {
        // Both hold the same call and differ in its first word: Wenn… opens the chain, Und… goes
        // on with it.
        std::u16string Erste, Weitere; // as first and as later link of the chain
    };
    void BaueTrigger(const LxKnoten& knoten, std::u16string_view besitzer, const Steckbrief& zieltyp,
                     Rahmen& rahmen);
    void BaueAusloeser(const LxKnoten& knoten, std::u16string_view besitzer, const Steckbrief& zieltyp,
                       Rahmen& rahmen);
    // Appends pointers into the tree, which has to live until the setters are written.
    void SammleSetter(const LxKnoten& setters, std::u16string_view id, std::vector<const LxKnoten*>& setter);
    // Needs at least one condition, since the chain starts with the first.
    void SchreibeTrigger(const LxKnoten& knoten, std::span<const Bedingung> bedingungen,
                         std::span<const LxKnoten* const> setter, std::u16string_view besitzer,
                         const Steckbrief& zieltyp, Rahmen& rahmen);
    // Appends to bedingungen. After false the trigger must not be written from what has been
    // gathered so far.
    bool LiesBedingungen(const LxKnoten& liste, std::u16string_view art, const Steckbrief& zieltyp,
                         const Rahmen& rahmen, std::vector<Bedingung>& bedingungen);
    std::optional<Bedingung> EigenschaftsBedingung(const LxKnoten& knoten, const Steckbrief& zieltyp,
                                                   const Rahmen& rahmen, std::u16string_view id);
    std::optional<Bedingung> DatenBedingung(const LxKnoten& knoten, const Rahmen& rahmen);

    Uebersetzer& seite_;
};

} // namespace Tervan::UI::Larix
