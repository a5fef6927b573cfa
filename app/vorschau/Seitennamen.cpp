/*
 * Resolves the names that translated pages use to types, properties and resource keys of the
 * running program. A dotted path is cut at its last dot, and the owner's part goes through Typ,
 * which climbs the base classes of the pages in Seitenvorrat until a name is left that the vorrat
 * doesn't know. Nimm fills that store and has to run before classes of the project can be found.
 * Properties and keys are kept per path after the first lookup.
 */
#include "app/vorschau/Seitennamen.h"

#include "basis/fehler/Meldung.h"
#include "ui/core/CornerRadius.h"
#include "ui/core/Thickness.h"
#include "ui/core/eingabe/KeyGesture.h"
#include "ui/core/stil/Theme.h"
#include "ui/larix/LarixLaufzeit.h"
#include "ui/layout/GridLength.h"
#include "ui/media/Brush.h"
#include "ui/media/Werteliste.h"
#include "ui/themes/Themenwert.h"

namespace Tervan::UI::Designer {

using Markup::Laufzeit::LarixLaufzeit;

std::pair<std::u16string_view, std::u16string_view> Seitennamen::Trenne(std::u16string_view weg) {
    // Without a dot the first part is empty and the second is the whole path. Both are views into
    // the caller's text and must not outlive it.
    const size_t punkt = weg.rfind(u'.');
    return punkt == weg.npos ? std::pair(std::u16string_view(), weg)
                             : std::pair(weg.substr(0, punkt), weg.substr(punkt + 1));
}

const Tervan::Typ* Seitennamen::Werttyp(std::u16string_view name) {
    static const std::unordered_map<std::u16string_view, const Tervan::Typ*> typen = {
        {u"Tervan.UI.Thickness", &TypVon<Thickness>()},
        {u"Tervan.UI.CornerRadius", &TypVon<CornerRadius>()},
        {u"Tervan.UI.Media.Color", &TypVon<Media::Color>()},
        {u"Tervan.UI.Media.SolidColorBrush", &TypVon<Media::SolidColorBrush>()},
        {u"Tervan.UI.Media.PointCollection", &TypVon<Media::PointCollection>()},
        {u"Tervan.UI.Media.DoubleCollection", &TypVon<Media::DoubleCollection>()},
        {u"Tervan.UI.Layout.GridLength", &TypVon<Layout::GridLength>()},
        {u"Tervan.UI.Eingabe.KeyGesture", &TypVon<Eingabe::KeyGesture>()},
    };
    const auto gefunden = typen.find(name);
    return gefunden == typen.end() ? nullptr : gefunden->second;
}

void Seitenvorrat::Nimm(Protokoll::Abbild abbild) {
    if (!abbild.Ergaenzt)
        seiten_.clear();
    // A class that comes again gets a new entry without a parsed page, so the next Seite call
    // reads the new text. Pointers that Seite gave out before may dangle from here on.
    for (Protokoll::Abbild::Quelle& quelle : abbild.Quellen)
        seiten_[std::move(quelle.Klasse)] = {std::move(quelle.Text), nullptr};
    // A missing list keeps the earlier substitutes; a list that is there but empty removes them.
    if (!abbild.Klassen)
        return;
    vertretungen_.clear();
    for (Protokoll::Abbild::Klasse& klasse : *abbild.Klassen)
        vertretungen_[std::move(klasse.Name)] = std::move(klasse.Basis);
}

const Programmtext* Seitenvorrat::Seite(const std::u16string& klasse) {
    const auto seite = seiten_.find(klasse);
    if (seite == seiten_.end())
        return nullptr;
    auto& [text, gelesen] = seite->second;
    // If reading throws, the entry stays unread and the next call tries again.
    if (!gelesen)
        gelesen = Neu<Programmtext>(text);
    return gelesen.get();
}

const std::u16string* Seitenvorrat::Vertretung(const std::u16string& klasse) const {
    const auto vertretung = vertretungen_.find(klasse);
    return vertretung == vertretungen_.end() ? nullptr : &vertretung->second;
}

const Tervan::Typ& Seitennamen::Typ(const std::u16string& name) const {
    // Ends the climb when classes inherit in a circle: with A from B and B from A, the loop stops
    // after 32 steps.
    constexpr int tiefste = 32;
    std::u16string gesucht = name;
    for (int i = 0; i < tiefste; i++)
        if (const Programmtext* seite = vorrat_.Seite(gesucht))
            gesucht = seite->Basisklasse;
        else if (const std::u16string* vertretung = vorrat_.Vertretung(gesucht))
            gesucht = *vertretung;
        else
            break;
    // The full name has to match exactly, whatever Finde came up with. The message names what was
    // asked for, not where the climb ended.
    const Tervan::Typ* typ = Tervan::Typ::Finde(gesucht);
    if (!typ || typ->VollerName() != gesucht)
        throw NichtAusfuehrbar(Verbinde(u"„", name, u"“ gibt es in der Vorschau nicht."));
    return *typ;
}

const TervanProperty<>& Seitennamen::Feld(const std::u16string& weg) {
    // A lookup that throws leaves a null here, which counts as not yet looked up.
    const TervanProperty<>*& feld = felder_[weg];
    if (!feld) {
        const auto [besitzer, glied] = Trenne(weg);
        const std::u16string_view name = Eigenschaftsname(glied);
        const Tervan::Typ& typ = Typ(std::u16string(besitzer));
        // The type's own property goes first; an attached one is tried if there is none or it has
        // no Feld.
        auto eigenschaft = LarixLaufzeit::TryEigenschaft(typ, name);
        if (!eigenschaft || !eigenschaft->Feld)
            eigenschaft = LarixLaufzeit::TryAngehaengt(typ.Name(), name);
        if (!eigenschaft)
            throw NichtAusfuehrbar(Verbinde(u"„", weg, u"“ gibt es in der Vorschau nicht."));
        feld = eigenschaft->Feld;
        feld->OwnerType().RichteEin();
    }
    return *feld;
}

const RessourcenSchluessel<Ref<Objekt>>& Seitennamen::Schluessel(const std::u16string& weg) {
    // One path gives the same key object each time. It is built from the map's own copy of the
    // path, which doesn't move when others are added.
    const auto [ort, neu] = schluessel_.try_emplace(weg);
    if (neu)
        ort->second = std::make_unique<RessourcenSchluessel<Ref<Objekt>>>(ort->first);
    return *ort->second;
}

const RessourcenSchluessel<>* Seitennamen::Themenschluessel(std::u16string_view weg) {
    static const auto alle = [] {
        std::unordered_map<std::u16string_view, const RessourcenSchluessel<>*> nachName{
            {Theme::Schriftfamilie.Name(), &Theme::Schriftfamilie}};
        for (const auto* schluessel : Themes::Themenwert::Schluessel())
            nachName.emplace(schluessel->Name(), schluessel);
        return nachName;
    }();
    const auto [besitzer, name] = Trenne(weg);
    const auto finde = [&](std::u16string_view davor) {
        const auto gefunden = alle.find(Verbinde(davor, name));
        return gefunden == alle.end() ? nullptr : gefunden->second;
    };
    if (besitzer == u"Tervan.UI.Theme")
        return finde(u"");
    if (besitzer != u"Tervan.UI.Themes.ThemeFarben" && besitzer != u"Tervan.UI.Themes.ThemeMasse" &&
        besitzer != u"Tervan.UI.Themes.Fluent.Farben")
        return nullptr;
    // "Tervan.UI.Themes.Fluent.Farben.Akzent" has the name "Akzent", so "Theme.Akzent" is tried
    // first and "Fluent.Akzent" after it.
    const auto* eigener = finde(u"Theme.");
    return eigener ? eigener : finde(u"Fluent.");
}

} // namespace Tervan::UI::Designer
