/*
 * Builds the standard looks of the docking controls: colours and measures with their fallbacks,
 * and for each control a function that assembles its tree of elements. Vorlage turns such a
 * function into a shared ControlTemplate, which the StandardVorlage methods at the end hand out.
 * Elements get their PART_ names through kontext.Teil, and what depends on a control's state is
 * given to kontext.Binde as a function instead of being set once. Titelleiste serves groups,
 * floating windows and the flyout alike, with part names and the test for "active" passed in. The
 * order in which children are added counts throughout, both for docking and for stacking.
 */
#include "basis/fehler/Meldung.h"
#include "ui/controls/andocken/DockFarben.h"
#include "ui/controls/andocken/DockFloatingWindow.h"
#include "ui/controls/andocken/DockManager.h"
#include "ui/controls/andocken/DockSplitter.h"
#include "ui/controls/andocken/DockTabStrip.h"
#include "ui/controls/knoepfe/DockSymbolKnopf.h"
#include "ui/controls/ueberlagerung/Flyout.h"
#include "ui/controls/ueberlagerung/ToolTip.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/layout/Grid.h"
#include "ui/layout/LayoutTransformControl.h"
#include "ui/layout/StackPanel.h"
#include "ui/text/TextBlock.h"
#include "ui/text/TextElement.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/Symbole.h"

