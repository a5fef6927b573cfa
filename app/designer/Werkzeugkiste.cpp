/*
 * Fills a searchable tree with page elements sorted into fixed groups, and hands the type of a
 * chosen one on by drag or by the Enter key. Nimm sorts the offered entries into gruppen_, and
 * Zeige builds from these what the tree shows, anew after each change of the search text. Pointer
 * events go through ziehbeginn_: a press notes the start, a move far enough from it begins the
 * drag, a release drops it. Both ways out ask Gewaehltes, so a group heading yields nothing.
 */
#include "app/designer/Werkzeugkiste.h"

#include "app/designer/Bildflaeche.h"
#include "basis/text/Text.h"
#include "ui/controls/baeume/TreeViewItem.h"
#include "ui/controls/ueberlagerung/ToolTip.h"
#include "ui/core/Baumlauf.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/text/TextBlock.h"

namespace Tervan::Studio::App {

using namespace UI::Controls;
using namespace UI::Eingabe;

namespace {

// The order of the table counts: the first group that fits wins, Gruppenplatz expects the
// project's own elements at index 1, Nimm opens the first two at the start, and the last one takes
// the rest.
struct Gruppe {
    const char16_t* Titel;
    // Names are parted by single spaces, as Gruppenplatz splits them there. An empty Anfang means
    // that the type plays no part.
    std::u16string_view Namen, Anfang = {}; ///< of elements; or how the names of all their types begin
};
/// What stands in none of them belongs to the last one: parts of other elements, mostly.
constexpr Gruppe Gruppen[] = {
    {u"Häufig", u"TextBlock TextBox Button CheckBox RadioButton ComboBox ListBox Slider TabControl "
                u"DataGrid StackPanel Grid DockPanel WrapPanel Canvas Border GroupBox ScrollViewer"},
    {u"Projekt", u""},
    {u"Eingabe",
     u"AutoCompleteBox Calendar CheckedListBox Chip ChipGroup CodeEditor ColorPicker ColorView DatePicker "
     u"DateTimePicker DomainUpDown DropDownButton HyperlinkButton LinkLabel MaskedTextBox MonthCalendar "
     u"NumberBox NumericUpDown PasswordBox RangeSlider RatingBar RepeatButton SearchBox SegmentedControl "
     u"SplitButton Stepper TimePicker ToggleButton ToggleSplitButton ToggleSwitch"},
    {u"Anzeige", u"BoxView Card Druckvorschau GraphicsView Image InfoBadge InfoBar Label MediaElement "
                 u"NotificationCard PathIcon PersonPicture PictureBox ProgressBar ProgressRing "
                 u"SelectableTextBlock Separator Snackbar TeachingTip TerminalView WebView"},
    {u"Listen", u"Carousel CollectionView DiagramSurface IndicatorView ItemsControl ItemsRepeater ListView "
                u"PipsPager PropertyGrid TableView TreeDataGrid TreeView"},
    {u"Menüs und Leisten",
     u"AppBar CommandPalette ContextMenu Menu Ribbon StatusBar StatusStrip ToolBar ToolBarTray ToolStrip"},
    {u"Navigation", u"BottomSheet BreadcrumbBar FlyoutPage Frame MdiClient NavigationPage NavigationView "
                    u"SelectorBar Shell SideSheet TabStrip TabbedPage Wizard"},
    {u"Anordnung", u"DockManager Expander GridSplitter RefreshContainer SplitContainer SplitView SwipeView",
     u"Tervan.UI.Layout."},
    {u"Formen", u"", u"Tervan.UI.Shapes."},
    {u"Weitere", u""}};

// Gives the index in Gruppen. StackPanel lands in 0 because its name stands there, even if its
// type begins with "Tervan.UI.Layout."; another type with that beginning, named in no earlier
// group, lands in 7.
size_t Gruppenplatz(std::u16string_view name, std::u16string_view typ, bool eigenes) {
    const auto gehoert = [&](const Gruppe& gruppe) {
        const auto namen = Teile(gruppe.Namen, u' ');
        return std::ranges::count(namen, name) > 0 ||
               (!gruppe.Anfang.empty() && typ.starts_with(gruppe.Anfang));
    };
    // Without a match this is the end, 10 for ten groups, which the min below turns into 9, the
    // last group.
    const size_t platz = size_t(std::ranges::find_if(Gruppen, gehoert) - Gruppen);
    return eigenes ? 1 : std::min(platz, std::size(Gruppen) - 1);
}

} // namespace

/// An element, or a group of them.
class Werkzeugkiste::Werkzeug final : public Objekt {
    TERVAN_KLASSE(Werkzeug, Objekt, u"Tervan.Studio.App")

public:
    explicit Werkzeug(std::u16string name, std::u16string typ = {})
        : Name(std::move(name)), Typ(std::move(typ)) {}
    // Zeige matches the search text against this.
    std::u16string ToString() const override { return Name; }

