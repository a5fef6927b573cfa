/*
 * Plays random steps on one headless window after another and checks three things: exceptions do
 * not end the run, the window stops drawing, and memory comes back. Spiele owns the course of one
 * window: it runs the steps, lets the window rest, drops the handlers, closes it, unties what is
 * left and then looks for elements still alive. The steps share a list of weak references, from
 * which Element picks a living target, and a single random generator, so the seed decides the
 * whole course. Handlers hooked up by Horche use the same steps again from inside events.
 */
#include "app/Klassenseite.h"

#include "basis/prozesse/Umgebung.h"
#include "basis/text/Text.h"
#include "basis/zahlen/Zahl.h"
#include "ui/controls/listen/ItemsControl.h"
#include "ui/controls/listen/ItemsRepeater.h"
#include "ui/controls/mdi/MdiClient.h"
#include "ui/controls/navigation/AppBar.h"
#include "ui/controls/navigation/NavigationView.h"
#include "ui/controls/navigation/Shell.h"
#include "ui/controls/navigation/TabbedPage.h"
#include "ui/controls/zahlen/DomainUpDown.h"
#include "ui/core/Anwendung.h"
#include "ui/core/CornerRadius.h"
#include "ui/core/animation/Animator.h"
#include "ui/hosts/Probefenster.h"
#include "ui/larix/Werteleser.h"
#include "ui/layout/WrapPanel.h"

#include <gtest/gtest.h>
#include <malloc.h>
#include <random>

// The weak declaration lets the program link without a sanitizer; the address is then null, which
// Belegt asks before calling.
extern "C" [[gnu::weak]] size_t __sanitizer_get_current_allocated_bytes();

// A monkey at the window. It makes elements of all classes, gives them any values and each other as children,
// presses every key and button, and answers events by failing, removing and changing. Whatever it does, the
// window must go on, come to rest, and give all its memory back.
//
// It runs where TERVAN_AFFE=1000000 tells how much it may do; TERVAN_SAMEN=7 chooses what.

namespace Tervan::UI {
namespace {

using namespace Markup::Laufzeit;

// A sanitizer brings its own allocator, so its own count is used where there is one. Otherwise
// glibc tells how many bytes are in use in its arenas.
size_t Belegt() {
    return &__sanitizer_get_current_allocated_bytes ? __sanitizer_get_current_allocated_bytes()
                                                    : mallinfo2().uordblks;
}

class Affe {
public:
    explicit Affe(uint32_t samen) : zufall_(samen) {
        // Elements and other objects are kept apart because Baue wants mostly elements. Both lists
        // hold just the classes that markup finds again by their name.
        for (const Typ* typ : Typ::Alle())
            if (LarixLaufzeit::TryTyp(typ->Name()) == typ)
                (typ->IstEin(UIElement::Klasse()) ? elementtypen_ : andere_).push_back(typ);
    }

