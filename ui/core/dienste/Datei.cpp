/*
 * Holds files and folders by full path and trims dialog options to what a dialog can use. The
 * constructors of Pfaddatei and Pfadordner throw on a path that is not full, whereas Geprueft
 * turns an unusable start folder into an empty one.
 */
#include "ui/core/dienste/Datei.h"

#include "basis/dateien/Pfad.h"
#include "basis/fehler/Ausnahme.h"

namespace Tervan::UI::Dienste {

namespace {

constexpr size_t MaxTitel = 256, MaxTypen = 64, MaxPfad = 4096;

std::u16string VollerPfad(std::u16string_view pfad, const char16_t* meldung) {
    if (!Tervan::Pfad::IstVoll(pfad))
        throw ArgumentException(meldung, u"pfad");
    return Tervan::Pfad::Voll(pfad);
}

std::u16string GeprueftesZiel(std::u16string_view pfad) {
    // The length is tested first, so an overlong text never reaches the path functions; exactly
    // 4096 characters still pass.
    if (pfad.size() > MaxPfad || !Tervan::Pfad::IstVoll(pfad))
        return {};
    // Only these two failures mean "no start folder"; anything else travels on to the caller.
    try {
        return Tervan::Pfad::Voll(pfad);
    } catch (const ArgumentException&) {
        return {};
    } catch (const PathTooLongException&) {
        return {};
    }
}

} // namespace

std::u16string Datei::ToString() const { return std::u16string(Tervan::Pfad::Name(Pfad())); }

Pfaddatei::Pfaddatei(std::u16string_view pfad)
    : pfad_(VollerPfad(pfad, u"Eine Pfaddatei braucht einen vollen Pfad.")) {}

Pfadordner::Pfadordner(std::u16string_view pfad)
    : pfad_(Tervan::Pfad::OhneEndtrenner(VollerPfad(pfad, u"Ein Pfadordner braucht einen vollen Pfad."))) {}

std::u16string Pfadordner::Name() const {
    const std::u16string_view name = Tervan::Pfad::Name(pfad_);
    return name.empty() ? pfad_ : std::u16string(name);
}

DateiOeffnenOptionen DateiOeffnenOptionen::Geprueft() const {
    DateiOeffnenOptionen optionen = *this;
    optionen.Titel = Titel.substr(0, MaxTitel);
    // The minimum keeps resize from growing the list: 3 types stay 3, 100 become 64.
    optionen.Dateitypen.resize(std::min(Dateitypen.size(), MaxTypen));
    optionen.Startpfad = GeprueftesZiel(Startpfad);
    return optionen;
}

std::u16string DateiOeffnenOptionen::ToString() const {
    std::u16string typen;
    for (const Dateityp& typ : Dateitypen)
        typen += (typen.empty() ? u"" : u"; ") + typ.Name;
    // In the order of TERVAN_VERBUND, as names and values go to VerbundText in separate lists.
    const std::u16string werte[] = {Titel, WertText(Mehrfach), typen, Startpfad};
    return VerbundText(Typname, Feldnamen, werte);
}

OrdnerOptionen OrdnerOptionen::Geprueft() const {
    return {Titel.substr(0, MaxTitel), Mehrfach, GeprueftesZiel(Startpfad)};
}

} // namespace Tervan::UI::Dienste
