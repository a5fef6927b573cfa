/*
 * Determines where a binding takes its data from and on which type its path starts. Quelle looks
 * for ElementName, Source and RelativeSource in this order and falls back to the x:DataType in
 * scope; ZielBindung has already refused two of the first three together. QuelleRelativ checks the
 * relative modes and leaves the ancestor search to Vorfahr. An empty expression in the result
 * makes BindeJetzt write no Source, and an empty result means that no binding is written.
 */
#include "larix/uebersetzer/Uebersetzer.h"

#include "basis/text/Text.h"
#include "basis/zahlen/Zahl.h"

namespace Tervan::UI::Larix {

std::optional<Uebersetzer::Quellangabe> Uebersetzer::Quelle(const Erweiterung& e, const LxAttribut& a,
                                                            const Wert& objekt, const Rahmen& rahmen) {
    // Serves both ElementName and x:Reference. ZielBindung defers exactly these two, so that
    // elements further down in the markup are known by the time the name is looked up.
    auto benannt = [&](std::u16string_view name, Ort ort) {
        const Wert* element = SucheBenannt(name, rahmen, ort);
        return element ? std::optional(Quellangabe{element->Ausdruck, element->Typ}) : std::nullopt;
    };
    if (const ErwArgument* argument = e.Hole(u"ElementName")) {
        if (const std::u16string_view name = Trimme(argument->Text); !name.empty())
            return benannt(name, OrtVon(a, *argument, name));
        Melde(u"LX0600", Verschiebe(a, argument->Anfang), 1,
              u"ElementName braucht den x:Name eines Elements.");
        return std::nullopt;
    }
    if (const ErwArgument* argument = e.Hole(u"Source")) {
        const Ort ort = Verschiebe(a, argument->Anfang);
        const Erweiterung* innere = argument->Erweiterung.get();
        if (!innere) {
            Melde(u"LX0600", ort, 1,
                  u"Source braucht {StaticResource …}, {x:Static …} oder {x:Reference …}.");
            return std::nullopt;
        }
        if (IstX(*innere, u"Reference", rahmen)) {
            const ErwArgument* verweis = EinArgument(*innere, a);
            if (!verweis)
                return std::nullopt;
            const std::u16string_view name = Trimme(verweis->Text);
            return benannt(name, OrtVon(a, *verweis, name));
        }
        // Read as Object, since the source may be of many types; BindeJetzt checks afterwards that
        // it is a reference type.
        auto wert = WertAusErweiterung(*innere, {a, *argument}, *kunde_.Object, rahmen);
        // A value without a Typ is {x:Null}. It gets its message here, and both it and a failed
        // value end in an empty result below.
        if (wert && !wert->Typ)
            Melde(u"LX0600", ort, 1, u"Source darf nicht {x:Null} sein; ohne Source gilt der DataContext.");
        return wert && wert->Typ ? std::optional(Quellangabe{wert->MitTyp(), wert->Typ}) : std::nullopt;
    }
    if (const ErwArgument* argument = e.Hole(u"RelativeSource"))
        return QuelleRelativ(*argument, a, objekt, rahmen);
    // The type serves to check the path while building. With no expression no Source is written,
    // and the DataContext supplies the object at run time.
    if (rahmen.Daten)
        return Quellangabe{{}, rahmen.Daten};
    if (!rahmen.DatenUngueltig)
        Melde(u"LX0600", Verschiebe(a, e.Anfang), 8,
              u"Die Bindung braucht x:DataType (am Element, einem Vorfahren oder der DataTemplate), Source, "
              u"ElementName oder RelativeSource, damit der Pfad beim Bauen geprüft werden kann.");
    return std::nullopt;
}

std::optional<Uebersetzer::Quellangabe> Uebersetzer::QuelleRelativ(const ErwArgument& argument,
                                                                   const LxAttribut& a, const Wert& objekt,
                                                                   const Rahmen& rahmen) {
    const Ort ort = Verschiebe(a, argument.Anfang);
    auto falsch = [&](const auto&... text) {
        Melde(u"LX0601", ort, 1, text...);
        return std::nullopt;
    };
    const Erweiterung* e = argument.Erweiterung.get();
    if (!e || !e->Praefix.empty() || e->Name != u"RelativeSource")
        return falsch(u"RelativeSource braucht {RelativeSource Self}, {RelativeSource TemplatedParent} oder "
                      u"{RelativeSource FindAncestor, AncestorType=Typ, AncestorLevel=n}.");
    for (const auto& [name, wert] : e->Benannt)
        if (name != u"Mode" && name != u"AncestorType" && name != u"AncestorLevel") {
            Melde(u"LX0601", Verschiebe(a, wert.Anfang), name.size(), u"RelativeSource kennt „", name,
                  u"“ nicht; erlaubt sind Mode, AncestorType, AncestorLevel.");
            return std::nullopt;
        }
    const ErwArgument* modus = e->Hole(u"Mode");
    const bool mitVorfahr = e->Hole(u"AncestorType"), mitStufe = e->Hole(u"AncestorLevel");
    // The mode may stand alone, as in {RelativeSource Self}, or be named, as in Mode=Self. Two
    // positional values, or one of each form, add up to more than 1.
    if (e->Positionen.size() + (modus != nullptr) > 1)
        return falsch(u"RelativeSource hat genau einen Modus.");
    // From here on modus points to the mode whichever way it was written, or is null if there was
    // none.
    if (!e->Positionen.empty())
        modus = &e->Positionen[0];
    if (!modus && !mitVorfahr)
        return falsch(u"RelativeSource braucht einen Modus: Self, TemplatedParent oder FindAncestor mit "
                      u"AncestorType=Typ (AncestorLevel allein genügt nicht).");
    // {RelativeSource AncestorType=Grid} arrives here without a mode and is read as FindAncestor.
    const std::u16string_view text = modus ? Trimme(modus->Text) : u"FindAncestor";
    if (Gleich(text, u"FindAncestor", GrossKlein::Egal))
        return Vorfahr(*e, ort, a, objekt, rahmen);
    const bool selbst = Gleich(text, u"Self", GrossKlein::Egal);
    if (!selbst && !Gleich(text, u"TemplatedParent", GrossKlein::Egal))
        return falsch(u"Unbekannter Modus „", text,
                      u"“; erlaubt sind Self, TemplatedParent und FindAncestor.");
    // FindAncestor has already left the method, so either argument is misplaced here.
    if (mitVorfahr || mitStufe)
        return falsch(u"AncestorType und AncestorLevel gibt es nur mit FindAncestor, nicht mit ",
                      selbst ? u"Self" : u"TemplatedParent", u".");
    if (selbst)
        return Quellangabe{objekt.Ausdruck, objekt.Typ};
    // Outside a template there is no control to refer to, and the next line would read through a
    // null Vorlage.
    if (!rahmen.Vorlage)
        return falsch(u"TemplatedParent gibt es nur in einer ControlTemplate.");
    // The expression is the letter b followed by the template's Nummer, so 3 gives b3, and the
    // path starts on the type the template is meant for.
    return Quellangabe{u'b' + rahmen.Vorlage->Nummer, rahmen.Vorlage->Ziel};
}

std::optional<Uebersetzer::Quellangabe> Uebersetzer::Vorfahr(const Erweiterung& e, Ort ort,
                                                             const LxAttribut& a, const Wert& objekt,
                                                             const Rahmen& rahmen) {
    const ErwArgument* typtext = e.Hole(u"AncestorType");
    if (!typtext) {
        Melde(u"LX0601", ort, 1, u"FindAncestor braucht AncestorType.");
        return std::nullopt;
    }
    const Ort typort = Verschiebe(a, typtext->Anfang);
    const Steckbrief* typ = LoeseTyp(typtext->Text, rahmen, typort);
    if (!typ)
        return std::nullopt;
    // Skipped when kunde_ has no Visual, as there is then nothing to compare with.
    if (kunde_.Visual && !typ->Passt(kunde_.Visual)) {
        Melde(u"LX0601", typort, typtext->Text.size(),
              u"AncestorType muss ein Visual sein (die Suche geht durch den Elementbaum); ", typ->Name(),
              u" ist keines.");
        return std::nullopt;
    }
    int64_t stufe = 1;
    if (const ErwArgument* text = e.Hole(u"AncestorLevel")) {
        // The check and the message share this limit, so the range shown is the one that is
        // enforced.
        const int64_t hoechste = kunde_.Grenze(u"Tervan.UI.Bindung.Binding`2", u"MaxAncestorLevel", 64);
        const std::u16string_view ziffern = Trimme(text->Text);
        // Only digits get through: "2" gives 2, while "-1" and "+2" give 0, as does a number that
        // LiesGanzzahl cannot read. Since 0 lies below the range, such input ends in the same
        // message.
        stufe = ziffern.find_first_not_of(u"0123456789") == ziffern.npos
                    ? LiesGanzzahl<int64_t>(ziffern).value_or(0)
                    : 0;
        if (stufe < 1 || stufe > hoechste) {
            Melde(u"LX0601", Verschiebe(a, text->Anfang), 1, u"AncestorLevel ist eine Zahl von 1 bis ",
                  hoechste, u".");
            return std::nullopt;
        }
    }
    // This concerns the element that carries the binding, not the ancestor it looks for.
    if (!objekt.Typ->Passt(kunde_.FrameworkElement)) {
        Melde(u"LX0601", ort, 1, u"FindAncestor gibt es nur an einem FrameworkElement, nicht an ",
              objekt.Typ->Name(), u".");
        return std::nullopt;
    }
    // The ancestor is found only at run time, so there is no expression. The level is passed on
    // even when it is the default 1, which sets this result apart from the x:DataType case.
    return Quellangabe{{}, typ, ZahlText(stufe)};
}

} // namespace Tervan::UI::Larix
