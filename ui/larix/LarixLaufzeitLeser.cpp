/*
 * Turns markup text into a tree of elements and collects messages for whatever does not fit. Lies
 * parses the text and hands the root node to Bau, which goes down recursively: it finds the type
 * of a node, creates the object, then applies attributes and children. Values come from plain
 * text, markup extensions, bindings or child elements, and end in the setters of LarixEigenschaft.
 * Event subscriptions and bindings are gathered in abos_ of the result, so that Dispose can end
 * them together. ZuDaten goes the other way and turns property values into what data can hold.
 */
#include "ui/larix/LarixLaufzeitLeser.h"

#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "basis/text/Unicode.h"
#include "larix/dokument/ErweiterungsLeser.h"
#include "larix/dokument/LarixLeser.h"
#include "larix/dokument/Namensraeume.h"
#include "larix/dokument/Textinhalt.h"
#include "ui/larix/Datenbindung.h"
#include "ui/larix/Werteleser.h"
#include "ui/text/Inline.h"

#include <set>

namespace Tervan::UI::Markup::Laufzeit {

using namespace Larix;

namespace {

// Digits are allowed in the first place too, since handler names may begin with one; Elementname
// rules that out for itself.
bool IstNameGueltig(std::u16string_view name, size_t laenge) {
    return !name.empty() && name.size() <= laenge && std::all_of(name.begin(), name.end(), [](char16_t c) {
        return c == u'_' || IstBuchstabe(c) || IstZiffer(c);
    });
}

template <size_t N>
bool IstEinesVon(std::u16string_view name, const std::u16string_view (&namen)[N]) {
    return std::find(namen, namen + N, name) != namen + N;
}

} // namespace

/// One reading.
class Bau {
public:
    // Keeps references to all three arguments, so they must outlive the building. Lies uses a Bau
    // only as a temporary.
    Bau(LarixErgebnis& ansicht, const Ref<LarixObjekt>& daten, const Rueckruf<const LarixEreignisFall&>& sink)
        : ansicht_(ansicht), daten_(daten), sink_(sink) {}

    void BaueWurzel(const LxKnoten& knoten) {
        const Typ* typ = Elementtyp(knoten);
        // When typ is null, Elementtyp has already left a message, so nothing more is said and the
        // root stays null.
        if (typ && !typ->IstEin(UIElement::Klasse()))
            Melde(u"LXL0104", knoten.Ort, u"Die Wurzel muss ein Element sein, nicht {0}.", typ->Name());
        else if (typ)
            ansicht_.wurzel_ = Als<UIElement>(Baue(knoten, *typ));
    }

private:
    template <typename... T>
    void Melde(const char16_t* id, Ort ort, std::u16string_view muster, const T&... werte) {
        // Without values the pattern is stored as it stands and does not go through Formatiere.
        if constexpr (sizeof...(werte) == 0)
            ansicht_.Melde(id, ort.Zeile, ort.Spalte, std::u16string(muster));
        else
            ansicht_.Melde(id, ort.Zeile, ort.Spalte, Formatiere(muster, werte...));
    }

    // Elements ------------------------------------------------------------------------

    /// What an element makes; null, with a message, when that is nothing.
    const Typ* Elementtyp(const LxKnoten& k) {
        // These names are caught before the type lookup so that the author reads "not supported"
        // (LXL0100) instead of "unknown" (LXL0101).
        static constexpr std::u16string_view gesperrt[] = {u"Style", u"ControlTemplate", u"DataTemplate",
                                                           u"ResourceDictionary"};
        if (k.Ns.starts_with(u"using:"))
            Melde(u"LXL0100", k.Ort,
                  u"Eigene Namensräume ({0}) sind in LARIX zur Laufzeit nicht unterstützt.", k.Ns);
        else if (k.Ns != MarkupNamensraum)
            Melde(u"LXL0101", k.Ort, u"Unbekannter Namensraum „{0}“ am Element „{1}“.", k.Ns, k.Name);
        else if (k.Name.find(u'.') != k.Name.npos)
            MeldeFremdesEigenschaftselement(k);
        else if (IstEinesVon(k.Name, gesperrt))
            Melde(u"LXL0100", k.Ort, u"„{0}“ ist in LARIX zur Laufzeit nicht unterstützt.", k.Name);
        else if (const Typ* typ = LarixLaufzeit::TryTyp(k.Name))
            return typ;
        else
            Melde(u"LXL0101", k.Ort, u"Unbekanntes Element „{0}“.", k.Name);
        return nullptr;
    }
    void MeldeFremdesEigenschaftselement(const LxKnoten& k) {
        Melde(u"LXL0104", k.Ort, u"Das Eigenschaftselement „{0}“ steht nicht in seinem Element.", k.Name);
    }

