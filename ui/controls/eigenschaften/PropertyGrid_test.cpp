/*
 * Drives a PropertyGrid in a probe window with clicks, keys and typed text, then checks what
 * arrives at the selected object and what the rows show. The fixture selects a button that sits in
 * a Layout::Grid, and most tests compare that button's own properties with the row of the same
 * name. The grid reads its source again with the next frame, so Bilder() stands between a change
 * and a look at the rows. The last test puts in a source of its own whose answer the test gives by
 * hand.
 */
#include "ui/controls/eigenschaften/PropertyGrid.h"

#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "ui/controls/eigenschaften/PropertyGridItem.h"
#include "ui/controls/farben/ColorPicker.h"
#include "ui/controls/knoepfe/Button.h"
#include "ui/controls/suche/SearchBox.h"
#include "ui/core/Dispatcher.h"
#include "ui/hosts/Probefenster.h"
#include "ui/layout/Grid.h"
#include "ui/layout/Layoutprobe.h"
#include "ui/themes/Farben.h"
#include "ui/themes/Fluent.h"

namespace Tervan::UI::Controls {
namespace {

using Eingabe::Key;

/// The properties of a button in a cell.
class PropertyGridTest : public testing::Test {
protected:
    // The button is in the cell before it is selected, because Objektquelle looks at the parent
    // while it is set up. Selected first, it would have no row Grid.Row.
    PropertyGridTest() {
        knopf->SetContent(u"Los");
        zelle->FuegeHinzu(knopf);
        raster->SetSelectedObject(knopf);
        raster->PropertyValueChanged += [this](PropertyGrid&, const PropertyItem& e) {
            geaendert += NachUtf8(Verbinde(e.Name, u"=", e.Wert, u" "));
        };
        fenster->Bilder();
    }
    // Runs after each test, so a layout that doesn't settle fails a test whose own checks passed.
    ~PropertyGridTest() override { EXPECT_TRUE(meldungen.Texte.empty()); }

    ListBox& Liste() { return *Finde<ListBox>(*raster); }
    // Looks depth first, at a child before what is below it. The root itself is not tested, and
    // null means nothing was found.
    template <typename T>
    static T* Finde(Visual& wurzel) {
        for (Visual& kind : wurzel.Kinder<Visual>())
            if (T* gefunden = Als<T>(&kind) ? Als<T>(&kind) : Finde<T>(kind))
                return gefunden;
        return nullptr;
    }
    // Knows only the rows now in the list: null for a property whose category is collapsed or
    // which the search has filtered out.
    PropertyGridItem* Zeile(std::u16string_view name) {
        for (const Ref<Objekt>& element : Liste().Items())
            if (auto* zeile = Als<PropertyGridItem>(element); zeile && zeile->Eintrag().Name == name)
                return zeile;
        return nullptr;
    }
    // Writes headers as bars, so that one text shows order and grouping: "| IsDefault IsCancel "
    // is a header with two rows.
    std::string Namen() {
        std::u16string namen;
        for (const Ref<Objekt>& element : Liste().Items())
            if (auto* zeile = Als<PropertyGridItem>(element))
                namen += zeile->Eintrag().Name + u" ";
            else
                namen += u"| ";
        return NachUtf8(namen);
    }
    /// Clicks on the value of a property.
    void KlickeWert(std::u16string_view name) {
        // The row may lie outside the visible part, and only after the frame does Mitte() give the
        // place where it can be clicked.
        Liste().ScrollIntoView(Zeile(name));
        fenster->Bilder();
        fenster->Klicke(fenster->Mitte(*Zeile(name)) + Media::Point{40, 0});
        fenster->Bilder();
    }

