#pragma once

#include "basis/aufgaben/CancellationToken.h"
#include "larix/uebersetzer/Rahmen.h"

namespace Tervan::UI::Larix {

/// Finds resources by their keys: those of the elements around a place, and of the dictionary files that they
/// include.
class Ressourcensuche {
public:
    /// The dictionaries have to live as long as this.
    Ressourcensuche(const EquatableArray<Woerterbuch>& tabellen, Typkunde& kunde,
                    const CancellationToken& abbruch);

    Ressource* Suche(std::u16string_view schluessel, const Rahmen& rahmen);
    /// The dictionary that has the key which was searched last, but no type for it.
    const Woerterbuch* Ungeloest() const { return ungeloest_; }
    /// What the language features offer there.
    Schluesselsicht Sichtbare(const Rahmen& rahmen) const;

    const Woerterbuch* Tabelle(const std::u16string& pfad) const;
    const Woerterbuch* InAndererSchreibung(std::u16string_view pfad) const;
    /// The dictionary and all that it includes, in the order in which keys are searched.
    std::vector<const Woerterbuch*> Folge(const Woerterbuch& tabelle) const;

private:
    Ressource* AusTabelle(std::u16string_view schluessel, Ressourcen::Eingebunden& eingebunden);
    std::pair<const Steckbrief*, const Steckbrief*> Eintragstypen(const WoerterbuchEintrag& eintrag) const;
    std::optional<Ressource> LiesEintrag(const Woerterbuch& tabelle, const WoerterbuchEintrag& eintrag);
    int64_t StilTiefe(const Woerterbuch& tabelle, const WoerterbuchEintrag& eintrag,
                      int64_t hoechstens) const;

    Typkunde& kunde_;
    const CancellationToken abbruch_;
    std::unordered_map<std::u16string, const Woerterbuch*> tabellen_; // by path
    const Woerterbuch* ungeloest_ = nullptr;
};

} // namespace Tervan::UI::Larix
