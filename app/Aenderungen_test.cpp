/*
 * Compares two ways to the same picture, cell by cell. For a class, Wuerfe gathers pairs of a
 * property and a value number that a fresh element does not already meet, and two objects of Seite
 * lay out one cell for each pair: one writes the values before its window exists, the other after
 * the page has come to rest. Gleicht then compares the pixels of a cell on both pages. The pairs
 * carry a number and not the value, so Probewert makes a new value for each page and no element
 * has to stand in two trees.
 */
#include "app/Klassenseite.h"

#include "basis/text/Text.h"
#include "ui/core/Anwendung.h"
#include "ui/core/CornerRadius.h"
#include "ui/core/animation/Animator.h"
#include "ui/core/daten/ObservableCollection.h"
#include "ui/hosts/Probefenster.h"
#include "ui/larix/LarixLaufzeitLeser.h"
#include "ui/larix/Werteleser.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Fluent.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/ContentControl.h"
#include "ui/vorlagen/DataTemplate.h"

#include <gtest/gtest.h>

// What changes while it is shown must look as if it had been so from the start. Every property of every class
// that markup can make is set on an element of its own: on one page before that is shown, on another one
// afterwards.

namespace Tervan::UI {
namespace {

using namespace Markup::Laufzeit;
using Controls::DataTemplate;

/// Differences that are meant.
constexpr struct {
    std::u16string_view Eigenschaft, Klasse; // or all that have it
    const char* Grund;
} Gewollt[] = {
    {u"IsOpen", u"", "opens over the page"},
    {u"Height", u"AppBar", "the bar writes it itself"},
    {u"Margin", u"AppBar", "the same"},
    {u"Visibility", u"DockTabGroup", "a group shows itself while there is something in it"},
};

// An empty Klasse in the table fits whatever class is asked about, so IsOpen is left out wherever
// it occurs, while Height is left out for AppBar alone.
bool IstGewollt(const Typ& typ, const TervanProperty<>& feld) {
    return std::ranges::any_of(Gewollt, [&](const auto& g) {
        return g.Eigenschaft == feld.Name() && (g.Klasse.empty() || g.Klasse == typ.Name());
    });
}

Ref<Objekt> Probeelement() {
    const Ref<Objekt> knopf = Typ::Finde(u"Button")->Erzeuge();
    static_cast<Controls::ContentControl&>(*knopf).SetContent(u"Neu");
    return knopf;
}

/// The values to try, one after the other; null after the last. Elements are new ones each time.
Ref<Objekt> Probewert(const Typ& typ, int nummer) {
    // An enumeration without flags goes through its members by index and ends with null after the
    // last. One with flags falls through to the end and gets the single text from Beispielwert.
    if (typ.Mitglieder() && !typ.Mitglieder()->Flaggen)
        return size_t(nummer) < typ.Mitglieder()->Werte.size()
                   ? typ.Mitglied(typ.Mitglieder()->Werte[size_t(nummer)])
                   : nullptr;
    if (typ == TypVon<bool>())
        return nummer < 2 ? Verpacke(nummer == 0) : nullptr;
    if (typ == TypVon<double>())
        return nummer < 2 ? Verpacke(nummer == 0 ? 0.5 : 30.0) : nullptr;
    // The types below have one value each. Null for number 1 is what ends the loop in Wuerfe.
    if (nummer > 0)
        return nullptr;
    if (typ == Theme::Klasse())
        return &Themes::Fluent::Dunkel();
    if (typ == DataTemplate::Klasse())
        return Neu<DataTemplate>([](Objekt*) { return Ref<UIElement>(Als<UIElement>(Probeelement())); });
    if (typ == Style::Klasse())
        return Neu<Style>(FrameworkElement::Klasse())->Setze(Visual::OpacityProperty, 0.5);
    if (typ == UIElement::Klasse())
        return Probeelement();
    // The question is asked of ObservableCollection, so a property typed as one of its bases gets
    // a list too. Objekt is taken out first, as the list is an Objekt as well and such properties
    // would never get their text.
    if (typ != Objekt::Klasse() && ObservableCollection::Klasse().IstEin(typ)) {
        auto liste = Neu<ObservableCollection>();
        for (const char16_t* wort : {u"Eins", u"Zwei", u"Drei"})
            liste->Add(wort);
        return liste;
    }
    // A type without a sample text gives null at number 0 already, so its properties are not tried
    // at all.
    const auto text = Beispielwert(typ);
    return text ? Markup::Werteleser::TryLies(*text, typ) : nullptr;
}

struct Wurf {
    const TervanProperty<>* Feld;
    int Nummer;
};

/// What an element of the class doesn't have from the start.
std::vector<Wurf> Wuerfe(const Typ& typ) {
    // The cast below has no check: the caller must pass classes of elements, as the test does by
    // asking for FrameworkElement.
    const Ref<Objekt> probe = typ.Erzeuge();
    const auto& element = static_cast<const TervanObject&>(*probe);
    auto felder = TervanProperty<>::Fuer(typ);
    for (auto* glied = Controls::TextElement::Klasse().ErstesGlied(); glied; glied = glied->Naechstes())
        if (auto* feld = dynamic_cast<const TervanProperty<>*>(glied))
            felder.push_back(feld); // whatever stands in the element may be a text
    std::vector<Wurf> alle;
    // A value that the element already has is skipped, but its number still counts, so the stored
    // number leads Probewert to the same value later. A bool property that is false from the start
    // keeps just number 0, which is true.
    for (auto* feld : felder)
        if (!feld->ReadOnly() && !IstGewollt(typ, *feld))
            for (int nummer = 0; const Ref<Objekt> wert = Probewert(feld->Werttyp(), nummer); nummer++)
                if (!feld->Gilt(element, wert))
                    alle.push_back({feld, nummer});
    return alle;
}

/// As many elements of a class as there are values, side by side.
class Seite {
public:
    // The order here is what is tested. Reduced motion is set before the window exists, so that
    // neither page is caught in the middle of an animation.
    Seite(const Typ& typ, std::span<const Wurf> wuerfe, bool vorher) : wuerfe_(wuerfe) {
        std::u16string text = uR"(<WrapPanel xmlns="urn:tervan:larix" Background="White">)";
        // Clipping keeps an element that draws beyond its 100 by 60 cell from spoiling its
        // neighbour, which would then be reported in its place.
        for (size_t i = 0; i < wuerfe.size(); i++)
            text += Verbinde(uR"(<Border Width="100" Height="60" ClipToBounds="True">)", Elementtext(typ),
                             u"</Border>");
        ergebnis_ = LarixLaufzeitLeser::Lies(text + u"</WrapPanel>", nullptr, {});
        wurzel_ = ergebnis_->Wurzel();
        wurzel_->SetValue(Animation::Bewegung::ReduziertProperty, true);
        if (vorher)
            Setze();
        // The window is 800 by 360, so the panel wraps after eight cells and a full batch of 48 is
        // visible.
        fenster_ = std::make_unique<Hosts::Probefenster>(wurzel_, Breite, Hoehe);
        Ruhe();
        // The first Ruhe has shown the elements with their old values; without it this page would
        // be no different from the other. The second one lets the change be drawn.
        if (!vorher) {
            Setze();
            Ruhe();
        }
    }
    bool Gleicht(const Seite& andere, size_t i) const {
        // Cell 10 starts at x = 200 and y = 60, so rows 60 to 119 and pixels 200 to 299 are
        // compared. This counts on one pixel for each unit of layout.
        const int x = int(i % Spalten) * 100, y = int(i / Spalten) * 60;
        const auto &a = *(*fenster_)->Flaeche(), &b = *(*andere.fenster_)->Flaeche();
        for (int zeile = y; zeile < y + 60; zeile++)
            if (!std::equal(a.Zeile(zeile) + x, a.Zeile(zeile) + x + 100, b.Zeile(zeile) + x))
                return false;
        return true;
    }
    void Behalte(std::u16string_view name) const { (*fenster_)->BehalteBild(name); }

