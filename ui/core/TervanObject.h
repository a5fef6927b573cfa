#pragma once

#include "basis/aufgaben/Faden.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/objekte/Rueckruf.h"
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

    /// Shared objects come as plain pointers, which hold until the running signal ends; who needs one for
    /// longer takes a Ref. On other threads than the owner's, they hold for the next few reads.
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
    /// Whether a value of that level decides.
    bool Entscheidet(const TervanProperty<>& eigenschaft, Vorrang stufe) const;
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
    TervanObject* VererbungsEltern() const { return eltern_.Blick(); }
    /// Takes every inheriting property from the new parent, or gives up what was inherited. For the classes
    /// that build trees. When it fails, VererbungsEltern() tells whether the link was made.
    void SetzeVererbungsEltern(TervanObject* eltern);

    /// Fails on every thread but the owner's. Everything that changes an object asks this first.
    void PruefeZugriff() const {
        if (FadenId() != besitzerThread_) [[unlikely]]
            WirfFremderThread();
    }

    /// Runs a function and then tells, one by one, which of this object's properties it has read.
    template <typename F, typename G>
    void Verfolge(F&& lies, G&& gelesen) const {
        const size_t anfang = gelesene_.size();
        const bool verfolgt = merkmale_ & WirdVerfolgt;
        merkmale_ |= WirdVerfolgt;
        Endlich(lies, [&] {
            if (!verfolgt)
                merkmale_ &= ~WirdVerfolgt;
            for (size_t i = anfang; i < gelesene_.size(); i++)
                gelesen(*gelesene_[i]);
            if (!verfolgt)
                gelesene_.resize(anfang);
        });
    }

protected:
    /// All objects whose VererbungsEltern() is this one, in the order in which changes reach them. Others may
    /// be among them; they are passed over.
    virtual KinderStand NimmVererbungsStand() const { return {}; }

    /// Told of every change of the object's properties, before the subscribers, once HoereMit() was called:
    /// for objects that go by many of their own properties.
    virtual void EigenschaftGeaendert(const TervanProperty<>&) {}
    void HoereMit() { merkmale_ |= HoertMit; }
    /// Told also of values that are set or cleared without changing what takes effect, for objects to which
    /// it matters whether there is one.
    void HoereAufJedes() { merkmale_ |= HoertMit | HoertJedes; }

    /// Spares the cost of writing a value that changes often, as long as nobody follows it. False when it has
    /// to be written at once. Other threads read what was written last.
    bool SpareAuf(const TervanProperty<>& eigenschaft);
    /// Somebody asks for a property while a value is spared. True when it was that one, and is written now.
    virtual bool TrageNach(const TervanProperty<>&) { return true; }

    int32_t Heimatfaden() const override { return besitzerThread_; }

    /// The parent has died, while somebody else holds this object. Destructors run nobody's code, so what was
    /// inherited goes silently; the next parent makes good for that.
    void LasseErbe() noexcept;