    /// One window, from its first element to its end.
    void Spiele(int schritte) {
        {
            // The inner block ends the window and the root before LoeseKnoten runs. What is alive
            // after that is held by other elements or by a leak.
            auto wurzel = Neu<Layout::WrapPanel>();
            Hosts::Probefenster fenster(wurzel, 400, 300);
            // This pointer is good only inside the block; Ruhe and the steps must not run after
            // it.
            fenster_ = fenster.operator->();
            // What moves on and on by nature must rest for those who want it so.
            fenster.Wurzel().SetValue(Animation::Bewegung::ReduziertProperty, true);
            // The root stays first in the list. Element falls back on it, since the window's block
            // keeps it alive.
            elemente_ = {Schwach<UIElement>(wurzel.get())};
            for (int i = 0; i < schritte; i++) {
                Lebensbereich bereich;
                // An exception ends this step alone; the next one goes on with whatever state the
                // failed one left behind.
                try {
                    Schritt();
                } catch (const Ausnahme&) {
                    // refused, as it should be
                }
            }
            // Rest is checked while the handlers are still hooked up, so their answers to late
            // events count too. The handlers hold a pointer to this object and are therefore
            // disposed of before it can go.
            Ruhe();
            for (auto& griff : std::exchange(griffe_, {}))
                griff->Dispose();
        }
        LoeseKnoten();
        for (const auto& element : elemente_)
            if (auto lebt = element.Hole())
                ADD_FAILURE() << "never freed: " << NachUtf8(lebt->GetType().Name());
    }

private:
    /// Elements may hold each other as data, which is the monkey's own fault.
    void LoeseKnoten() {
        // The first pass clears property values on all elements, the second empties what is no
        // property: child lists and plain members. Each element is held by a strong reference
        // while it is worked on, so it cannot vanish when a value that held it is dropped.
        for (const auto& schwach : elemente_)
            if (auto element = schwach.Hole())
                for (const TervanProperty<>* feld : Felder(element->GetType()))
                    if (feld->Werttyp().IstEin(Objekt::Klasse()))
                        element->ClearValue(*feld);
        for (const auto& schwach : elemente_)
            if (auto element = schwach.Hole()) {
                if (auto* panel = Als<Layout::Panel>(element))
                    panel->Children.Clear();
                // Lists that are read-only are passed over, as they cannot be cleared here.
                if (auto* liste = Als<Controls::ItemsControl>(element); liste && !liste->Items().IsReadOnly())
                    liste->Items().Clear();
                if (auto* leiste = Als<Controls::AppBar>(element))
                    leiste->Aktionen.Clear();
                if (auto* bereiche = Als<Controls::NavigationView>(element))
                    bereiche->MenuItems.Clear();
                if (auto* bereich = Als<Controls::NavigationViewItem>(element))
                    bereich->MenuItems.Clear();
                if (auto* seiten = Als<Controls::TabbedPage>(element))
                    seiten->Children.Clear();
                if (auto* shell = Als<Controls::Shell>(element))
                    shell->Items.Clear();
                if (auto* fenster = Als<Controls::MdiClient>(element))
                    fenster->MdiChildren.Clear();
                if (auto* auswahl = Als<Controls::DomainUpDown>(element))
                    auswahl->Items().Clear();
                if (auto* folge = Als<Controls::ItemsRepeater>(element);
                    folge && !folge->Items().IsReadOnly())
                    folge->Items().Clear();
                // This catches single children such as the Child of a Border. Members without a
                // setter are skipped, and bases are walked too, since a class lists just its own
                // members.
                for (const Typ* t = &element->GetType(); t; t = t->Basis())
                    for (const EinfachesGlied& glied : t->EinfacheGlieder())
                        if (glied.Setze && glied.Werttyp().IstEin(UIElement::Klasse()))
                            glied.Setze(*element, nullptr);
            }
    }
    // The chain of a class mixes properties with events, which Horche picks out of the same chain;
    // the cast tells them apart. Attached properties are included.
    static std::vector<const TervanProperty<>*> Felder(const Typ& typ) {
        std::vector<const TervanProperty<>*> felder;
        for (const Typ* t = &typ; t; t = t->Basis())
            for (auto* glied = t->ErstesGlied(); glied; glied = glied->Naechstes())
                if (auto* feld = dynamic_cast<const TervanProperty<>*>(glied); feld && !feld->ReadOnly())
                    felder.push_back(feld);
        return felder;
    }
    // Gives 0 to grenze - 1, so grenze must be at least 1. How the distribution uses the generator
    // is up to the standard library, so a seed repeats its course only with the same one.
    int Zahl(int grenze) { return std::uniform_int_distribution(0, grenze - 1)(zufall_); }
    // The list must not be empty, or Zahl would be asked for a number below zero.
    template <typename L>
    auto& Eines(L&& liste) {
        return liste[size_t(Zahl(int(std::size(liste))))];
    }
    // Gives -10 to 409 across and -10 to 309 down, so on the first window of 400 by 300 some
    // points fall just outside.
    Point Ort() { return {double(Zahl(420) - 10), double(Zahl(320) - 10)}; }

