#pragma once

#include "basis/Ausnahme.h"
#include "basis/Faden.h"
#include "basis/Rueckruf.h"
#include "ui/core/KinderStand.h"
#include "ui/core/Wertspeicher.h"

namespace Tervan::UI {

/// What a subscriber to a property of type T is called with: the object, the old value, the new one.
template <typename T>
using Wertrueckruf = Rueckruf<TervanObject&, Lesart<T>, Lesart<T>>;

/// Base of everything that carries properties: elements, text inlines, columns.
///
/// A property reads as its default until somebody sets it; then the highest level
/// that holds a value decides. An object belongs to the thread that made it: only
/// there may it be changed, and only there does it read what was written last.
class TervanObject : public Objekt {
    TERVAN_KLASSE(TervanObject, Objekt, u"Tervan.UI")

public:
    ~TervanObject() override;

    // Values ----------------------------------------------------------------------

    template <typename T>
    Lesart<T> GetValue(const TervanProperty<T>& eigenschaft) const;
    template <typename T>
    void SetValue(const TervanProperty<T>& eigenschaft, Gabe<T> wert, Vorrang stufe = Vorrang::Lokal);
    /// Takes back what was set at a level.
    void ClearValue(const TervanProperty<>& eigenschaft, Vorrang stufe = Vorrang::Lokal);

    /// For the owner of a read-only property, who alone has its key.
    template <typename T>
    void SetValue(const TervanPropertyKey<T>& schluessel, Gabe<T> wert);
    template <typename T>
    void ClearValue(const TervanPropertyKey<T>& schluessel);

    /// Runs the property's Coerce again, because something on which it depends has changed.
    template <typename T>
    void CoerceValue(const TervanProperty<T>& eigenschaft);

    /// Whether anything but the default decides.
    bool IstGesetzt(const TervanProperty<>& eigenschaft) const;
    bool HasLocalValue(const TervanProperty<>& eigenschaft) const;
    /// The local value as it was written, before Coerce.
    template <typename T>
    std::optional<T> TryReadLocalValue(const TervanProperty<T>& eigenschaft) const;

    // Subscriptions ---------------------------------------------------------------

    /// Calls the subscriber after each change, after the class's own reaction and before the children. The
    /// subscription lasts as long as the object, unless the handle is disposed of; dropping it is no end.
    template <typename T>
    Ref<Griff> Abonniere(const TervanProperty<T>& eigenschaft,
                         std::type_identity_t<Wertrueckruf<T>> beobachter);
    Ref<Griff> Abonniere(const TervanProperty<>& eigenschaft, Rueckruf<> geaendert);

    // Inheritance -------------------------------------------------------------------

    /// The object from which inheriting properties flow to this one; null for a root.
    TervanObject* VererbungsEltern() const { return eltern_.Hole().get(); }
    /// Takes every inheriting property from the new parent, or gives up what was inherited. For the classes
    /// that build trees. When it fails, VererbungsEltern() tells whether the link was made.
    void SetzeVererbungsEltern(TervanObject* eltern);

    /// Fails on every thread but the owner's. Everything that changes an object asks this first.
    void PruefeZugriff() const {
        if (FadenId() != besitzerThread_) [[unlikely]]
            WirfFremderThread();
    }

protected:
    /// All objects whose VererbungsEltern() is this one, in the order in which changes reach them. Others may
    /// be among them; they are passed over.
    virtual KinderStand NimmVererbungsStand() const { return {}; }

    int32_t Heimatfaden() const override { return besitzerThread_; }

private:
    template <typename S>
    friend class Eigenschaftskern;
    friend class Abmeldung;

    static constexpr int MaxEbenen = 1024;
    static constexpr int Direkt = -1; // the depth of a change that does not come down the tree

    Wertspeicher<>* Finde(const TervanProperty<>& eigenschaft) const;
    template <typename S>
    Wertspeicher<S>* Finde(const Eigenschaftskern<S>& eigenschaft) const {
        return static_cast<Wertspeicher<S>*>(Finde(static_cast<const TervanProperty<>&>(eigenschaft)));
    }
    Wertspeicher<>& Hole(const TervanProperty<>& eigenschaft) {
        auto* speicher = Finde(eigenschaft);
        return speicher ? *speicher : LegeAn(eigenschaft);
    }
    Wertspeicher<>& LegeAn(const TervanProperty<>& eigenschaft);

