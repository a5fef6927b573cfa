/*
 * Turns the resources of a LARIX document into C# statements and keeps the tables by which markup
 * finds them again. An entry with x:Key is checked, built, written as a Setze call and then stored
 * in the Ressourcen of its frame. Entries of MergedDictionaries take another path: their Source is
 * resolved to a known table, and a variable holds the included dictionary. Keys used as values are
 * searched through suche_, or resolved as static members when they contain a point or colon.
 * References to names wait in their scope until SchliesseBereich runs them, since a name may be
 * declared after its use.
 */
#include "larix/uebersetzer/Uebersetzer.h"

#include "basis/text/Text.h"
#include "basis/zahlen/Zahl.h"
#include "larix/dokument/Namensraeume.h"

namespace Tervan::UI::Larix {

namespace {

// Bounds the work for one scope, because a deferred step may add further steps while the list is
// running. Steps 0 to 19999 run, and the next one ends the loop with LX0005.
constexpr size_t MaxAufgeschoben = 20'000;

// The namespace counts as well as the name, so an element called ResourceDictionary from a using:
// namespace isn't taken for the built-in one.
bool IstHauptelement(const LxKnoten& knoten, std::u16string_view name) {
    return !knoten.IstText() && knoten.Ns == MarkupNamensraum && knoten.Name == name;
}

} // namespace

// Declaring -----------------------------------------------------------------------------------

void Uebersetzer::TrageEin(const EquatableArray<LxKnoten>& kinder, std::u16string_view woerterbuch,
                           Rahmen& rahmen, Rahmen& innerer) {
    // The frame may have resources already, and these entries are then added to them.
    if (!rahmen.Ressourcen)
        rahmen.Ressourcen = std::make_unique<Ressourcen>();
    // Document order is also the order of the written statements, so an entry can refer to one
    // above it and not to one below. Blank text between the elements passes without a message.
    for (const LxKnoten& kind : kinder)
        if (IstMerged(kind))
            BindeEin(kind, woerterbuch, *rahmen.Ressourcen);
        else if (!kind.IstText())
            TrageEin(kind, woerterbuch, *rahmen.Ressourcen, innerer);
        else if (!IstLeer(*kind.Text))
            Melde(u"LX0500", kind.Ort, 1, u"In Resources steht nur Objekte mit x:Key, kein Text.");
}

// Checks the key completely before building, so a bad key gives one message and no statement. A
// refused element still goes to LassAus with the inner frame, so that an editor gets the names and
// bindings inside it.
void Uebersetzer::TrageEin(const LxKnoten& kind, std::u16string_view woerterbuch, Ressourcen& ressourcen,
                           Rahmen& innerer) {
    const LxAttribut* a = kind.Attribut(XNamensraum, u"Key");
    if (!a) {
        LassAus(kind, innerer);
        return MeldeAn(u"LX0500", kind, u"Eine Ressource braucht x:Key.");
    }
    const std::u16string_view name = Trimme(a->Wert);
    auto melde = [&](std::u16string_view text) {
        LassAus(kind, innerer);
        Melde(u"LX0500", a->WertOrt, a->Wert.size(), u"x:Key „", name, text);
    };
    // The key becomes a member of the generated class Schluessel, for example Schluessel.Rot for
    // x:Key Rot. It therefore has to be a C# identifier and mustn't clash with what that class has
    // already.
    if (!IstBezeichner(name))
        return melde(u"“ ist kein gültiger C#-Bezeichner.");
    if (klasse_.HatSchluesselmitglied(name))
        return melde(u"“ kollidiert mit der Klasse Schluessel der Schlüssel oder mit einem Mitglied von "
                     u"object (Equals, ToString, GetHashCode, GetType …); ein anderer Schlüssel ist nötig.");
    // Reserves the key before the object is built, so an entry nested inside the object can't take
    // the same one.
    if (!vergeben_.insert(name).second)
        return melde(u"“ steht schon in dieser Datei; Schlüssel sind je Datei eindeutig.");

    auto objekt = BaueObjekt(kind, innerer);
    // The type is known only from the built object, so this test can't come earlier. In the
    // Resources of a window an element is allowed, because that instance isn't shared between
    // files.
    if (objekt && istWoerterbuch_ && objekt->Typ->Passt(kunde_.UIElement)) {
        MeldeAn(
            u"LX0501", kind, u"In einer Wörterbuchdatei stehen keine Elemente (", objekt->Typ->Name(),
            u"): jede Datei, die sie einbindet, teilt dieselbe Instanz. Für Elemente eine Vorlage nehmen.");
        objekt.reset();
    }
    if (!objekt) {
        // Gives the key back, so that a later entry of that name isn't called a duplicate of one
        // that came to nothing.
        vergeben_.erase(name);
        return;
    }
    const Steckbrief& typ = SchluesselTyp(*objekt->Typ);
    const std::u16string schluessel = u"Schluessel." + std::u16string(name);
    schluessel_.emplace_back(name, &typ);
    Merke(FundArt::Schluessel, OrtVon(*a, name), name.size(), name, objekt->Typ->Typ);
    // Has to come before the table entry below, which moves the expression out of the object.
    schreiber_.Zeile({woerterbuch, u".Setze(", schluessel, u", ", objekt->Ausdruck, u");"}, a->WertOrt,
                     a->Wert.size());
    // Reihe keeps the order of declaration beside Eigene, which is looked up by name.
    ressourcen.Reihe.push_back(name);
    ressourcen.Eigene[name] = {.Variable = std::move(objekt->Ausdruck),
                               .Typ = objekt->Typ,
                               .Schluessel = schluessel,
                               .SchluesselTyp = &typ,
                               .StilZiel = objekt->StilZiel,
                               .StilTiefe = objekt->StilTiefe,
                               .Bereich = innerer.Namen->get()};
}

/// Brushes of all kinds fit wherever a brush belongs.
const Steckbrief& Uebersetzer::SchluesselTyp(const Steckbrief& typ) const {
    // A SolidColorBrush gets a key of the type Brush, too. StilSchluessel accepts a key only if
    // its type equals that of the property, so the narrower type would be refused for a
    // Background.
    return typ.Passt(kunde_.Brush) ? kunde_.Brush->MitFragezeichen() : typ;
}

bool Uebersetzer::IstMerged(const LxKnoten& knoten) {
    return IstHauptelement(knoten, u"ResourceDictionary.MergedDictionaries");
}

/// The dictionary that stands in Resources for the one that is there anyway.
const LxKnoten* Uebersetzer::AusdruecklichesWoerterbuch(const LxKnoten& knoten) {
    // Gives a result only if the dictionary is the sole child apart from blank text. With an x:Key
    // it is an ordinary entry, and the answer is null.
    const LxKnoten* einziges = nullptr;
    for (const LxKnoten& kind : knoten.Kinder) {
        if (kind.IstText() && IstLeer(*kind.Text))
            continue;
        if (einziges)
            return nullptr;
        einziges = &kind;
    }
    return einziges && IstHauptelement(*einziges, u"ResourceDictionary") &&
                   !einziges->Attribut(XNamensraum, u"Key")
               ? einziges
               : nullptr;
}

// The root of such a file is itself the dictionary, so entries are set on this, and one frame
// serves as outer and inner. The class must know its base by now, as Basis() is dereferenced.
void Uebersetzer::BefuelleWoerterbuch(const LxKnoten& wurzel, Rahmen& rahmen) {
    for (const LxAttribut& a : wurzel.Attribute)
        if (a.Ns != XNamensraum || a.Name != u"Class")
            MeldeAn(u"LX0501", a, u"Eine Wörterbuchdatei kennt an der Wurzel nur x:Class, nicht „", a.Name,
                    u"“.");
    MerkeElement(wurzel, *klasse_.Basis(), rahmen);
    TrageEin(wurzel.Kinder, u"this", rahmen, rahmen);
}

// Including other files ---------------------------------------------------------------------------

void Uebersetzer::BindeEin(const LxKnoten& knoten, std::u16string_view woerterbuch, Ressourcen& ressourcen) {
    // With a limit of 64, the 64th dictionary is added while 63 are present, and the 65th gets the
    // message. Refused entries don't count, since only the last branch below adds to
    // Woerterbuecher.
    const auto hoechstens =
        static_cast<size_t>(kunde_.Grenze(u"Tervan.UI.ResourceDictionary", u"MaxEingebunden", 64));
    for (const LxAttribut& a : knoten.Attribute)
        MeldeAn(u"LX0501", a, knoten.Name, u" kennt „", a.Name, u"“ nicht.");
    for (const LxKnoten& kind : knoten.Kinder) {
        if (kind.IstText()) {
            if (!IstLeer(*kind.Text))
                Melde(u"LX0501", kind.Ort, 1, u"In MergedDictionaries steht kein Text.");
            continue;
        }
        const LxAttribut* source = kind.Attribut(u"", u"Source");
        if (!IstHauptelement(kind, u"ResourceDictionary") || !source || kind.Attribute.size() != 1 ||
            !kind.Kinder.empty()) {
            MeldeAn(u"LX0501", kind,
                    u"In MergedDictionaries steht <ResourceDictionary Source=\"Datei.larix\" /> (ohne "
                    u"weitere Angaben).");
        } else if (ressourcen.Woerterbuecher.size() >= hoechstens) {
            MeldeAn(u"LX0501", kind, u"Ein Wörterbuch bindet höchstens ", hoechstens, u" weitere ein.");
        } else if (const Woerterbuch* tabelle = SucheEinzubindendes(*source)) {
            std::u16string variable = NeueVariable();
            schreiber_.Zeile({u"var ", variable, u" = new global::", tabelle->Klasse, u"();"}, kind.Ort,
                             kind.Name.size());
            schreiber_.Zeile({woerterbuch, u".MergedDictionaries.Add(", variable, u");"}, kind.Ort,
                             kind.Name.size());
            // The variable is moved last, after both statements have used it. Dateien takes the
            // same sequence of tables that SucheEinzubindendes searches for a circle.
            ressourcen.Woerterbuecher.push_back(
                {.Variable = std::move(variable), .Dateien = suche_.Folge(*tabelle)});
        }
    }
}

const Woerterbuch* Uebersetzer::SucheEinzubindendes(const LxAttribut& source) {
    // Returns null so that a refusal is reported and returned in one expression. An empty Source
    // still gets a mark one character long.
    auto melde = [&](const auto&... text) {
        Melde(u"LX0501", source.WertOrt, std::max<size_t>(source.Wert.size(), 1), text...);
        return nullptr;
    };
    const auto pfad = Abhaengigkeiten::Aufloesen(eingabe_.Dokument.Pfad, source.Wert);
    if (!pfad)
        return melde(u"Source ist der Pfad einer .larix-Datei dieses Projekts, relativ zu dieser Datei "
                     u"(keine URI, kein absoluter Pfad).");
    const Woerterbuch* tabelle = suche_.Tabelle(*pfad);
    if (!tabelle) {
        std::u16string hinweis;
        // Another spelling only gives a hint: farben.larix isn't replaced by Farben.larix.
        if (const Woerterbuch* andere = suche_.InAndererSchreibung(*pfad))
            hinweis =
                Verbinde(u" Gemeint ist vielleicht „", andere->Pfad, u"“ (Gross- und Kleinschreibung).");
        return melde(u"Die Datei „", source.Wert, u"“ ist keine .larix-Datei dieses Projekts.", hinweis);
    }
    if (tabelle->Klasse.empty())
        return melde(u"„", source.Wert,
                     u"“ ist keine Wörterbuchdatei (Wurzel <ResourceDictionary x:Class=\"…\">).");
    // Those that include this one need not be usable themselves.
    if (std::ranges::any_of(suche_.Folge(*tabelle), [&](const Woerterbuch* t) {
            // Kreis.larix merges Seite.larix, so it is refused while Seite.larix is being
            // translated.
            return Abhaengigkeiten::Normalisiere(t->Pfad) == eigenerPfad_;
        }))
        return melde(u"„", source.Wert, u"“ bindet (mittelbar) diese Datei ein: ein Kreis.");
    return tabelle;
}

// Ungeloest takes no key and so speaks of the search just made; call this right after the failed
// one.
void Uebersetzer::MeldeFehlendeRessource(std::u16string_view schluessel, Ort ort, std::u16string_view text) {
    const Woerterbuch* ungeloest = suche_.Ungeloest();
    if (!ungeloest)
        return Melde(u"LX0500", ort, schluessel.size(), u"Die Ressource „", schluessel, text);
    const std::u16string& datei = ungeloest->Pfad;
    Melde(u"LX0501", ort, schluessel.size(), u"Die Ressource „", schluessel, u"“ steht in „", datei,
          u"“, aber ihr Typ lässt sich hier nicht eindeutig auflösen (nicht gefunden, in mehreren Assemblies "
          u"vorhanden, Array oder generisch); „",
          datei, u"“ nennt den Grund.");
}

// Keys as values ------------------------------------------------------------------------------------

std::optional<Uebersetzer::Schluesselwert> Uebersetzer::Schluessel(std::u16string_view text,
                                                                   const Rahmen& rahmen, Ort ort) {
    // Luft is searched as a key, Fluent.Farben.Rand as a static member. No x:Key is missed, as a
    // C# identifier contains neither character.
    if (text.find_first_of(u".:") == text.npos) {
        if (const Ressource* ressource = suche_.Suche(text, rahmen)) {
            MerkeSchluesselVerweis(ort, text, *ressource);
            return Schluesselwert{ressource->Schluessel, ressource->SchluesselTyp, ort, text.size()};
        }
        MeldeFehlendeRessource(text, ort,
                               u"“ ist in dieser Datei und ihren Wörterbüchern nicht erklärt; "
                               u"Theme-Schlüssel stehen als praefix:Typ.Feld da (etwa Fluent.Farben.Rand).");
        return std::nullopt;
    }
    auto wert = LoeseStatisch(text, rahmen, ort);
    if (!wert)
        return std::nullopt;
    // The single type argument is the type of the value behind the key, and the key is later
    // compared by it.
    auto typ = wert->Typ->Typ.As<CSharp::INamedTypeSymbol>();
    if (typ && typ.Name() == u"RessourcenSchluessel" && typ.Arity() == 1)
        return Schluesselwert{wert->Ausdruck, &kunde_.Von(typ.TypeArguments()[0]), ort, text.size()};
    Melde(u"LX0500", ort, text.size(), u"„", text, u"“ ist kein RessourcenSchluessel, sondern ",
          wert->Typ->Anzeige(), u".");
    return std::nullopt;
}

std::optional<Uebersetzer::Schluesselwert> Uebersetzer::Schluessel(const Erweiterung& e, const LxAttribut& a,
                                                                   const Rahmen& rahmen) {
    const ErwArgument* argument = EinArgument(e, a);
    return argument ? Schluessel(argument->Text, rahmen, Verschiebe(a, argument->Anfang)) : std::nullopt;
}

// Accepts identity, or a reference or boxing conversion to a type that isn't a value type. An int
// key fits object by boxing, but not double, where the number itself would have to be converted.
bool Uebersetzer::PasstSchluessel(const Steckbrief& schluesseltyp, const Steckbrief& zieltyp) const {
    const CSharp::Conversion c = compilation_->ClassifyConversion(schluesseltyp.Typ, zieltyp.Typ);
    return c.IsIdentity() || ((c.IsReference() || c.IsBoxing()) && !zieltyp.Typ.IsValueType());
}

// Datei is empty for a key of this file and names the dictionary for an included one.
void Uebersetzer::MerkeSchluesselVerweis(Ort ort, std::u16string_view schluessel,
                                         const Ressource& ressource) {
    Merke(FundArt::SchluesselVerweis, ort, schluessel.size(), schluessel, ressource.Typ->Typ, {},
          ressource.Datei);
}

// Names -------------------------------------------------------------------------------------------

/// All names of the scope are known now.
void Uebersetzer::SchliesseBereich(Namensbereich& bereich) {
    auto& wartende = bereich.Aufgeschoben;
    for (size_t i = 0; i < wartende.size(); i++) { // they may add others
        if (i == MaxAufgeschoben) {
            MeldeAn(u"LX0005", *eingabe_.Dokument.Wurzel,
                    Formatiere(u"Mehr als {0} Verweise auf Namen (ElementName, x:Reference) in einem "
                               u"Namensbereich; die übrigen sind nicht gebunden.",
                               ZahlText(MaxAufgeschoben)));
            break;
        }
        abbruch_.Pruefe();
        // Takes the step out of its slot before the call. A step that adds others can make the
        // list move its elements, and the running function would then be destroyed under itself.
        std::exchange(wartende[i], nullptr)();
    }
    // After the limit this also drops the steps that haven't run.
    wartende.clear();
}

std::u16string Uebersetzer::Stelle(Ort ort) const {
    const std::u16string& pfad = eingabe_.Dokument.Pfad;
    return Verbinde(pfad.substr(pfad.find_last_of(u"/\\") + 1), u"(", ZahlText(ort.Zeile), u",",
                    ZahlText(ort.Spalte), u")");
}

} // namespace Tervan::UI::Larix
