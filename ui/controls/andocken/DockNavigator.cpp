/*
 * Lets the user switch contents with Ctrl+Tab from a card in the middle of the window. Merke keeps
 * contents in order of last use; Oeffne turns that into eintraege_, builds the card from it and
 * selects a row. While the card is open the keyboard stays where it was, so keys arrive through
 * Taste and TasteLos and move gewaehlt_, an index into eintraege_ that both columns share.
 * Schliesse ends it and shows the chosen content if asked to.
 */
#include "ui/controls/andocken/DockNavigator.h"

#include "ui/controls/andocken/DockManager.h"
#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/controls/ueberlagerung/Flyout.h"
#include "ui/core/OverlayEbene.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/layout/StackPanel.h"
#include "ui/text/Standardtexte.h"
#include "ui/text/TextBlock.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/Border.h"

namespace Tervan::UI::Controls {

using Eingabe::Key;
using Eingabe::ModifierKeys;
using Layout::StackPanel;

/// In the middle of the window.
class DockNavigatorEintrag final : public OverlayEintrag {
    TERVAN_KLASSE(DockNavigatorEintrag, OverlayEintrag, u"Tervan.UI.Controls")

public:
    using OverlayEintrag::OverlayEintrag;

protected:
    Point Platziere(Size ebene, Size& kind) override {
        return {(ebene.Width - kind.Width) / 2, (ebene.Height - kind.Height) / 2};
    }
};

void DockNavigator::Merke(DockContent& inhalt) {
    constexpr size_t hoechstens = 1000;
    // Erased first, so that a content stands in the list once, at its latest use. One call adds at
    // most one entry, so one pop_back is enough.
    std::erase(zuletzt_, Schwach<DockContent>(&inhalt));
    zuletzt_.insert(zuletzt_.begin(), &inhalt);
    if (zuletzt_.size() > hoechstens)
        zuletzt_.pop_back();
}

void DockNavigator::Oeffne(bool rueckwaerts) {
    manager_.PruefeZugriff();
    auto* ebene = OverlayEbene::FuerNeues(manager_);
    const auto alle = manager_.Contents();
    if (IstOffen() || !ebene || alle.empty())
        return;
    SignalArgs::Bereich bereich;
    eintraege_.clear();
    for (const auto& schwach : zuletzt_)
        if (const auto inhalt = schwach.Hole(); inhalt && manager_.Gehoert(*inhalt))
            eintraege_.push_back({inhalt, nullptr});
    // Contents missing from zuletzt_ come after the used ones. Only the first gebrauchte entries
    // are searched, which counts on alle naming each content once.
    const size_t gebrauchte = eintraege_.size();
    for (DockContent* inhalt : alle)
        if (std::none_of(eintraege_.begin(), eintraege_.begin() + ptrdiff_t(gebrauchte),
                         [&](const Eintrag& e) { return e.Inhalt == inhalt; }))
            eintraege_.push_back({inhalt, nullptr});

    eintrag_ = Neu<DockNavigatorEintrag>(manager_);
    eintrag_->SetSchliesstAusserhalb(true);
    eintrag_->SchliessenVerlangt += [this] { Schliesse(false); };
    // The card comes before Waehle, which needs the Zeile of each entry.
    eintrag_->SetChild(BaueKarte());
    const int anzahl = int(eintraege_.size());
    // Entry 0 is the content used last, normally the current one, so the choice starts at 1.
    // Backwards, or with a single entry, it starts at the end: index 4 of 5 entries, or 0 of one.
    Waehle(rueckwaerts || anzahl == 1 ? anzahl - 1 : 1);
    ebene->Oeffne(eintrag_);
}

void DockNavigator::Schliesse(bool zeigen) {
    // Emptied first, so a second call from within the closing returns at once.
    const auto eintrag = std::exchange(eintrag_, nullptr);
    if (!eintrag)
        return;
    SignalArgs::Bereich bereich;
    const auto eintraege = std::exchange(eintraege_, {});
    if (auto* ebene = Als<OverlayEbene>(eintrag->VisualParent()))
        ebene->Schliesse(*eintrag);
    if (const auto& gewaehlter = eintraege[size_t(gewaehlt_)].Inhalt;
        zeigen && manager_.Gehoert(*gewaehlter)) {
        manager_.Show(gewaehlter);
        gewaehlter->NimmTastatur();
    }
}

// Its look ----------------------------------------------------------------------------------

Ref<UIElement> DockNavigator::BaueKarte() {
    auto spalten = Neu<StackPanel>();
    spalten->SetOrientation(Layout::Orientation::Horizontal);
    spalten->FuegeHinzu(BaueSpalte(true));
    spalten->FuegeHinzu(BaueSpalte(false));
    auto karte = Neu<Border>();
    karte->SetPadding({12, 12, 12, 12});
    Flyout::GestalteFlaeche(*karte, manager_);
    karte->SetBorderThickness({1, 1, 1, 1});
    karte->Automation().SetRolle(Automation::AutomationRolle::Dialog);
    karte->Automation().SetName(Standardtexte::Text(Standardtext::Navigator));
    auto rolle = Neu<Layout::ScrollViewer>();
    rolle->SetVerticalScrollBarVisibility(Layout::ScrollBarVisibility::Auto);
    rolle->SetContent(spalten);
    rolle->Angeordnet += [this] {
        // Scrolling waits until the rows have been arranged. The flag makes it happen once per
        // Waehle; otherwise a later arrange would pull the view back to the selected row.
        if (std::exchange(zeigt_, false) && IstOffen())
            eintraege_[size_t(gewaehlt_)].Zeile->BringIntoView();
    };
    karte->SetChild(rolle);
    return karte;
}

Ref<UIElement> DockNavigator::BaueSpalte(bool panes) {
    auto kopf = Neu<TextBlock>();
    kopf->SetText(
        Standardtexte::Text(panes ? Standardtext::AktiveWerkzeugfenster : Standardtext::AktiveDokumente));
    kopf->SetMargin({6, 0, 0, 6});
    TextElement::SetForeground(*kopf, Themes::Suche(manager_, Themes::Farben::TextSekundaer));
    auto spalte = Neu<StackPanel>();
    spalte->SetMinWidth(180);
    spalte->SetMargin({0, 0, 12, 0});
    spalte->FuegeHinzu(kopf);
    // i is an index into eintraege_, not into the column; the click handler keeps it, so the list
    // must not change while the card is open.
    for (const int i : Spalte(panes)) {
        auto text = Neu<TextBlock>();
        text->SetText(eintraege_[size_t(i)].Inhalt->Title());
        auto zeile = Neu<Border>();
        zeile->SetPadding({6, 3, 6, 3});
        zeile->SetCornerRadius(Themes::Ecken(3));
        zeile->SetChild(text);
        zeile->Automation().SetRolle(Automation::AutomationRolle::Listeneintrag);
        zeile->Automation().SetName(eintraege_[size_t(i)].Inhalt->Title());
        zeile->AddHandler(UIElement::PointerPressedEvent,
                          [this, i](UIElement&, Eingabe::PointerEventArgs& e) {
                              e.Handled = true;
                              // Schliesse reads gewaehlt_, so the row is selected first.
                              Waehle(i);
                              Schliesse(true);
                          });
        spalte->FuegeHinzu(zeile);
        eintraege_[size_t(i)].Zeile = zeile;
    }
    return spalte;
}

void DockNavigator::Waehle(int index) {
    gewaehlt_ = index;
    for (size_t i = 0; i < eintraege_.size(); i++) {
        const bool gewaehlt = int(i) == index;
        const auto& zeile = eintraege_[i].Zeile;
        zeile->SetBackground(gewaehlt ? Themes::Suche(manager_, Themes::Farben::ZeileGewaehlt)
                                      : Themes::Durchsichtig);
        zeile->Automation().SetZustand(Automation::AutomationZustand::Ausgewaehlt, gewaehlt);
    }
    zeigt_ = true;
    // Asks for an arrange, so that Angeordnet fires and the row is scrolled into view even when
    // nothing else has changed.
    eintraege_[size_t(index)].Zeile->InvalidateArrange();
    // The keyboard stays where it is.
    manager_.Automation().Melde(eintraege_[size_t(index)].Inhalt->Title(),
                                Automation::AutomationLiveSetting::Polite);
}

// Keys --------------------------------------------------------------------------------------

bool DockNavigator::IstPane(int index) const { return Als<DockPane>(eintraege_[size_t(index)].Inhalt); }

// The indices rise, so each column keeps the order of last use.
std::vector<int> DockNavigator::Spalte(bool panes) const {
    std::vector<int> spalte;
    for (int i = 0; i < int(eintraege_.size()); i++)
        if (IstPane(i) == panes)
            spalte.push_back(i);
    return spalte;
}

void DockNavigator::Taste(Eingabe::KeyEventArgs& e) {
    const bool rueckwaerts = Hat(e.Modifikatoren, ModifierKeys::Shift);
    if (!IstOffen()) {
        // Opens on Ctrl+Tab with or without Shift; another modifier or fewer than two contents
        // leaves the key to others.
        if (e.Key != Key::Tab || (e.Modifikatoren & ~ModifierKeys::Shift) != ModifierKeys::Control ||
            manager_.Contents().size() < 2)
            return;
        e.Handled = true;
        return Oeffne(rueckwaerts);
    }
    const int anzahl = int(eintraege_.size());
    switch (e.Key) {
    case Key::Tab:
        // Backwards adds anzahl - 1 instead of subtracting 1, so the remainder is never negative:
        // from 0 of 5 it goes to 4.
        Waehle((gewaehlt_ + (rueckwaerts ? anzahl - 1 : 1)) % anzahl);
        break;
    case Key::Enter:
        Schliesse(true);
        break;
    case Key::Escape:
        Schliesse(false);
        break;
    case Key::Left:
    case Key::Right:
        Spaltenwechsel(e.Key == Key::Left);
        break;
    case Key::Up:
    case Key::Down:
        InSpalte(e.Key == Key::Up ? -1 : 1);
        break;
    default:
        return;
    }
    e.Handled = true;
}

void DockNavigator::TasteLos(Eingabe::KeyEventArgs& e) {
    // Letting go of Ctrl takes the choice, unless the event reports an abort.
    if (IstOffen() && (e.Key == Key::LeftCtrl || e.Key == Key::RightCtrl))
        Schliesse(!e.Abgebrochen);
}

void DockNavigator::InSpalte(int schritt) {
    const auto spalte = Spalte(IstPane(gewaehlt_));
    const int ort = int(std::find(spalte.begin(), spalte.end(), gewaehlt_) - spalte.begin());
    // Stops at the ends: in a column [0, 2, 5], one step down from 2 gives 5, and a further one
    // stays there.
    Waehle(spalte[size_t(Begrenze(ort + schritt, 0, int(spalte.size()) - 1))]);
}

void DockNavigator::Spaltenwechsel(bool panes) {
    const auto hier = Spalte(IstPane(gewaehlt_)), dort = Spalte(panes);
    const size_t ort = size_t(std::find(hier.begin(), hier.end(), gewaehlt_) - hier.begin());
    // Keeps the place in the column as far as it can: from 5 in [0, 2, 5], the third place, to [1,
    // 3] gives 3. An empty column is not entered.
    if (!dort.empty())
        Waehle(dort[std::min(ort, dort.size() - 1)]);
}

} // namespace Tervan::UI::Controls
