#include "larix/uebersetzer/Uebersetzer.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/text/Text.h"
#include "basis/text/Unicode.h"
#include "basis/zahlen/Zahl.h"
#include "larix/dokument/Namensraeume.h"
#include "plattform/csharp/Aufwand.h"
#include "plattform/csharp/Syntaxregeln.h"

namespace Tervan::UI::Larix {

namespace {

constexpr int MaxWoerterbuecher = 64;

/// About how many lines a tree makes: one for each object, one that gives it its place, and its attributes.
size_t Zeilenzahl(const LxKnoten& knoten) {
    size_t zeilen = 2 + knoten.Attribute.size();
    for (const LxKnoten& kind : knoten.Kinder)
        zeilen += Zeilenzahl(kind);
    return zeilen;
}

std::u16string_view Dateiname(std::u16string_view pfad) { return pfad.substr(pfad.find_last_of(u"/\\") + 1); }

} // namespace

Uebersetzer::Uebersetzer(const Eingabe& eingabe, const CSharp::Compilation& compilation,
                         const CancellationToken& abbruch, Fundbuch* buch, bool mitHerkunft)
    : Befunde(buch), eingabe_(eingabe), eigenerPfad_(Abhaengigkeiten::Normalisiere(eingabe.Dokument.Pfad)),
      compilation_(&compilation), kunde_(Typkunde::Zu(compilation)), abbruch_(abbruch),
      mitHerkunft_(mitHerkunft), schreiber_(eingabe.Dokument.Pfad) {
    CSharp::Aufwand::Beginne(); // each page may cost as much
}

Ausgabe Uebersetzer::Uebersetze(const Eingabe& eingabe, const CSharp::Compilation& compilation,
                                const CancellationToken& abbruch, Fundbuch* buch, bool mitHerkunft) {
    const Dokument& dokument = eingabe.Dokument;
    Ausgabe ausgabe{
        .Pfad = dokument.Pfad, .Hinweisname = Hinweisname(dokument.Pfad), .Diagnosen = dokument.Diagnosen};
    if (!dokument.Wurzel)
        return ausgabe;

    Uebersetzer uebersetzer(eingabe, compilation, abbruch, buch, mitHerkunft);
    try {
        if (uebersetzer.Lauf(*dokument.Wurzel))
            ausgabe.Quelltext = uebersetzer.Quelltext();
    } catch (const OperationCanceledException&) {
        throw;
    } catch (...) {
        uebersetzer.Melde(u"LX0001", Ort::Anfang, 0,
                          u"Interner Fehler des LARIX-Generators beim Übersetzen der Datei (",
                          Beschreibe(std::current_exception()).Typname, u").");
    }
    ausgabe.Diagnosen = uebersetzer.NimmDiagnosen();
    return ausgabe;
}

std::u16string Uebersetzer::Hinweisname(std::u16string_view pfad) {
    uint32_t streuwert = 2'166'136'261;
    for (char16_t c : pfad)
        streuwert = (streuwert ^ c) * 16'777'619;
    std::u16string name(Dateiname(pfad));
    for (char16_t& c : name)
        if (!IstBuchstabe(c) && !IstZiffer(c) && c != u'.')
            c = u'_';
    return name + u'.' + NachKlein(HexText(streuwert, 8)) + u".g.cs";
}

// Classes that are still to be made --------------------------------------------------------

std::optional<Uebersetzer::Seitenklasse> Uebersetzer::LiesKlasse(const Dokument& dokument) {
    const LxAttribut* name = dokument.Wurzel ? dokument.Wurzel->Attribut(XNamensraum, u"Class") : nullptr;
    if (!name || !IstQualifizierterName(name->Wert) || !IstQualifizierterName(dokument.Wurzel->Name))
        return std::nullopt;
    return Seitenklasse{std::u16string(name->Wert), std::u16string(dokument.Wurzel->Ns),
                        std::u16string(dokument.Wurzel->Name)};
}

std::u16string Uebersetzer::Erklaere(std::span<const Seitenklasse> klassen,
                                     const CSharp::Compilation& compilation) {
    std::u16string text;
    for (const Seitenklasse& k : klassen) {
        std::u16string basis;
        if (k.Ns.starts_with(u"using:")) // perhaps another one of them
            basis = Verbinde(u"global::", std::u16string_view(k.Ns).substr(6), u".", k.Element);
        else if (const auto& typen = Typkunde::Zu(compilation).Kandidaten(k.Ns, k.Element); !typen.empty())
            basis = typen[0]->Voll;
        if (basis.empty() || Verbinde(u"global::", k.Klasse) == basis)
            continue;
        const size_t punkt = k.Klasse.rfind(u'.');
        const std::u16string klasse =
            Verbinde(u"partial class ", k.Klasse.substr(punkt + 1), u" : ", basis, u" { }");
        text += punkt == k.Klasse.npos
                    ? klasse
                    : Verbinde(u"namespace ", k.Klasse.substr(0, punkt), u" { ", klasse, u" }");
        text += u'\n';
    }
    return text;
}

// The run -----------------------------------------------------------------------------

bool Uebersetzer::Lauf(const LxKnoten& wurzel) {
    if (!schreiber_.PfadIstSicher())
        Melde(u"LX0008", Ort::Anfang, 0,
              u"Der Dateipfad enthält ein Anführungszeichen oder einen Zeilenwechsel und lässt sich nicht in "
              u"#line schreiben; Fehler des C#-Übersetzers liegen darum im erzeugten Code statt in der "
              u"LARIX-Datei.");
    Rahmen& rahmen = rahmen_.emplace_back();
    rahmen.Namensraeume = &wurzel;
    rahmen.Namen = &NeuerNamensbereich();
    if (!PruefeKlasse(wurzel))
        return false;

    if (eingabe_.Abgeschnitten)
        MeldeAn(u"LX0501", wurzel,
                Formatiere(u"Diese Datei bindet (auch mittelbar) mehr als {0} Wörterbuchdateien ein; die "
                           u"übrigen stehen nicht zur Verfügung, ihre Schlüssel gelten als nicht erklärt.",
                           MaxWoerterbuecher));
    schreiber_.Reserviere(Zeilenzahl(wurzel));
    istWoerterbuch_ = kunde_.ResourceDictionary && klasse_.Basis()->IstAbleitung(*kunde_.ResourceDictionary);
    if (istWoerterbuch_) {
        BefuelleWoerterbuch(wurzel, rahmen);
    } else {
        MerkeHerkunft(u"this", wurzel.Ort);
        Befuelle(wurzel, {.Ausdruck = u"this", .Typ = klasse_.Basis()}, rahmen, true);
    }
    SchliesseBereich(**rahmen.Namen);
    if (!schluessel_.empty() && schluesselname_)
        MeldeAmWert(u"LX0402", *schluesselname_,
                    u"x:Name „Schluessel“ kollidiert mit der Klasse der Ressourcenschlüssel (Schluessel); "
                    u"ein anderer Name ist nötig.");
    else if (!schluessel_.empty() && klasse_.Name() == u"Schluessel")
        MeldeAmWert(u"LX0402", *wurzel.Attribut(XNamensraum, u"Class"),
                    u"x:Class „Schluessel“ kollidiert mit der Klasse der Ressourcenschlüssel (Schluessel); "
                    u"ein anderer Name ist nötig.");
    else if (!schluessel_.empty() && klasse_.Eigene() && !klasse_.Eigene().GetMembers(u"Schluessel").empty())
        MeldeAmWert(u"LX0402", *wurzel.Attribut(XNamensraum, u"Class"), u"Das Mitglied „Schluessel“ von ",
                    klasse_.Name(),
                    u" kollidiert mit der Klasse der Ressourcenschlüssel (Schluessel); ein anderer Name ist "
                    u"nötig.");
    BetrachteAusgelassene();
    return true;
}

bool Uebersetzer::PruefeKlasse(const LxKnoten& wurzel) {
    if (!kunde_.TervanObject) {
        MeldeAn(u"LX0102", wurzel,
                u"Tervan.UI ist nicht referenziert; LARIX braucht die Bibliothek Tervan.UI.");
        return false;
    }
    const LxAttribut* name = wurzel.Attribut(XNamensraum, u"Class");
    if (!name) {
        MeldeAn(u"LX0100", wurzel, u"Das Wurzelelement braucht x:Class=\"Namensraum.Klasse\".");
        return false;
    }
    if (!IstQualifizierterName(name->Wert)) {
        MeldeAmWert(u"LX0100", *name, u"x:Class „", name->Wert, u"“ ist kein gültiger Klassenname.");
        return false;
    }
    klasse_.SetzeBasis(ElementTyp(wurzel));
    if (!klasse_.Basis())
        return false;
    if (klasse_.Basis()->Typ.IsSealed() || klasse_.Basis()->Typ.IsStatic()) {
        MeldeAn(u"LX0100", wurzel, klasse_.Basis()->Anzeige(),
                u" ist versiegelt und kann nicht Basis von x:Class sein.");
        return false;
    }
    klasse_.Nenne(name->Wert);
    if (klasse_.Eigene() && klasse_.Basis()->IstAbleitung(kunde_.Von(klasse_.Eigene()))) {
        MeldeAmWert(u"LX0100", *name, u"x:Class „", name->Wert,
                    u"“ kann nicht von sich selbst abgeleitet sein; das Wurzelelement nennt die Basis.");
        return false;
    }
    Merke(FundArt::Klasse, name->WertOrt, name->Wert.size(), name->Wert, klasse_.Eigene());
    return true;
}

// The text --------------------------------------------------------------------------------

std::u16string Uebersetzer::Quelltext() {
    std::u16string kopf =
        u"// <auto-generated/>\n// Erzeugt vom LARIX-Generator (Tervan.UI.Larix). Änderungen gehören in die "
        u".larix-Datei.\n#nullable enable annotations\n#pragma warning disable CS0618 // Veraltete "
        u"Mitglieder dürfen im LARIX stehen; der Hinweis gehört dorthin.\n";
    if (!klasse_.Namensraum().empty())
        kopf.append(u"namespace ").append(klasse_.Namensraum()).append(u"\n{\n");
    kopf.append(u"    partial class ")
        .append(klasse_.Name())
        .append(u" : ")
        .append(klasse_.Basis()->Voll)
        .append(u"\n    {\n");
    for (const std::u16string& feld : felder_)
        kopf.append(u"        ").append(feld).append(u"\n");
    if (!schluessel_.empty())
        SchreibeSchluessel(kopf);
    if (istWoerterbuch_ && !klasse_.HatKonstruktor())
        kopf.append(u"        /// <summary>Ein Wörterbuch aus LARIX braucht kein Code-Behind: der "
                    u"Konstruktor baut die Einträge.</summary>\n        public ")
            .append(klasse_.Name())
            .append(u"() => InitializeComponent();\n");
    kopf += u"        /// <summary>Baut den Baum aus der LARIX-Datei; im Konstruktor des Code-Behind "
            u"aufrufen.</summary>\n        private void InitializeComponent()\n        {\n";

    std::u16string text = std::move(schreiber_).Gib(); // it may be large
    text.insert(0, kopf);
    return text.append(u"        }\n    }\n").append(klasse_.Namensraum().empty() ? u"" : u"}\n");
}

void Uebersetzer::SchreibeSchluessel(std::u16string& text) const {
    text += u"        /// <summary>Schlüssel der Ressourcen dieser Datei (x:Key).</summary>\n        "
            u"internal static class Schluessel\n        {\n";
    for (const auto& [name, typ] : schluessel_)
        text.append(u"            internal static readonly global::Tervan.UI.RessourcenSchluessel<")
            .append(typ->Voll)
            .append(u"> ")
            .append(name)
            .append(u" = new(")
            .append(CSharp::ObjectDisplay::FormatLiteral(Verbinde(klasse_.Name(), u".", name)))
            .append(u");\n");
    text += u"        }\n";
}

// Words and places -------------------------------------------------------------------------

std::u16string Uebersetzer::NeueVariable() { return u'e' + ZahlText(variablenzaehler_++); }

bool Uebersetzer::IstBezeichner(std::u16string_view text) {
    return CSharp::SyntaxFacts::IsValidIdentifier(text) &&
           CSharp::SyntaxFacts::GetKeywordKind(text) == CSharp::Schluesselwort::None;
}

bool Uebersetzer::IstQualifizierterName(std::u16string_view text) {
    return std::ranges::all_of(Teile(text, u'.'), IstBezeichner);
}

Rahmen& Uebersetzer::RahmenFuer(const LxKnoten& knoten, Rahmen& eltern) {
    return knoten.Namensraeume.empty() ? eltern : rahmen_.emplace_back(eltern, &knoten);
}

const Ref<Namensbereich>& Uebersetzer::NeuerNamensbereich() {
    return bereiche_.emplace_back(Neu<Namensbereich>());
}

std::optional<std::u16string_view> Rahmen::Uri(std::u16string_view praefix) const {
    for (const Rahmen* r = this; r; r = r->Eltern) {
        if (!r->Namensraeume)
            continue;
        std::optional<std::u16string_view> uri;
        for (const LxNamensraum& n : r->Namensraeume->Namensraeume)
            if (n.Praefix == praefix)
                uri = n.Uri;
        if (uri)
            return uri;
    }
    return std::nullopt;
}

// What the language features and the designer learn ---------------------------------------------

void Uebersetzer::MerkeElement(const LxKnoten& knoten, const Steckbrief& typ, const Rahmen& rahmen) {
    if (!Buch() || !Buch()->NimmtElement())
        return;
    auto symbol = [](const Steckbrief* t) { return t ? t->Typ : CSharp::ITypeSymbol(); };
    Buch()->Element({.Ort = knoten.Ort,
                     .Typ = typ.Typ,
                     .DatenTyp = symbol(rahmen.Daten),
                     .VorlagenZiel = symbol(rahmen.Vorlage ? rahmen.Vorlage->Ziel : nullptr),
                     .Bereich = Buch()->Bereich(*rahmen.Namen),
                     .Schluessel = suche_.Sichtbare(rahmen)});
}

void Uebersetzer::MerkeHerkunft(std::u16string_view ausdruck, Ort ort) {
    if (mitHerkunft_)
        schreiber_.Zeile({u"global::TervanVorschau.Herkunft.Merke(", ausdruck, u", ", ZahlText(ort.Zeile),
                          u", ", ZahlText(ort.Spalte), u");"});
}

void Uebersetzer::LassAus(const LxKnoten& kind, Rahmen& rahmen) {
    if (Buch() && !kind.IstText() && kind.Name.find(u'.') == kind.Name.npos)
        ausgelassene_.emplace_back(&kind, &rahmen);
}

void Uebersetzer::LassInhaltAus(const LxKnoten& knoten, Rahmen& rahmen) {
    for (const LxKnoten& kind : knoten.Kinder)
        LassAus(kind, rahmen);
}

/// Comes last and says nothing, as the mistake has been told.
void Uebersetzer::BetrachteAusgelassene() {
    const Stille stille(*this);
    Schreiber text = std::exchange(schreiber_, Schreiber(schreiber_.Pfad()));
    for (size_t i = 0; i < ausgelassene_.size(); i++) { // there may be others in them
        const auto [kind, rahmen] = ausgelassene_[i];
        BaueObjekt(*kind, *rahmen);
    }
    for (const auto& [kind, rahmen] : ausgelassene_)
        SchliesseBereich(**rahmen->Namen);
    schreiber_ = std::move(text);
}

} // namespace Tervan::UI::Larix
