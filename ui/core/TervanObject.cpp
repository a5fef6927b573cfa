#include "ui/core/TervanObject.h"

#include "basis/fehler/Meldung.h"
#include "ui/core/Anwendung.h"
#include "ui/core/SignalArgs.h"

#include <emmintrin.h>

namespace Tervan::UI {

TervanObject::~TervanObject() {
    for (size_t i = 0; i < anzahl_; i++)
        LasseSpeicher(Faecher()[i]);
    ::operator delete(indizes_);
}

void TervanObject::ClearValue(const TervanProperty<>& eigenschaft, Vorrang stufe) {
    PruefeSchreiben(eigenschaft, stufe);
    eigenschaft.LoescheStufe(*this, stufe, Direkt);
}

bool TervanObject::IstGesetzt(const TervanProperty<>& eigenschaft) const {
    auto* speicher = Finde(eigenschaft);
    return speicher && speicher->Maske;
}
bool TervanObject::HasLocalValue(const TervanProperty<>& eigenschaft) const {
    auto* speicher = Finde(eigenschaft);
    return speicher && speicher->Hat(Vorrang::Lokal);
}
bool TervanObject::Entscheidet(const TervanProperty<>& eigenschaft, Vorrang stufe) const {
    auto* speicher = Finde(eigenschaft);
    return speicher && speicher->Hat(stufe) && speicher->Maske < 2 * speicher->Bit(stufe);
}

// Stores ------------------------------------------------------------------------------

/// Compares eight indexes at a time. Behind them lie the stores, so there is always as much to read.
Wertspeicher<>** TervanObject::FachVon(const TervanProperty<>& eigenschaft) const {
    const __m128i gesucht = _mm_set1_epi16(int16_t(eigenschaft.Index()));
    for (size_t i = 0; i < anzahl_; i += 8) {
        const auto indizes = _mm_loadu_si128(reinterpret_cast<const __m128i*>(indizes_ + i));
        if (const int treffer = _mm_movemask_epi8(_mm_cmpeq_epi16(indizes, gesucht))) {
            const size_t stelle = i + size_t(std::countr_zero(unsigned(treffer))) / 2;
            return stelle < anzahl_ ? Faecher() + stelle : nullptr;
        }
    }
    return nullptr;
}

Wertspeicher<>* TervanObject::FindeUndMerke(const TervanProperty<>& eigenschaft) const {
    if (FadenId() != besitzerThread_)
        return FindeVonAussen(eigenschaft);
    HoleNach(eigenschaft);
    if (merkmale_ & WirdVerfolgt)
        gelesene_.push_back(&eigenschaft);
    return SpeicherVon(eigenschaft);
}

bool TervanObject::SpareAuf(const TervanProperty<>& eigenschaft) {
    const Wertspeicher<>* speicher = SpeicherVon(eigenschaft);
    if (speicher && speicher->Beobachter)
        return false;
    merkmale_ |= SpartAuf;
    if (merkmale_ & HoertMit)
        EigenschaftGeaendert(eigenschaft); // whom it concerns reads it now, which writes it
    return true;
}

void TervanObject::FrageNachtrag(const TervanProperty<>& eigenschaft) const {
    merkmale_ &= ~SpartAuf; // writing it asks again
    if (!const_cast<TervanObject*>(this)->TrageNach(eigenschaft))
        merkmale_ |= SpartAuf;
}

void TervanObject::LasseSpeicher(Wertspeicher<>* speicher) {
    if (speicher->Lasse())
        speicher->Eigenschaft.Zerstoere(speicher);
}

/// Copies of what a thread has read last of objects of other ones, whose owners go on writing.
struct TervanObject::Gelesene {
    ~Gelesene() {
        for (Wertspeicher<>* kopie : kopien)
            if (kopie)
                LasseSpeicher(kopie);
    }
    void Merke(Wertspeicher<>* kopie) {
        std::swap(kopie, kopien[naechste++ % GeleseneVonAussen]);
        if (kopie)
            LasseSpeicher(kopie);
    }
    Wertspeicher<>* kopien[GeleseneVonAussen] = {};
    size_t naechste = 0;
};

Wertspeicher<>* TervanObject::FindeVonAussen(const TervanProperty<>& eigenschaft) const {
    thread_local Gelesene gelesene;
    Wertspeicher<>* kopie;
    {
        const Speicherwache wache;
        const Wertspeicher<>* speicher = SpeicherVon(eigenschaft);
        if (!speicher)
            return nullptr;
        kopie = eigenschaft.Kopie(*speicher);
    }
    gelesene.Merke(kopie);
    return kopie;
}

void TervanObject::PruefeRegistriert(const TervanProperty<>& eigenschaft) {
    // Anybody may write an attached property, also before its owner was needed for anything else.
    eigenschaft.OwnerType().RichteEin();
    if (eigenschaft.Index() < 0)
        throw InvalidOperationException(Formatiere(u"{0} ist noch nicht registriert.", eigenschaft));
}

Wertspeicher<>& TervanObject::EigenerSpeicher(const TervanProperty<>& eigenschaft) {
    auto** fach = FachVon(eigenschaft);
    if (!fach) {
        PruefeRegistriert(eigenschaft);
        Wertspeicher<>* neuer = eigenschaft.NeuerSpeicher(*this);
        NimmSpeicher(*neuer);
        return *neuer;
    }
    Wertspeicher<>* bisheriger = *fach;
    if (!bisheriger->IstGeteilt() || bisheriger->Nimm())
        return *bisheriger;
    Wertspeicher<>* kopie = eigenschaft.Kopie(*bisheriger);
    {
        const Speicherwache wache;
        *fach = kopie;
    }
    LasseSpeicher(bisheriger);
    return *kopie;
}

void TervanObject::NimmSpeicher(Wertspeicher<>& neuer) {
    uint16_t *alte = indizes_, *neue = alte;
    if (anzahl_ % Faecherzuwachs == 0) {
        const size_t platz = anzahl_ + Faecherzuwachs;
        neue = static_cast<uint16_t*>(::operator new(platz*(sizeof(*neue) + sizeof(&neuer))));
        std::copy_n(alte, anzahl_, neue);
        std::copy_n(Faecher(), anzahl_, reinterpret_cast<Wertspeicher<>**>(neue + platz));
    }
    {
        const Speicherwache wache;
        indizes_ = neue;
        anzahl_++;
        vielleicht_ |= Spur(neuer.Eigenschaft);
        indizes_[anzahl_ - 1] = uint16_t(neuer.Eigenschaft.Index());
        Faecher()[anzahl_ - 1] = &neuer;
    }
    if (neue != alte)
        ::operator delete(alte);
}

void Wertspeicher<void>::Veroeffentliche(size_t platz) {
    const Speicherwache wache;
    halter_ = 1;
    platz_ = uint16_t(platz);
    gemeinsame_[platz] = this;
}

bool Wertspeicher<void>::Lasse() {
    if (!IstGeteilt())
        return true;
    const Speicherwache wache;
    if (halter_.fetch_sub(1, std::memory_order_relaxed) > 1)
        return false;
    if (gemeinsame_[platz_] == this)
        gemeinsame_[platz_] = nullptr;
    return true;
}

bool Wertspeicher<void>::Nimm() {
    const Speicherwache wache;
    if (halter_.load(std::memory_order_relaxed) > 1)
        return false;
    halter_ = 0;
    if (gemeinsame_[platz_] == this)
        gemeinsame_[platz_] = nullptr;
    return true;
}

// Notification --------------------------------------------------------------------------

// Callbacks may write the property again, and then it rests in another store.

void TervanObject::Melde(const TervanProperty<>& eigenschaft, const void* alt, const void* neu, int ebene) {
    SignalArgs::Bereich bereich;
    Sammler fehler;
    // A failing handler of somebody's must not keep the others, such as a template, from what has changed.
    if (eigenschaft.geaendert_)
        SignalArgs::Versuche(fehler, [&] { eigenschaft.geaendert_(*this, alt, neu); });
    if (merkmale_ & HoertMit)
        SignalArgs::Versuche(fehler, [&] { EigenschaftGeaendert(eigenschaft); });
    // Whom the class's own reaction subscribed is told, too.
    if (Wertspeicher<>* speicher = SpeicherVon(eigenschaft))
        SignalArgs::RufeAlle(fehler, speicher->Beobachter, *this, alt, neu);
    if (eigenschaft.Inherits())
        fehler.Versuche([&] { GibWeiter(eigenschaft, ebene); });
    fehler.Wirf();
}

// Every child is given what holds at that moment: those before it may have changed it.
void TervanObject::GibWeiter(const TervanProperty<>& eigenschaft, int ebene) {
    const KinderStand kinder = NimmVererbungsStand();
    if (kinder.size() == 0 || ++ebene >= MaxEbenen)
        return;
    SignalArgs::Bereich bereich;
    Sammler fehler;
    for (const Ref<TervanObject>& kind : kinder)
        if (kind->eltern_ == this)
            fehler.Versuche([&] { eigenschaft.UebernimmVon(SpeicherVon(eigenschaft), *kind, ebene); });
    fehler.Wirf();
}

// A value that comes down the tree has no writer who could deal with a failing Coerce, so the application is
// asked.
bool TervanObject::NimmtAnwendung(int ebene) noexcept {
    try {
        return ebene != Direkt && Anwendung::Melde(std::current_exception());
    } catch (...) {
        return false;
    }
}

// Subscriptions -------------------------------------------------------------------------

/// Only watches the object: a control may keep the handles of what it subscribes to on itself.
class Abmeldung final : public Griff {
public:
    Abmeldung(TervanObject* objekt, Wertspeicher<>& speicher, Wertspeicher<>::Handler beobachter)
        : objekt_(objekt), speicher_(&speicher), beobachter_(std::move(beobachter)) {}