private:
    template <typename S>
    friend class Eigenschaftskern;
    friend class Abmeldung;

    static constexpr int MaxEbenen = 1024;
    static constexpr size_t GeleseneVonAussen = 16;
    static constexpr int Direkt = -1; // the depth of a change that does not come down the tree

    static void PruefeSetzbar(Vorrang stufe) {
        if (uint8_t(int(stufe) - int(Vorrang::Theme)) > 4) [[unlikely]]
            WirfNichtSetzbar(stufe);
    }
    static void PruefeSchreibbar(const TervanProperty<>& eigenschaft) {
        if (eigenschaft.ReadOnly()) [[unlikely]]
            WirfNurLesbar(eigenschaft);
    }
    void PruefeSchreiben(const TervanProperty<>& eigenschaft, Vorrang stufe) const {
        PruefeZugriff();
        PruefeSetzbar(stufe);
        PruefeSchreibbar(eigenschaft);
    }
    [[noreturn]] void WirfFremderThread() const;
    [[noreturn]] static void WirfNichtSetzbar(Vorrang stufe);
    [[noreturn]] static void WirfNurLesbar(const TervanProperty<>& eigenschaft);

    Wertspeicher<>** FachVon(const TervanProperty<>& eigenschaft) const;
    Wertspeicher<>* SpeicherVon(const TervanProperty<>& eigenschaft) const {
        if (!(vielleicht_ & Spur(eigenschaft)))
            return nullptr;
        auto** fach = FachVon(eigenschaft);
        return fach ? *fach : nullptr;
    }
    /// For reads.
    Wertspeicher<>* Finde(const TervanProperty<>& eigenschaft) const {
        if (FadenId() != besitzerThread_ || merkmale_ & (WirdVerfolgt | SpartAuf)) [[unlikely]]
            return FindeUndMerke(eigenschaft);
        return SpeicherVon(eigenschaft);
    }
    /// Before a spared value is read or written.
    void HoleNach(const TervanProperty<>& eigenschaft) const {
        if (merkmale_ & SpartAuf) [[unlikely]]
            FrageNachtrag(eigenschaft);
    }
    void FrageNachtrag(const TervanProperty<>& eigenschaft) const;
    Wertspeicher<>* FindeUndMerke(const TervanProperty<>& eigenschaft) const;
    Wertspeicher<>* FindeVonAussen(const TervanProperty<>& eigenschaft) const;
    static void LasseSpeicher(Wertspeicher<>* speicher);
    struct Gelesene;
    /// The object's own store, which nobody shares and which stays.
    Wertspeicher<>& EigenerSpeicher(const TervanProperty<>& eigenschaft);
    static void PruefeRegistriert(const TervanProperty<>& eigenschaft);
    void NimmSpeicher(Wertspeicher<>& speicher);

    void Melde(const TervanProperty<>& eigenschaft, const void* alt, const void* neu, int ebene);
    void MeldeGleiches(const TervanProperty<>& eigenschaft) {
        if (merkmale_ & HoertJedes) [[unlikely]]
            EigenschaftGeaendert(eigenschaft);
    }
    void GibWeiter(const TervanProperty<>& eigenschaft, int ebene);
    static bool NimmtAnwendung(int ebene) noexcept;
    static int Hoehe(const TervanObject& objekt, int ebene);
    void LasseErbe(const TervanProperty<>& eigenschaft, int ebene) noexcept;

    Ref<Griff> Beobachte(const TervanProperty<>& eigenschaft, Wertspeicher<>::Handler beobachter);

    // The stores of all properties that were ever set, in one piece of memory: first the properties' indexes,
    // then, past some room for more, the stores.
    static constexpr size_t Faecherzuwachs = 4;
    static size_t Faecherraum(size_t anzahl) {
        return (anzahl + Faecherzuwachs - 1) / Faecherzuwachs * Faecherzuwachs;
    }
    Wertspeicher<>** Faecher() const {
        return reinterpret_cast<Wertspeicher<>**>(indizes_ + Faecherraum(anzahl_));
    }
    uint16_t* indizes_ = nullptr;
    /// A bit for each of them, and for some others: most properties that are read were never set.
    uint64_t vielleicht_ = 0;
    static uint64_t Spur(const TervanProperty<>& eigenschaft) {
        return uint64_t(1) << (eigenschaft.Index() & 63);
    }
    Schwach<TervanObject> eltern_;
    const int32_t besitzerThread_ = FadenId();
    uint16_t anzahl_ = 0;
    enum : uint8_t { HoertMit = 1, WirdVerfolgt = 2, SpartAuf = 4, HoertJedes = 8 };
    mutable uint8_t merkmale_ = 0;
    static inline thread_local std::vector<const TervanProperty<>*> gelesene_; // while somebody follows reads
};

// Typed operations of TervanObject --------------------------------------------------------