    Ref<Objekt> Baue(const LxKnoten& k, const Typ& typ) {
        Ref<Objekt> objekt;
        // If the object can't be created, its attributes and children are left out with it, while
        // the siblings are still built.
        try {
            objekt = typ.Erzeuge();
        } catch (...) {
            Melde(u"LXL0105", k.Ort, u"„{0}“ liess sich nicht anlegen: {1}", typ.Name(),
                  Beschreibe(std::current_exception()).Nachricht);
            return nullptr;
        }
        // Handlers are told the name, wherever it stands.
        std::u16string_view name;
        // The name is a view into the document, which Lies keeps until the building is over.
        for (const LxAttribut& a : k.Attribute)
            if (a.Ns == XNamensraum && a.Name == u"Name")
                name = Elementname(a);
        // A type without a Name property can still carry x:Name; the name then serves only for the
        // handlers and the check for duplicates.
        if (auto feld = LarixLaufzeit::TryEigenschaft(typ, u"Name"); feld && !name.empty())
            Setze(*objekt, *feld, Verpacke(name), k.Ort);
        // What is selected among the children, or looked up there, waits until they are there.
        const bool hatAuswahl = LarixLaufzeit::TryEigenschaft(typ, u"SelectedItem").has_value();
        // Each attribute is taken in exactly one of the two passes. Width goes into the first and
        // SelectedIndex into the second; Text waits only if the type has a SelectedItem, as its
        // text may then depend on the entries.
        auto nimm = [&](bool wartende) {
            for (const LxAttribut& a : k.Attribute)
                if ((a.Name.starts_with(u"Selected") || (hatAuswahl && a.Name == u"Text")) == wartende)
                    NimmAttribut(*objekt, a, name);
        };
        nimm(false);
        NimmKinder(*objekt, k);
        nimm(true);
        return objekt;
    }

    std::u16string_view Elementname(const LxAttribut& a) {
        // Passing the name's own length means there is no limit here. An empty name fails the
        // first test, so Wert[0] is read only when there is a character: "a1" passes, "1a" does
        // not.
        if (!IstNameGueltig(a.Wert, a.Wert.size()) || IstZiffer(a.Wert[0]))
            Melde(u"LXL0102", a.WertOrt, u"Der Name „{0}“ ist kein gültiger Name.", a.Wert);
        else if (!namen_.insert(a.Wert).second)
            Melde(u"LXL0102", a.WertOrt, u"Der Name „{0}“ kommt mehrfach vor.", a.Wert);
        else
            return a.Wert;
        return {};
    }

    // Attributes ------------------------------------------------------------------------

