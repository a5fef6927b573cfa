#pragma once

#include "basis/objekte/Kiste.h"
#include "ui/core/PropertyMetadata.h"
#include "ui/core/Vorrang.h"

#include <atomic>
#include <memory>

namespace Tervan::UI {

/// A property: a static member of the class that owns it.
///
///     class Slider : public Control {
///         TERVAN_KLASSE(Slider, Control, u"Tervan.UI.Controls")
///     public:
///         TERVAN_EIGENSCHAFT(double, Value)
///         TERVAN_EIGENSCHAFT(double, Maximum)
///     private:
///         double Begrenzt(double wert) const;
///         void MaximumGeaendert() { CoerceValue(ValueProperty); }
///     };
///
///     TERVAN_DEFINIERE(Slider, ValueProperty, .Coerce = &Slider::Begrenzt);
///     TERVAN_DEFINIERE(Slider, MaximumProperty, .Changed = &Slider::MaximumGeaendert);
///
/// It is registered when the class is set up; until then it reads as its default.
template <typename T = void>
class TervanProperty;
template <typename S = void>
class Wertspeicher;

/// What can be asked of every property, whatever the type of its values.
template <>
class TervanProperty<void> : public Klassenglied {
public:
    std::u16string_view Name() const { return name_; }
    const Typ& OwnerType() const { return besitzer_; }
    const Typ& Werttyp() const { return werttyp_(); }
    /// From 0 up, in the order in which the classes of the process were set up; -1 before that.
    int32_t Index() const { return index_.load(std::memory_order_relaxed); }
    bool Inherits() const { return merkmale_.Inherits; }
    bool Attached() const { return merkmale_.Attached; }
    bool ReadOnly() const { return merkmale_.ReadOnly; }
    /// For example u"UIElement.IsEnabled".
    std::u16string ToString() const;

    // For code that does not know the type: values travel in boxes, and null stands for an empty optional.

    virtual Ref<Objekt> LiesAus(const TervanObject& objekt) const = 0;
    virtual void SchreibeIn(TervanObject& objekt, const Ref<Objekt>& wert,
                            Vorrang stufe = Vorrang::Lokal) const = 0;
    /// Fails for a value that could not be written.
    virtual void PruefeWert(const Ref<Objekt>& wert) const = 0;
    /// Whether that is the value that takes effect on the object.
    virtual bool Gilt(const TervanObject& objekt, const Ref<Objekt>& wert) const = 0;

    /// The properties of a class and its bases, in the order of their indexes, without attached ones.
    static std::vector<const TervanProperty<>*> Fuer(const Typ& typ);

protected:
    /// The default of one class, and of those derived from it that have none of their own.
    struct Vorgabe {
        explicit Vorgabe(const Typ& klasse) : Klasse(klasse) {}
        virtual ~Vorgabe() = default;
        const Typ& Klasse;
        mutable std::atomic<const Vorgabe*> Naechste = nullptr;
    };

    struct Merkmale {
        bool Inherits, Attached, ReadOnly;
    };
    TervanProperty(const Typ& besitzer, std::u16string_view name, const Typ& (*werttyp)(),
                   const Aenderung& geaendert, Merkmale merkmale);
    ~TervanProperty() = default;

    Aenderung geaendert_;
    /// Whether a change matters to others than its subscribers.
    bool WirktWeiter() const { return geaendert_ || Inherits(); }

    bool HatVorgaben() const { return vorgaben_.load(std::memory_order_relaxed) != nullptr; }
    const Vorgabe* VorgabeFuer(const Typ& typ) const;
    void PruefeVorgabe(const Typ& typ) const;
    void NimmVorgabe(std::unique_ptr<const Vorgabe> vorgabe) const;

    [[noreturn]] void WirfUngueltig(const std::u16string& wert) const;
    [[noreturn]] void WirfFalscherStandard(const std::u16string& wert) const;
    [[noreturn]] void WirfUnpassend() const;

private:
    friend class TervanObject;
    void Registriere() const final;

    // What only the typed property can do.
    virtual bool StandardGilt() const = 0;
    virtual Wertspeicher<>* NeuerSpeicher(const TervanObject& objekt) const = 0;
    virtual Wertspeicher<>* Kopie(const Wertspeicher<>& gemeinsamer) const = 0;
    virtual void Zerstoere(Wertspeicher<>* speicher) const noexcept = 0;
    virtual void LoescheStufe(TervanObject& objekt, Vorrang stufe, int ebene) const = 0;
    virtual void UebernimmVon(const Wertspeicher<>* eltern, TervanObject& kind, int ebene) const = 0;
    virtual bool LasseGeerbtes(TervanObject& objekt) const noexcept = 0;

