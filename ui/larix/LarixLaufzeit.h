#pragma once

#include "basis/objekte/Klassenliste.h"
#include "ui/core/RoutedEvent.h"

/// What markup may name while the program runs. All of it comes from the classes
/// themselves; names compare exactly.
namespace Tervan::UI::Markup::Laufzeit {

/// A property that markup can set: a registered one of the class or of any class, or a plain member.
struct LarixEigenschaft {
    const TervanProperty<>* Feld = nullptr;
    const EinfachesGlied* Glied = nullptr; // if it is not registered

    std::u16string_view Name() const { return Feld ? Feld->Name() : Glied->Name; }
    /// Of a list: of its items.
    const Typ& Werttyp() const { return Feld ? Feld->Werttyp() : Glied->Werttyp(); }
    bool IstListe() const { return !Feld && Glied->Fuege; }
    bool IstSetzbar() const { return Feld ? !Feld->ReadOnly() : Glied->Setze != nullptr; }
    bool NimmtNull() const;

    // These are for registered ones.

    Ref<Objekt> LiesAus(const Objekt& objekt) const;
    /// Whether that is the object's value, even if limits let another one take effect for now.
    bool Hat(const Objekt& objekt, const Ref<Objekt>& wert) const;

    // These fail where the property does.

    void Setze(Objekt& objekt, const Ref<Objekt>& wert) const;
    void Fuege(Objekt& liste, const Ref<Objekt>& wert) const { Glied->Fuege(liste, wert); }
};

struct LarixEreignis {
    const RoutedEvent<>* Feld = nullptr;
    const EinfachesGlied* Glied = nullptr;

    Ref<Griff> Abonniere(Objekt& objekt, const Rueckruf<>& handler) const;
};

class LarixLaufzeit {
public:
    /// A class of which markup can make objects: elements, and what belongs to them.
    static const Typ* TryTyp(std::u16string_view name);
    /// Of the class or its nearest base that has one of that name.
    static std::optional<LarixEigenschaft> TryEigenschaft(const Typ& typ, std::u16string_view name);
    static std::optional<LarixEreignis> TryEreignis(const Typ& typ, std::u16string_view name);
    /// `Grid`, `Row`
    static std::optional<LarixEigenschaft> TryAngehaengt(std::u16string_view besitzer,
                                                         std::u16string_view name);
};

} // namespace Tervan::UI::Markup::Laufzeit