    void NimmAttribut(Objekt& objekt, const LxAttribut& a, std::u16string_view elementname) {
        // The order of the cases decides: x: attributes, foreign namespaces, dotted names,
        // properties, and events last. A property therefore hides an event of the same name.
        const Typ& typ = objekt.GetType();
        if (a.Ns == XNamensraum) {
            if (a.Name != u"Name")
                Melde(u"LXL0100", a.Ort, u"x:{0} ist in LARIX zur Laufzeit nicht unterstützt.", a.Name);
        } else if (!a.Ns.empty() && a.Ns != MarkupNamensraum) {
            Melde(u"LXL0100", a.Ort, u"Attribute aus dem Namensraum „{0}“ sind nicht unterstützt.", a.Ns);
        } else if (size_t punkt = a.Name.find(u'.'); punkt != a.Name.npos) {
            // Splits at the first dot, so "Grid.Row" asks the class Grid for its attached property
            // Row.
            auto feld = LarixLaufzeit::TryAngehaengt(a.Name.substr(0, punkt), a.Name.substr(punkt + 1));
            if (!feld)
                Melde(u"LXL0102", a.Ort, u"Unbekannte angehängte Eigenschaft „{0}“.", a.Name);
            else if (KannTragen(objekt, *feld, a.Name, a.Ort))
                NimmWert(objekt, *feld, a);
        } else if (auto feld = LarixLaufzeit::TryEigenschaft(typ, a.Name)) {
            NimmWert(objekt, *feld, a);
        } else if (auto ereignis = LarixLaufzeit::TryEreignis(typ, a.Name)) {
            NimmHandler(objekt, *ereignis, a, elementname);
        } else {
            Melde(u"LXL0102", a.Ort, u"„{0}“ hat keine Eigenschaft und kein Ereignis „{1}“.", typ.Name(),
                  a.Name);
        }
    }

    /// Whether the object can have a property of another class; if not, there is a message.
    bool KannTragen(const Objekt& objekt, const LarixEigenschaft& feld, std::u16string_view name, Ort ort) {
        // What a panel or another element has to say, such as a row, is for elements.
        const Typ& element = UIElement::Klasse();
        // Feld is set here, because callers pass only what TryAngehaengt has found, and that is
        // registered.
        const Typ& traeger = feld.Feld->OwnerType().IstEin(element) ? element : TervanObject::Klasse();
        const bool kann = objekt.GetType().IstEin(traeger);
        if (!kann)
            Melde(u"LXL0102", ort, u"„{0}“ gilt nur für {1}.", name, traeger.Name());
        return kann;
    }

    void NimmHandler(Objekt& objekt, const LarixEreignis& ereignis, const LxAttribut& a,
                     std::u16string_view elementname) {
        constexpr size_t laenge = 128;
        if (!IstNameGueltig(a.Wert, laenge))
            return Melde(
                u"LXL0107", a.WertOrt,
                u"„{0}“ ist kein gültiger Handlername (Buchstaben, Ziffern, _, höchstens {1} Zeichen).",
                a.Wert, laenge);
        // The strings are copied because events arrive long after the document, and the views into
        // it, are gone.
        const auto fall = std::make_shared<const LarixEreignisFall>(
            LarixEreignisFall{std::u16string(a.Wert), std::u16string(elementname), std::u16string(a.Name)});
        // The view owns the subscription, so the handler refers to it only weakly; a strong
        // reference would close a circle and keep both alive.
        ansicht_.abos_.push_back(
            ereignis.Abonniere(objekt, [ansicht = Schwach(&ansicht_), sink = sink_, fall] {
                LarixSchritt::Erzaehle(fall.get(), [ansicht = ansicht.Hole(), sink, fall] {
                    // Dispose empties abos_, so an empty list in a view that still lives means it
                    // has been closed, and the call is dropped.
                    if (!ansicht || !ansicht->abos_.empty()) // an earlier event may have closed the page
                        sink(*fall);
                });
            }));
    }

    void NimmWert(Objekt& objekt, const LarixEigenschaft& feld, const LxAttribut& a) {
        // A list without a setter can't be written as an attribute, so the message points to the
        // property element instead.
        if (!feld.IstSetzbar())
            return Melde(u"LXL0102", a.Ort, u"„{0}“ lässt sich nicht setzen{1}.", feld.Name(),
                         feld.IstListe() ? u"; Einträge stehen als Kinder im Eigenschaftselement" : u"");
        if (ErweiterungsLeser::IstErweiterung(a.Wert))
            return NimmErweiterung(objekt, feld, a);
        const std::u16string_view text = ErweiterungsLeser::Woertlich(a.Wert);
        // No value means that the text does not fit the type; the property then keeps what it had.
        if (auto wert = Werteleser::TryLies(text, feld.Werttyp()))
            Setze(objekt, feld, wert, a.Ort);
        else
            Melde(u"LXL0103", a.WertOrt, u"„{0}“ passt nicht zu {1} ({2}).", text, feld.Name(),
                  feld.Werttyp().Name());
    }