    // Stands before the window so that it is built earlier and destroyed later.
    Layout::Meldungen meldungen; // that the layout comes to no end
    Ref<Button> knopf = Neu<Button>();
    Ref<Layout::Grid> zelle = Neu<Layout::Grid>();
    Ref<PropertyGrid> raster = Neu<PropertyGrid>();
    // The fixed points clicked in OrdnetUndSucht depend on this size.
    Hosts::Probefenster fenster{raster, 300, 400};
    std::string geaendert;
};

TEST_F(PropertyGridTest, SetztWasGetipptWird) {
    KlickeWert(u"Width");
    fenster->Tippe(u"120");
    EXPECT_TRUE(std::isnan(knopf->Width()));
    fenster->Taste(Key::Enter);
    EXPECT_EQ(knopf->Width(), 120);
    // With an x in it the text is no number: SetzeEigenschaft() throws before it writes, and 120
    // stays.
    fenster->Tippe(u"x");
    fenster->Taste(Key::Enter);
    EXPECT_EQ(knopf->Width(), 120);
    fenster->Bilder();
    fenster->BehalteBild(u"PropertyGrid_Fehler");
    // Drops the refused text and moves the focus from the field to the row, where the next part
    // types.
    fenster->Taste(Key::Escape);
    EXPECT_EQ(fenster.Fokus(), Zeile(u"Width"));
    fenster->Bilder();
    EXPECT_EQ(Zeile(u"Width")->Eintrag().Wert, u"120");

    // On the row itself keys change the value, too; the next row takes over what was typed.
    fenster->Tippe(u"7");
    fenster->Taste(Key::Down);
    EXPECT_EQ(knopf->Width(), 7);
    fenster->Taste(Key::Up);
    fenster->Taste(Key::Delete);
    EXPECT_TRUE(std::isnan(knopf->Width()));
    // The refused x has raised nothing. Taking the value back is reported as well, with the 7 that
    // the row had until then.
    EXPECT_EQ(geaendert, "Width=120 Width=7 Width=7 ");

    // An empty number takes it back, an empty text is a text.
    knopf->SetHeight(3);
    KlickeWert(u"Height");
    fenster->Taste(Key::Delete);
    fenster->Taste(Key::Enter);
    EXPECT_FALSE(knopf->HasLocalValue(Button::HeightProperty));
    KlickeWert(u"Content");
    fenster->Taste(Key::Delete);
    fenster->Taste(Key::Enter);
    // Here the empty text is handed over as a value. Without a value, the source would have called
    // ClearValue() and no local value would be left.
    EXPECT_TRUE(knopf->HasLocalValue(Button::ContentProperty));

    fenster->Tippe(u"Auf");
    // Comes as a key and not as text, and still has to end up as a blank in the field.
    fenster->Taste(Key::Space);
    fenster->Tippe(u"geht's");
    fenster->Taste(Key::Enter);
    EXPECT_EQ(Zeile(u"Content")->Eintrag().Wert, u"Auf geht's");
}

TEST_F(PropertyGridTest, SchaltetUndWaehlt) {
    KlickeWert(u"IsDefault");
    // A switch is written at once, without Enter.
    fenster->Taste(Key::Space);
    EXPECT_TRUE(knopf->IsDefault());
    fenster->Taste(Key::Space);
    EXPECT_FALSE(knopf->IsDefault());

    KlickeWert(u"HorizontalAlignment");
    // One letter is enough to choose the value, and again no Enter is needed.
    fenster->Tippe(u"r");
    EXPECT_EQ(knopf->HorizontalAlignment(), HorizontalAlignment::Right);
    fenster->Bilder();
    fenster->BehalteBild(u"PropertyGrid_Auswahl");
}

TEST_F(PropertyGridTest, WaehltFarben) {
    KlickeWert(u"Background");
    fenster->BehalteBild(u"PropertyGrid_Farbe");
    auto* waehler = Zeile(u"Background")->GetTemplateChild<ColorPicker>(u"PART_Farbe", true);
    waehler->SetColor({255, 1, 2, 3});
    EXPECT_EQ(Als<Media::SolidColorBrush>(knopf->Background())->Color(), (Media::Color{255, 1, 2, 3}));
    // The row now has no colour, so Farbe() starts the picker from white. If that counted as a
    // choice, the button would get a white brush.
    knopf->SetBackground(nullptr);
    fenster->Bilder();
    EXPECT_FALSE(knopf->Background()) << "showing a value doesn't set it";
    EXPECT_EQ(Zeile(u"Content")->WertArt(), PropertyGridItem::Art::Text) << "it could be a brush, too";
}

TEST_F(PropertyGridTest, FolgtDemObjekt) {
    Liste().ScrollIntoView(Zeile(u"Grid.Row"));
    fenster->Bilder();
    // Held to compare later: the row has to be the same object after another button is selected.
    const Ref<PropertyGridItem> zeile = Zeile(u"Grid.Row");
    KlickeWert(u"Grid.Row");
    fenster->Tippe(u"3");
    // Makes the grid read all values again while the 3 is typed but not yet entered.
    knopf->SetWidth(50); // somebody else
    fenster->Bilder();
    EXPECT_EQ(Zeile(u"Width")->Eintrag().Wert, u"50");
    fenster->Taste(Key::Enter);
    EXPECT_EQ(Layout::Grid::GetRow(*knopf), 3); // what was being typed is still there

    auto anderer = Neu<Button>();
    zelle->FuegeHinzu(anderer);
    KlickeWert(u"Grid.Row");
    // Selects the whole text, so that the 7 replaces what is there.
    fenster->Taste(Key::A, Eingabe::ModifierKeys::Control);
    fenster->Tippe(u"7");
    // The 7 is still open here. It belongs to the first button, while the row goes on to show the
    // 0 of the other, so the Enter below has nothing to write there.
    raster->SetSelectedObject(anderer);
    fenster->Bilder();
    EXPECT_EQ(Zeile(u"Grid.Row"), zeile);
    EXPECT_EQ(zeile->Eintrag().Wert, u"0");
    fenster->Taste(Key::Enter);
    EXPECT_EQ(Layout::Grid::GetRow(*knopf), 7); // for which it was typed
    EXPECT_EQ(Layout::Grid::GetRow(*anderer), 0);
    raster->SetSelectedObject(nullptr);
    fenster->Bilder();
    EXPECT_EQ(Namen(), "");
}

TEST_F(PropertyGridTest, OrdnetUndSucht) {
    EXPECT_TRUE(Namen().starts_with("| IsDefault IsCancel IsDefaulted | IsPressed "));
    fenster->Klicke({60, 55}); // the first header
    fenster->Bilder();
    // Two bars in a row: the collapsed category keeps its header but loses its rows.
    EXPECT_TRUE(Namen().starts_with("| | IsPressed "));
    fenster->Taste(Key::Right);
    fenster->Bilder();
    EXPECT_TRUE(Namen().starts_with("| IsDefault "));

    auto* suche = Finde<SearchBox>(*raster);
    // Case doesn't matter. IsCancel goes, and so do the headers of categories without a match.
    suche->SetText(u"isde");
    fenster->Bilder();
    EXPECT_EQ(Namen(), "| IsDefault IsDefaulted ");
    suche->SetText(u"");
    fenster->Klicke({280, 20});
    fenster->Bilder();
    EXPECT_TRUE(Namen().starts_with("AllowDrop Background BorderBrush "));
    fenster->BehalteBild(u"PropertyGrid_alphabetisch");
}

TEST_F(PropertyGridTest, TabGehtVonDerSucheInDieZeilen) {
    std::vector<UIElement*> orte;
    for (int i = 0; i < 3; i++) {
        fenster->Taste(Key::Tab);
        orte.push_back(fenster.Fokus());
    }
    // Enthaelt() also accepts a focus that lies on a part inside the control.
    EXPECT_TRUE(Finde<SearchBox>(*raster)->Enthaelt(orte[0]));
    EXPECT_EQ(orte[1], raster->GetTemplateChild<UIElement>(u"PART_Alphabetisch"));
    EXPECT_TRUE(Liste().Enthaelt(orte[2]));
    raster->SetIsEnabled(false);
    fenster->Bilder();
    fenster->BehalteBild(u"PropertyGrid_gesperrt");
}

/// Answers later, as a server does.
class Serverquelle final : public PropertySource {
    TERVAN_KLASSE(Serverquelle, PropertySource, u"Tervan.UI.Controls")

public:
    // The two rows named Typ have the same category, so only the key tells them apart.
    std::vector<PropertyItem> LiesEigenschaften() const override {
        return {{.Name = u"Fuellung", .Werttyp = &TypVon<Media::Brush>(), .Wert = wert},
                {.Name = u"Typ", .Wert = u"Kreis", .NurLesbar = true},
                {.Name = u"Typ", .Wert = u"rund", .NurLesbar = true, .Schluessel = u"2"}};
    }
    // Notes the value at once, a dash when it is taken back, but the task stays open until the
    // test completes antwort.
    Aufgabe<> SetzeEigenschaft(PropertyItem, std::optional<std::u16string> neu) override {
        gesetzt = neu.value_or(u"-");
        return antwort.HoleAufgabe();
    }

