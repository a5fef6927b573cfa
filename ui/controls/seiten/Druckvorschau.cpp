/*
 * Previews a document page by page on the chosen paper and prints it. A change of document, paper
 * or orientation makes LegeSeitenAn lay out all pages anew; ZeigeSeite then gives the current one
 * to the view, and PasseEin sets its scale. Buttons, the paper list and keys mostly just set
 * properties, whose change handlers do the rest. The template's parts are looked up by name when
 * they are needed, and the code copes with their absence.
 */
#include "ui/controls/seiten/Druckvorschau.h"

#include "ui/controls/knoepfe/ToggleButton.h"
#include "ui/controls/listen/Selector.h"
#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/core/Nebenbei.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/daten/ObservableCollection.h"
#include "ui/core/dienste/Systemdienste.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/media/DrawingContext.h"
#include "ui/text/Standardtexte.h"
#include "ui/text/TextBlock.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Fluent.h"

namespace Tervan::UI::Controls {

using Dienste::Seitenformat;
using Global::Szenen::PageSize;

namespace {

// Paper is measured in points, 72 to the inch, and the screen in units, 96 to the inch: 72 points
// become 96 units.
constexpr double ProPunkt = 96.0 / 72; // units on the screen

} // namespace

TERVAN_DEFINIERE(Druckvorschau, DokumentProperty, .Changed = &Druckvorschau::LegeSeitenAn);
TERVAN_DEFINIERE(Druckvorschau, PapierformatProperty, .DefaultValue = Seitenformat::A4(),
                 .Changed = &Druckvorschau::LegeSeitenAn);
TERVAN_DEFINIERE(Druckvorschau, QuerformatProperty, .Changed = &Druckvorschau::LegeSeitenAn);
TERVAN_DEFINIERE(Druckvorschau, SeiteProperty, .Changed = &Druckvorschau::ZeigeSeite,
                 .Coerce = &Druckvorschau::BegrenzeSeite);
TERVAN_DEFINIERE(Druckvorschau, SeitenzahlPropertyKey);
// NaN, the one value that differs from itself, means that the page is fitted to the viewport. Any
// other scale must lie between 0.1 and 10.
TERVAN_DEFINIERE(
    Druckvorschau, MassstabProperty, .DefaultValue = Unbestimmt, .Changed = &Druckvorschau::PasseEin,
    .Validate = [](double m) { return m != m || (m >= 0.1 && m <= 10); });

void Druckvorschau::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    FocusableProperty.OverrideMetadata(Klasse(), false);
    ButtonBase::ClickEvent.RegisterClassHandler(Klasse(), &Druckvorschau::Geklickt);
    Selector::SelectionChangedEvent.RegisterClassHandler(Klasse(), &Druckvorschau::PapierGewaehlt);
    // Lets a fitted scale follow the viewport when its size changes.
    Layout::ScrollViewer::ScrollChangedEvent.RegisterClassHandler(
        Klasse(), [](Druckvorschau& v, Layout::ScrollChangedEventArgs&) { v.PasseEin(); });
    PreviewKeyDownEvent.RegisterClassHandler(Klasse(), &Druckvorschau::BeiTaste);
}

void Druckvorschau::Aufbau() {
    Control::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Gruppe);
    Automation().SetName(Standardtexte::Text(Standardtext::Druckvorschau));
}

// Pages -----------------------------------------------------------------------------

PageSize Druckvorschau::Papier() const {
    const auto& format = Papierformat();
    const auto hoch = PageSize::AusMillimetern(format.Breite, format.Hoehe);
    // Formats are stored upright; landscape swaps the two sides.
    return Querformat() ? PageSize{hoch.Height, hoch.Width} : hoch;
}

void Druckvorschau::LegeSeitenAn() {
    const auto* dokument = Dokument();
    seiten_ = dokument ? dokument->Seiten(Papier()) : std::vector<Ref<Global::Szenen::Seitenszene>>();
    // The count must be set before Seite is coerced, since BegrenzeSeite limits against it. If
    // page index 6 was shown and three pages are left, it becomes 2.
    SetSeitenzahl(static_cast<int32_t>(seiten_.size()));
    CoerceValue(SeiteProperty);
    // Needed even if the index stays the same, because the page behind it is a new one and no
    // change of Seite would be reported.
    ZeigeSeite();
}

Seitenansicht* Druckvorschau::Ansicht() const { return GetTemplateChild<Seitenansicht>(u"PART_Seite"); }

void Druckvorschau::OnApplyTemplate() { ZeigeSeite(); }

void Druckvorschau::ZeigeSeite() {
    auto* ansicht = Ansicht();
    // Before the template is applied there is nothing to show in; OnApplyTemplate catches up on
    // it.
    if (!ansicht)
        return;
    // Holds just the current page, or nothing for an empty document, which clears the view.
    auto gezeigte = Neu<ObservableCollection>();
    if (!seiten_.empty())
        gezeigte->Add(seiten_[static_cast<size_t>(Seite())]);
    ansicht->SetSzenen(gezeigte);
    PasseEin();
}