template <typename T>
Lesart<T> TervanObject::GetValue(const TervanProperty<T>& eigenschaft) const {
    return Wertform<T>::Hinaus(eigenschaft.Lies(*this));
}
template <typename T>
void TervanObject::SetValue(const TervanProperty<T>& eigenschaft, Gabe<T> wert, Vorrang stufe) {
    PruefeSchreiben(eigenschaft, stufe);
    eigenschaft.SetzeGeprueft(*this, Wertform<T>::Hinein(wert), stufe);
}
template <typename T>
void TervanObject::SetValue(const TervanPropertyKey<T>& schluessel, Gabe<T> wert) {
    PruefeZugriff();
    schluessel.Property.SetzeGeprueft(*this, Wertform<T>::Hinein(wert), Vorrang::Lokal);
}
template <typename T>
void TervanObject::ClearValue(const TervanPropertyKey<T>& schluessel) {
    PruefeZugriff();
    schluessel.Property.LoescheStufe(*this, Vorrang::Lokal, Direkt);
}
template <typename T>
void TervanObject::CoerceValue(const TervanProperty<T>& eigenschaft) {
    PruefeZugriff();
    eigenschaft.BegrenzeNeu(*this);
}
template <typename T>
std::optional<T> TervanObject::TryReadLocalValue(const TervanProperty<T>& eigenschaft) const {
    auto* speicher = static_cast<const Eigenschaftskern<Ablage<T>>&>(eigenschaft).Finde(*this);
    if (!speicher || !speicher->Hat(Vorrang::Lokal))
        return std::nullopt;
    return T(Wertform<T>::Hinaus(speicher->Lies(Vorrang::Lokal)));
}

/// A typed subscriber where values travel behind pointers.
template <typename T>
struct Wertbeobachter {
    Wertrueckruf<T> Ruf;
    void operator()(TervanObject& objekt, const void* alt, const void* neu) const {
        Ruf(objekt, Gelesen<T>(alt), Gelesen<T>(neu));
    }
    bool operator==(const Wertbeobachter&) const = default;
};
template <typename T>
Ref<Griff> TervanObject::Abonniere(const TervanProperty<T>& eigenschaft,
                                   std::type_identity_t<Wertrueckruf<T>> beobachter) {
    if (!beobachter)
        throw ArgumentNullException(u"beobachter");
    return Beobachte(eigenschaft, Wertbeobachter<T>{std::move(beobachter)});
}

// What properties do on an object ---------------------------------------------------------