    // Whatever the setter throws becomes a message, so one refused value does not stop the rest of
    // the view.
    void Setze(Objekt& objekt, const LarixEigenschaft& feld, const Ref<Objekt>& wert, Ort ort) {
        try {
            feld.Setze(objekt, wert);
        } catch (...) {
            Melde(u"LXL0105", ort, u"{0} liess sich nicht setzen: {1}", feld.Name(),
                  Beschreibe(std::current_exception()).Nachricht);
        }
    }

    // Extensions --------------------------------------------------------------------------

    void NimmErweiterung(Objekt& objekt, const LarixEigenschaft& feld, const LxAttribut& a) {
        // Malformed and nested extensions are turned away first. After that only {Binding …} and a
        // bare {x:Null} are left; {x:Null} with an argument counts as not supported.
        Textfehler fehler;
        auto e = ErweiterungsLeser::Lies(a.Wert, fehler);
        if (!e)
            return Melde(u"LXL0103", a.WertOrt, u"Fehlerhafte Markup-Erweiterung: {0}", fehler.Text);
        auto istGeschachtelt = [](const ErwArgument& argument) { return argument.Erweiterung != nullptr; };
        if (std::any_of(e->Positionen.begin(), e->Positionen.end(), istGeschachtelt) ||
            std::any_of(e->Benannt.begin(), e->Benannt.end(),
                        [&](auto& benannt) { return istGeschachtelt(benannt.second); }))
            return Melde(u"LXL0100", a.WertOrt,
                         u"Geschachtelte Markup-Erweiterungen sind in LARIX zur Laufzeit nicht unterstützt.");
        if (e->Praefix.empty() && e->Name == u"Binding")
            return Binde(objekt, feld, *e, a.WertOrt);
        if (e->Praefix != u"x" || e->Name != u"Null" || !e->Positionen.empty() || !e->Benannt.empty())
            return Melde(u"LXL0100", a.WertOrt, u"{{0}{1}{2}} ist in LARIX zur Laufzeit nicht unterstützt.",
                         e->Praefix, e->Praefix.empty() ? u"" : u":", e->Name);
        // Asked beforehand, so that the message can name the type instead of passing on an error
        // from the setter.
        if (feld.NimmtNull())
            Setze(objekt, feld, nullptr, a.Ort);
        else
            Melde(u"LXL0103", a.WertOrt, u"{0} ({1}) kann nicht null sein.", feld.Name(),
                  feld.Werttyp().Name());
    }