    template <typename S>
    Lesart<S> Lies(const Eigenschaftskern<S>& eigenschaft) const;
    template <typename S>
    void Schreibe(const Eigenschaftskern<S>& eigenschaft, Lesart<S> wert, Vorrang stufe);

    // Writes without the public checks. `ebene` counts how far a value has come down the tree.
    template <typename S>
    void SetzeGeprueft(const Eigenschaftskern<S>& eigenschaft, Lesart<S> wert, Vorrang stufe);
    template <typename S>
    void SetzeStufe(const Eigenschaftskern<S>& eigenschaft, Lesart<S> wert, Vorrang stufe, int ebene);
    template <typename S>
    void LoescheStufe(const Eigenschaftskern<S>& eigenschaft, Vorrang stufe, int ebene);
    template <typename F>
    static bool Gelingt(int ebene, F&& schritt);
    static bool NimmtAnwendung(int ebene) noexcept;

    static bool HatZuhoerer(const Wertspeicher<>& speicher) {
        const TervanProperty<>& eigenschaft = speicher.Eigenschaft;
        return eigenschaft.geaendert_ || speicher.Beobachter || eigenschaft.Inherits();
    }
    template <typename S>
    void Melde(const Wertspeicher<S>& speicher, const S& alt, int ebene);
    void Melde(const Wertspeicher<>& speicher, const void* alt, const void* neu, int ebene);
    void GibWeiter(const Wertspeicher<>& speicher, int ebene, Sammler& fehler);
    static int Hoehe(const TervanObject& objekt, int ebene);

    Ref<Griff> Beobachte(const TervanProperty<>& eigenschaft, Wertspeicher<>::Handler beobachter);
    // A typed subscriber where values travel behind pointers.
    template <typename T>
    struct Wertbeobachter {
        Wertrueckruf<T> Ruf;
        void operator()(TervanObject& objekt, const void* alt, const void* neu) const {
            Ruf(objekt, Gelesen<T>(alt), Gelesen<T>(neu));
        }
        bool operator==(const Wertbeobachter&) const = default;
    };

    static void PruefeSetzbar(Vorrang stufe) {
        if (uint8_t(int(stufe) - int(Vorrang::Theme)) > 4) [[unlikely]]
            WirfNichtSetzbar(stufe);
    }
    static void PruefeSchreibbar(const TervanProperty<>& eigenschaft) {
        if (eigenschaft.ReadOnly()) [[unlikely]]
            WirfNurLesbar(eigenschaft);
    }
    [[noreturn]] void WirfFremderThread() const;
    [[noreturn]] static void WirfNichtSetzbar(Vorrang stufe);
    [[noreturn]] static void WirfNurLesbar(const TervanProperty<>& eigenschaft);