template <typename S>
Lesart<S> Eigenschaftskern<S>::Lies(const TervanObject& objekt) const {
    auto* speicher = Finde(objekt);
    return speicher ? speicher->Wert() : StandardFuer(objekt);
}
template <typename S>
void Eigenschaftskern<S>::SetzeGeprueft(TervanObject& objekt, Lesart<S> wert, Vorrang stufe) const {
    Pruefe(wert);
    SetzeStufe(objekt, wert, stufe, TervanObject::Direkt);
}
/// Mostly there is just one value, and nobody follows it.
template <typename S>
void Eigenschaftskern<S>::SetzeStufe(TervanObject& objekt, Lesart<S> wert, Vorrang stufe, int ebene) const {
    auto* speicher = SpeicherVon(objekt);
    if (!speicher || begrenze_ || geaendert_ || !speicher->IstUnbeachtet(stufe) ||
        objekt.merkmale_ & (TervanObject::HoertMit | TervanObject::SpartAuf))
        return SetzeUndMelde(objekt, speicher, wert, stufe, ebene);
    if (speicher->Ersetze(wert) && Inherits())
        objekt.GibWeiter(*this, ebene);
}
template <typename S>
[[gnu::noinline]] void Eigenschaftskern<S>::SetzeUndMelde(TervanObject& objekt, Wertspeicher<S>* speicher,
                                                          Lesart<S> wert, Vorrang stufe, int ebene) const {
    if (objekt.merkmale_ & TervanObject::SpartAuf) {
        objekt.FrageNachtrag(*this);
        speicher = SpeicherVon(objekt);
    }
    if (!speicher || speicher->IstGeteilt())
        speicher = Verlasse(objekt, speicher, wert, stufe, ebene);
    if (speicher)
        Aendere(objekt, *speicher, ebene, [&](S& alt) { return speicher->Setze(objekt, stufe, wert, alt); });
}
/// Gives the object a store of its own to write into, or null when the value has found its place already.
template <typename S>
[[gnu::noinline]] Wertspeicher<S>* Eigenschaftskern<S>::Verlasse(TervanObject& objekt,
                                                                 Wertspeicher<S>* gemeinsamer, Lesart<S> wert,
                                                                 Vorrang stufe, int ebene) const {
    if (gemeinsamer && gemeinsamer->Maske == gemeinsamer->Bit(stufe) &&
        Wertform<S>::SindGleich(gemeinsamer->Wert(), wert))
        return nullptr;
    if (!gemeinsamer && Wertspeicher<S>::IstTeilbar && !begrenze_)
        return SetzeErstmals(objekt, wert, stufe, ebene), nullptr;
    return &static_cast<Wertspeicher<S>&>(objekt.EigenerSpeicher(*this));
}
/// Takes a store that others may share.
template <typename S>
void Eigenschaftskern<S>::SetzeErstmals(TervanObject& objekt, Lesart<S> wert, Vorrang stufe,
                                        int ebene) const {
    if constexpr (Wertspeicher<S>::IstTeilbar) {
        TervanObject::PruefeRegistriert(*this);
        const Lesart<S> alt = StandardFuer(objekt);
        const bool gleich = Wertform<S>::SindGleich(alt, wert);
        objekt.NimmSpeicher(*Wertspeicher<S>::Gemeinsamer(*this, stufe, gleich ? alt : wert));
        if (gleich)
            objekt.MeldeGleiches(*this);
        else if (WirktWeiter() || objekt.merkmale_ & TervanObject::HoertMit)
            objekt.Melde(*this, &alt, &wert, ebene);
    }
}
template <typename S>
void Eigenschaftskern<S>::LoescheStufe(TervanObject& objekt, Vorrang stufe, int ebene) const {
    objekt.HoleNach(*this);
    auto* speicher = SpeicherVon(objekt);
    if (!speicher || !speicher->Hat(stufe))
        return;
    auto& eigener = Eigener(objekt, *speicher);
    Aendere(objekt, eigener, ebene, [&](S& alt) { return eigener.Loesche(objekt, stufe, alt); });
}
template <typename S>
void Eigenschaftskern<S>::BegrenzeNeu(TervanObject& objekt) const {
    if (auto* speicher = begrenze_ ? SpeicherVon(objekt) : nullptr)
        Aendere(objekt, *speicher, TervanObject::Direkt,
                [&](S& alt) { return speicher->BegrenzeNeu(objekt, alt); });
}
/// A parent hands on what somebody set on it or above it, never its default.
template <typename S>
void Eigenschaftskern<S>::UebernimmVon(const Wertspeicher<>* eltern, TervanObject& kind, int ebene) const {
    if (eltern && eltern->Maske)
        SetzeStufe(kind, static_cast<const Wertspeicher<S>*>(eltern)->Wert(), Vorrang::Geerbt, ebene);
    else
        LoescheStufe(kind, Vorrang::Geerbt, ebene);
}

/// Only objects: those may hold the one that inherits them.
template <typename S>
bool Eigenschaftskern<S>::LasseGeerbtes(TervanObject& objekt) const noexcept {
    if constexpr (IstRef<S>)
        if (auto* speicher = Finde(objekt); speicher && speicher->Hat(Vorrang::Geerbt))
            return Eigener(objekt, *speicher).LasseGeerbtes();
    return false;
}