    void Binde(Objekt& objekt, const LarixEigenschaft& feld, const Erweiterung& e, Ort ort) {
        // The path may stand by itself or as Path=. Both land in one list, so {Binding a, Path=b}
        // gives two entries and is refused below.
        std::vector<std::u16string_view> pfade;
        for (const ErwArgument& argument : e.Positionen)
            pfade.push_back(argument.Text);
        auto art = Bindungsart::OneWay;
        for (const auto& [name, argument] : e.Benannt) {
            if (name == u"Path") {
                pfade.push_back(argument.Text);
            } else if (name != u"Mode") {
                return Melde(
                    u"LXL0100", ort,
                    u"{0} in einer Bindung ist in LARIX zur Laufzeit nicht unterstützt (nur Pfad und Mode).",
                    name);
            } else if (argument.Text == u"OneWay" || argument.Text == u"TwoWay" ||
                       argument.Text == u"OneTime") {
                // Only the three names tested above get here, so the result is dereferenced
                // directly.
                art = *LiesAufzaehlung<Bindungsart>(argument.Text);
            } else {
                return Melde(u"LXL0106", ort, u"Mode „{0}“ ist nicht unterstützt (OneWay, TwoWay, OneTime).",
                             argument.Text);
            }
        }
        if (!daten_)
            return Melde(u"LXL0106", ort, u"Die Ansicht hat keine Daten für Bindungen.");
        if (pfade.size() > 1)
            return Melde(u"LXL0106", ort, u"Eine Bindung hat höchstens einen Pfad.");
        // A binding without a path is legal at this point; LarixPfad::Lies then gets the empty
        // text and decides.
        const std::u16string_view text = pfade.empty() ? u"" : pfade[0];
        auto pfad = LarixPfad::Lies(text);
        if (!pfad)
            return Melde(u"LXL0106", ort,
                         u"„{0}“ ist kein gültiger Pfad (Schlüssel mit Punkten, höchstens {1} Stufen).", text,
                         LarixPfad::MaxStufen);
        // Two ways need the current value of the property, and LiesAus and Hat work only through
        // Feld.
        if (art == Bindungsart::TwoWay && !feld.Feld)
            return Melde(u"LXL0106", ort,
                         u"{0} lässt sich nicht in beide Richtungen binden (keine registrierte Eigenschaft).",
                         feld.Name());
        auto bindung = Neu<Datenbindung>(ansicht_, objekt, feld, *std::move(pfad), daten_, ort);
        // Entered before Beginne, so that a Dispose during the start already reaches this binding.
        ansicht_.abos_.push_back(bindung);
        bindung->Beginne(art);
    }

    // Children ------------------------------------------------------------------------------

    using Knotenfolge = std::vector<const LxKnoten*>;

    void NimmKinder(Objekt& objekt, const LxKnoten& k) {
        const Typ& typ = objekt.GetType();
        Knotenfolge inhalt;
        // Property elements are applied at once and content is only collected, so they take effect
        // before the content, wherever they stand. A dotted name from a foreign namespace counts
        // as content, where Elementtyp reports it.
        for (const LxKnoten& kind : k.Kinder)
            if (kind.IstText() || kind.Ns != MarkupNamensraum || kind.Name.find(u'.') == kind.Name.npos)
                inhalt.push_back(&kind);
            else
                NimmEigenschaftselement(objekt, kind);
        if (inhalt.empty())
            return;
        auto feld = LarixLaufzeit::TryEigenschaft(typ, typ.Inhalt());
        if (!feld)
            Melde(u"LXL0104", inhalt[0]->Ort, u"„{0}“ nimmt keinen Inhalt auf.", typ.Name());
        else
            Fuelle(objekt, *feld, inhalt, typ.Name());
    }

    void NimmEigenschaftselement(Objekt& objekt, const LxKnoten& k) {
        static constexpr std::u16string_view gesperrt[] = {u"Resources", u"Style", u"Triggers"};
        const size_t punkt = k.Name.find(u'.');
        const std::u16string_view besitzer = k.Name.substr(0, punkt), name = k.Name.substr(punkt + 1);
        // The owner may be the class itself or one of its bases. If it is neither, the name must
        // be that of an attached property.
        const Typ* typ = &objekt.GetType();
        while (typ && typ->Name() != besitzer)
            typ = typ->Basis();
        const auto angehaengte = LarixLaufzeit::TryAngehaengt(besitzer, name);
        if (!typ && !angehaengte)
            return MeldeFremdesEigenschaftselement(k);
        if (IstEinesVon(name, gesperrt))
            return Melde(
                u"LXL0100", k.Ort,
                u"„{0}“ (Ressourcen, Styles, Vorlagen, Trigger) ist in LARIX zur Laufzeit nicht unterstützt.",
                k.Name);
        if (!k.Attribute.empty())
            Melde(u"LXL0102", k.Attribute[0].Ort, u"Ein Eigenschaftselement hat keine Attribute.");
        // An attached property goes first. Without one, typ can't be null, since the check above
        // has already returned in that case.
        const auto feld = angehaengte ? angehaengte : LarixLaufzeit::TryEigenschaft(*typ, name);
        if (!feld)
            return Melde(u"LXL0102", k.Ort, u"„{0}“ hat keine Eigenschaft „{1}“.", typ->Name(), name);
        if (angehaengte && !KannTragen(objekt, *feld, k.Name, k.Ort))
            return;
        // A list without a setter passes, because children are added to it and the list itself is
        // not replaced.
        if (!feld->IstListe() && !feld->IstSetzbar())
            return Melde(u"LXL0102", k.Ort, u"„{0}“ lässt sich nicht setzen.", name);
        Knotenfolge inhalt;
        for (const LxKnoten& kind : k.Kinder)
            inhalt.push_back(&kind);
        Fuelle(objekt, *feld, inhalt, k.Name);
    }

