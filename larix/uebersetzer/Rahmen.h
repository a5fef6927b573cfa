#pragma once

#include "basis/fehler/Meldung.h"
#include "larix/dokument/Abhaengigkeiten.h"
#include "larix/dokument/ErweiterungsLeser.h"
#include "larix/dokument/Fundbuch.h"
#include "larix/uebersetzer/Typkunde.h"

#include <functional>

/// What holds at a place of a document. All of it lives as long as the translation.
namespace Tervan::UI::Larix {

/// An expression of the generated source.
struct Wert {
    std::u16string Ausdruck;
    const Steckbrief* Typ = nullptr;      // null for "null"
    const Steckbrief* StilZiel = nullptr; // of a style or template, where it is known
    int64_t StilTiefe = 0;                // of a style: how many stand in its chain; -1 where nobody knows
    const Steckbrief* CsTyp = nullptr;    // what C# takes it for, where that is less: a Brush

    std::u16string MitTyp() const { return CsTyp ? Verbinde(u"(", Typ->Voll, u")", Ausdruck) : Ausdruck; }
};

/// Part of an attribute's value: all of it, or an argument of a markup extension.
struct Wertstelle {
    const LxAttribut* Attribut;
    size_t Anfang = 0;
    size_t Laenge = 0;

    Wertstelle(const LxAttribut& attribut) : Attribut(&attribut), Laenge(attribut.Wert.size()) {}
    Wertstelle(const LxAttribut& attribut, const ErwArgument& argument)
        : Attribut(&attribut), Anfang(argument.Anfang),
          Laenge(argument.Erweiterung ? argument.Erweiterung->Name.size() + 1 : argument.Text.size()) {}
};

/// In which names are unique: the file, or a template.
class Namensbereich final : public Objekt {
    TERVAN_KLASSE(Namensbereich, Objekt, u"Tervan.UI.Larix")
public:
    std::unordered_map<std::u16string_view, Wert> Namen;
    /// Waits until all names are known. Running them may add further ones.
    std::vector<std::function<void()>> Aufgeschoben;
};

struct Ressource {
    std::u16string Variable; // empty for those of other files
    const Steckbrief* Typ = nullptr;
    std::u16string Schluessel; // the expression of its key
    const Steckbrief* SchluesselTyp = nullptr;
    const Steckbrief* StilZiel = nullptr;
    int64_t StilTiefe = 0;
    const Namensbereich* Bereich = nullptr; // that declares it
    bool Benutzt = false;                   // an element that has its place in the tree
    // For those of other files:
    std::u16string Woerterbuch; // the variable through which one reaches it
    std::u16string Datei;
};

/// What the Resources of one element declare and include.
struct Ressourcen {
    std::unordered_map<std::u16string_view, Ressource> Eigene;
    std::vector<std::u16string_view> Reihe; // their keys as declared

    /// What was looked for in an included dictionary.
    struct Gesucht {
        std::optional<Larix::Ressource> Ressource;
        const Woerterbuch* UngeloestIn = nullptr; // has the key, but its type is unknown here
    };
    struct Eingebunden {
        std::u16string Variable;
        std::vector<const Woerterbuch*> Dateien; // the dictionary, then what it includes
        Texttafel<Gesucht> Gesuchte;
    };
    std::vector<Eingebunden> Woerterbuecher;

    size_t Anzahl() const { return Eigene.size() + Woerterbuecher.size(); }
    /// The same for the language features.
    std::shared_ptr<Schluesselliste> Sichtbare;
};

/// The value of a template's part for a property that triggers set as well.
struct Grundwert {
    std::u16string_view Eigenschaft; // as a setter names it
    Ort EigenschaftOrt;
    const LxAttribut* Attribut = nullptr; // of the part, where it has one
    struct Rahmen* Rahmen = nullptr;
};

/// A control template around an element.
struct Vorlagenrahmen {
    std::u16string Nummer; // "k7" is its context, "b7" the control
    const Steckbrief* Ziel = nullptr;
    std::unordered_map<std::u16string, std::vector<Grundwert>> TriggerZiele; // by "Part|Property"

    std::u16string Kontext() const { return u'k' + Nummer; }
};

/// An element's surroundings. What it doesn't change itself it has from its parent.
struct Rahmen {
    const Rahmen* Eltern = nullptr;
    const LxKnoten* Namensraeume = nullptr; // the element, where it declares some
    std::unique_ptr<Larix::Ressourcen> Ressourcen;

    const Ref<Namensbereich>* Namen = nullptr;
    const Steckbrief* Daten = nullptr; // of bindings
    bool DatenUngueltig = false;       // they are named, but there is no such type
    bool InDatenvorlage = false;
    Vorlagenrahmen* Vorlage = nullptr; // none in a data template inside it

    Rahmen() = default;
    explicit Rahmen(const Rahmen& eltern, const LxKnoten* namensraeume)
        : Eltern(&eltern), Namensraeume(namensraeume), Namen(eltern.Namen), Daten(eltern.Daten),
          DatenUngueltig(eltern.DatenUngueltig), InDatenvorlage(eltern.InDatenvorlage),
          Vorlage(eltern.Vorlage) {}

    /// What a prefix stands for.
    std::optional<std::u16string_view> Uri(std::u16string_view praefix) const;
};

} // namespace Tervan::UI::Larix