    std::u16string wert = u"Red", gesetzt;
    Aufgabenquelle<> antwort;
};

TEST_F(PropertyGridTest, ZeigtFremdeQuellen) {
    const Ref<Dispatcher> dispatcher = Dispatcher::Erzeuge();
    auto quelle = Neu<Serverquelle>();
    raster->SetSelectedObject(quelle);
    fenster->Bilder();
    KlickeWert(u"Fuellung");
    fenster->Tippe(u"Blue");
    fenster->Taste(Key::Enter);
    EXPECT_EQ(quelle->gesetzt, u"Blue");
    // The source changes its own value and has to raise Geaendert itself, or the grid would not
    // read the new one.
    quelle->wert = u"Blue";
    quelle->antwort.Setze();
    dispatcher->Abarbeiten();
    quelle->Geaendert();
    fenster->Taste(Key::Escape);
    fenster->Taste(Key::Down);
    fenster->Bilder();
    raster->SetTheme(&Themes::Fluent::Dunkel());
    raster->SetBackground(*Themes::Fluent::Dunkel().Ressourcen->TryGet(Themes::Farben::FensterHintergrund));
    fenster->Bilder();
    fenster->BehalteBild(u"PropertyGrid_dunkel");
    const std::string vorgelesen = fenster->Vorgelesen();
    EXPECT_TRUE(vorgelesen.starts_with("Fenster\n  Gruppe \"Eigenschaften\"\n"));
    // Compares only from the list on. Rows that can't be written offer no WertSetzen, yet the
    // selected one still has a field, which is read-only.
    EXPECT_EQ(vorgelesen.substr(vorgelesen.find("    Liste")), R"(    Liste
      Listeneintrag "Verschiedenes" Aufgeklappt [Zuklappen, Auswaehlen]
        Text "Verschiedenes"
      Listeneintrag "Fuellung" = "Blue" [Auswaehlen, WertSetzen]
      Listeneintrag "Typ" = "Kreis" Fokussiert, Ausgewaehlt, Schreibgeschuetzt [Auswaehlen]
        Eingabefeld "Typ" = "Kreis" Schreibgeschuetzt
      Listeneintrag "Typ" = "rund" Schreibgeschuetzt [Auswaehlen]
      Bildlaufleiste = 0 Inaktiv, Schreibgeschuetzt
)");
    dispatcher->Dispose();
}

} // namespace
} // namespace Tervan::UI::Controls