template <typename S>
template <typename F>
[[gnu::always_inline]] inline void Eigenschaftskern<S>::Aendere(TervanObject& objekt,
                                                                const Wertspeicher<S>& speicher, int ebene,
                                                                const F& schritt) const {
    std::optional<Lebensbereich> leben;
    if (begrenze_) // may take the very object out of its tree
        leben.emplace();
    S alt{};
    try {
        if (!schritt(alt))
            return objekt.MeldeGleiches(*this);
    } catch (...) {
        if (TervanObject::NimmtAnwendung(ebene))
            return;
        throw;
    }
    if (!speicher.Beobachter && !geaendert_ && !(objekt.merkmale_ & TervanObject::HoertMit)) {
        if (Inherits())
            objekt.GibWeiter(*this, ebene);
        return;
    }
    // Callbacks may write again, but all are told the same.
    if constexpr (IstRef<S>) {
        Objekt *vorher = alt.get(), *jetzt = speicher.Wert();
        objekt.Melde(*this, &vorher, &jetzt, ebene);
    } else {
        const S jetzt = speicher.Wert();
        objekt.Melde(*this, &alt, &jetzt, ebene);
    }
}

template <typename S>
void Eigenschaftskern<S>::SchreibeIn(TervanObject& objekt, const Ref<Objekt>& wert, Vorrang stufe) const {
    const S ausgepackt = PackeAus(wert);
    objekt.PruefeSchreiben(*this, stufe);
    SetzeGeprueft(objekt, Wertform<S>::Lies(ausgepackt), stufe);
}
template <typename S>
S Eigenschaftskern<S>::PackeAus(const Ref<Objekt>& wert) const {
    S ausgepackt{};
    if (!verpackung_.Aus(wert, ausgepackt))
        WirfUnpassend();
    return ausgepackt;
}

template <typename S>
Wertspeicher<S>* Eigenschaftskern<S>::Finde(const TervanObject& objekt) const {
    return static_cast<Wertspeicher<S>*>(objekt.Finde(*this));
}
template <typename S>
Wertspeicher<S>* Eigenschaftskern<S>::SpeicherVon(const TervanObject& objekt) const {
    return static_cast<Wertspeicher<S>*>(objekt.SpeicherVon(*this));
}
template <typename S>
Wertspeicher<S>& Eigenschaftskern<S>::Eigener(TervanObject& objekt, Wertspeicher<S>& speicher) const {
    return speicher.IstGeteilt() ? static_cast<Wertspeicher<S>&>(objekt.EigenerSpeicher(*this)) : speicher;
}
template <typename S>
Wertspeicher<>* Eigenschaftskern<S>::NeuerSpeicher(const TervanObject& objekt) const {
    return new Wertspeicher<S>(*this, objekt);
}
template <typename S>
Wertspeicher<>* Eigenschaftskern<S>::Kopie(const Wertspeicher<>& gemeinsamer) const {
    return new Wertspeicher<S>(*this, gemeinsamer.Maske,
                               static_cast<const Wertspeicher<S>&>(gemeinsamer).Wert());
}
template <typename S>
void Eigenschaftskern<S>::Zerstoere(Wertspeicher<>* speicher) const noexcept {
    delete static_cast<Wertspeicher<S>*>(speicher);
}

template <typename S>
Lesart<S> Eigenschaftskern<S>::StandardFuer(const TervanObject& objekt) const {
    return HatVorgaben() ? StandardVon(objekt.GetType()) : Wertform<S>::Lies(standard_);
}
template <typename S>
Lesart<S> Eigenschaftskern<S>::StandardVon(const Typ& typ) const {
    auto* vorgabe = VorgabeFuer(typ);
    return Wertform<S>::Lies(vorgabe ? static_cast<const Wertvorgabe*>(vorgabe)->Wert : standard_);
}
template <typename S>
void Eigenschaftskern<S>::Ueberschreibe(const Typ& typ, Lesart<S> standard) const {
    PruefeVorgabe(typ);
    if (!IstGueltig(standard))
        WirfFalscherStandard(WertText(PackeEin(standard)));
    NimmVorgabe(std::make_unique<Wertvorgabe>(typ, standard));
}

} // namespace Tervan::UI