    // Many listed elements are long dead. After four misses the root is taken, so the result is
    // not null while the window lives.
    Ref<UIElement> Element() {
        for (int i = 0; i < 4; i++)
            if (auto element = Eines(elemente_).Hole())
                return element;
        return elemente_[0].Hole();
    }

    void Schritt() {
        // Of twelve numbers two build, three set, one removes, one hooks up a handler, and the
        // five from 7 to 11 work the window.
        switch (Zahl(12)) {
        case 0:
        case 1:
            return Baue();
        case 2:
        case 3:
        case 4:
            return Setze(*Element());
        case 5:
            return Entferne(*Element());
        case 6:
            return Horche(*Element());
        default:
            return Bediene();
        }
    }

    // Elements and values -----------------------------------------------------------------

    Ref<Objekt> Neues(const std::vector<const Typ*>& typen) {
        Ref<Objekt> neues = Eines(typen)->Erzeuge();
        // The list holds the element weakly, so one that its parent refuses is freed at once and
        // does not count as a leak.
        if (auto* element = Als<UIElement>(neues))
            elemente_.push_back(Schwach<UIElement>(element));
        return neues;
    }

    void Baue() {
        auto eltern = Element();
        const Typ& typ = eltern->GetType();
        auto feld = LarixLaufzeit::TryEigenschaft(typ, typ.Inhalt());
        if (!feld)
            return;
        // Five of six children are new elements and one in nine is another object. One in eighteen
        // is an element already there, which may have a parent or be this very one, so cycles and
        // double parents are tried as well.
        Ref<Objekt> kind = Zahl(6) ? Neues(elementtypen_) : Zahl(3) ? Neues(andere_) : Ref<Objekt>(Element());
        feld->IstListe() ? feld->Fuege(*eltern, kind) : feld->Setze(*eltern, kind);
    }

    // A panel loses just this child, while another parent has its content set to null. Without a
    // parent, or where the content cannot be set, nothing happens.
    void Entferne(UIElement& element) {
        auto* eltern = element.VisualParent();
        if (auto* panel = Als<Layout::Panel>(eltern))
            return void(panel->Children.Remove(&element));
        if (auto feld = eltern ? LarixLaufzeit::TryEigenschaft(eltern->GetType(), eltern->GetType().Inhalt())
                               : std::nullopt;
            feld && feld->IstSetzbar())
            feld->Setze(*eltern, nullptr);
    }

    Ref<Objekt> Wert(const Typ& typ) {
        // Among ordinary sizes stand values that break careless arithmetic: 3e9 does not fit an
        // int32_t, 1e300 overflows when squared, and NaN is unequal even to itself.
        static constexpr double zahlen[] = {0,
                                            1,
                                            -1,
                                            0.5,
                                            10,
                                            100,
                                            1e6,
                                            1e300,
                                            -1e300,
                                            1e-300,
                                            3e9,
                                            17.3,
                                            -0.0,
                                            200,
                                            std::numeric_limits<double>::infinity(),
                                            std::numeric_limits<double>::quiet_NaN()};
        // These include a lone surrogate, which is not valid UTF-16, a mark that turns the writing
        // direction, and an emoji joined from several characters.
        static constexpr const char16_t* texte[] = {
            u"",       u"Wort",           u"zwei Wörter\nund eine Zeile", u"\u202Eאבג", u"👩‍👩‍👧",
            u"\xD800", u"M0,0 L100,1e9 Z"};
        if (!Zahl(12))
            return nullptr;
        // One time in eight the number is drawn from 0 to 255 and need not belong to a member.
        if (typ.Mitglieder())
            return typ.Mitglied(Zahl(8) ? Eines(typ.Mitglieder()->Werte) : Zahl(256));
        if (typ == TypVon<double>())
            return Verpacke(Eines(zahlen));
        if (typ == TypVon<bool>())
            return Verpacke(Zahl(2) == 1);
        // Two of three are small, from -2 to 7; the rest use all 32 bits and may be negative.
        if (typ == TypVon<int32_t>())
            return Verpacke(Zahl(3) ? Zahl(10) - 2 : int32_t(zufall_()));
        if (typ == TypVon<std::u16string>())
            return Verpacke(Eines(texte));
        if (typ == TypVon<Thickness>())
            return Verpacke(Thickness{Eines(zahlen), Eines(zahlen), Eines(zahlen), Eines(zahlen)});
        if (typ == TypVon<CornerRadius>())
            return Verpacke(CornerRadius{Eines(zahlen), Eines(zahlen), Eines(zahlen), Eines(zahlen)});
        // An element given as plain data gets no parent by that. Such values can close the circles
        // that LoeseKnoten has to open.
        if (typ == Objekt::Klasse())
            return Zahl(2) ? Verpacke(Eines(texte)) : Neues(elementtypen_);
        // The wanted class may be a base that cannot be made itself, so one of the known classes
        // derived from it is drawn. Null when there is none.
        if (typ.IstEin(TervanObject::Klasse())) {
            std::vector<const Typ*> passende;
            for (auto* typen : {&elementtypen_, &andere_})
                std::copy_if(typen->begin(), typen->end(), std::back_inserter(passende),
                             [&](const Typ* t) { return t->IstEin(typ); });
            return passende.empty() ? nullptr : Neues(passende);
        }
        auto text = Beispielwert(typ);
        return text ? Markup::Werteleser::TryLies(*text, typ) : nullptr;
    }

