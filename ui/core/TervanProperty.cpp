/*
 * Registers properties, hands out their indexes and keeps the defaults that single classes set for
 * them. Registriere() appends a property to one process-wide directory, where its position becomes
 * its index, and links inheriting ones into a second list. NimmVorgabe() puts the default of a
 * class into the property's own list, which VorgabeFuer() searches by class. Writers share the
 * directory's mutex; the linked lists can be read without it, so an entry must be complete before
 * it is linked.
 */
#include "ui/core/TervanProperty.h"

#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "ui/core/TervanObject.h"

#include <mutex>

namespace Tervan::UI {

namespace {

/// All properties of the process. They are never taken out.
struct Verzeichnis {
    std::mutex schloss;
    std::vector<const TervanProperty<>*> alle; // each at its index
};
Verzeichnis& DasVerzeichnis() {
    // Built on first use, so it exists however early a class is set up.
    static Verzeichnis verzeichnis;
    return verzeichnis;
}

} // namespace

// The name is kept as a view, so its characters must outlive the property; the string literal from
// TERVAN_DEFINIERE does.
TervanProperty<>::TervanProperty(const Typ& besitzer, std::u16string_view name, const Typ& (*werttyp)(),
                                 const Aenderung& geaendert, Merkmale merkmale)
    : Klassenglied(besitzer), geaendert_(geaendert), name_(name), besitzer_(besitzer), werttyp_(werttyp),
      merkmale_(merkmale) {}

std::u16string TervanProperty<>::ToString() const { return Verbinde(besitzer_.Name(), u".", name_); }

// Registration ------------------------------------------------------------------------

void TervanProperty<>::Registriere() const {
    if (!StandardGilt())
        throw ArgumentException(
            Formatiere(u"Der Standardwert von „{0}“ besteht die eigene Validierung nicht.", name_),
            u"metadata");
    if (IstLeer(name_))
        throw ArgumentException(u"Eine Eigenschaft braucht einen Namen.", u"name");

    auto& verzeichnis = DasVerzeichnis();
    std::lock_guard wache(verzeichnis.schloss);
    auto& alle = verzeichnis.alle;
    // The members of a class are registered in one go, so those with the same owner stand at the end.
    for (size_t i = alle.size(); i-- > 0 && alle[i]->besitzer_ == besitzer_;)
        if (alle[i]->name_ == name_)
            throw ArgumentException(Formatiere(u"Die Eigenschaft „{0}“ ist für {1} bereits registriert.",
                                               name_, besitzer_.Name()),
                                    u"name");
    // The last index given is 65534; 65535 stays unused.
    if (alle.size() >= std::numeric_limits<uint16_t>::max()) // objects keep the indexes in two bytes
        throw InvalidOperationException(u"Es gibt zu viele Eigenschaften.");
    alle.push_back(this);
    index_.store(int32_t(alle.size() - 1), std::memory_order_relaxed);
    if (Inherits()) {
        // ende points to the link that the next inheriting property fills: first ersteVererbende_,
        // then naechsteVererbende_ of the latest one. The release store makes the index set above
        // visible to readers that load the link with acquire.
        static auto* ende = &ersteVererbende_;
        ende->store(this, std::memory_order_release);
        ende = &naechsteVererbende_;
    }
}

std::vector<const TervanProperty<>*> TervanProperty<>::Fuer(const Typ& typ) {
    // Has to come before the lock: setting up a class can register its properties, which takes the
    // same mutex.
    typ.RichteEin();
    auto& verzeichnis = DasVerzeichnis();
    std::lock_guard wache(verzeichnis.schloss);
    std::vector<const TervanProperty<>*> gefunden;
    for (auto* eigenschaft : verzeichnis.alle)
        if (!eigenschaft->Attached() && typ.IstEin(eigenschaft->besitzer_))
            gefunden.push_back(eigenschaft);
    return gefunden;
}

// Defaults of single classes -------------------------------------------------------------

void TervanProperty<>::PruefeVorgabe(const Typ& typ) const {
    typ.RichteEin(); // what a class says of itself comes before what others say
    // An attached property can get a default for a class unrelated to its owner, as long as that
    // class is a TervanObject.
    if (!typ.IstEin(TervanObject::Klasse()) || !(Attached() || typ.IstEin(besitzer_)))
        throw ArgumentException(Formatiere(u"{0} trägt die Eigenschaft {1} nicht.", typ.Name(), *this),
                                u"forType");
    if (typ == besitzer_)
        throw ArgumentException(
            Formatiere(u"Für {0} gilt der registrierte Standardwert von {1}.", typ.Name(), *this),
            u"forType");
}

void TervanProperty<>::NimmVorgabe(std::unique_ptr<const Vorgabe> vorgabe) const {
    std::lock_guard wache(DasVerzeichnis().schloss);
    auto* stelle = &vorgaben_;
    const Vorgabe* naechste;
    // Walks past deeper and equally deep classes: with depths 4 and 2 in the list, a 3 goes
    // between them. A class already present has the same depth, so it is met before the walk
    // stops.
    while ((naechste = stelle->load(std::memory_order_relaxed)) &&
           naechste->Klasse.Tiefe() >= vorgabe->Klasse.Tiefe()) {
        if (naechste->Klasse == vorgabe->Klasse)
            throw InvalidOperationException(Formatiere(
                u"Der Standardwert von {0} ist für {1} schon überschrieben.", *this, vorgabe->Klasse.Name()));
        stelle = &naechste->Naechste;
    }
    // The new entry must point to its follower before it is linked, or a reader could lose the
    // rest of the list.
    vorgabe->Naechste.store(naechste, std::memory_order_relaxed);
    stelle->store(vorgabe.release(), std::memory_order_release);
}

// The first match is the most derived class, as deeper ones come first. Null means that the
// registered default applies.
auto TervanProperty<>::VorgabeFuer(const Typ& typ) const -> const Vorgabe* {
    auto* vorgabe = vorgaben_.load(std::memory_order_acquire);
    while (vorgabe && !typ.IstEin(vorgabe->Klasse))
        vorgabe = vorgabe->Naechste.load(std::memory_order_acquire);
    // Objects of the owner itself have the registered default, whatever is said for their bases.
    return vorgabe && typ.IstEin(besitzer_) && besitzer_.IstEin(vorgabe->Klasse) ? nullptr : vorgabe;
}

// Refusals --------------------------------------------------------------------------------

void TervanProperty<>::WirfUngueltig(const std::u16string& wert) const {
    throw ArgumentException(Formatiere(u"Der Wert „{0}“ ist für {1} ungültig.", wert, *this), u"wert");
}
void TervanProperty<>::WirfFalscherStandard(const std::u16string& wert) const {
    throw ArgumentException(Formatiere(u"Der Standardwert „{0}“ ist für {1} ungültig.", wert, *this),
                            u"defaultValue");
}
void TervanProperty<>::WirfUnpassend() const {
    throw ArgumentException(Formatiere(u"Der Wert passt nicht zu {0} ({1}).", *this, Werttyp().Name()),
                            u"wert");
}

} // namespace Tervan::UI