namespace Tervan::UI::Controls {

using namespace Themes;
using Layout::Dock;
using Layout::DockPanel;
using Layout::Orientation;
using Layout::StackPanel;

const Farbe DockFarben::TitelAktiv{u"Theme.AndockTitelAktiv", Farben::Akzent};
const Farbe DockFarben::TitelAktivText{u"Theme.AndockTitelAktivText", Farben::TextAufAkzent};
const Farbe DockFarben::TitelRuhend{u"Theme.AndockTitel", Farben::FlaecheUeber};
const Farbe DockFarben::ReiterGewaehlt{u"Theme.AndockReiterGewaehlt", Farben::Flaeche};
const Farbe DockFarben::Leiste{u"Theme.AndockLeiste", Farben::FlaecheUeber};
const Mass<double> DockFarben::Linie{u"Theme.AndockLinie", 2};
// Round only at the two upper corners: Reiter uses it just for tabs of documents, whose row stands
// above the content.
const Mass<CornerRadius> DockFarben::ReiterRadius{u"Theme.AndockReiterRadius", {6, 6, 0, 0}};
const Mass<CornerRadius> DockFarben::FensterRadius{u"Theme.AndockFensterRadius", {8, 8, 8, 8}};

std::u16string DockFarben::Name(Standardtext text, std::u16string_view titel) {
    return Formatiere(Standardtexte::Text(text), titel);
}

// A button that shows only a symbol has no text to read, so the same name serves assistive
// programs and the tooltip.
void DockFarben::Benenne(UIElement& knopf, const std::u16string& name) {
    knopf.Automation().SetName(name);
    ToolTipService::SetToolTip(knopf, name);
}

namespace {

/// For themes that don't know the docking colours.
Pinsel SucheOder(const Control& control, const Farbschluessel& schluessel, const Farbschluessel& sonst) {
    // A brush that isn't found tests as false, and then the general colour is looked up. The
    // result can still be empty if the theme has neither.
    const auto gefunden = Suche(control, schluessel);
    return gefunden ? gefunden : Suche(control, sonst);
}
Pinsel Leistenfarbe(const Control& control) {
    return SucheOder(control, DockFarben::Leiste, Farben::FlaecheUeber);
}

} // namespace

// A disabled control gets the resting colour even when it is active. TitelText makes the same
// test; the two must stay alike, or text meant for the accent colour would stand on the resting
// one.
Pinsel DockFarben::Titel(const Control& control, bool aktiv) {
    return aktiv && control.IsEnabled() ? SucheOder(control, TitelAktiv, Farben::Akzent)
                                        : SucheOder(control, TitelRuhend, Farben::FlaecheUeber);
}

Pinsel DockFarben::TitelText(const Control& control, bool aktiv) {
    return aktiv && control.IsEnabled() ? SucheOder(control, TitelAktivText, Farben::TextAufAkzent)
                                        : Suche(control, Farben::TextPrimaer);
}

namespace {

Ref<DockSymbolKnopf> Knopf(Symbole::Symbol symbol, const char16_t* name, Thickness abstand = {6, 4, 6, 4}) {
    auto knopf = Neu<DockSymbolKnopf>(symbol, name);
    knopf->SetPadding(abstand);
    // All these buttons dock to the right, so the one added first to a DockPanel stands outermost.
    DockPanel::SetDock(*knopf, Dock::Right);
    return knopf;
}

constexpr double Leistenhoehe = 28; // of titles and tabs with a small font

// The part names differ from control to control, so each caller brings its own. The views don't
// own their text; the callers here pass literals, which outlive them.
struct Titelteile {
    std::u16string_view Text, Schliessen, Anheften;
    const char16_t* AnheftenName;
};

/// A title, and at its end the buttons. `aktiv` tells whether the bar is that of the active content.
template <typename F>
Ref<Border> Titelleiste(VorlagenKontext& kontext, const Titelteile& namen, F) {
    static constexpr auto text = [](const typename BindungsControl<F>::type& c) {
        return DockFarben::TitelText(c, F()(c));
    };
    auto titel = kontext.Teil(namen.Text, Neu<TextBlock>());
    titel->SetVerticalAlignment(VerticalAlignment::Center);
    titel->SetMargin({8, 6, 0, 4}); // on one line with the tabs beside it
    titel->SetTextTrimming(TextTrimming::CharacterEllipsis);
    kontext.Binde(*titel, Visual::OpacityProperty, DockSymbolKnopf::Deckkraft);
    auto teile = Neu<DockPanel>();
    // Close is added first and so stands at the far right, with the second button to its left. The
    // title comes last and gets the width that remains, which is why it is the one that is
    // trimmed.
    teile->FuegeHinzu(kontext.Teil(namen.Schliessen, Knopf(Symbole::Schliessen(), u"Schliessen")));
    teile->FuegeHinzu(kontext.Teil(namen.Anheften, Knopf(Symbole::Anheften(), namen.AnheftenName)));
    teile->FuegeHinzu(titel);
    auto leiste = Neu<Border>();
    leiste->SetMinHeight(Leistenhoehe);
    leiste->SetChild(teile);
    DockPanel::SetDock(*leiste, Dock::Top);
    kontext.Binde(*leiste, Border::BackgroundProperty,
                  [](const typename BindungsControl<F>::type& c) { return DockFarben::Titel(c, F()(c)); });
    for (UIElement& teil : teile->Children) // buttons have a colour of their own
        kontext.Binde(teil, TextElement::ForegroundProperty, text);
    return leiste;
}

// A group ---------------------------------------------------------------------------------

Ref<UIElement> Gruppentitel(VorlagenKontext& kontext) {
    auto leiste =
        kontext.Teil(u"PART_Titelleiste", Titelleiste(kontext,
                                                      {u"PART_Titel", u"PART_TitelSchliessen",
                                                       u"PART_TitelAnheften", u"Automatisch ausblenden"},
                                                      [](const DockTabGroup& g) { return g.IsActive(); }));
    // Titelleiste must have registered this part already, as the result of the search is
    // dereferenced. The button appears only for a tool group docked in the layout; a document
    // group, a floating one or one in a native window has no edge to hide at.
    kontext.Binde(*kontext.FindeTeil(u"PART_TitelAnheften"), Visual::VisibilityProperty,
                  [](const DockTabGroup& g) {
                      return WennSichtbar(!g.IsDocumentGroup() && !g.IsFloating() && !g.IsInNativeWindow());
                  });
    // Document groups show no title. A tool group that floats inside the manager hides its own
    // too, because Schwebefenster brings one; in a native window the group's title is shown again.
    kontext.Binde(*leiste, Visual::VisibilityProperty, [](const DockTabGroup& g) {
        return WennSichtbar(!g.IsDocumentGroup() && (!g.IsFloating() || g.IsInNativeWindow()));
    });
    return leiste;
}

Ref<UIElement> Reiterzeile(VorlagenKontext& kontext) {
    auto ueberlauf =
        kontext.Teil(u"PART_Ueberlauf", Knopf(Symbole::ChevronUnten(), u"Alle Reiter", {6, 2, 6, 2}));
    ueberlauf->SetVisibility(Visibility::Hidden);
    auto leiste = kontext.Teil(u"PART_Reiterleiste", Neu<DockPanel>());
    leiste->FuegeHinzu(ueberlauf);
    leiste->FuegeHinzu(kontext.Teil(u"PART_Reiter", Neu<DockTabStrip>()));
    kontext.Binde(*leiste, Layout::Panel::BackgroundProperty, Leistenfarbe);
    // Documents have their tabs above the content, tool groups below it. It is bound rather than
    // set, so that the row can change sides with the kind of group.
    kontext.Binde(*leiste, DockPanel::DockProperty,
                  [](const DockTabGroup& g) { return g.IsDocumentGroup() ? Dock::Top : Dock::Bottom; });
    return leiste;
}

Ref<UIElement> Gruppe(DockTabGroup&, VorlagenKontext& kontext) {
    auto inhalt = kontext.Teil(u"PART_Inhalt", Neu<Border>());
    inhalt->SetBorderThickness({1, 1, 1, 1});
    inhalt->SetClipToBounds(true); // beside it stand other groups
    // A background set on the group itself goes before that of the theme.
    kontext.Binde(*inhalt, Border::BackgroundProperty, [](const DockTabGroup& g) -> Pinsel {
        return g.Background() ? Pinsel(g.Background()) : Suche(g, Farben::Flaeche);
    });
    kontext.Binde(*inhalt, Border::BorderBrushProperty, Farben::Rand);
    auto wurzel = Neu<DockPanel>();
    // Title and tab row take their edges first, and the content gets the rest. Added earlier, the
    // content would claim space before them.
    wurzel->FuegeHinzu(Gruppentitel(kontext));
    wurzel->FuegeHinzu(Reiterzeile(kontext));
    wurzel->FuegeHinzu(inhalt);
    return wurzel;
}

// Tabs ------------------------------------------------------------------------------------

bool UnterDokumenten(const DockTabHeader& reiter) {
    // A tab without a group is treated like one of a tool group, so the bindings in Reiter can run
    // without a group being there.
    const auto* gruppe = reiter.Group();
    return gruppe && gruppe->IsDocumentGroup();
}

Pinsel Reiterflaeche(const DockTabHeader& reiter) {
    // Selection is tested before the pointer, so the selected tab keeps its colour while the
    // pointer is over it.
    if (reiter.IsSelected())
        return SucheOder(reiter, DockFarben::ReiterGewaehlt, Farben::Flaeche);
    return reiter.IsPointerOver() ? Suche(reiter, Farben::FlaecheUeber) : Durchsichtig;
}

Ref<UIElement> Reiter(DockTabHeader&, VorlagenKontext& kontext) {
    auto schliessen =
        kontext.Teil(u"PART_Schliessen", Knopf(Symbole::Schliessen(), u"Schliessen", {4, 4, 4, 4}));
    schliessen->SetMargin({6, 0, 0, 0});
    schliessen->SetIsTabStop(false); // Ctrl+F4 does the same
    auto text = kontext.Teil(u"PART_Text", Neu<TextBlock>());
    text->SetVerticalAlignment(VerticalAlignment::Center);
    text->SetMaxWidth(240); // a name that needs the whole row would hide all others
    text->SetTextTrimming(TextTrimming::CharacterEllipsis);
    auto teile = Neu<DockPanel>();
    teile->FuegeHinzu(schliessen);
    teile->FuegeHinzu(text);

    auto rahmen = Neu<Border>();
    rahmen->SetMinHeight(Leistenhoehe);
    rahmen->SetPadding({10, 4, 6, 4});
    rahmen->SetChild(teile);
    kontext.Binde(*rahmen, Border::BackgroundProperty, Reiterflaeche);
    // The line keeps its thickness and changes only its colour. If it came and went with the
    // selection, the tab would change size and its neighbours would shift.
    kontext.Binde(*rahmen, Border::BorderBrushProperty, [](const DockTabHeader& r) {
        return r.IsSelected() ? Suche(r, Farben::Akzent) : Durchsichtig;
    });
    // The line runs along the edge away from the content: at the top for documents, whose row is
    // above, and at the bottom for the others. With the default of 2 this gives {0, 2, 0, 0} and
    // {0, 0, 0, 2}.
    kontext.Binde(*rahmen, Border::BorderThicknessProperty, [](const DockTabHeader& r) {
        const double linie = Suche(r, DockFarben::Linie);
        return UnterDokumenten(r) ? Thickness{0, linie, 0, 0} : Thickness{0, 0, 0, linie};
    });
    kontext.Binde(*rahmen, Border::CornerRadiusProperty, [](const DockTabHeader& r) {
        return UnterDokumenten(r) ? Suche(r, DockFarben::ReiterRadius) : CornerRadius{};
    });
    auto wurzel = Neu<Layout::Grid>();
    wurzel->FuegeHinzu(rahmen);
    ZeigeFokus(kontext);
    return wurzel;
}

// Floating --------------------------------------------------------------------------------

CornerRadius Fensterecken(const Control& fenster) {
    const CornerRadius eigene = fenster.CornerRadius(); // read in any case, so that changes are seen
    // HasLocalValue tells a radius of 0 that was set on purpose from one that was never set: the
    // first gives square corners, the second those of the theme, by default 8.
    return fenster.HasLocalValue(Control::CornerRadiusProperty) ? eigene
                                                                : Suche(fenster, DockFarben::FensterRadius);
}

Ref<UIElement> Schwebefenster(DockFloatingWindow&, VorlagenKontext& kontext) {
    auto leiste =
        kontext.Teil(u"PART_Titelleiste",
                     Titelleiste(kontext, {u"PART_Titel", u"PART_Schliessen", u"PART_Andocken", u"Andocken"},
                                 [](const DockFloatingWindow& f) { return f.IsActive(); }));
    // The bar follows the window only at the top, so {8, 8, 8, 8} becomes {8, 8, 0, 0}. With
    // square corners it would stick out of the rounded frame.
    kontext.Binde(*leiste, Border::CornerRadiusProperty, [](const Control& c) {
        const auto ecken = Fensterecken(c);
        return CornerRadius{ecken.TopLeft, ecken.TopRight, 0, 0};
    });
    auto inhalt = kontext.Teil(u"PART_Inhalt", Neu<Border>());
    // The edges belong to the user who resizes it; contents would take his presses.
    kontext.Binde(*inhalt, FrameworkElement::MarginProperty, [](const DockFloatingWindow& f) {
        // The upper side needs no margin, since the title bar lies there and not the content.
        return f.Gruppe().IsInNativeWindow() ? Thickness() : Thickness{4, 0, 4, 4};
    });
    auto teile = Neu<DockPanel>();
    teile->FuegeHinzu(leiste);
    teile->FuegeHinzu(inhalt);

    // The surface itself lets the layout below shine through.
    auto flaeche = Neu<Border>();
    flaeche->SetChild(teile);
    kontext.Binde(*flaeche, Border::BackgroundProperty, Farben::Flaeche);
    auto rahmen = Neu<Border>();
    rahmen->SetChild(flaeche);
    // This colour lies beneath the surface, so that the groups under the window don't show through
    // its contents.
    kontext.Binde(*rahmen, Border::BackgroundProperty, Farben::FensterHintergrund);
    kontext.Binde(*rahmen, Border::BorderBrushProperty, Farben::RandStark);
    kontext.Binde(*rahmen, Border::BorderThicknessProperty, [](const Control& c) {
        // The order is left, top, right, bottom, so a theme with KlappeSchatten thickens just the
        // lower edge, from 1 to 2.
        return Thickness{1, 1, 1, Suche(c, Flyout::KlappeSchatten) ? 2.0 : 1.0};
    });
    // Frame and surface take their corners from the same function; if they differed, the surface
    // would cover the frame's rounding or leave gaps in it.
    kontext.Binde(*rahmen, Border::CornerRadiusProperty, Fensterecken);
    kontext.Binde(*flaeche, Border::CornerRadiusProperty, Fensterecken);
    return rahmen;
}

// The manager -----------------------------------------------------------------------------

Ref<StackPanel> Randleiste(VorlagenKontext& kontext, std::u16string_view name, Dock seite) {
    auto leiste = kontext.Teil(name, Neu<StackPanel>());
    // Tabs at the left and right edges are stacked downwards, those at the top and bottom side by
    // side.
    const bool senkrecht = seite == Dock::Left || seite == Dock::Right;
    leiste->SetOrientation(senkrecht ? Orientation::Vertical : Orientation::Horizontal);
    // Begins collapsed, so that an edge without tabs takes no room from the layout.
    leiste->SetVisibility(Visibility::Collapsed);
    DockPanel::SetDock(*leiste, seite);
    kontext.Binde(*leiste, Layout::Panel::BackgroundProperty, Leistenfarbe);
    return leiste;
}

Ref<UIElement> Ausklappebene(VorlagenKontext& kontext) {
    // The test is constant, so this title has the active colours whenever the control is enabled;
    // DockFarben::Titel still checks that. The buttons have part names of their own because the
    // template of the manager holds them, not that of a group.
    auto leiste = Titelleiste(
        kontext, {u"PART_AusklappTitel", u"PART_AusklappSchliessen", u"PART_AusklappPin", u"Andocken"},
        [](const Control&) { return true; });
    auto teile = Neu<DockPanel>();
    teile->FuegeHinzu(leiste);
    teile->FuegeHinzu(kontext.Teil(u"PART_AusklappInhalt", Neu<Border>()));
    auto flaeche = Neu<Border>();
    flaeche->SetChild(teile);
    kontext.Binde(*flaeche, Border::BackgroundProperty, Farben::Flaeche);

    auto ausklapper = kontext.Teil(u"PART_Ausklapper", Neu<Border>());
    ausklapper->SetBorderThickness({1, 1, 1, 1});
    ausklapper->SetVisibility(Visibility::Collapsed);
    ausklapper->Automation().SetRolle(Automation::AutomationRolle::Gruppe);
    ausklapper->SetChild(flaeche);
    // The same two layers as in Schwebefenster: the window's background below, the translucent
    // surface on top, since this pane also lies over the layout.
    kontext.Binde(*ausklapper, Border::BackgroundProperty, Farben::FensterHintergrund);
    kontext.Binde(*ausklapper, Border::BorderBrushProperty, Farben::RandStark);
    auto ebene = kontext.Teil(u"PART_Ausklappebene", Neu<DockAusklappEbene>());
    // The layer covers only the middle, and the clipping keeps the pane from being drawn over the
    // strips at the edges.
    ebene->SetClipToBounds(true);
    ebene->FuegeHinzu(ausklapper);
    return ebene;
}

Pinsel Hintergrund(const DockManager& manager) {
    return manager.Background() ? Pinsel(manager.Background()) : Suche(manager, Farben::FensterHintergrund);
}

Ref<UIElement> Manager(DockManager&, VorlagenKontext& kontext) {
    auto wurzelteil = kontext.Teil(u"PART_Wurzel", Neu<Border>());
    kontext.Binde(*wurzelteil, Border::BackgroundProperty, Hintergrund);
    // Children of a grid share its area and later ones lie on top: first the docked layout, then
    // the splitters, then the flyout, which has to cover both.
    auto mitte = Neu<Layout::Grid>();
    mitte->FuegeHinzu(wurzelteil);
    mitte->FuegeHinzu(kontext.Teil(u"PART_Trenner", Neu<DockTrennerEbene>()));
    mitte->FuegeHinzu(Ausklappebene(kontext));
    auto flaeche = Neu<DockPanel>();
    kontext.Binde(*flaeche, Layout::Panel::BackgroundProperty, Hintergrund); // the strips are see-through
    // Left and right are docked first and so run the full height; the strips at the top and bottom
    // fit between them. The middle is added last and gets what is left.
    flaeche->FuegeHinzu(Randleiste(kontext, u"PART_LeisteLinks", Dock::Left));
    flaeche->FuegeHinzu(Randleiste(kontext, u"PART_LeisteRechts", Dock::Right));
    flaeche->FuegeHinzu(Randleiste(kontext, u"PART_LeisteOben", Dock::Top));
    flaeche->FuegeHinzu(Randleiste(kontext, u"PART_LeisteUnten", Dock::Bottom));
    flaeche->FuegeHinzu(mitte);

    // These lie over all of it: their places are those of the manager.
    auto schwebeebene = kontext.Teil(u"PART_Schwebeebene", Neu<DockSchwebeEbene>());
    schwebeebene->SetClipToBounds(true);
    // The floating windows lie above the docked layout, and the drop targets above those, so that
    // a window being dragged can't hide them.
    auto wurzel = Neu<Layout::Grid>();
    wurzel->FuegeHinzu(flaeche);
    wurzel->FuegeHinzu(schwebeebene);
    wurzel->FuegeHinzu(kontext.Teil(u"PART_Ziele", Neu<DockZielEbene>()));
    return wurzel;
}

// Tabs at the edges -------------------------------------------------------------------------

bool Steht(Dock seite) { return seite == Dock::Left || seite == Dock::Right; }

Pinsel Randreiterflaeche(const DockAutoHideTab& reiter) {
    // Here the pointer is tested first, unlike in Reiterflaeche: a tab whose pane is shown still
    // reacts to it.
    if (reiter.IsPointerOver())
        return Suche(reiter, Farben::FlaecheGedrueckt);
    return reiter.IsShown() ? Suche(reiter, DockFarben::ReiterGewaehlt) : Durchsichtig;
}

Ref<UIElement> Randreiter(DockAutoHideTab& reiter, VorlagenKontext& kontext) {
    constexpr double linie = 3;
    // The side is read once, while the tree is built, and no binding follows it. Rotation, padding
    // and line below all depend on it.
    const Dock seite = reiter.Seite();
    auto text = kontext.Teil(u"PART_Text", Neu<TextBlock>());
    text->SetVerticalAlignment(VerticalAlignment::Center);
    auto gedreht = Neu<Layout::LayoutTransformControl>();
    // At the left and right the text runs from top to bottom. It is a layout transform, so the tab
    // is also measured as turned: narrow and tall instead of wide.
    if (Steht(seite))
        gedreht->SetLayoutTransform(Matrix::CreateRotation(90));
    gedreht->SetChild(text);
    auto rahmen = Neu<Border>();
    // The padding turns with the text: 10 along it and 4 across it, on every side.
    rahmen->SetPadding(Steht(seite) ? Thickness{4, 10, 4, 10} : Thickness{10, 4, 10, 4});
    // The line lies on the manager's outer edge: Dock::Left gives {3, 0, 0, 0}, Dock::Bottom {0,
    // 0, 0, 3}.
    rahmen->SetBorderThickness({seite == Dock::Left ? linie : 0, seite == Dock::Top ? linie : 0,
                                seite == Dock::Right ? linie : 0, seite == Dock::Bottom ? linie : 0});
    rahmen->SetChild(gedreht);
    kontext.Binde(*rahmen, Border::BackgroundProperty, Randreiterflaeche);
    kontext.Binde(*rahmen, Border::BorderBrushProperty, [](const DockAutoHideTab& r) {
        return Suche(r, r.IsShown() ? Farben::Akzent : Farben::RandStark);
    });
    auto wurzel = Neu<Layout::Grid>();
    wurzel->FuegeHinzu(rahmen);
    ZeigeFokus(kontext);
    return wurzel;
}

Ref<UIElement> Trenner(DockSplitter&, VorlagenKontext& kontext) {
    auto rahmen = Neu<Border>();
    rahmen->SetBorderThickness({2, 2, 2, 2});
    // The border always takes its 2 units and only its brush comes and goes, so keyboard focus
    // doesn't change the splitter's layout.
    kontext.Binde(*rahmen, Border::BorderBrushProperty, [](const Control& c) -> Pinsel {
        return c.IsFocusVisible() ? Suche(c, Farben::Akzent) : nullptr;
    });
    return rahmen;
}

// The builder is a template argument, so each pair of control and builder has a static of its own.
// It is made at the first call and then shared by all controls of that type; the static owns it,
// and callers must not delete the pointer.
template <typename T, auto baue>
ControlTemplate* Vorlage() {
    static const auto vorlage = ControlTemplate::Fuer<T>(baue);
    return vorlage.get();
}

} // namespace

ControlTemplate* DockTabGroup::StandardVorlage() const { return Vorlage<DockTabGroup, Gruppe>(); }
ControlTemplate* DockTabHeader::StandardVorlage() const { return Vorlage<DockTabHeader, Reiter>(); }
ControlTemplate* DockFloatingWindow::StandardVorlage() const {
    return Vorlage<DockFloatingWindow, Schwebefenster>();
}
ControlTemplate* DockManager::StandardVorlage() const { return Vorlage<DockManager, Manager>(); }
ControlTemplate* DockAutoHideTab::StandardVorlage() const { return Vorlage<DockAutoHideTab, Randreiter>(); }
ControlTemplate* DockSplitter::StandardVorlage() const { return Vorlage<DockSplitter, Trenner>(); }

} // namespace Tervan::UI::Controls