    size_t Stelle(int32_t index) const;
    struct Fach {
        int32_t Index;
        Wertspeicher<>* Speicher;
    };
    std::vector<Fach> faecher_; // in the order of their indexes; a store stays as long as the object
    Schwach<TervanObject> eltern_;
    const int32_t besitzerThread_ = FadenId();
};

// Typed operations ------------------------------------------------------------------

template <typename T>
Lesart<T> TervanObject::GetValue(const TervanProperty<T>& eigenschaft) const {
    return Wertform<T>::Hinaus(Lies<Ablage<T>>(eigenschaft));
}

template <typename T>
void TervanObject::SetValue(const TervanProperty<T>& eigenschaft, Gabe<T> wert, Vorrang stufe) {
    Schreibe<Ablage<T>>(eigenschaft, Wertform<T>::Hinein(wert), stufe);
}
template <typename T>
void TervanObject::SetValue(const TervanPropertyKey<T>& schluessel, Gabe<T> wert) {
    PruefeZugriff();
    SetzeGeprueft<Ablage<T>>(schluessel.Property, Wertform<T>::Hinein(wert), Vorrang::Lokal);
}
template <typename T>
void TervanObject::ClearValue(const TervanPropertyKey<T>& schluessel) {
    PruefeZugriff();
    LoescheStufe<Ablage<T>>(schluessel.Property, Vorrang::Lokal, Direkt);
}
template <typename T>
void TervanObject::CoerceValue(const TervanProperty<T>& eigenschaft) {
    PruefeZugriff();
    auto* speicher = Finde<Ablage<T>>(eigenschaft);
    Ablage<T> alt{};
    if (speicher && speicher->BegrenzeNeu(*this, alt))
        Melde(*speicher, alt, Direkt);
}
template <typename T>
std::optional<T> TervanObject::TryReadLocalValue(const TervanProperty<T>& eigenschaft) const {
    auto* speicher = Finde<Ablage<T>>(eigenschaft);
    if (!speicher || !speicher->Hat(Vorrang::Lokal))
        return std::nullopt;
    return T(Wertform<T>::Hinaus(Wertform<Ablage<T>>::Lies(speicher->Lies(Vorrang::Lokal))));
}

template <typename S>
Lesart<S> TervanObject::Lies(const Eigenschaftskern<S>& eigenschaft) const {
    auto* speicher = Finde(eigenschaft);
    return speicher ? Wertform<S>::Lies(speicher->Wert()) : eigenschaft.StandardFuer(*this);
}
template <typename S>
void TervanObject::Schreibe(const Eigenschaftskern<S>& eigenschaft, Lesart<S> wert, Vorrang stufe) {
    PruefeZugriff();
    PruefeSetzbar(stufe);
    PruefeSchreibbar(eigenschaft);
    SetzeGeprueft(eigenschaft, wert, stufe);
}
template <typename S>
void TervanObject::SetzeGeprueft(const Eigenschaftskern<S>& eigenschaft, Lesart<S> wert, Vorrang stufe) {
    if (!eigenschaft.IstGueltig(wert)) [[unlikely]]
        eigenschaft.WirfUngueltig(eigenschaft.Text(wert));
    SetzeStufe(eigenschaft, wert, stufe, Direkt);
}
template <typename S>
void TervanObject::SetzeStufe(const Eigenschaftskern<S>& eigenschaft, Lesart<S> wert, Vorrang stufe,
                              int ebene) {
    auto& speicher = static_cast<Wertspeicher<S>&>(Hole(eigenschaft));
    S alt{};
    if (Gelingt(ebene, [&] { return speicher.Setze(*this, stufe, wert, alt); }))
        Melde(speicher, alt, ebene);
}
template <typename S>
void TervanObject::LoescheStufe(const Eigenschaftskern<S>& eigenschaft, Vorrang stufe, int ebene) {
    auto* speicher = Finde(eigenschaft);
    S alt{};
    if (speicher && Gelingt(ebene, [&] { return speicher->Loesche(*this, stufe, alt); }))
        Melde(*speicher, alt, ebene);
}

template <typename F>
bool TervanObject::Gelingt(int ebene, F&& schritt) {
    try {
        return schritt();
    } catch (...) {
        if (NimmtAnwendung(ebene))
            return false;
        throw;
    }
}
template <typename S>
void TervanObject::Melde(const Wertspeicher<S>& speicher, const S& alt, int ebene) {
    if (!HatZuhoerer(speicher))
        return;
    if constexpr (IstRef<S>) {
        Objekt *vorher = alt.get(), *jetzt = speicher.Wert().get();
        Melde(speicher, &vorher, &jetzt, ebene);
    } else {
        const S jetzt = speicher.Wert(); // callbacks may write again, but all are told the same
        Melde(speicher, &alt, &jetzt, ebene);
    }
}

template <typename T>
Ref<Griff> TervanObject::Abonniere(const TervanProperty<T>& eigenschaft,
                                   std::type_identity_t<Wertrueckruf<T>> beobachter) {
    if (!beobachter)
        throw ArgumentNullException(u"beobachter");
    return Beobachte(eigenschaft, Wertbeobachter<T>{std::move(beobachter)});
}

template <typename S>
Lesart<S> Eigenschaftskern<S>::StandardFuer(const TervanObject& objekt) const {
    return HatVorgaben() ? StandardVon(objekt.GetType()) : Wertform<S>::Lies(standard_);
}
template <typename S>
void Eigenschaftskern<S>::Ueberschreibe(const Typ& typ, Lesart<S> standard) const {
    PruefeVorgabe(typ);
    if (!IstGueltig(standard))
        WirfFalscherStandard(Text(standard));
    NimmVorgabe(std::make_unique<Wertvorgabe>(typ, standard));
}

template <typename S>
Ref<Objekt> Eigenschaftskern<S>::LiesAus(const TervanObject& objekt) const {
    return verpackung_.Ein(objekt.Lies(*this));
}
template <typename S>
void Eigenschaftskern<S>::SchreibeIn(TervanObject& objekt, const Ref<Objekt>& wert, Vorrang stufe) const {
    const S ausgepackt = PackeAus(wert);
    objekt.Schreibe(*this, Wertform<S>::Lies(ausgepackt), stufe);
}
template <typename S>
void Eigenschaftskern<S>::PruefeWert(const Ref<Objekt>& wert) const {
    const S ausgepackt = PackeAus(wert);
    if (!IstGueltig(Wertform<S>::Lies(ausgepackt)))
        WirfUngueltig(WertText(wert));
}
template <typename S>
bool Eigenschaftskern<S>::Gilt(const TervanObject& objekt, const Ref<Objekt>& wert) const {
    const S ausgepackt = PackeAus(wert);
    return Wertform<S>::SindGleich(objekt.Lies(*this), Wertform<S>::Lies(ausgepackt));
}

template <typename S>
Wertspeicher<>* Eigenschaftskern<S>::NeuerSpeicher(const TervanObject& objekt) const {
    return new Wertspeicher<S>(*this, objekt);
}
template <typename S>
void Eigenschaftskern<S>::Zerstoere(Wertspeicher<>* speicher) const noexcept {
    delete static_cast<Wertspeicher<S>*>(speicher);
}
template <typename S>
void Eigenschaftskern<S>::LoescheStufe(TervanObject& objekt, Vorrang stufe, int ebene) const {
    objekt.LoescheStufe(*this, stufe, ebene);
}
template <typename S>
void Eigenschaftskern<S>::UebernimmVon(const Wertspeicher<>* eltern, TervanObject& kind, int ebene) const {
    if (eltern && eltern->Maske)
        kind.SetzeStufe(*this, Wertform<S>::Lies(static_cast<const Wertspeicher<S>*>(eltern)->Wert()),
                        Vorrang::Geerbt, ebene);
    else
        kind.LoescheStufe(*this, Vorrang::Geerbt, ebene);
}

} // namespace Tervan::UI