    void Setze(UIElement& element) {
        const Typ& typ =
            Zahl(6) ? element.GetType() : *Eines(Typ::Alle()); // attached ones, and those of others
        const auto felder = Felder(typ);
        if (felder.empty())
            return;
        const TervanProperty<>& feld = *Eines(felder);
        typ.RichteEin();
        // One time in five the value is cleared instead, so the way back to the default is tried
        // too.
        if (Zahl(5))
            feld.SchreibeIn(element, Wert(feld.Werttyp()));
        else
            element.ClearValue(feld);
    }

    // Events --------------------------------------------------------------------------------

    void Horche(UIElement& element) {
        std::vector<LarixEreignis> ereignisse;
        for (const Typ* t = &element.GetType(); t; t = t->Basis()) {
            for (auto* glied = t->ErstesGlied(); glied; glied = glied->Naechstes())
                if (auto* feld = dynamic_cast<const RoutedEvent<>*>(glied))
                    ereignisse.push_back({.Feld = feld});
            for (const EinfachesGlied& glied : t->EinfacheGlieder())
                if (glied.Abonniere)
                    ereignisse.push_back({.Glied = &glied});
        }
        // The handler holds the element weakly, since a strong reference would let the element
        // keep itself alive through its own handler. An answer can raise further events: at depths
        // 0, 1 and 2 there is an answer, at 3 none. The count must go down even when Antworte
        // throws, or after three throws no handler would answer again.
        griffe_.push_back(Eines(ereignisse).Abonniere(element, [this, e = Schwach<UIElement>(&element)] {
            auto element = e.Hole();
            if (!element || tiefe_ > 2)
                return;
            tiefe_++;
            Endlich([&] { Antworte(*element); }, [&] { tiefe_--; });
        }));
    }
    void Antworte(UIElement& element) {
        switch (Zahl(6)) {
        case 0:
            throw InvalidOperationException(u"Der Affe mag nicht.");
        case 1:
            return Entferne(element);
        case 2:
            return Baue();
        default:
            return Setze(element);
        }
    }

    // The window ----------------------------------------------------------------------------

