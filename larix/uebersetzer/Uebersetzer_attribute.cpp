/*
 * Turns one markup attribute into generated C#, either a property assignment or an event hookup.
 * SetzeAttribut first settles which type owns the name, then looks for a property target, and
 * tries SetzeEreignis only when there is none. A property value is read either as a markup
 * extension or as literal text, and both ways end in Zuweisen unless a more specific handler has
 * already dealt with the attribute. Problems are reported as messages and end the work on that
 * attribute only.
 */
#include "larix/uebersetzer/Uebersetzer.h"

#include "basis/text/Text.h"
#include "larix/dokument/Namensraeume.h"
#include "plattform/csharp/Syntaxregeln.h"

using namespace Tervan::CSharp;

namespace Tervan::UI::Larix {

// Properties --------------------------------------------------------------------------------

void Uebersetzer::SetzeAttribut(const LxAttribut& a, const Wert& objekt, Rahmen& rahmen) {
    const Steckbrief* besitzer = Besitzer(a, objekt, rahmen);
    if (!besitzer)
        return;
    const Ziel* ziel = SucheAttributziel(a, objekt, *besitzer);
    if (!ziel) {
        // True from SetzeEreignis means that the name was an event, even if hooking it up was
        // refused with a message, so no second message may follow here.
        if (SetzeEreignis(a, objekt, *besitzer, rahmen) || besitzer->IstUnklar())
            return;
        if (!HatBesitzer(a))
            MeldeAn(u"LX0200", a, objekt.Typ->Anzeige(), u" hat keine Eigenschaft und kein Ereignis „",
                    a.Name, u"“.");
        else
            MeldeAn(u"LX0200", a, besitzer->Anzeige(), u" hat keine angehängte Eigenschaft „",
                    OhneBesitzer(a.Name), u"“ für ", objekt.Typ->Anzeige(), u".");
        return;
    }
    // Recorded before the value is looked at, so the name is noted even when the value turns out
    // to be wrong.
    MerkeEigenschaft(a.Ort, a.Name.size(), a.Name, *ziel);
    if (ziel->Typ->IstUnbekannt())
        return;

    std::optional<std::u16string> wert;
    if (ErweiterungsLeser::IstErweiterung(a.Wert)) {
        const Erweiterung* erweiterung = LiesErweiterung(a);
        // The first function that returns true ends the chain. ZielBindung, for one, also returns
        // true after it has only reported an error, so true means handled, not succeeded.
        if (!erweiterung || ZielReferenz(*erweiterung, a, objekt, *ziel, rahmen) ||
            ZielRessource(*erweiterung, a, objekt, *ziel, rahmen) ||
            ZielBindung(*erweiterung, a, objekt, *ziel, rahmen) ||
            ZielVorlage(*erweiterung, a, objekt, *ziel, rahmen))
            return;
        if (auto gebaut = WertAusErweiterung(*erweiterung, a, *ziel->Typ, rahmen);
            gebaut && PasstStil(gebaut->StilZiel, objekt, *ziel, a.WertOrt, a.Wert.size()))
            wert = std::move(gebaut->Ausdruck);
    } else if (ziel->Eintrag && !ziel->HatSetter) {
        MeldeAn(u"LX0200", a, u"„", ziel->Name,
                u"“ ist eine Sammlung; ihre Einträge stehen als Kindelemente im Eigenschaftselement.");
    } else {
        wert = Wandle(ErweiterungsLeser::Woertlich(a.Wert), *ziel->Typ, ziel, rahmen, a.WertOrt);
    }
    // Empty when the value could not be converted or built; the property is then not assigned at
    // all.
    if (wert)
        Zuweisen(objekt, *ziel, *wert, a.Ort, a.Name.size());
}

/// Whether a type stands in front of the name: "Grid.Row"
bool Uebersetzer::HatBesitzer(const LxAttribut& a) {
    // "Row" without a namespace gives false and "Grid.Row" gives true. A name with a namespace but
    // no dot gives true as well, and Besitzer then rejects it.
    return !a.Ns.empty() || a.Name.find(u'.') != a.Name.npos;
}

std::u16string_view Uebersetzer::OhneBesitzer(std::u16string_view name) {
    // Without a dot, npos + 1 wraps round to 0 and the whole name comes back. In "Grid.Row" the
    // dot is at 4, so the result starts at 5: "Row".
    return name.substr(name.find(u'.') + 1);
}

/// The type on which the member is searched.
const Steckbrief* Uebersetzer::Besitzer(const LxAttribut& a, const Wert& objekt, const Rahmen& rahmen) {
    if (!HatBesitzer(a))
        return objekt.Typ;
    const size_t punkt = a.Name.find(u'.');
    if (punkt == a.Name.npos) {
        MeldeAn(u"LX0200", a, u"„", a.Name, u"“ mit Namensraum braucht die Form Besitzer.Eigenschaft.");
        return nullptr;
    }
    // XML does not apply the default namespace to attributes without a prefix, so for "Grid.Row"
    // it has to be fetched from the frame, with MarkupNamensraum as the fallback.
    const std::u16string_view uri = a.Ns.empty() ? rahmen.Uri(u"").value_or(MarkupNamensraum) : a.Ns;
    return LoeseTypImNamensraum(uri, a.Name.substr(0, punkt), a.Ort, a.Name.size());
}

const Ziel* Uebersetzer::SucheAttributziel(const LxAttribut& a, const Wert& objekt,
                                           const Steckbrief& besitzer) const {
    const std::u16string_view name = OhneBesitzer(a.Name);
    // The object's own member goes before an attached property of the same name. A name without an
    // owner never reaches the attached lookup and yields null on a miss.
    if (objekt.Typ->IstAbleitung(besitzer))
        if (const Ziel* ziel = objekt.Typ->SucheZiel(name))
            return ziel;
    return HatBesitzer(a) ? besitzer.SucheAngehaengt(name, *objekt.Typ) : nullptr;
}

const Erweiterung* Uebersetzer::LiesErweiterung(const LxAttribut& a) {
    Textfehler fehler;
    auto erweiterung = ErweiterungsLeser::Lies(a.Wert, fehler);
    // The extension is kept in a member because its pointer must outlive this call: ZielBindung
    // may hand a reference to a deferred action. The container must therefore not move its
    // elements when it grows.
    if (erweiterung)
        return &erweiterungen_.emplace_back(std::move(*erweiterung));
    Melde(u"LX0010", Verschiebe(a, fehler.Stelle), 1, fehler.Text);
    return nullptr;
}

// Events --------------------------------------------------------------------------------------

bool Uebersetzer::SetzeEreignis(const LxAttribut& a, const Wert& objekt, const Steckbrief& besitzer,
                                const Rahmen& rahmen) {
    const std::u16string_view name = OhneBesitzer(a.Name);
    const Ereignisziel* ereignis = besitzer.SucheEreignis(name);
    // A bare name with an Ereignis is subscribed with +=. With an owner in the name only the Feld
    // remains, which goes through AddHandler.
    const bool einfach = ereignis && ereignis->Ereignis && !HatBesitzer(a);
    if (!einfach && !(ereignis && ereignis->Feld))
        return false;
    Merke(FundArt::Ereignis, a.Ort, a.Name.size(), name,
          einfach ? ISymbol(ereignis->Ereignis) : ISymbol(ereignis->Feld));
    if (rahmen.Vorlage) {
        MeldeAn(u"LX0401", a,
                u"In einer ControlTemplate werden keine Ereignis-Handler verdrahtet; das Control reagiert "
                u"selbst.");
        return true;
    }

    const std::u16string_view handler = Trimme(a.Wert);
    // At least one character, so that the message for an empty handler name still marks something.
    const size_t laenge = std::max<size_t>(a.Wert.size(), 1);
    // This lookup decides whether code is written; the second one, with true, only serves to give
    // a static method a message of its own.
    if (IMethodSymbol methode = klasse_.FindeMethode(handler, false)) {
        Merke(FundArt::Handler, OrtVon(a, handler), handler.size(), handler, methode);
        const std::u16string bez = SyntaxFacts::Maskiere(handler);
        // For the object b3, the event Click and the handler Speichern this writes "b3.Click +=
        // this.Speichern;".
        if (einfach)
            schreiber_.Zeile({objekt.Ausdruck, u".", SyntaxFacts::Maskiere(name), u" += this.", bez, u";"},
                             a.WertOrt, handler.size());
        else if (objekt.Typ->Passt(kunde_.UIElement))
            schreiber_.Zeile({objekt.Ausdruck, u".AddHandler(", ereignis->FeldAusdruck,
                              u", new global::Tervan.UI.Ereignisse.RoutedEventHandler<", ereignis->Argumente,
                              u">(this.", bez, u"));"},
                             a.WertOrt, handler.size());
        else
            MeldeAn(u"LX0401", a, u"Routed Events gibt es nur an UIElement, nicht an ", objekt.Typ->Anzeige(),
                    u".");
    } else if (klasse_.FindeMethode(handler, true)) {
        Melde(u"LX0401", a.WertOrt, laenge, u"„", handler, u"“ ist statisch; ein Handler für das Ereignis ",
              name, u" braucht eine Instanzmethode.");
    } else {
        Melde(u"LX0401", a.WertOrt, laenge, u"Die Klasse ", klasse_.Name(), u" hat keine Methode „", handler,
              u"“ für das Ereignis ", name, u".");
    }
    return true;
}

} // namespace Tervan::UI::Larix
