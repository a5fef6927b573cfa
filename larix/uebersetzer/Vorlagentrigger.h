#pragma once

#include "larix/uebersetzer/Stilbau.h"

namespace Tervan::UI::Larix {

/// Makes C# of the triggers of a control template: a binding for each property of a part that they set.
class Vorlagentrigger {
public:
    Vorlagentrigger(Uebersetzer& seite, Stilbau& stile) : seite_(seite), stile_(stile) {}

    static void LiesZiele(const LxKnoten& trigger, Vorlagenrahmen& vorlage);
    Grundwert* SucheGrundwert(std::u16string_view teil, const Steckbrief& typ, const Ziel& ziel,
                              const Rahmen& rahmen);
    bool MerkeGrundwert(std::u16string_view teil, const LxAttribut& attribut, const Wert& objekt,
                        Rahmen& rahmen);
    /// When the parts are there.
    void Baue(const LxKnoten& trigger, Rahmen& rahmen);

private:
    using Ausdruck = std::optional<std::u16string>;
    using Felder = std::vector<std::u16string>; // expressions of registered properties, each once
    struct Bindung;

    Ausdruck GrundAusdruck(const Grundwert& grund, const Ziel& ziel, Felder& felder);
    void SammleZweige(const LxKnoten& trigger, Rahmen& rahmen, std::vector<Bindung>& bindungen);
    void SammleZweig(const LxKnoten& setter, const std::u16string& bedingung, const Felder& felder,
                     Rahmen& rahmen, std::vector<Bindung>& bindungen);
    void SchreibeBindung(Bindung& bindung, const LxKnoten& trigger, const Rahmen& rahmen);
    Ausdruck Bedingung(const LxKnoten& knoten, const Rahmen& rahmen, Felder& felder);
    Ausdruck Bedingungen(const LxKnoten& trigger, const Rahmen& rahmen, Felder& felder);

    Uebersetzer& seite_;
    Stilbau& stile_;
};

} // namespace Tervan::UI::Larix