    void Bediene() {
        auto& fenster = *fenster_;
        switch (Zahl(16)) {
        case 0:
            return fenster.Rolle(Ort(), Zahl(7) - 3);
        case 1:
            // Either side may be 0, which leaves the page no room at all.
            return fenster.SetzeGroesse({double(Zahl(600)), double(Zahl(400))});
        case 2:
            fenster.Zeigerart = Eingabe::ZeigerArt(Zahl(3));
            return;
        case 3:
            return fenster.Tippe(u"aß ");
        case 4:
        case 5:
            return fenster.Bewege(Ort());
        case 6:
            // Pressing and letting go are separate steps, so a button may stay down through many
            // others, even while the pressed element is removed.
            return fenster.Druecke(Ort());
        case 7:
            return fenster.Lasse(Ort());
        case 8:
        case 9:
            return fenster.Klicke(Ort(),
                                  Zahl(4) ? Eingabe::ZeigerTasten::Links : Eingabe::ZeigerTasten::Rechts);
        case 10:
            return fenster.SetzeSkalierung(1 + Zahl(5) * 0.25);
        case 11:
            return void(fenster.Bilder(3));
        case 12:
            return fenster.Melde(Hosts::FensterAenderungsArt(Zahl(4)));
        default:
            // One time in three the key comes with modifiers from 0 to 7, otherwise with none.
            return fenster.Taste(Eingabe::Key(Zahl(119)), Eingabe::ModifierKeys(Zahl(3) ? 0 : Zahl(8)));
        }
    }
    /// With nobody at it, the window stops drawing.
    void Ruhe() {
        // A button may still be down from an earlier step, and something held can go on repeating.
        // The point lies outside the window, so letting go there hits no element.
        fenster_->Lasse(Point{-5, -5});
        // Setze may have written this property on single elements, which could keep them moving.
        for (const auto& schwach : elemente_)
            if (auto element = schwach.Hole())
                element->ClearValue(Animation::Bewegung::ReduziertProperty);
        int bilder = 0;
        // Spiele calls this outside its own try, so an exception would skip the clean-up there.
        // The count stays 0 then, and the failure is reported here alone.
        try {
            bilder = fenster_->Bilder(2000);
        } catch (const Ausnahme& fehler) {
            ADD_FAILURE() << fehler.what();
        }
        EXPECT_LT(bilder, 2000) << "the window does not come to rest";
    }

    std::mt19937 zufall_;
    std::vector<const Typ*> elementtypen_, andere_;
    Hosts::HeadlessFenster* fenster_ = nullptr;
    std::vector<Schwach<UIElement>> elemente_;
    std::vector<Ref<Griff>> griffe_;
    int tiefe_ = 0;
};

// A variable that is missing or does not hold a number gives vorgabe.
int AusUmgebung(std::u16string_view name, int vorgabe) {
    return LiesGanzzahl<int>(Umgebungsvariable(name).value_or(u"")).value_or(vorgabe);
}

TEST(Affe, BringtKeinFensterUm) {
    Rueckruf<UnbehandelteAusnahmeEventArgs&> nimm([](UnbehandelteAusnahmeEventArgs& e) { e.Handled = true; });
    Anwendung::UnhandledException += nimm;
    // The 6000 steps of the default make 20 windows of 300 steps; fewer than 300 still make one.
    const int fenster = std::max(AusUmgebung(u"TERVAN_AFFE", 6000) / 300, 1),
              samen = AusUmgebung(u"TERVAN_SAMEN", 1);
    size_t nachDerHaelfte = 0;
    for (int i = 0; i < fenster; i++) {
        // Each window has its own seed. If the trace says 6, TERVAN_SAMEN=6 with TERVAN_AFFE=300
        // plays that window alone.
        SCOPED_TRACE("TERVAN_SAMEN=" + std::to_string(samen + i));
        Affe(uint32_t(samen + i)).Spiele(300);
        // Of 20 windows the mark is taken after the eleventh, when caches have had time to fill. A
        // steady leak shows as growth from there to the end. With one window the mark and the end
        // are the same moment.
        if (i == fenster / 2)
            nachDerHaelfte = Belegt();
    }
    EXPECT_LT(double(Belegt()), double(nachDerHaelfte) * 1.2 + 4e7); // fonts may still be read late
    Anwendung::UnhandledException -= nimm;
}

} // namespace
} // namespace Tervan::UI
