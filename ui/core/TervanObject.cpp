#include "ui/core/TervanObject.h"

#include "basis/Meldung.h"
#include "ui/core/Anwendung.h"
#include "ui/core/SignalArgs.h"

#include <thread>

namespace Tervan::UI {

TervanObject::~TervanObject() {
    for (const Fach& fach : faecher_)
        fach.Speicher->Eigenschaft.Zerstoere(fach.Speicher);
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

size_t TervanObject::Stelle(int32_t index) const {
    return std::lower_bound(faecher_.begin(), faecher_.end(), index,
                            [](const Fach& fach, int32_t i) { return fach.Index < i; }) -
           faecher_.begin();
}

namespace {

/// Other threads may read while the owner adds a property. Only they wait: the owner alone changes the list.
std::atomic_flag faecherSperre;

struct Faecherwache {
    Faecherwache() {
        while (faecherSperre.test_and_set(std::memory_order_acquire))
            std::this_thread::yield();
    }
    ~Faecherwache() { faecherSperre.clear(std::memory_order_release); }
};

} // namespace

Wertspeicher<>* TervanObject::Finde(const TervanProperty<>& eigenschaft) const {
    std::optional<Faecherwache> wache;
    if (FadenId() != besitzerThread_) [[unlikely]]
        wache.emplace();
    else if (wirdVerfolgt_) [[unlikely]]
        gelesene_.push_back(&eigenschaft);
    const int32_t index = eigenschaft.Index();
    const size_t stelle = Stelle(index);
    return stelle < faecher_.size() && faecher_[stelle].Index == index ? faecher_[stelle].Speicher : nullptr;
}

Wertspeicher<>& TervanObject::LegeAn(const TervanProperty<>& eigenschaft) {
    // Anybody may write an attached property, also before its owner was needed for anything else.
    eigenschaft.OwnerType().RichteEin();
    const int32_t index = eigenschaft.Index();
    if (index < 0)
        throw InvalidOperationException(Formatiere(u"{0} ist noch nicht registriert.", eigenschaft));

    Wertspeicher<>* speicher = eigenschaft.NeuerSpeicher(*this);
    const Faecherwache wache;
    if (faecher_.size() == faecher_.capacity())
        faecher_.reserve(std::max<size_t>(4, 2 * faecher_.size()));
    faecher_.insert(faecher_.begin() + Stelle(index), {index, speicher});
    return *speicher;
}

// Notification --------------------------------------------------------------------------

void TervanObject::Melde(const Wertspeicher<>& speicher, const void* alt, const void* neu, int ebene) {
    SignalArgs::Bereich bereich;
    const TervanProperty<>& eigenschaft = speicher.Eigenschaft;
    Sammler fehler;
    SignalArgs::Versuche(fehler, [&] {
        if (eigenschaft.geaendert_)
            eigenschaft.geaendert_(*this, alt, neu);
        if (hoertMit_)
            EigenschaftGeaendert(eigenschaft);
        // Whom the class's own reaction subscribed is told, too.
        speicher.Beobachter(*this, alt, neu);
    });
    if (eigenschaft.Inherits() && ebene + 1 < MaxEbenen)
        GibWeiter(speicher, ebene + 1, fehler);
    fehler.Wirf();
}

// Every child is given what holds at that moment: those before it may have changed it.
void TervanObject::GibWeiter(const Wertspeicher<>& speicher, int ebene, Sammler& fehler) {
    const KinderStand kinder = NimmVererbungsStand();
    for (const Ref<TervanObject>& kind : kinder)
        if (kind->eltern_ == this)
            fehler.Versuche([&] { speicher.Eigenschaft.UebernimmVon(&speicher, *kind, ebene); });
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
    auto& speicher = Hole(eigenschaft);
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
    for (Ref<TervanObject> ahne = eltern; ahne; ahne = ahne->eltern_.Hole(), ahnen++)
        if (ahne == this)
            throw InvalidOperationException(
                u"Ein Objekt kann nicht von sich selbst oder einem seiner Nachkommen erben.");
    if (ahnen + Hoehe(*this, 1) > MaxEbenen)
        throw ArgumentException(Formatiere(u"Der Baum wäre tiefer als {0} Ebenen.", MaxEbenen), u"eltern");

    Lebensbereich bereich; // callbacks may drop the parent
    eltern_ = eltern;
    Sammler fehler;
    // A callback may have found another parent. Then everything comes from there already.
    for (auto* eigenschaft = TervanProperty<>::ersteVererbende_.load(std::memory_order_acquire);
         eigenschaft && eltern_ == eltern;
         eigenschaft = eigenschaft->naechsteVererbende_.load(std::memory_order_acquire))
        fehler.Versuche(
            [&] { eigenschaft->UebernimmVon(eltern ? eltern->Finde(*eigenschaft) : nullptr, *this, 0); });
    fehler.Wirf();
}

void TervanObject::LasseErbe() noexcept {
    if (!eltern_.Hole())
        for (const Fach& fach : faecher_)
            if (fach.Speicher->Eigenschaft.Inherits())
                LasseErbe(fach.Speicher->Eigenschaft, 0);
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