    std::u16string_view name_;
    const Typ& besitzer_;
    const Typ& (*werttyp_)();
    mutable std::atomic<int32_t> index_ = -1;
    Merkmale merkmale_;
    // Both lists only grow and are read without a lock. Of the defaults, those of derived classes come first.
    mutable std::atomic<const Vorgabe*> vorgaben_ = nullptr;
    mutable std::atomic<const TervanProperty<>*> naechsteVererbende_ = nullptr;
    static constinit inline std::atomic<const TervanProperty<>*> ersteVererbende_ = nullptr;
};

/// The way of values into boxes and out of them.
template <typename S>
struct Verpackung {
    Ref<Objekt> (*Ein)(Lesart<S> wert);
    bool (*Aus)(const Ref<Objekt>& kiste, S& wert);

    template <typename T>
    static constexpr Verpackung Von() {
        return {[](Lesart<S> wert) { return Verpacke(T(Wertform<T>::Hinaus(wert))); },
                [](const Ref<Objekt>& kiste, S& wert) {
                    auto ausgepackt = PackeAus<T>(kiste);
                    if (ausgepackt)
                        wert = Wertform<T>::Hinein(*ausgepackt);
                    return ausgepackt.has_value();
                }};
    }
};

/// A property in the form in which its values rest: one for all references, one for all enumerations of a
/// size.
template <typename S>
class Eigenschaftskern : public TervanProperty<> {
public:
    Ref<Objekt> LiesAus(const TervanObject& objekt) const final { return PackeEin(Lies(objekt)); }
    void SchreibeIn(TervanObject& objekt, const Ref<Objekt>& wert, Vorrang stufe) const final;
    void PruefeWert(const Ref<Objekt>& wert) const final { Pruefe(Wertform<S>::Lies(PackeAus(wert))); }
    bool Gilt(const TervanObject& objekt, const Ref<Objekt>& wert) const final {
        return Wertform<S>::SindGleich(Lies(objekt), Wertform<S>::Lies(PackeAus(wert)));
    }

protected:
    template <typename T>
    Eigenschaftskern(const Typ& besitzer, std::u16string_view name, PropertyMetadata<T>&& m, bool nurLesbar)
        : TervanProperty<>(besitzer, name, &TypVon<T>, m.Changed, {m.Inherits, m.Attached, nurLesbar}),
          verpackung_(Verpackung<S>::template Von<T>()), standard_(Wertform<T>::Hinein(m.DefaultValue)),
          begrenze_(m.Coerce), pruefe_(m.Validate), begrenztStandard_(m.CoerceDefault) {}

    Ref<Objekt> PackeEin(Lesart<S> wert) const { return verpackung_.Ein(wert); }
    Lesart<S> StandardVon(const Typ& typ) const;
    void Ueberschreibe(const Typ& typ, Lesart<S> standard) const;

private:
    friend class TervanObject;
    friend class Wertspeicher<S>;

    // `ebene` counts how far a value has come down the tree.
    Lesart<S> Lies(const TervanObject& objekt) const;
    void SetzeGeprueft(TervanObject& objekt, Lesart<S> wert, Vorrang stufe) const;
    void SetzeStufe(TervanObject& objekt, Lesart<S> wert, Vorrang stufe, int ebene) const;
    void SetzeUndMelde(TervanObject& objekt, Wertspeicher<S>* speicher, Lesart<S> wert, Vorrang stufe,
                       int ebene) const;
    Wertspeicher<S>* Verlasse(TervanObject& objekt, Wertspeicher<S>* gemeinsamer, Lesart<S> wert,
                              Vorrang stufe, int ebene) const;
    void SetzeErstmals(TervanObject& objekt, Lesart<S> wert, Vorrang stufe, int ebene) const;
    void LoescheStufe(TervanObject& objekt, Vorrang stufe, int ebene) const final;
    void BegrenzeNeu(TervanObject& objekt) const;
    void UebernimmVon(const Wertspeicher<>* eltern, TervanObject& kind, int ebene) const final;
    bool LasseGeerbtes(TervanObject& objekt) const noexcept final;
    template <typename F>
    void Aendere(TervanObject& objekt, const Wertspeicher<S>& speicher, int ebene, const F& schritt) const;

    Wertspeicher<S>* Finde(const TervanObject& objekt) const;
    Wertspeicher<S>* SpeicherVon(const TervanObject& objekt) const;
    Wertspeicher<S>& Eigener(TervanObject& objekt, Wertspeicher<S>& speicher) const;
    Wertspeicher<>* NeuerSpeicher(const TervanObject& objekt) const final;
    Wertspeicher<>* Kopie(const Wertspeicher<>& gemeinsamer) const final;
    void Zerstoere(Wertspeicher<>* speicher) const noexcept final;

    Lesart<S> StandardFuer(const TervanObject& objekt) const;
    bool StandardGilt() const final { return IstGueltig(Wertform<S>::Lies(standard_)); }
    bool IstGueltig(Lesart<S> wert) const { return !pruefe_ || pruefe_(wert); }
    void Pruefe(Lesart<S> wert) const {
        if (!IstGueltig(wert)) [[unlikely]]
            WirfUngueltig(WertText(PackeEin(wert)));
    }
    S PackeAus(const Ref<Objekt>& wert) const;

