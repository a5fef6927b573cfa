#include "app/vorschau/Seitenbau.h"

#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "basis/zahlen/TimeSpan.h"
#include "basis/zahlen/Zahl.h"
#include "ui/controls/listen/ItemsPanelTemplate.h"
#include "ui/core/CornerRadius.h"
#include "ui/core/FrameworkElement.h"
#include "ui/core/Thickness.h"
#include "ui/core/eingabe/KeyGesture.h"
#include "ui/core/stil/Style.h"
#include "ui/core/stil/Theme.h"
#include "ui/larix/LarixLaufzeit.h"
#include "ui/larix/Werteleser.h"
#include "ui/layout/GridLength.h"
#include "ui/media/Brush.h"
#include "ui/media/PathGeometry.h"
#include "ui/media/Werteliste.h"
#include "ui/themes/Themenwert.h"
#include "ui/vorlagen/ControlTemplate.h"
#include "ui/vorlagen/DataTemplate.h"

namespace Tervan::UI::Designer {

using Controls::ControlTemplate;
using Controls::VorlagenKontext;
using Markup::Werteleser;
using Markup::Laufzeit::LarixEigenschaft;
using Markup::Laufzeit::LarixLaufzeit;
using Form = Ausdruck::Form;

namespace {

constexpr int MaxTiefe = 32;
constexpr size_t MaxHinweise = 20;

/// The statement can't run here. An empty message: because an earlier one could not.
TERVAN_AUSNAHME(NichtAusfuehrbar, Ausnahme, u"");

constexpr const char16_t* OhneHandler = u"Ereignishandler laufen in der Vorschau nicht.";
constexpr const char16_t* OhneDaten = u"Bindungen an Daten bleiben in der Vorschau leer.";
constexpr const char16_t* OhneCode = u"Die Vorschau zeigt die Seite ohne ihren Code-Behind.";

/// "A.B.C" as "A.B" and "C".
std::pair<std::u16string_view, std::u16string_view> Trenne(std::u16string_view weg) {
    const size_t punkt = weg.rfind(u'.');
    return punkt == weg.npos ? std::pair(std::u16string_view(), weg)
                             : std::pair(weg.substr(0, punkt), weg.substr(punkt + 1));
}

/// Values that are made of numbers or a text, as a reader of texts knows them.
const Typ* Werttyp(std::u16string_view name) {
    static const std::unordered_map<std::u16string_view, const Typ*> typen = {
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

/// Brushes never change here, but generated code makes one and then gives it its colour. That colour, if the
/// statement makes a brush.
const Ausdruck* Pinselfarbe(const std::vector<Anweisung>& block, const Anweisung& anweisung) {
    if (anweisung.Art != Anweisung::Form::Variable || anweisung.Wert->Art != Form::Neu ||
        anweisung.Wert->Weg != u"Tervan.UI.Media.SolidColorBrush" || !anweisung.Wert->Teile.empty())
        return nullptr;
    for (const Anweisung& a : block)
        if (a.Art == Anweisung::Form::Zuweisung && a.Ziel->Art == Form::Glied && a.Ziel->Name == u"Color" &&
            a.Ziel->Teile[0]->Name == anweisung.Name)
            return a.Wert;
    return nullptr;
}

bool IstRahmenwerk(std::u16string_view weg) {
    return weg.starts_with(u"Tervan.UI.") || weg.starts_with(u"System.");
}

} // namespace

struct Seitenbau::Bereich {
    Umgebung Aussen;
    const Programmtext* Text = nullptr;
    std::unordered_map<std::u16string_view, Wert> Variablen;

    const Wert* Finde(std::u16string_view name) const {
        for (const Bereich* b = this; b; b = b->Aussen.get())
            if (const auto v = b->Variablen.find(name); v != b->Variablen.end())
                return &v->second;
        return nullptr;
    }
};

Seitenbau::Seitenbau(Protokoll::Abbild abbild) {
    for (Protokoll::Abbild::Quelle& quelle : abbild.Quellen)
        try {
            auto seite = Neu<Programmtext>(std::move(quelle.Text));
            seiten_[seite->Klassenname] = seite;
        } catch (const Ausnahme& fehler) {
            Hinweis(Verbinde(quelle.Pfad, u": ", fehler.Nachricht()));
        }
    for (Protokoll::Abbild::Klasse& klasse : abbild.Klassen)
        klassen_[std::move(klasse.Name)] = std::move(klasse.Basis);
}

/// Templates keep the variables that their functions use, and stand in some of them.
Seitenbau::~Seitenbau() {
    Lebensbereich leben;
    for (const auto& schwach : umgebungen_)
        if (const Umgebung umgebung = schwach.lock())
            umgebung->Variablen.clear();
}

void Seitenbau::Hinweis(std::u16string text) {
    if (!text.empty() && hinweise_.size() < MaxHinweise && std::ranges::find(hinweise_, text) == hinweise_.end())
        hinweise_.push_back(std::move(text));
}

const Seitenbau::Ort* Seitenbau::Herkunft(const Objekt& element) const {
    const auto gefunden = herkunft_.find(&element);
    return gefunden == herkunft_.end() ? nullptr : &gefunden->second.Ort;
}
Objekt* Seitenbau::Element(Ort ort) const {
    for (const auto& [objekt, gemerkt] : herkunft_)
        if (gemerkt.Ort == ort)
            return gemerkt.Element.get();
    return nullptr;
}

// Names -------------------------------------------------------------------------------------

/// The class of the framework that a name means, or that stands for one of the project.
const Typ& Seitenbau::Typ(const std::u16string& name) const {
    std::u16string gesucht = name;
    for (int i = 0; i < MaxTiefe; i++)
        if (const auto seite = seiten_.find(gesucht); seite != seiten_.end())
            gesucht = seite->second->Basisklasse;
        else if (const auto klasse = klassen_.find(gesucht); klasse != klassen_.end())
            gesucht = klasse->second;
        else
            break;
    const Tervan::Typ* typ = Tervan::Typ::Finde(gesucht);
    if (!typ || typ->VollerName() != gesucht)
        throw NichtAusfuehrbar(Verbinde(u"„", name, u"“ gibt es in der Vorschau nicht."));
    return *typ;
}

const TervanProperty<>& Seitenbau::Feld(const std::u16string& weg) {
    const TervanProperty<>*& feld = felder_[weg];
    if (!feld) {
        const auto [besitzer, glied] = Trenne(weg);
        const std::u16string_view name = Eigenschaftsname(glied);
        const Tervan::Typ& typ = Typ(std::u16string(besitzer));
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

const RessourcenSchluessel<Ref<Objekt>>& Seitenbau::Schluessel(const std::u16string& weg) {
    const auto [ort, neu] = schluessel_.try_emplace(weg);
    if (neu)
        ort->second = std::make_unique<RessourcenSchluessel<Ref<Objekt>>>(ort->first);
    return *ort->second;
}

const RessourcenSchluessel<>& Seitenbau::Schluessel(const Wert& wert) {
    if (!wert.Schluessel)
        throw NichtAusfuehrbar();
    return *wert.Schluessel;
}

/// Fluent.Farben.X, ThemeFarben.X, ThemeMasse.X and Theme.X name keys of the theme; null for all others.
const RessourcenSchluessel<>* Seitenbau::Themenschluessel(std::u16string_view weg) {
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
    const auto* eigener = finde(u"Theme.");
    return eigener ? eigener : finde(u"Fluent.");
}

bool Seitenbau::LoeseVerweise() {
    const auto verweise = std::exchange(verweise_, {});
    for (const auto& [element, feld, schluessel] : verweise)
        if (const Ref<Objekt>* wert = element->SucheRessource(schluessel))
            feld.SchreibeIn(*element, Passend({*wert}, feld.Werttyp()));
    return !verweise.empty();
}

// Objects -----------------------------------------------------------------------------------

Ref<Objekt> Seitenbau::Erzeuge(const std::u16string& klasse) {
    const auto seite = seiten_.find(klasse);
    Ref<Objekt> objekt;
    if (seite == seiten_.end()) {
        const Tervan::Typ& typ = Typ(klasse);
        if (klassen_.contains(klasse))
            Hinweis(Verbinde(u"„", klasse, u"“ ist in C# geschrieben; die Vorschau zeigt dafür „", typ.Name(),
                             u"“."));
        objekt = typ.Erzeuge();
        if (!objekt)
            throw NichtAusfuehrbar(Verbinde(u"„", klasse, u"“ lässt sich in der Vorschau nicht anlegen."));
        return objekt;
    }
    if (tiefe_ == MaxTiefe)
        throw NichtAusfuehrbar(Verbinde(u"„", klasse, u"“ enthält sich selbst."));
    const Programmtext& text = *seite->second;
    tiefe_++;
    Endlich(
        [&] {
            objekt = Erzeuge(text.Basisklasse);
            if (!Tervan::Als<ResourceDictionary>(objekt))
                Hinweis(OhneCode);
            const Umgebung umgebung = NeueUmgebung(nullptr);
            umgebung->Text = &text;
            umgebung->Variablen[u"this"] = {objekt};
            Fuehre(text.Aufbau, umgebung);
        },
        [&] { tiefe_--; });
    return objekt;
}

Seitenbau::Umgebung Seitenbau::NeueUmgebung(Umgebung aussen) {
    auto umgebung = std::make_shared<Bereich>();
    umgebung->Text = aussen ? aussen->Text : nullptr;
    umgebung->Aussen = std::move(aussen);
    umgebungen_.push_back(umgebung);
    return umgebung;
}

// Statements --------------------------------------------------------------------------------

Seitenbau::Wert Seitenbau::Fuehre(const std::vector<Anweisung>& block, const Umgebung& umgebung) {
    for (const Anweisung& anweisung : block) {
        if (anweisung.Art == Anweisung::Form::Rueckgabe)
            return Lies(*anweisung.Wert, umgebung);
        try {
            if (const Ausdruck* farbe = Pinselfarbe(block, anweisung))
                umgebung->Variablen[anweisung.Name] = {Passend(*farbe, TypVon<Media::SolidColorBrush>(), umgebung)};
            else
                Fuehre(anweisung, umgebung);
        } catch (const Ausnahme& fehler) {
            Hinweis(fehler.Nachricht());
        }
    }
    return {};
}

void Seitenbau::Fuehre(const Anweisung& a, const Umgebung& umgebung) {
    switch (a.Art) {
    case Anweisung::Form::Variable:
        umgebung->Variablen[a.Name] = Lies(*a.Wert, umgebung);
        break;
    case Anweisung::Form::Zuweisung:
        Weise(*a.Ziel, Lies(*a.Wert, umgebung), umgebung);
        break;
    case Anweisung::Form::Abonnement:
        throw NichtAusfuehrbar(OhneHandler);
    default:
        Lies(*a.Wert, umgebung);
    }
}

void Seitenbau::Weise(const Ausdruck& ziel, const Wert& wert, const Umgebung& umgebung) {
    if (ziel.Art != Form::Glied)
        throw NichtAusfuehrbar();
    const Ref<Objekt> objekt = Lies(*ziel.Teile[0], umgebung).Objekt;
    if (!objekt)
        throw NichtAusfuehrbar();
    if (IstGenau<Media::SolidColorBrush>(objekt.get()))
        return; // it has its colour
    const auto eigenschaft = LarixLaufzeit::TryEigenschaft(objekt->GetType(), ziel.Name);
    if (eigenschaft && eigenschaft->IstSetzbar())
        eigenschaft->Setze(*objekt, Passend(wert, eigenschaft->Werttyp()));
    else if (ziel.Teile[0]->Name != u"this") // there it is the field of a named element
        throw NichtAusfuehrbar(Verbinde(u"„", ziel.Name, u"“ von „", objekt->GetType().Name(),
                                        u"“ bleibt in der Vorschau, wie es ist."));
}

Seitenbau::Wert Seitenbau::Rufe(const Ausdruck& funktion, const Umgebung& umgebung,
                                std::span<const Ref<Objekt>> argumente) {
    const Umgebung innen = NeueUmgebung(umgebung);
    for (size_t i = 0; i < std::min(argumente.size(), funktion.Parameter.size()); i++)
        innen->Variablen[funktion.Parameter[i]] = {argumente[i]};
    return Fuehre(funktion.Rumpf, innen);
}

// Expressions -------------------------------------------------------------------------------

Seitenbau::Wert Seitenbau::Lies(const Ausdruck& a, const Umgebung& umgebung) {
    switch (a.Art) {
    case Form::Konstante:
        return {a.Wert};
    case Form::Name:
        if (const Wert* wert = umgebung->Finde(a.Name))
            return *wert;
        throw NichtAusfuehrbar();
    case Form::Weg:
        return LiesWeg(a.Weg);
    case Form::Typ:
        return {.Typ = &Typ(a.Weg)};
    case Form::Glied:
        return LiesGlied(a, umgebung);
    case Form::Aufruf:
        return Aufruf(a, umgebung);
    case Form::Neu:
        return Neues(a, umgebung);
    case Form::Reihe: {
        std::u16string text;
        for (const Ausdruck* teil : a.Teile)
            text.append(text.empty() ? u"" : u",").append(AlsText(Lies(*teil, umgebung)));
        return {.Text = std::move(text), .IstText = true};
    }
    case Form::Wahl:
        return Lies(*a.Teile[Wahr(*a.Teile[0], umgebung) ? 1 : 2], umgebung);
    case Form::Und:
        return {Verpacke(Wahr(*a.Teile[0], umgebung) && Wahr(*a.Teile[1], umgebung))};
    case Form::Oder:
        return {Verpacke(Wahr(*a.Teile[0], umgebung) || Wahr(*a.Teile[1], umgebung))};
    case Form::Nicht:
        return {Verpacke(!Wahr(*a.Teile[0], umgebung))};
    case Form::Gleich:
        return {Verpacke(AlsText(Lies(*a.Teile[0], umgebung)) == AlsText(Lies(*a.Teile[1], umgebung)))};
    case Form::Funktion:
        break;
    }
    throw NichtAusfuehrbar(OhneCode);
}

bool Seitenbau::Wahr(const Ausdruck& a, const Umgebung& umgebung) {
    const Wert wert = Lies(a, umgebung);
    const bool* wahr = Entpacke<bool>(wert.Objekt);
    return wahr && *wahr;
}

/// A field of a property, a key, a number that has a name, or a member of an enumeration.
Seitenbau::Wert Seitenbau::LiesWeg(const std::u16string& weg) {
    const auto [besitzer, name] = Trenne(weg);
    if (besitzer.ends_with(u".Schluessel"))
        return {.Schluessel = &Schluessel(weg)};
    if (const auto* schluessel = Themenschluessel(weg))
        return {.Schluessel = schluessel};
    if (!IstRahmenwerk(weg) && besitzer != u"double" && besitzer != u"float")
        throw NichtAusfuehrbar(Verbinde(u"„", weg, u"“ kennt nur der Code des Projekts."));
    if (name.ends_with(u"Property"))
        return {.Feld = &Feld(weg)};
    if (name == u"NaN")
        return {Verpacke(std::numeric_limits<double>::quiet_NaN())};
    if (name == u"PositiveInfinity" || name == u"NegativeInfinity")
        return {Verpacke(std::numeric_limits<double>::infinity() * (name[0] == u'P' ? 1 : -1))};
    return {.Text = std::u16string(name), .IstText = true};
}

Seitenbau::Wert Seitenbau::LiesGlied(const Ausdruck& a, const Umgebung& umgebung) {
    const Ausdruck& links = *a.Teile[0];
    if (links.Art == Form::Name && links.Name == u"Schluessel" && !umgebung->Finde(links.Name))
        return {.Schluessel = &Schluessel(Verbinde(umgebung->Text->Klassenname, u".Schluessel.", a.Name))};
    const Ref<Objekt> objekt = Lies(links, umgebung).Objekt;
    if (auto* element = Tervan::Als<FrameworkElement>(objekt); element && a.Name == u"Resources")
        return {Ref<Objekt>(&element->Resources())};
    const auto eigenschaft =
        objekt ? LarixLaufzeit::TryEigenschaft(objekt->GetType(), a.Name) : std::nullopt;
    if (eigenschaft && eigenschaft->Feld)
        return {eigenschaft->Feld->LiesAus(static_cast<TervanObject&>(*objekt))};
    if (eigenschaft && eigenschaft->Glied->Lies)
        return {eigenschaft->Glied->Lies(*objekt)};
    throw NichtAusfuehrbar(OhneCode);
}

Seitenbau::Wert Seitenbau::Neues(const Ausdruck& a, const Umgebung& umgebung) {
    const auto name = Trenne(a.Weg).second;
    if (a.Weg == u"Tervan.UI.Style") {
        const Wert grund = Lies(*a.Teile.at(1), umgebung);
        return {Neu<Style>(*Lies(*a.Teile[0], umgebung).Typ, Tervan::Als<Style>(grund.Objekt))};
    }
    if (name == u"DataTemplate" || name == u"ItemsPanelTemplate")
        return {Vorlage(a, a.Teile, umgebung)};
    if (!a.Teile.empty() && IstRahmenwerk(a.Weg)) {
        std::u16string text;
        for (const Ausdruck* teil : a.Teile)
            text.append(text.empty() ? u"" : u",").append(AlsText(Lies(*teil, umgebung)));
        const Tervan::Typ* typ = Werttyp(a.Weg);
        if (Ref<Objekt> wert = typ ? Werteleser::TryLies(text, *typ) : nullptr)
            return {wert};
        return {.Text = std::move(text), .IstText = true};
    }
    const Ref<Objekt> objekt = Erzeuge(a.Weg);
    for (const auto& [glied, wert] : a.Gesetzt)
        if (const auto eigenschaft = LarixLaufzeit::TryEigenschaft(objekt->GetType(), glied))
            eigenschaft->Setze(*objekt, Passend(*wert, eigenschaft->Werttyp(), umgebung));
    return {objekt};
}

// Calls -------------------------------------------------------------------------------------

Seitenbau::Wert Seitenbau::Aufruf(const Ausdruck& a, const Umgebung& umgebung) {
    const Ausdruck& was = *a.Teile[0];
    const Argumente argumente = Argumente(a.Teile).subspan(1);
    if (was.Art == Form::Weg)
        return Statisch(was, argumente, umgebung);
    if (was.Art == Form::Glied)
        return Methode(was, argumente, umgebung);
    throw NichtAusfuehrbar(OhneCode);
}

Seitenbau::Wert Seitenbau::Statisch(const Ausdruck& was, Argumente argumente, const Umgebung& umgebung) {
    const auto [besitzer, name] = Trenne(was.Weg);
    const std::u16string_view klasse = Trenne(besitzer).second;
    const auto argument = [&](size_t i) { return Lies(*argumente[i], umgebung); };
    if (klasse == u"Herkunft") {
        const Ref<Objekt> element = argument(0).Objekt;
        const auto zahl = [&](size_t i) { return int32_t(*Entpacke<int64_t>(argument(i).Objekt)); };
        herkunft_[element.get()] = {element, {zahl(1), zahl(2)}};
        return {};
    }
    if (!IstRahmenwerk(was.Weg))
        throw NichtAusfuehrbar(Verbinde(u"„", was.Weg, u"“ kennt nur der Code des Projekts."));
    if (klasse == u"LarixHilfen" && name == u"Ressource") {
        const Ref<Objekt>* wert = Als<ResourceDictionary>(argument(0)).Suche(Schluessel(argument(1)));
        if (!wert)
            throw NichtAusfuehrbar();
        return {*wert};
    }
    if (klasse == u"LarixHilfen" && name == u"Stil")
        return {Neu<Style>(*argument(0).Typ, Tervan::Als<Style>(argument(1).Objekt))};
    if (klasse == u"LarixHilfen")
        return {Passend(argument(0), TypVon<Media::PathGeometry>())};
    if (klasse == u"ControlTemplate")
        return {Vorlage(was, argumente, umgebung)};
    if (klasse == u"Trigger" && name == u"Wenn") {
        auto trigger = Neu<Trigger>();
        const TervanProperty<>& feld = *argument(0).Feld;
        trigger->Bedingungen.Add({feld, Passend(argument(1), feld.Werttyp())});
        return {trigger};
    }
    if (klasse == u"Trigger" || klasse == u"BindingPath" || klasse == u"KonverterErweiterung" ||
        klasse == u"Zellbindung")
        throw NichtAusfuehrbar(OhneDaten);
    if (name == u"FromArgb") {
        std::u16string farbe = u"#";
        for (size_t i = 0; i < 4; i++)
            farbe += HexText(uint64_t(*Entpacke<int64_t>(argument(i).Objekt)), 2);
        return {Werteleser::TryLies(farbe, TypVon<Media::Color>())};
    }
    if (name == u"Star")
        return {Werteleser::TryLies(AlsText(argument(0)) + u'*', TypVon<Layout::GridLength>())};
    if (name == u"FromTicks")
        return {Verpacke(TimeSpan(*Entpacke<int64_t>(argument(0).Objekt)))};
    if (name == u"Equals")
        return {Verpacke(AlsText(argument(0)) == AlsText(argument(1)))};
    if (const Tervan::Typ* typ = Werttyp(besitzer)) // Pixel, Parse
        return {Passend({.Text = AlsText(argument(0)), .IstText = true}, *typ)};
    if (name.starts_with(u"Set") && argumente.size() == 2) {
        const TervanProperty<>& feld = Feld(Verbinde(besitzer, u".", name.substr(3), u"Property"));
        feld.SchreibeIn(Als<TervanObject>(argument(0)), Passend(argument(1), feld.Werttyp()));
        return {};
    }
    throw NichtAusfuehrbar(Verbinde(u"„", was.Weg, u"“ gibt es in der Vorschau nicht."));
}

Seitenbau::Wert Seitenbau::Methode(const Ausdruck& was, Argumente argumente, const Umgebung& umgebung) {
    if (was.Name == u"Add") {
        Fuege(*was.Teile[0], Lies(*argumente[0], umgebung), umgebung);
        return {};
    }
    const Ref<Objekt> objekt = Lies(*was.Teile[0], umgebung).Objekt;
    if (!objekt)
        throw NichtAusfuehrbar();
    if (auto* buch = Tervan::Als<ResourceDictionary>(objekt)) {
        const Wert wert = Lies(*argumente[1], umgebung);
        buch->Setze(Schluessel(Schluessel(Lies(*argumente[0], umgebung)).ToString()),
                    wert.IstText ? Verpacke(wert.Text) : wert.Objekt);
        return {};
    }
    if (auto* stil = Tervan::Als<Style>(objekt)) {
        if (was.Name == u"Mit")
            stil->Triggers.Add(&Als<Trigger>(Lies(*argumente[0], umgebung)));
        else
            Setze(*stil, argumente, umgebung);
        return {objekt};
    }
    if (auto* trigger = Tervan::Als<Trigger>(objekt)) {
        if (was.Name == u"UndDaten")
            throw NichtAusfuehrbar(OhneDaten);
        const Wert feld = Lies(*argumente[0], umgebung);
        if (was.Name == u"Und")
            trigger->Bedingungen.Add({*feld.Feld, Passend(*argumente[1], feld.Feld->Werttyp(), umgebung)});
        else
            Setze(*trigger, argumente, umgebung);
        return {objekt};
    }
    if (auto* kontext = Tervan::Als<VorlagenKontext>(objekt)) {
        if (was.Name == u"Teil") {
            // Names of parts must last as long as the template.
            static std::map<std::u16string, int> namen;
            const std::u16string name = AlsText(Lies(*argumente[0], umgebung));
            return {kontext->Teil(namen.try_emplace(name).first->first,
                                  Ref<UIElement>(&Als<UIElement>(Lies(*argumente[1], umgebung))))};
        }
        BindeVorlage(was.Name == u"BindeWenn", kontext->Ziel(), argumente, umgebung);
        return {};
    }
    if (auto* element = Tervan::Als<TervanObject>(objekt))
        return AmElement(*element, was.Name, argumente, umgebung);
    throw NichtAusfuehrbar(OhneCode);
}

template <typename T>
void Seitenbau::Setze(T& stil, Argumente argumente, const Umgebung& umgebung) {
    const TervanProperty<>& feld = *Lies(*argumente[0], umgebung).Feld;
    const Wert wert = Lies(*argumente[1], umgebung);
    stil.Setters.Add(wert.Schluessel ? Setter(feld, wert.Schluessel)
                                     : Setter(feld, Passend(wert, feld.Werttyp())));
}

void Seitenbau::Fuege(const Ausdruck& liste, const Wert& wert, const Umgebung& umgebung) {
    if (liste.Art != Form::Glied)
        throw NichtAusfuehrbar(OhneCode);
    const Ref<Objekt> objekt = Lies(*liste.Teile[0], umgebung).Objekt;
    if (auto* buch = Tervan::Als<ResourceDictionary>(objekt))
        return buch->MergedDictionaries.Add(&Als<ResourceDictionary>(wert));
    const auto eigenschaft =
        objekt ? LarixLaufzeit::TryEigenschaft(objekt->GetType(), liste.Name) : std::nullopt;
    if (!eigenschaft || !eigenschaft->IstListe())
        throw NichtAusfuehrbar(objekt ? Verbinde(u"„", liste.Name, u"“ von „", objekt->GetType().Name(),
                                                 u"“ bleibt in der Vorschau leer.")
                                      : std::u16string());
    eigenschaft->Fuege(*objekt, Passend(wert, eigenschaft->Werttyp()));
}

Seitenbau::Wert Seitenbau::AmElement(TervanObject& element, std::u16string_view name, Argumente argumente,
                                     const Umgebung& umgebung) {
    if (name == u"AddHandler")
        throw NichtAusfuehrbar(OhneHandler);
    if (name == u"SetBinding")
        return Binde(element, argumente, umgebung), Wert();
    const TervanProperty<>* feld = Lies(*argumente[0], umgebung).Feld;
    if (!feld)
        throw NichtAusfuehrbar(OhneCode);
    if (name == u"GetValue")
        return {feld->LiesAus(element)};
    const Wert wert = Lies(*argumente[1], umgebung);
    if (name == u"SetResourceReference") {
        verweise_.push_back({Ref(&Als<FrameworkElement>({Ref<Objekt>(&element)})), *feld, Schluessel(wert)});
    } else {
        feld->SchreibeIn(element, Passend(wert, feld->Werttyp()));
    }
    return {};
}

/// From one element to another. There are no data here: their bindings give what they have for that case.
void Seitenbau::Binde(TervanObject& ziel, Argumente argumente, const Umgebung& umgebung) {
    const TervanProperty<>& feld = *Lies(*argumente[0], umgebung).Feld;
    const Ausdruck& bindung = *argumente[1];
    const auto angabe = [&](std::u16string_view name) -> const Ausdruck* {
        for (const auto& [glied, wert] : bindung.Gesetzt)
            if (glied == name)
                return wert;
        return nullptr;
    };
    const Ausdruck* pfad = bindung.Teile.empty() ? nullptr : bindung.Teile[0];
    if (!angabe(u"Source") || !pfad || pfad->Art != Form::Aufruf ||
        !pfad->Teile[0]->Weg.ends_with(u"BindingPath.Eigenschaft")) {
        if (const Ausdruck* ersatz = angabe(u"FallbackValue"))
            feld.SchreibeIn(ziel, Passend(*ersatz, feld.Werttyp(), umgebung));
        throw NichtAusfuehrbar(OhneDaten);
    }
    const TervanProperty<>& quellfeld = *Lies(*pfad->Teile.at(1), umgebung).Feld;
    const Ref<Objekt> quelle = Lies(*angabe(u"Source"), umgebung).Objekt;
    const auto uebertrage = [&feld, &quellfeld, von = Schwach<Objekt>(quelle.get()),
                             nach = Schwach<TervanObject>(&ziel)] {
        const Ref<Objekt> a = von.Hole();
        const Ref<TervanObject> b = nach.Hole();
        if (!a || !b)
            return;
        const Ref<Objekt> wert = quellfeld.LiesAus(static_cast<TervanObject&>(*a));
        if (const auto passend = Werteleser::TryWandle(wert, feld.Werttyp(), true))
            feld.SchreibeIn(*b, *passend);
    };
    Als<TervanObject>({quelle}).Abonniere(quellfeld, Rueckruf<>(uebertrage));
    uebertrage();
}

// Templates ---------------------------------------------------------------------------------

Ref<Objekt> Seitenbau::Vorlage(const Ausdruck& was, Argumente argumente, const Umgebung& umgebung) {
    const Ausdruck& funktion = *argumente[0];
    if (funktion.Art != Form::Funktion)
        throw NichtAusfuehrbar(OhneCode);
    const auto baue = [this, &funktion, umgebung](std::initializer_list<Ref<Objekt>> werte) {
        return Rufe(funktion, umgebung, std::span(werte.begin(), werte.size())).Objekt;
    };
    if (was.Weg.ends_with(u".DataTemplate"))
        return Neu<Controls::DataTemplate>([baue](Objekt* inhalt) {
            return Ref<UIElement>(Tervan::Als<UIElement>(baue({Ref<Objekt>(inhalt)})));
        });
    if (was.Weg.ends_with(u".ItemsPanelTemplate"))
        return Neu<Controls::ItemsPanelTemplate>(
            [baue] { return Ref<Layout::Panel>(Tervan::Als<Layout::Panel>(baue({}))); });
    return Neu<ControlTemplate>(Typ(was.Typargument), [baue](Controls::Control& control, VorlagenKontext& k) {
        return Ref<UIElement>(Tervan::Als<UIElement>(baue({Ref<Objekt>(&control), Ref<Objekt>(&k)})));
    });
}

/// Binde(element, property, source property), or with a function and the properties on which it depends;
/// BindeWenn has a condition before the function.
void Seitenbau::BindeVorlage(bool bedingt, Objekt& control, Argumente argumente, const Umgebung& umgebung) {
    const Ref<Objekt> ziel = Lies(*argumente[0], umgebung).Objekt;
    const TervanProperty<>& feld = *Lies(*argumente[1], umgebung).Feld;
    const Ausdruck* wann = bedingt ? argumente[2] : nullptr;
    const Ausdruck* funktion = argumente[bedingt ? 3 : 2];
    const bool direkt = funktion->Art != Form::Funktion;
    const auto rechne = [this, &feld, wann, funktion, direkt, umgebung, von = Schwach<Objekt>(&control),
                         nach = Schwach<Objekt>(ziel.get())] {
        const Ref<Objekt> quelle[] = {von.Hole()}, element = nach.Hole();
        if (!quelle[0] || !element)
            return;
        auto& b = static_cast<TervanObject&>(*element);
        if (wann) {
            const bool* gilt = Entpacke<bool>(Rufe(*wann, umgebung, quelle).Objekt);
            if (!gilt || !*gilt)
                return b.ClearValue(feld);
        }
        const Wert wert = direkt ? Wert{Lies(*funktion, umgebung).Feld->LiesAus(
                                       static_cast<TervanObject&>(*quelle[0]))}
                                 : Rufe(*funktion, umgebung, quelle);
        feld.SchreibeIn(b, Passend(wert, feld.Werttyp()));
    };
    for (const Ausdruck* quelle : argumente.subspan(bedingt || direkt ? (bedingt ? 4 : 2) : 3))
        if (const Wert wert = Lies(*quelle, umgebung); wert.Feld)
            static_cast<TervanObject&>(control).Abonniere(*wert.Feld, Rueckruf<>(rechne));
    rechne();
}

// Values ------------------------------------------------------------------------------------

template <typename T>
T& Seitenbau::Als(const Wert& wert) const {
    if (T* objekt = Tervan::Als<T>(wert.Objekt))
        return *objekt;
    throw NichtAusfuehrbar();
}

std::u16string Seitenbau::AlsText(const Wert& wert) const {
    if (wert.IstText || !wert.Objekt)
        return wert.Text;
    return Werteleser::TrySchreibe(*wert.Objekt).value_or(wert.Objekt->ToString());
}

/// The value as the property takes it.
Ref<Objekt> Seitenbau::Passend(const Wert& wert, const Tervan::Typ& ziel) const {
    if (!wert.IstText && (!wert.Objekt || wert.Objekt->GetType() == ziel))
        return wert.Objekt;
    if (const int64_t* zahl = Entpacke<int64_t>(wert.Objekt); zahl && ziel == Objekt::Klasse())
        return Verpacke(int32_t(*zahl));
    if (wert.IstText) {
        if (Ref<Objekt> gelesen = Werteleser::TryLies(wert.Text, ziel))
            return gelesen;
    } else if (auto gewandelt = Werteleser::TryWandle(wert.Objekt, ziel)) {
        return *gewandelt;
    } else if (Ref<Objekt> gelesen = Werteleser::TryLies(AlsText(wert), ziel)) { // a colour as a brush
        return gelesen;
    }
    throw NichtAusfuehrbar(Verbinde(u"„", AlsText(wert), u"“ passt in der Vorschau nicht zu ", ziel.Name(), u"."));
}

} // namespace Tervan::UI::Designer
