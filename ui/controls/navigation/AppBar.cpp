#include "ui/controls/navigation/AppBar.h"

#include "basis/zahlen/Arithmetik.h"
#include "ui/controls/knoepfe/Button.h"
#include "ui/controls/leisten/ToolBar.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/layout/DockPanel.h"
#include "ui/text/Standardtexte.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/ContentPresenter.h"

namespace Tervan::UI::Controls {

using Layout::Dock;
using Layout::DockPanel;

namespace {
constexpr double Zeilenhoehe = 64;
}

TERVAN_DEFINIERE(AppBar, TitleProperty, .Changed = &AppBar::Stelle);
TERVAN_DEFINIERE(AppBar, NavigationIconProperty);
TERVAN_DEFINIERE(AppBar, GroesseProperty, .Changed = &AppBar::Stelle, .Validate = IstMitglied<AppBarGroesse>);
TERVAN_DEFINIERE(AppBar, VerhaltenProperty, .DefaultValue = AppBarVerhalten::Einfaerben,
                 .Changed = &AppBar::Stelle, .Validate = IstMitglied<AppBarVerhalten>);
TERVAN_DEFINIERE(AppBar, IsGerolltPropertyKey);
TERVAN_DEFINIERE(AppBar, GerolltHintergrundProperty);
const RoutedEvent<RoutedEventArgs> AppBar::NavigationClickEvent{Klasse(), u"NavigationClick",
                                                                RoutingStrategy::Bubble};

void AppBar::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    FocusableProperty.OverrideMetadata(Klasse(), false);
}

void AppBar::Aufbau() {
    Control::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Werkzeugleiste);
    SetClipToBounds(true);
    Aktionen.Geaendert += {this, &AppBar::FuelleAktionen};
}

ControlTemplate* AppBar::StandardVorlage() const {
    static const auto vorlage = ControlTemplate::Fuer<AppBar>([](AppBar& leiste, VorlagenKontext& kontext) {
        auto knopf = kontext.Teil(u"PART_Navigation", Neu<Button>());
        GibLeistenstil(*knopf, leiste, ToolBar::Knopfstil);
        knopf->SetWidth(48);
        knopf->SetHeight(48);
        knopf->SetMargin({4, 0, 0, 0});
        knopf->Automation().SetName(Standardtexte::Text(Standardtext::Navigation));
        knopf->AddHandler(ButtonBase::ClickEvent, {&leiste, &AppBar::NavigationGeklickt});
        kontext.Binde(*knopf, ButtonBase::ContentProperty, NavigationIconProperty);
        kontext.Binde(*knopf, VisibilityProperty,
                      [](const AppBar& l) { return Themes::WennSichtbar(l.NavigationIcon()); });
        DockPanel::SetDock(*knopf, Dock::Left);
        auto aktionen = kontext.Teil(u"PART_Aktionen", Neu<ToolBar>());
        aktionen->SetBackground(nullptr);
        aktionen->SetVerticalAlignment(UI::VerticalAlignment::Center);
        DockPanel::SetDock(*aktionen, Dock::Right);
        auto klein = kontext.Teil(u"PART_Titel", Neu<ContentPresenter>());
        klein->SetVerticalAlignment(UI::VerticalAlignment::Center);
        klein->SetMargin({12, 0, 8, 0});
        TextElement::SetFontSize(*klein, 18);
        TextElement::SetFontWeight(*klein, 600);
        auto zeile = Neu<DockPanel>();
        zeile->SetHeight(Zeilenhoehe);
        zeile->SetVerticalAlignment(UI::VerticalAlignment::Top);
        zeile->FuegeHinzu(knopf);
        zeile->FuegeHinzu(aktionen);
        zeile->FuegeHinzu(klein);

        auto gross = kontext.Teil(u"PART_GrosserTitel", Neu<ContentPresenter>());
        gross->SetVerticalAlignment(UI::VerticalAlignment::Bottom);
        gross->SetMargin({16, 0, 16, 20});
        auto flaeche = kontext.Teil(u"PART_Flaeche", Neu<Layout::Panel>());
        flaeche->FuegeHinzu(gross);
        flaeche->FuegeHinzu(zeile); // above the title that comes down over it while the bar folds
        auto rahmen = Border::Fuer(kontext);
        kontext.Binde(*rahmen, Border::BackgroundProperty, [](const AppBar& l) {
            const Ref<Media::Brush> gerollt = l.GerolltHintergrund();
            return l.IsGerollt() && l.Verhalten() != AppBarVerhalten::Fest && gerollt
                       ? gerollt
                       : Ref<Media::Brush>(l.Background());
        });
        rahmen->SetChild(flaeche);
        return rahmen;
    });
    return vorlage.get();
}