    void Dispose() override {
        if (!speicher_)
            return;
        if (Ref<TervanObject> objekt = objekt_.Hole()) {
            objekt->PruefeZugriff();
            speicher_->Beobachter -= beobachter_;
        }
        speicher_ = nullptr;
        beobachter_ = {};
    }

private:
    Schwach<TervanObject> objekt_;
    Wertspeicher<>* speicher_; // null once the subscription has ended
    Wertspeicher<>::Handler beobachter_;
};

Ref<Griff> TervanObject::Beobachte(const TervanProperty<>& eigenschaft, Wertspeicher<>::Handler beobachter) {
    PruefeZugriff();
    HoleNach(eigenschaft);
    auto& speicher = EigenerSpeicher(eigenschaft);
    speicher.Beobachter += beobachter;
    return Neu<Abmeldung>(this, speicher, std::move(beobachter));
}

Ref<Griff> TervanObject::Abonniere(const TervanProperty<>& eigenschaft, Rueckruf<> geaendert) {
    if (!geaendert)
        throw ArgumentNullException(u"geaendert");
    // A lambda, so that ending one subscription never ends another of the same action.
    return Beobachte(eigenschaft, [geaendert](TervanObject&, const void*, const void*) { geaendert(); });
}

// Inheritance -----------------------------------------------------------------------------

void TervanObject::SetzeVererbungsEltern(TervanObject* eltern) {
    PruefeZugriff();
    int ahnen = 0;
    for (const TervanObject* ahne = eltern; ahne; ahne = ahne->VererbungsEltern(), ahnen++)
        if (ahne == this)
            throw InvalidOperationException(
                u"Ein Objekt kann nicht von sich selbst oder einem seiner Nachkommen erben.");
    if (eltern && ahnen + Hoehe(*this, 1) > MaxEbenen)
        throw ArgumentException(Formatiere(u"Der Baum wäre tiefer als {0} Ebenen.", MaxEbenen), u"eltern");

    Lebensbereich bereich; // callbacks may drop the parent
    eltern_ = eltern;
    Sammler fehler;
    // A callback may have found another parent. Then everything comes from there already.
    for (auto* eigenschaft = TervanProperty<>::ersteVererbende_.load(std::memory_order_acquire);
         eigenschaft && eltern_ == eltern;
         eigenschaft = eigenschaft->naechsteVererbende_.load(std::memory_order_acquire)) {
        const Wertspeicher<>* erbe = eltern ? eltern->Finde(*eigenschaft) : nullptr;
        if (erbe || SpeicherVon(*eigenschaft))
            fehler.Versuche([&] { eigenschaft->UebernimmVon(erbe, *this, 0); });
    }
    fehler.Wirf();
}

void TervanObject::LasseErbe() noexcept {
    if (!eltern_.Hole())
        for (size_t i = 0; i < anzahl_; i++)
            if (const TervanProperty<>& eigenschaft = Faecher()[i]->Eigenschaft; eigenschaft.Inherits())
                LasseErbe(eigenschaft, 0);
}

void TervanObject::LasseErbe(const TervanProperty<>& eigenschaft, int ebene) noexcept {
    if (!eigenschaft.LasseGeerbtes(*this) || ebene >= MaxEbenen)
        return;
    for (const Ref<TervanObject>& kind : NimmVererbungsStand())
        if (kind->eltern_ == this)
            kind->LasseErbe(eigenschaft, ebene + 1);
}

int TervanObject::Hoehe(const TervanObject& objekt, int ebene) {
    int hoehe = ebene;
    if (ebene < MaxEbenen)
        for (const Ref<TervanObject>& kind : objekt.NimmVererbungsStand())
            hoehe = std::max(hoehe, Hoehe(*kind, ebene + 1));
    return hoehe;
}

// Refusals --------------------------------------------------------------------------------

void TervanObject::WirfFremderThread() const {
    throw InvalidOperationException(Formatiere(
        u"Dieses Objekt gehört Thread {0}; Thread {1} darf es nicht ändern.", besitzerThread_, FadenId()));
}
void TervanObject::WirfNichtSetzbar(Vorrang stufe) {
    throw ArgumentOutOfRangeException(
        u"stufe", u"Setzbar sind die Stufen Theme bis Lokal; „Geerbt“ verwaltet der Baum.", WertText(stufe));
}
void TervanObject::WirfNurLesbar(const TervanProperty<>& eigenschaft) {
    throw InvalidOperationException(
        Formatiere(u"{0} ist nur lesbar; schreiben kann nur der Besitzer des Schlüssels.", eigenschaft));
}

} // namespace Tervan::UI