    static constexpr int Spalten = 8, Zeilen = 6;

private:
    static constexpr double Breite = Spalten * 100, Hoehe = Zeilen * 60;

    void Setze() {
        for (size_t i = 0; i < wuerfe_.size(); i++) {
            auto& zelle = static_cast<Controls::Border&>(wurzel_->GetVisualChild(i));
            // The try stands inside the loop, so that one refused value does not keep the later
            // cells from getting theirs.
            try {
                if (const Ref<UIElement> element = zelle.Child())
                    wuerfe_[i].Feld->SchreibeIn(*element,
                                                Probewert(wuerfe_[i].Feld->Werttyp(), wuerfe_[i].Nummer));
            } catch (const Ausnahme&) { // the class refuses it
            }
        }
    }
    void Ruhe() { EXPECT_LT((*fenster_)->Bilder(), 100) << "never rests"; }

    // The pairs belong to the caller's vector, which must outlive the page.
    const std::span<const Wurf> wuerfe_;
    Ref<LarixErgebnis> ergebnis_;
    Ref<UIElement> wurzel_;
    std::unique_ptr<Hosts::Probefenster> fenster_;
};

TEST(Aenderungen, SehenAusWieNeuGemacht) {
    const Rueckruf<UnbehandelteAusnahmeEventArgs&> nimm(
        [](UnbehandelteAusnahmeEventArgs& e) { e.Handled = true; });
    Anwendung::UnhandledException += nimm;
    for (const Typ* typ : Typ::Alle()) {
        // A name must lead markup back to this very type; classes that markup does not know, or
        // knows by that name as another type, are passed over.
        if (LarixLaufzeit::TryTyp(typ->Name()) != typ || !typ->IstEin(FrameworkElement::Klasse()))
            continue;
        SCOPED_TRACE(NachUtf8(typ->Name()));
        const auto alle = Wuerfe(*typ);
        constexpr size_t stueck = Seite::Spalten * Seite::Zeilen;
        // A hundred pairs make pages of 48, 48 and 4 cells; a class without pairs makes none.
        for (size_t von = 0; von < alle.size(); von += stueck) {
            const std::span wuerfe = std::span(alle).subspan(von, std::min(stueck, alle.size() - von));
            const Seite neu(*typ, wuerfe, true), geaendert(*typ, wuerfe, false);
            for (size_t i = 0; i < wuerfe.size(); i++)
                if (!neu.Gleicht(geaendert, i)) {
                    const auto& [feld, nummer] = wuerfe[i];
                    ADD_FAILURE() << NachUtf8(Verbinde(typ->Name(), u".", feld->Name(), u" = ",
                                                       WertText(Probewert(feld->Werttyp(), nummer))));
                    neu.Behalte(Verbinde(typ->Name(), u"_", von, u"_neu"));
                    geaendert.Behalte(Verbinde(typ->Name(), u"_", von, u"_geaendert"));
                }
        }
    }
    // The event outlives this test, so the handler is taken off again and later tests see their
    // own exceptions.
    Anwendung::UnhandledException -= nimm;
}

} // namespace
} // namespace Tervan::UI