    void Fuelle(Objekt& objekt, const LarixEigenschaft& feld, const Knotenfolge& inhalt,
                std::u16string_view wohin) {
        bool voll = false;
        for (const LxKnoten* k : inhalt) {
            // In a list only the outermost nodes count as edges, so the space in "Hello
            // <Bold>you</Bold>" is not at an edge and can stay. With a single value, both sides of
            // a text are edges.
            const bool anfang = !feld.IstListe() || k == inhalt.front(),
                       ende = !feld.IstListe() || k == inhalt.back();
            const std::u16string text =
                k->IstText() ? Normalisiere(*k->Text, anfang, ende) : std::u16string();
            // Skipped before the check of voll, so that line breaks around a single child don't
            // count as a second content.
            if (k->IstText() && text.empty())
                continue;
            if (voll)
                return Melde(u"LXL0104", k->Ort, u"{0} nimmt nur einen Inhalt auf.", wohin);
            // Set before the value is known to fit: after a first child that fails, a second one
            // is still reported as too many.
            voll = !feld.IstListe();
            const Ref<Objekt> wert =
                k->IstText() ? Textwert(text, feld, k->Ort) : Elementwert(*k, feld, wohin);
            if (wert)
                Lege(objekt, feld, wert, k->Ort);
        }
    }

    void Lege(Objekt& objekt, const LarixEigenschaft& feld, const Ref<Objekt>& wert, Ort ort) {
        if (!feld.IstListe())
            return Setze(objekt, feld, wert, ort);
        try {
            feld.Fuege(objekt, wert);
        } catch (...) {
            Melde(u"LXL0105", ort, u"{0} liess sich nicht setzen: {1}", feld.Name(),
                  Beschreibe(std::current_exception()).Nachricht);
        }
    }

    Ref<Objekt> Textwert(const std::u16string& text, const LarixEigenschaft& feld, Ort ort) {
        const Typ& typ = feld.Werttyp();
        // Loose text among inlines becomes a Run if the list's item type is Run or a base of it.
        // Lists of plain Objekt are excepted, since every class would fit there; their text goes
        // to Werteleser.
        if (feld.IstListe() && typ != Objekt::Klasse() && Controls::Run::Klasse().IstEin(typ)) {
            auto run = Neu<Controls::Run>();
            run->SetText(text);
            return run;
        }
        auto wert = Werteleser::TryLies(text, typ);
        if (!wert)
            Melde(u"LXL0103", ort, u"Der Text passt nicht zu {0} ({1}).", feld.Name(), typ.Name());
        return wert;
    }

    Ref<Objekt> Elementwert(const LxKnoten& k, const LarixEigenschaft& feld, std::u16string_view wohin) {
        const Typ* typ = Elementtyp(k);
        if (!typ)
            return nullptr;
        // The type is compared before building, so that an element with no place to go is never
        // created and leaves no subscriptions behind.
        if (typ->IstEin(feld.Werttyp()))
            return Baue(k, *typ);
        Melde(u"LXL0104", k.Ort, u"{0} passt nicht in {1} ({2} erwartet).", typ->Name(), wohin,
              feld.Werttyp().Name());
        return nullptr;
    }