void Druckvorschau::PasseEin() {
    auto* ansicht = Ansicht();
    const auto* rollen = GetTemplateChild<Layout::ScrollViewer>(u"PART_Rollen");
    if (!ansicht || !rollen)
        return;
    double massstab = Massstab();
    if (massstab != massstab) {
        const auto [breite, hoehe] = rollen->ViewportSize();
        const double rand = 2 * ansicht->Seitenabstand();
        const PageSize papier = Papier();
        // The tighter direction decides. Paper of 600 by 800 points in a viewport of 640 by 840
        // with 40 for the margins gives 1 unit per point, which divided by 96/72 is a scale of
        // 0.75.
        massstab = std::min((breite - rand) / papier.Width, (hoehe - rand) / papier.Height) / ProPunkt;
        // A viewport smaller than the margins would give a negative scale; the clamp turns it into
        // 0.1.
        massstab = std::clamp(massstab * (1 - 1e-9), 0.1, 10.0); // rounding must not ask for a scroll bar
    }
    ansicht->SetMassstab(massstab * ProPunkt);
    if (auto* prozent = GetTemplateChild<TextBlock>(u"PART_Prozent"))
        prozent->SetText(WertText(GanzInt(RundeAuf(massstab * 100))) + u" %");
}

// What the user does ------------------------------------------------------------------

void Druckvorschau::Geklickt(RoutedEventArgs& e) {
    // Clicks of any button inside arrive here, so the source is compared with the named parts.
    auto ist = [&](std::u16string_view teil) { return e.Source == GetTemplateChild<UIElement>(teil); };
    auto vergroessere = [&](double faktor) {
        // Starts from the scale that is seen rather than from Massstab, which is NaN while the
        // page is fitted. The first zoom thereby ends the fitting. The factors 0.8 and 1.25 cancel
        // each other out.
        if (const auto* ansicht = Ansicht())
            SetMassstab(std::clamp(ansicht->Massstab() / ProPunkt * faktor, 0.1, 10.0));
    };
    e.Handled = true;
    if (ist(u"PART_Drucken"))
        Nebenbei(DruckeAsync());
    else if (ist(u"PART_Vorige"))
        SetSeite(Seite() - 1);
    else if (ist(u"PART_Naechste"))
        SetSeite(Seite() + 1);
    else if (ist(u"PART_Kleiner"))
        vergroessere(0.8);
    else if (ist(u"PART_Groesser"))
        vergroessere(1.25);
    else if (ist(u"PART_Quer"))
        SetQuerformat(!Querformat());
    else
        e.Handled = false;
}

void Druckvorschau::PapierGewaehlt(SelectionChangedEventArgs& e) {
    const auto* liste = Als<Selector>(e.Source);
    // The entries of PART_Papier must stand in the same order as these formats, as the index is
    // used for both. An empty selection, below 0, is ignored.
    const auto formate = Seitenformat::Alle();
    if (liste && liste == GetTemplateChild<Selector>(u"PART_Papier") && liste->SelectedIndex() >= 0)
        SetPapierformat(formate[static_cast<size_t>(liste->SelectedIndex())]);
}

void Druckvorschau::BeiTaste(Eingabe::KeyEventArgs& e) {
    using Eingabe::Key;
    // The modifiers must be Control and nothing else, so Control with Shift is passed on.
    if (e.Modifikatoren != Eingabe::ModifierKeys::Control || (e.Key != Key::PageUp && e.Key != Key::PageDown))
        return;
    SetSeite(Seite() + (e.Key == Key::PageDown ? 1 : -1));
    e.Handled = true;
}

Aufgabe<bool> Druckvorschau::DruckeAsync() {
    const auto* eingabe = Eingabe::EingabeVerwaltung::Von(*this);
    auto* drucker = eingabe ? eingabe->Druckdienst : nullptr;
    // No print service or no pages counts as not printed, without an error.
    if (!drucker || seiten_.empty())
        co_return false;
    // All pages are drawn before the wait begins, so later changes to the preview don't reach the
    // job.
    std::vector<Ref<Media::DrawingList>> seiten;
    for (const auto& seite : seiten_) {
        Media::DrawingContext dc;
        // Scenes are in points while the job is in units; its page size below is scaled by the
        // same factor so that both fit together.
        dc.PushTransform(Media::Matrix::CreateScale(ProPunkt, ProPunkt));
        dc.DrawDrawing(
            *Media::SeitenZeichner::Zeichne(*seite, TextElement::WirksameBibliothek(*this).get()).Zeichnung);
        dc.Pop();
        seiten.push_back(dc.Close());
    }
    const PageSize papier = Papier();
    co_return co_await drucker->DruckeAsync(
        Neu<Dienste::Druckauftrag>(
            Dokument()->Titel(), Size{papier.Width * ProPunkt, papier.Height * ProPunkt}, std::move(seiten)),
        {});
}

} // namespace Tervan::UI::Controls