// What a class says of its properties in its header ---------------------------------

/// A property and its accessors: `TERVAN_EIGENSCHAFT(double, Width)` declares WidthProperty, Width() and
/// SetWidth(…). The class's source file defines WidthProperty; see TervanProperty. A type of the same name
/// as the property needs its namespace: `TERVAN_EIGENSCHAFT(UI::FlowDirection, FlowDirection)`.
#define TERVAN_EIGENSCHAFT(T, Name)                                                                          \
    static const ::Tervan::UI::TervanProperty<T> Name##Property;                                             \
    ::Tervan::UI::Lesart<T> Name() const { return GetValue(Name##Property); }                                \
    void Set##Name(::Tervan::UI::Gabe<T> wert) { SetValue(Name##Property, wert); }

/// One that only the class itself writes, with its private SetIsPressed(…). The source file defines the key,
/// `const TervanPropertyKey<bool> Button::IsPressedPropertyKey{Klasse(), u"IsPressed"}`.
#define TERVAN_LESBARE_EIGENSCHAFT(T, Name)                                                                  \
private:                                                                                                     \
    static const ::Tervan::UI::TervanPropertyKey<T> Name##PropertyKey;                                       \
    void Set##Name(::Tervan::UI::Gabe<T> wert) { SetValue(Name##PropertyKey, wert); }                        \
                                                                                                             \
public:                                                                                                      \
    static constexpr const ::Tervan::UI::TervanProperty<T>& Name##Property = Name##PropertyKey.Property;     \
    ::Tervan::UI::Lesart<T> Name() const { return GetValue(Name##Property); }

/// One that any object may carry, with GetRow(object) and SetRow(object, …). Its metadata say `.Attached =
/// true`.
#define TERVAN_ANGEHAENGTE_EIGENSCHAFT(T, Name)                                                              \
    static const ::Tervan::UI::TervanProperty<T> Name##Property;                                             \
    static ::Tervan::UI::Lesart<T> Get##Name(const ::Tervan::UI::TervanObject& objekt) {                     \
        return objekt.GetValue(Name##Property);                                                              \
    }                                                                                                        \
    static void Set##Name(::Tervan::UI::TervanObject& objekt, ::Tervan::UI::Gabe<T> wert) {                  \
        objekt.SetValue(Name##Property, wert);                                                               \
    }