    LarixErgebnis& ansicht_;
    const Ref<LarixObjekt>& daten_;
    const Rueckruf<const LarixEreignisFall&>& sink_;
    // Views into the document; one set for the whole reading, so names are unique across the view
    // and not just among siblings.
    std::set<std::u16string_view> namen_;
};

// LarixErgebnis ---------------------------------------------------------------------------

void LarixErgebnis::Melde(const char16_t* id, int32_t zeile, int32_t spalte, std::u16string text) {
    if (meldungen_.size() == MaxMeldungen)
        return;
    // With a limit of 1000, 999 messages keep their text. The 1000th keeps its id and place but
    // gets the closing text, and later ones return above.
    if (meldungen_.size() + 1 == MaxMeldungen)
        text = u"Weitere Meldungen entfallen.";
    meldungen_.push_back({id, zeile, spalte, std::move(text)});
    // A copy, because a listener may cause another message, and the growing vector would then move
    // the one being passed on.
    const LarixMeldung meldung = meldungen_.back();
    Gemeldet(meldung);
}

void LarixErgebnis::Dispose() {
    Lebensbereich bereich;
    // The list is emptied before the first subscription ends. A second Dispose finds nothing to
    // do, and handlers that still run see that the view is closed.
    for (const auto& abo : std::exchange(abos_, {}))
        abo->Dispose();
}

// LarixLaufzeitLeser ------------------------------------------------------------------------

Ref<LarixErgebnis> LarixLaufzeitLeser::Lies(std::u16string_view text, const Ref<LarixObjekt>& daten,
                                            const Rueckruf<const LarixEreignisFall&>& ereignis) {
    // Created outside the try block, so the caller gets an object to ask for messages even when
    // reading fails.
    auto ansicht = Neu<LarixErgebnis>();
    Lebensbereich bereich;
    Dokument dokument;
    try {
        dokument = LarixLeser::Lies(u"laufzeit.larix", std::u16string(text));
        // Errors of the parser don't end the reading: if there is a root in spite of them, it is
        // built.
        for (const DiagnoseInfo& fehler : dokument.Diagnosen)
            ansicht->Melde(u"LXL0001", fehler.Ort.Zeile, fehler.Ort.Spalte, fehler.Text);
        if (dokument.Wurzel)
            LarixSchritt::FuehreAus([&] { Bau(*ansicht, daten, ereignis).BaueWurzel(*dokument.Wurzel); });
    } catch (...) { // without a root, unless only a handler has failed
        // The place is always 1, 1, as nothing is known here about where it happened.
        ansicht->Melde(
            u"LXL0001", 1, 1,
            Formatiere(u"Interner Fehler beim Bauen ({0}).", Beschreibe(std::current_exception()).Typname));
    }
    return ansicht;
}

namespace {

template <typename... I>
Ref<Objekt> AlsInt64(const Objekt& wert) {
    Ref<Objekt> zahl;
    (void)((Entpacke<I>(&wert) && (zahl = Verpacke(int64_t(*Entpacke<I>(&wert))))) || ...);
    return zahl;
}

} // namespace

Ref<Objekt> LarixLaufzeitLeser::ZuDaten(const Ref<Objekt>& wert) {
    // Null has to be let through here, since the steps below dereference the value.
    if (LarixDatenGrenzen::IstErlaubt(wert.get()))
        return wert;
    // A 32-bit 7 becomes a 64-bit 7. uint64_t is missing from the list because its upper half does
    // not fit into int64_t.
    if (auto zahl = AlsInt64<int8_t, int16_t, int32_t, uint8_t, uint16_t, uint32_t>(*wert))
        return zahl;
    if (auto* zahl = Entpacke<float>(wert))
        return Verpacke(double(*zahl));
    // Whole numbers are exact only up to 2^53: 9007199254740993 becomes 9007199254740992.
    if (auto* zahl = Entpacke<uint64_t>(wert))
        return Verpacke(double(*zahl));
    // What is left becomes text, preferably in the form Werteleser writes. ToString runs in either
    // case, as value_or evaluates its argument first.
    return Verpacke(Werteleser::TrySchreibe(*wert).value_or(wert->ToString()));
}

} // namespace Tervan::UI::Markup::Laufzeit