    struct Wertvorgabe final : Vorgabe {
        Wertvorgabe(const Typ& klasse, Lesart<S> wert) : Vorgabe(klasse), Wert(wert) {}
        const S Wert;
    };
    Verpackung<S> verpackung_;
    S standard_;
    Begrenzung<S> begrenze_;
    Pruefung<S> pruefe_;
    bool begrenztStandard_;
};

/// A property with values of type T.
template <typename T>
class TervanProperty : public Eigenschaftskern<Ablage<T>> {
    using Kern = Eigenschaftskern<Ablage<T>>;

public:
    TervanProperty(const Typ& besitzer, std::u16string_view name, PropertyMetadata<T> metadaten = {})
        : Kern(besitzer, name, std::move(metadaten), false) {}

    /// Gives objects of a class derived from the owner another default. Belongs into the RichteKlasseEin() of
    /// that class.
    void OverrideMetadata(const Typ& forType, Gabe<T> defaultValue) const {
        Kern::Ueberschreibe(forType, Wertform<T>::Hinein(defaultValue));
    }
    Lesart<T> GetDefaultValue(const Typ& forType) const {
        forType.RichteEin();
        return Wertform<T>::Hinaus(Kern::StandardVon(forType));
    }

    /// A value in its box, for what is written later or elsewhere.
    Ref<Objekt> Verpackt(Gabe<T> wert) const { return Kern::PackeEin(Wertform<T>::Hinein(wert)); }

private:
    template <typename>
    friend class TervanPropertyKey;
    struct NurLesbar {};
    TervanProperty(const Typ& besitzer, std::u16string_view name, PropertyMetadata<T>&& metadaten, NurLesbar)
        : Kern(besitzer, name, std::move(metadaten), true) {}
};

/// A property that only the holder of this key can write.
template <typename T>
class TervanPropertyKey {
public:
    TervanPropertyKey(const Typ& besitzer, std::u16string_view name, PropertyMetadata<T> metadaten = {})
        : Property(besitzer, name, std::move(metadaten), typename TervanProperty<T>::NurLesbar()) {}
    const TervanProperty<T> Property;
};

/// What precedes "Property" or "PropertyKey".
constexpr std::u16string_view Eigenschaftsname(std::u16string_view glied) {
    return glied.substr(0, glied.rfind(u"Property"));
}

} // namespace Tervan::UI

// In the class's header ------------------------------------------------------------------

/// Declares WidthProperty, Width() and SetWidth(…): `TERVAN_EIGENSCHAFT(double, Width)`. Where type and
/// property have the same name, the type needs its namespace: `TERVAN_EIGENSCHAFT(UI::FlowDirection,
/// FlowDirection)`.
#define TERVAN_EIGENSCHAFT(T, Name)                                                                          \
    static const ::Tervan::UI::TervanProperty<T> Name##Property;                                             \
    ::Tervan::UI::Lesart<T> Name() const { return GetValue(Name##Property); }                                \
    void Set##Name(::Tervan::UI::Gabe<T> wert) { SetValue(Name##Property, wert); }

/// The same for a property that only the class itself writes, with a private SetIsPressed(…). The source file
/// defines its key, IsPressedPropertyKey.
#define TERVAN_LESBARE_EIGENSCHAFT(T, Name)                                                                  \
private:                                                                                                     \
    static const ::Tervan::UI::TervanPropertyKey<T> Name##PropertyKey;                                       \
    void Set##Name(::Tervan::UI::Gabe<T> wert) { SetValue(Name##PropertyKey, wert); }                        \
                                                                                                             \
public:                                                                                                      \
    static constexpr const ::Tervan::UI::TervanProperty<T>& Name##Property = Name##PropertyKey.Property;     \
    ::Tervan::UI::Lesart<T> Name() const { return GetValue(Name##Property); }

/// The same for a property that others carry, with GetRow(object) and SetRow(object, …). Its metadata say
/// `.Attached = true`.
#define TERVAN_ANGEHAENGTE_EIGENSCHAFT(T, Name)                                                              \
    static const ::Tervan::UI::TervanProperty<T> Name##Property;                                             \
    static ::Tervan::UI::Lesart<T> Get##Name(const ::Tervan::UI::TervanObject& objekt) {                     \
        return objekt.GetValue(Name##Property);                                                              \
    }                                                                                                        \
    static void Set##Name(::Tervan::UI::TervanObject& objekt, ::Tervan::UI::Gabe<T> wert) {                  \
        objekt.SetValue(Name##Property, wert);                                                               \
    }

// In the class's source file ---------------------------------------------------------------

/// Defines a property or a key that the class declares, with its PropertyMetadata:
/// `TERVAN_DEFINIERE(Grid, RowProperty, .Validate = IstNichtNegativ, .Attached = true);`
#define TERVAN_DEFINIERE(Klassenname, Glied, ...)                                                            \
    decltype(Klassenname::Glied) Klassenname::Glied {                                                        \
        Klasse(), ::Tervan::UI::Eigenschaftsname(u"" #Glied), { __VA_ARGS__ }                                \
    }
