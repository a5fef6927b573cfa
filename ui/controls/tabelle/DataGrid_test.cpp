#include "ui/controls/tabelle/DataGrid.h"

#include "ui/controls/tabelle/DataGridRow.h"
#include "ui/controls/tabelle/DataGridZeilenbereich.h"
#include "ui/core/daten/ObservableCollection.h"
#include "ui/hosts/Probefenster.h"
#include "ui/text/TextBlock.h"
#include "ui/themes/Fluent.h"

namespace Tervan::UI::Controls {
namespace {

using Eingabe::Key;
using Layout::GridLength;

/// Shows the item, a number or a text, behind a letter.
class Probespalte : public DataGridColumn {
    TERVAN_KLASSE(Probespalte, DataGridColumn, u"Tervan.UI.Controls")

public:
    explicit Probespalte(std::u16string kopf) : zeichen_(kopf) {}
    Ref<UIElement> ErzeugeElement() override {
        auto text = Neu<TextBlock>();
        text->SetVerticalAlignment(VerticalAlignment::Center);
        return text;
    }
    void ZeigeWert(UIElement& element, Objekt* item, ZeilenZustand) override {
        static_cast<TextBlock&>(element).SetText(item ? zeichen_ + WertText(Ref<Objekt>(item)) : u"");
    }
    bool IstBearbeitbar() const override { return false; }

protected:
    void Aufbau() override {
        DataGridColumn::Aufbau();
        SetHeader(Verpacke(zeichen_));
    }

private:
    const std::u16string zeichen_;
};

class DataGridTest : public testing::Test {
protected:
    DataGridColumn& Spalte(std::u16string kopf, GridLength breite = GridLength::Pixel(100)) {
        auto spalte = Neu<Probespalte>(kopf);
        spalte->SetWidth(breite);
        grid->Columns().Add(spalte);
        return *spalte;
    }
    Ref<ObservableCollection> Fuelle(int anzahl) {
        auto liste = Neu<ObservableCollection>();
        for (int i = 0; i < anzahl; i++)
            liste->Add(i);
        grid->SetItemsSource(liste);
        return liste;
    }

    Ref<DataGrid> grid = Neu<DataGrid>();
    Hosts::Probefenster fenster{grid, 400, 300};
};

TEST_F(DataGridTest, Zeigt) {
    for (const char16_t* kopf : {u"a", u"b", u"c", u"d", u"e"})
        Spalte(kopf);
    Fuelle(1000);
    fenster->BehalteBild(u"gitter");
    fenster->Klicke({50, 100});
    fenster->Taste(Key::Down);
    fenster->BehalteBild(u"gitter-gewaehlt");
    grid->SetTheme(&Themes::Fluent::Dunkel());
    fenster->BehalteBild(u"gitter-dunkel");
    std::cout << fenster->Vorgelesen().substr(0, 1500);
}

} // namespace
} // namespace Tervan::UI::Controls