    // An empty type is what tells a group from an element in Gewaehltes, so an element without one
    // could be neither dragged nor inserted.
    const std::u16string Name, Typ; // a group has no type
    const Ref<UI::ObservableCollection> Kinder = Neu<UI::ObservableCollection>();
    // Written by the tree through the binding in Aufbau when the user folds a group.
    bool Offen = false;
};

void Werkzeugkiste::Aufbau() {
    DockPanel::Aufbau();
    suche_->SetPlaceholderText(u"Element suchen");
    suche_->Automation().SetName(u"Element suchen");
    suche_->SetMargin({4, 0, 4, 4});
    suche_->AddHandler(TextBoxBase::TextChangedEvent, [this](UIElement&, UI::RoutedEventArgs&) {
        Zeige();
        baum_->BringIndexIntoView(0);
    });
    // Leads from the search box into the tree. Enter just selects the first hit here; it takes a
    // second Enter, then in the tree, to insert it.
    suche_->AddHandler(PreviewKeyDownEvent, [this](UIElement&, KeyEventArgs& e) {
        constexpr int32_t erstes = 1; // below the name of its group
        // Row 0 is a group, so with one row or none there is nothing to select and the key stays
        // with the text box.
        if ((e.Key != Key::Down && e.Key != Key::Enter) || baum_->Zeilen().Count() <= erstes)
            return;
        baum_->Auswahl.Waehle(baum_->Zeilen().Item(erstes), erstes);
        e.Handled = baum_->Focus();
    });
    SetDock(*suche_, UI::Layout::Dock::Top);
    FuegeHinzu(suche_);

    // Groups and elements are the same class, so one function serves both levels; an element
    // returns its empty list.
    auto daten = Neu<BaumdatenVon<Werkzeug>>([](Werkzeug& w) -> Ref<UI::IList> { return w.Kinder; });
    daten->Aufgeklappt = UI::Bindung::BindingPath::Stufe<Werkzeug, bool>(
        u"Offen", [](Werkzeug& w) { return w.Offen; },
        [](Werkzeug& w, const bool& offen) { w.Offen = offen; });
    baum_->SetBaum(daten);
    baum_->Automation().SetName(u"Werkzeugkiste");
    ToolTipService::SetToolTip(
        *baum_,
        Verpacke(std::u16string(u"Auf die Seite ziehen, oder mit der Eingabetaste in die Auswahl legen")));
    FuegeHinzu(baum_);

    // Not the preview event, unlike the release: Druecke compares the row with the selection,
    // which the press must have set by then.
    baum_->AddHandler(
        PointerPressedEvent, [this](UIElement&, PointerEventArgs& e) { Druecke(e); }, true);
    baum_->AddHandler(PreviewPointerReleasedEvent,
                      [this](UIElement&, PointerEventArgs&) { ziehbeginn_.Lasse(); });
    // The first move may lead out of it.
    for (const auto* ereignis : {&PreviewPointerMovedEvent, &PointerExitedEvent})
        baum_->AddHandler(*ereignis, [this](UIElement&, PointerEventArgs& e) { Bewege(e); });
    // Without the pointer
    baum_->AddHandler(PreviewKeyDownEvent, [this](UIElement&, KeyEventArgs& e) {
        // On a group this is null and the key stays unhandled, left to the tree.
        const Werkzeug* werkzeug = e.Key == Key::Enter ? Gewaehltes() : nullptr;
        if (!werkzeug)
            return;
        Verlangt(werkzeug->Typ);
        e.Handled = true;
    });
}

void Werkzeugkiste::Nimm(const UI::Larix::VorschauWerkzeugkiste& kiste) {
    // The old groups are kept for a moment to carry over which ones were open. Old and new match
    // by index, since both come from the same table.
    const auto alte = std::exchange(gruppen_, {});
    for (size_t i = 0; i < std::size(Gruppen); i++) {
        gruppen_.push_back(Neu<Werkzeug>(Gruppen[i].Titel));
        // At the first call there are no old groups, so indexes 0 and 1 start open and the others
        // closed.
        gruppen_[i]->Offen = alte.empty() ? i < 2 : alte[i]->Offen;
    }
    for (const auto& [name, typ, gruppe] : kiste.Eintraege)
        gruppen_[Gruppenplatz(name, typ, gruppe == u"Projekt")]->Kinder->Add(Neu<Werkzeug>(name, typ));
    Zeige();
}

/// All groups, or what has the text in its name.
void Werkzeugkiste::Zeige() {
    const std::u16string gesucht = suche_->Text();
    auto sichtbare = Neu<UI::ObservableCollection>();
    for (const Ref<Werkzeug>& gruppe : gruppen_) {
        Ref<Werkzeug> gezeigte = gruppe;
        // A search fills temporary groups that share the elements with the real ones. They are
        // open so that hits show at once, and folding them leaves the state in gruppen_ as it was.
        if (!gesucht.empty()) {
            gezeigte = Neu<Werkzeug>(gruppe->Name);
            gezeigte->Offen = true;
            for (int32_t i = 0; i < gruppe->Kinder->Count(); i++)
                if (const auto kind = gruppe->Kinder->Item(i);
                    Tervan::Finde(kind->ToString(), gesucht, GrossKlein::Egal) != std::u16string::npos)
                    gezeigte->Kinder->Add(kind);
        }
        // Empty groups are left out of the view but stay in gruppen_, where the indexes must keep
        // matching the table.
        if (gezeigte->Kinder->Count() > 0)
            sichtbare->Add(gezeigte);
    }
    baum_->SetItemsSource(sichtbare);
}

/// Null for groups, too.
const Werkzeugkiste::Werkzeug* Werkzeugkiste::Gewaehltes() const {
    const auto* werkzeug = Als<Werkzeug>(baum_->SelectedItem());
    return werkzeug && !werkzeug->Typ.empty() ? werkzeug : nullptr;
}

/// Only the row that the press has selected can be dragged.
void Werkzeugkiste::Druecke(PointerEventArgs& e) {
    // Walks up from what was hit to the tree. A press beside the rows finds no item, so no drag
    // starts from it.
    for (const auto& zeile : UI::Aufwaerts<TreeViewItem>(e.Source, baum_.get()))
        if (zeile.Knoten() == baum_->SelectedItem())
            ziehbeginn_.Druecke(e.Position);
}

void Werkzeugkiste::Bewege(PointerEventArgs& e) {
    // The selection is looked up only once the pointer has gone far enough from the noted press.
    const Werkzeug* werkzeug = ziehbeginn_.Ueberschritten(e.Position) ? Gewaehltes() : nullptr;
    if (!werkzeug)
        return;
    auto daten = Neu<DataObject>();
    // The type travels as the data, under the format that Bildflaeche names; the element's name is
    // just the picture at the pointer.
    daten->SetData(Bildflaeche::Format, Verpacke(werkzeug->Typ));
    auto abbild = Neu<TextBlock>();
    abbild->SetText(werkzeug->Name);
    DragDrop::DoDragDrop(*baum_, daten, DragDropEffects::Copy, abbild);
}

} // namespace Tervan::Studio::App
