#pragma once

#include "ui/core/daten/BindingPath.h"
#include "ui/core/daten/IList.h"

namespace Tervan::UI::Controls {

/// Where a tree finds the children of its nodes, and what else the program keeps
/// of them. Trees ask this class; programs make one for their own class of nodes:
///
///     auto daten = Neu<BaumdatenVon<Ordner>>([](Ordner& ordner) { return ordner.Kinder(); });
///     daten->Aufgeklappt = Bindung::BindingPath::Stufe<Ordner, bool>(u"Offen", …);
///
/// What it doesn't know of a node, the tree keeps itself. Errors reach the caller.
class Baumdaten : public Objekt {
    TERVAN_KLASSE(Baumdaten, Objekt, u"Tervan.UI.Controls")

public:
    /// Null stands for none. A list that tells of its changes is watched while the node is shown.
    virtual Ref<IList> KinderListe(Objekt* knoten) const = 0;
    int32_t AnzahlKinder(Objekt* knoten) const {
        const Ref<IList> kinder = KinderListe(knoten);
        return kinder ? kinder->Count() : 0;
    }
    Ref<Objekt> Kind(Objekt* knoten, int32_t index) const {
        const Ref<IList> kinder = KinderListe(knoten);
        return kinder ? kinder->Item(index) : nullptr;
    }
    virtual Ref<Objekt> Eltern(Objekt* knoten) const = 0;

    /// Nothing, or false, where the program doesn't keep that of the node.
    virtual std::optional<bool> LiesAufgeklappt(Objekt* knoten) const = 0;
    virtual bool SchreibeAufgeklappt(Objekt* knoten, bool wert) const = 0;
    virtual Ref<Griff> AbonniereAufgeklappt(Objekt* knoten, const Rueckruf<>& geaendert) const = 0;

    /// Checked, not checked, or neither of both.
    virtual std::optional<std::optional<bool>> LiesHaken(Objekt* knoten) const = 0;
    virtual bool SchreibeHaken(Objekt* knoten, std::optional<bool> wert) const = 0;
    virtual Ref<Griff> AbonniereHaken(Objekt* knoten, const Rueckruf<>& geaendert) const = 0;

    /// Why the check box can't be used; an empty text for one that can.
    virtual std::optional<std::u16string> LiesSperre(Objekt* knoten) const = 0;
    virtual bool SchreibeSperre(Objekt* knoten, const std::u16string& grund) const = 0;
    virtual Ref<Griff> AbonniereSperre(Objekt* knoten, const Rueckruf<>& geaendert) const = 0;

    /// Only then the tree shows check boxes.
    virtual bool HatHakenZugriff() const = 0;
    virtual bool HatElternZugriff() const = 0;
};

/// A node that is no T has no children and no state.
template <typename T>
class BaumdatenVon final : public Baumdaten {
    TERVAN_KLASSE(BaumdatenVon, Baumdaten, u"Tervan.UI.Controls")

public:
    template <typename TWert>
    using Pfad = Ref<Bindung::IBindingPath<T, TWert>>;

    explicit BaumdatenVon(std::function<Ref<IList>(T&)> kinder) : kinder_(std::move(kinder)) {
        if (!kinder_)
            throw ArgumentNullException(u"kinder");
    }
    /// Without it, a tree knows the parents of those nodes only that it shows.
    std::function<Ref<T>(T&)> ElternVon;
    Pfad<bool> Aufgeklappt;
    Pfad<std::optional<bool>> Haken;
    Pfad<std::u16string> Sperre;

    Ref<IList> KinderListe(Objekt* knoten) const override {
        T* eigener = Als<T>(knoten);
        return eigener ? kinder_(*eigener) : nullptr;
    }
    Ref<Objekt> Eltern(Objekt* knoten) const override {
        T* eigener = Als<T>(knoten);
        return eigener && ElternVon ? Ref<Objekt>(ElternVon(*eigener)) : nullptr;
    }

    std::optional<bool> LiesAufgeklappt(Objekt* k) const override { return Lies(Aufgeklappt, k); }
    bool SchreibeAufgeklappt(Objekt* k, bool wert) const override { return Schreibe(Aufgeklappt, k, wert); }
    Ref<Griff> AbonniereAufgeklappt(Objekt* k, const Rueckruf<>& geaendert) const override {
        return Abonniere(Aufgeklappt, k, geaendert);
    }
    std::optional<std::optional<bool>> LiesHaken(Objekt* k) const override { return Lies(Haken, k); }
    bool SchreibeHaken(Objekt* k, std::optional<bool> wert) const override {
        return Schreibe(Haken, k, wert);
    }
    Ref<Griff> AbonniereHaken(Objekt* k, const Rueckruf<>& geaendert) const override {
        return Abonniere(Haken, k, geaendert);
    }
    std::optional<std::u16string> LiesSperre(Objekt* k) const override { return Lies(Sperre, k); }
    bool SchreibeSperre(Objekt* k, const std::u16string& grund) const override {
        return Schreibe(Sperre, k, grund);
    }
    Ref<Griff> AbonniereSperre(Objekt* k, const Rueckruf<>& geaendert) const override {
        return Abonniere(Sperre, k, geaendert);
    }
    bool HatHakenZugriff() const override { return bool(Haken); }
    bool HatElternZugriff() const override { return bool(ElternVon); }

private:
    template <typename TWert>
    static std::optional<TWert> Lies(const Pfad<TWert>& pfad, Objekt* knoten) {
        T* eigener = Als<T>(knoten);
        return pfad && eigener ? pfad->TryGet(eigener) : std::nullopt;
    }
    template <typename TWert>
    static bool Schreibe(const Pfad<TWert>& pfad, Objekt* knoten, const TWert& wert) {
        T* eigener = Als<T>(knoten);
        return pfad && eigener && pfad->TrySet(eigener, wert);
    }
    template <typename TWert>
    static Ref<Griff> Abonniere(const Pfad<TWert>& pfad, Objekt* knoten, const Rueckruf<>& geaendert) {
        T* eigener = Als<T>(knoten);
        return pfad && eigener ? pfad->Abonniere(eigener, geaendert) : nullptr;
    }

    const std::function<Ref<IList>(T&)> kinder_;
};

} // namespace Tervan::UI::Controls