void AppBar::OnApplyTemplate() {
    if (leiste_)
        leiste_->Items().Clear(); // that of the last template gives the actions back
    leiste_ = GetTemplateChild<ToolBar>(u"PART_Aktionen");
    FuelleAktionen();
    Stelle();
}

void AppBar::FuelleAktionen() {
    if (!leiste_)
        return;
    leiste_->Items().Clear();
    for (const auto& aktion : Aktionen.Stand())
        leiste_->Items().Add(aktion);
    leiste_->SetVisibility(Themes::WennSichtbar(Aktionen.Count() > 0));
}

void AppBar::NavigationGeklickt(UIElement&, RoutedEventArgs&) {
    RoutedEventArgs e(NavigationClickEvent);
    RaiseEvent(e);
}

// Following the view ------------------------------------------------------------------------

double AppBar::VolleHoehe() const {
    static constexpr double hoehen[] = {Zeilenhoehe, 112, 152};
    return hoehen[int(Groesse())];
}

void AppBar::SetScrollZiel(Layout::ScrollViewer* ziel) {
    PruefeZugriff();
    const Ref<Layout::ScrollViewer> alt = ziel_.Hole();
    if (ziel && ziel == alt) // null also forgets a view that is gone by now
        return;
    if (alt)
        alt->RemoveHandler(Layout::ScrollViewer::ScrollChangedEvent, {this, &AppBar::Gerollt});
    ziel_ = Schwach<Layout::ScrollViewer>(ziel);
    if (ziel)
        ziel->AddHandler(Layout::ScrollViewer::ScrollChangedEvent, {this, &AppBar::Gerollt});
    versatz_ = ziel ? ziel->Offset().Y : 0;
    versteckt_ = 0;
    Stelle();
}

/// So much the bar can give away. It makes the view as much larger, and if nothing were left to scroll, it
/// would never come back.
double AppBar::Hergabe() const {
    const Ref<Layout::ScrollViewer> ziel = ziel_.Hole();
    return !ziel ? 0
                 : std::max(0.0, ziel->ExtentSize().Height - ziel->ViewportSize().Height + VolleHoehe() -
                                     ActualHeight()) /
                       2;
}

void AppBar::Gerollt(UIElement&, Layout::ScrollChangedEventArgs& e) {
    if (e.Source != ScrollZiel())
        return; // a view inside of it
    const double weg = e.VerticalOffset() - std::exchange(versatz_, e.VerticalOffset());
    // A view that has grown at the end of its content goes back, though nobody wants to see the bar.
    const bool gewachsen = weg < 0 && e.Jetzt.Viewport.Height > e.Vorher.Viewport.Height;
    if (Verhalten() == AppBarVerhalten::Verbergen)
        versteckt_ = Begrenze(versteckt_ + (std::isfinite(weg) && !gewachsen ? weg : 0), 0.0,
                              Hergabe() < VolleHoehe() ? 0.0 : VolleHoehe());
    Stelle();
}

void AppBar::Stelle() {
    SetIsGerollt(versatz_ > 0);
    const double spiel = VolleHoehe() - Zeilenhoehe; // what folding takes away
    const bool klappt = Verhalten() == AppBarVerhalten::Zusammenklappen && spiel > 0;
    const double geklappt = klappt ? Begrenze(std::min(versatz_, Hergabe()) / spiel, 0.0, 1.0) : 0;
    versteckt_ = Verhalten() == AppBarVerhalten::Verbergen ? std::min(versteckt_, VolleHoehe()) : 0;
    SetHeight(VolleHoehe() - spiel * geklappt - versteckt_);

    auto* klein = GetTemplateChild<ContentPresenter>(u"PART_Titel");
    auto* gross = GetTemplateChild<ContentPresenter>(u"PART_GrosserTitel");
    auto* flaeche = GetTemplateChild<UIElement>(u"PART_Flaeche");
    if (!klein || !gross || !flaeche)
        return;
    const bool grosser = Groesse() != AppBarGroesse::Klein && geklappt < 1;
    grosser ? ZeigeTitel(*gross, *klein) : ZeigeTitel(*klein, *gross);
    gross->SetVisibility(Themes::WennSichtbar(grosser));
    gross->SetOpacity(1 - geklappt);
    TextElement::SetFontSize(*gross, Groesse() == AppBarGroesse::Gross ? 28 : 24);
    flaeche->SetRenderTransform(Matrix::CreateTranslation(0, -versteckt_));
}

/// A title that is an element can only stand in one place.
void AppBar::ZeigeTitel(ContentPresenter& hier, ContentPresenter& nichtHier) {
    if (nichtHier.Content()) {
        nichtHier.SetContent(nullptr);
        nichtHier.LeereSofort();
    }
    hier.SetContent(Title());
}

} // namespace Tervan::UI::Controls
