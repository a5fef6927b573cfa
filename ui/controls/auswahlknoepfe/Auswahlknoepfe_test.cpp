/*
 * Drives chips and segmented rows inside a Probefenster with clicks, keys and touches, and checks
 * selection, focus, layout and what a screen reader is told. Gruppe builds a group with its
 * buttons as items, Knopf fetches a button back by its index, and An turns the selection into a
 * short string to compare. Most tests are one long sequence in which a step starts from the state
 * the step before has left, so a step put in between shifts the expectations after it.
 */
#include "ui/controls/auswahlknoepfe/ChipGroup.h"
#include "ui/controls/auswahlknoepfe/SegmentedControl.h"
#include "ui/core/Anwendung.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/automation/AutomationPeer.h"
#include "ui/hosts/Probefenster.h"
#include "ui/vorlagen/Symbole.h"

namespace Tervan::UI::Controls {
namespace {

using Eingabe::Key;
using Eingabe::ModifierKeys;

template <typename TGruppe, typename TKnopf>
Ref<TGruppe> Gruppe(std::initializer_list<const char16_t*> texte) {
    // The buttons are added as items themselves and not wrapped, which is why the tests may cast
    // Items().Item(i) straight to the button type.
    auto gruppe = Neu<TGruppe>();
    for (const char16_t* text : texte) {
        auto knopf = Neu<TKnopf>();
        knopf->SetContent(text);
        gruppe->Items().Add(knopf);
    }
    return gruppe;
}
auto Chips() { return Gruppe<ChipGroup, Chip>({u"Rot", u"Grün", u"Blau"}); }
auto Segmente() { return Gruppe<SegmentedControl, SegmentedControlItem>({u"Tag", u"Woche", u"Monat"}); }

template <typename T>
T& Knopf(const Selector& gruppe, int32_t index) {
    // The container has to exist by now, so the tests call fenster->Bilder() before they first
    // come here.
    return static_cast<T&>(*gruppe.ItemContainerGenerator.ContainerFromIndex(index));
}
/// Which are on, as in "-x-".
std::string An(const Selector& gruppe) {
    std::string an;
    gruppe.FuerContainer([&](UIElement& knopf) {
        const bool gewaehlt = Selector::GetIsSelected(knopf);
        an += gewaehlt ? 'x' : '-';
        // A chip keeps its state twice, as IsChecked and as the selection of its group. Each call
        // of An checks that the two agree; for segments the cast gives null and the check is
        // skipped.
        if (auto* chip = Als<Chip>(&knopf)) {
            EXPECT_EQ(chip->IsChecked(), gewaehlt);
        }
    });
    return an;
}

TEST(Chip, SchaltetOderDrueckt) {
    auto chip = Neu<Chip>();
    chip->SetContent(u"Entwurf");
    int klicks = 0, zu = 0;
    chip->AddHandler(ButtonBase::ClickEvent, [&](UIElement&, RoutedEventArgs&) { klicks++; });
    chip->AddHandler(Chip::CloseIconClickEvent, [&](UIElement&, RoutedEventArgs&) { zu++; });
    Hosts::Probefenster fenster(chip, 200, 60);
    // The chip isn't checkable yet, so this click raises ClickEvent but leaves IsChecked off.
    fenster->Klicke(*chip);
    EXPECT_EQ(chip->IsChecked(), false);
    EXPECT_EQ(fenster->Vorgelesen(),
              "Fenster\n  Schaltflaeche \"Entwurf\" Fokussiert [Aufrufen]\n    Text \"Entwurf\"\n");
    chip->SetIsCheckable(true);
    fenster->Klicke(*chip);
    EXPECT_TRUE(chip->HakenSichtbar());
    EXPECT_EQ(klicks, 2);
    EXPECT_THROW(chip->SetIsThreeState(true), InvalidOperationException);

    fenster->Taste(Key::Delete); // there is no cross yet
    chip->SetIsCloseIconVisible(true);
    fenster->Taste(Key::Delete);
    // With Control held the key isn't meant for the cross, so zu stays at 1 from the plain Delete
    // before.
    fenster->Taste(Key::Back, ModifierKeys::Control);
    EXPECT_EQ(zu, 1);
    auto& kreuz = *chip->GetTemplateChild<Schliessknopf>(u"PART_Schliessknopf");
    const Point mitte = fenster->Mitte(kreuz);
    // For a mouse the area reaches at least 12 to each side of the middle: 11 is inside, 20 in the
    // next click is outside.
    fenster->Klicke({mitte.X - 11, mitte.Y}); // beside the cross, but near enough
    EXPECT_EQ(zu, 2);
    fenster->Klicke({mitte.X - 20, mitte.Y});
    EXPECT_EQ(zu, 2);
    // A finger gets at least 24 to each side, so the same point 20 from the middle now hits the
    // cross.
    fenster->Zeigerart = Eingabe::ZeigerArt::Touch;
    fenster->Klicke({mitte.X - 20, mitte.Y});
    EXPECT_EQ(zu, 3);
    // The third click is the mouse click that missed the cross and landed on the chip. Clicks that
    // hit the cross don't count here, because the chip marks them as handled.
    EXPECT_EQ(klicks, 3);
    fenster->BehalteBild(u"chip");
}

TEST(ChipGroup, EineOderMehrere) {
    auto gruppe = Chips();
    // Checked before there is a window or a container; the group has to take this over into its
    // selection when it prepares the chip.
    static_cast<Chip&>(*gruppe->Items().Item(1)).SetIsChecked(true);
    Hosts::Probefenster fenster(gruppe, 400, 60);
    fenster->Bilder();
    auto klicke = [&](int32_t index) {
        fenster->Klicke(Knopf<Chip>(*gruppe, index));
        return An(*gruppe);
    };
    EXPECT_EQ(An(*gruppe), "-x-");
    EXPECT_EQ(klicke(0), "x--");
    EXPECT_EQ(klicke(1), "-x-");
    // Nothing is required yet, so a second click on the selected chip leaves the group empty.
    EXPECT_EQ(klicke(1), "---");
    gruppe->SetIsSelectionRequired(true);
    EXPECT_EQ(klicke(2), "--x");
    EXPECT_EQ(klicke(2), "--x");
    // Written past the group, without a click: the group refuses to lose its last chip and sets
    // IsChecked back to true.
    Knopf<Chip>(*gruppe, 2).SetIsChecked(false);
    EXPECT_EQ(An(*gruppe), "--x");
    EXPECT_NE(fenster->Vorgelesen().find("Optionsfeld \"Rot\""), std::string::npos);
    // Extended counts as several here. Chip 2 is still on from before, so a click on 0 gives two,
    // and the next click may take 2 away because 0 remains.
    gruppe->SetSelectionMode(SelectionMode::Extended);
    EXPECT_EQ(klicke(0), "x-x");
    EXPECT_EQ(klicke(2), "x--");
    Knopf<Chip>(*gruppe, 1).SetIsChecked(true);
    EXPECT_EQ(An(*gruppe), "xx-");
    EXPECT_NE(fenster->Vorgelesen().find("Kontrollkaestchen \"Rot\""), std::string::npos);
}

TEST(ChipGroup, DerFokusBleibtBeiDenChips) {
    auto gruppe = Chips();
    Hosts::Probefenster fenster(gruppe, 400, 60);
    fenster->Bilder();
    fenster->Klicke(Knopf<Chip>(*gruppe, 1));
    fenster->Taste(Key::Right);
    EXPECT_EQ(fenster.Fokus(), &Knopf<Chip>(*gruppe, 2));
    fenster->Taste(Key::Right); // there is no way round
    EXPECT_EQ(fenster.Fokus(), &Knopf<Chip>(*gruppe, 2));
    // The arrows moved the focus from 1 to 2, but the selection stayed where the click had put it.
    EXPECT_EQ(An(*gruppe), "-x-");
    // The focused chip was the last one, so index 2 no longer exists and the focus goes to the new
    // last chip, 1.
    gruppe->Items().RemoveAt(2);
    EXPECT_EQ(fenster.Fokus(), &Knopf<Chip>(*gruppe, 1));
    // The focused chip stays in the group here and merely moves from index 1 to 0; the focus has
    // to stay with it.
    gruppe->Items().RemoveAt(0);
    EXPECT_EQ(fenster.Fokus(), &Knopf<Chip>(*gruppe, 0));
    // With no chip left the group takes the focus itself.
    gruppe->Items().Clear();
    EXPECT_EQ(fenster.Fokus(), gruppe.get());
}

TEST(ChipGroup, BrichtUm) {
    auto gruppe = Chips();
    // A spacing that isn't finite is coerced to 0, not to the upper limit.
    gruppe->SetChipSpacing(Unendlich);
    EXPECT_EQ(gruppe->ChipSpacing(), 0);
    gruppe->SetChipSpacing(10);
    Hosts::Probefenster fenster(gruppe, 400, 200);
    fenster->Bilder();
    auto lage = [&](int32_t index) { return Knopf<Chip>(*gruppe, index).Lage(); };
    EXPECT_EQ(lage(1).X, lage(0).Right() + 10);
    // After the second chip 6 are left, less than the gap of 10 alone, so the third has to go to a
    // new line. The gap between lines is the same 10.
    gruppe->SetWidth(lage(1).Right() + 6); // just enough for two
    fenster->Bilder();
    EXPECT_EQ(lage(1).Y, 0);
    EXPECT_EQ(lage(2).X, 0);
    EXPECT_EQ(lage(2).Y, lage(0).Bottom() + 10);
    gruppe->SetIsSingleLine(true);
    fenster->Bilder();
    EXPECT_EQ(lage(2).Y, 0);
}

TEST(SegmentedControl, WaehltMitZeigerUndTasten) {
    auto reihe = Segmente();
    // There are no containers yet, so the segment itself has to tell its row that it is selected.
    Selector::SetIsSelected(static_cast<UIElement&>(*reihe->Items().Item(1)), true);
    EXPECT_EQ(reihe->SelectedIndex(), 1);
    Hosts::Probefenster fenster(reihe, 400, 60);
    fenster->Bilder();
    EXPECT_EQ(An(*reihe), "-x-");
    auto jahr = Neu<SegmentedControlItem>();
    jahr->SetContent(u"Jahr");
    // Selected before it belongs to a row. On being added it takes the selection over from the
    // second segment, as the mode is Single.
    Selector::SetIsSelected(*jahr, true);
    reihe->Items().Add(jahr); // while there are containers
    EXPECT_EQ(An(*reihe), "---x");
    reihe->Items().RemoveAt(3);
    reihe->SetSelectedIndex(1);
    auto& woche = Knopf<SegmentedControlItem>(*reihe, 1);
    auto& monat = Knopf<SegmentedControlItem>(*reihe, 2);
    // Pressing alone selects nothing. The pointer then leaves the pressed segment and is let go
    // over another one, which for a mouse counts for neither.
    fenster->Druecke(fenster->Mitte(monat));
    EXPECT_TRUE(monat.IsPressed());
    EXPECT_EQ(An(*reihe), "-x-");
    fenster->Bewege(fenster->Mitte(woche));
    EXPECT_FALSE(monat.IsPressed() || woche.IsPressed());
    fenster->Lasse(fenster->Mitte(woche));
    EXPECT_EQ(An(*reihe), "-x-");
    fenster->Klicke(monat);
    fenster->Klicke(monat); // one has to be selected
    EXPECT_EQ(An(*reihe), "--x");

    Knopf<SegmentedControlItem>(*reihe, 0).SetIsEnabled(false);
    // The focus is on index 2. One step on wraps to 0, which is disabled, so the search goes on to
    // 1.
    fenster->Taste(Key::Right);
    EXPECT_EQ(An(*reihe), "-x-");
    fenster->Taste(Key::End);
    EXPECT_EQ(An(*reihe), "--x");
    // Home means the first segment that can be used, which is 1 while 0 is disabled.
    fenster->Taste(Key::Home);
    EXPECT_EQ(An(*reihe), "-x-");

    reihe->SetSelectionMode(SelectionMode::Multiple);
    // With several allowed, the arrow moves the focus to 2 without selecting; Space then adds it.
    fenster->Taste(Key::Right);
    EXPECT_EQ(An(*reihe), "-x-");
    fenster->Taste(Key::Space);
    EXPECT_EQ(An(*reihe), "-xx");
    EXPECT_EQ(fenster->Vorgelesen(),
              "Fenster\n"
              "  Gruppe Mehrfachauswahl\n"
              "    Umschaltflaeche \"Tag\" Inaktiv\n"
              "      Text \"Tag\" Inaktiv\n"
              "    Umschaltflaeche \"Woche\" Ausgewaehlt, Angekreuzt [Auswaehlen]\n"
              "      Text \"Woche\"\n"
              "    Umschaltflaeche \"Monat\" Fokussiert, Ausgewaehlt, Angekreuzt [Auswaehlen]\n"
              "      Text \"Monat\"\n");
}

TEST(SegmentedControl, EinFingerGleitetWoEsDasThemaWill) {
    auto reihe = Segmente();
    reihe->SetSelectedIndex(0);
    Hosts::Probefenster fenster(reihe, 400, 60);
    fenster->Zeigerart = Eingabe::ZeigerArt::Touch;
    fenster->Bilder();
    auto gleite = [&] {
        fenster->Druecke(fenster->Mitte(Knopf<SegmentedControlItem>(*reihe, 1)));
        fenster->Bewege(fenster->Mitte(Knopf<SegmentedControlItem>(*reihe, 2)));
        fenster->Lasse(fenster->Mitte(Knopf<SegmentedControlItem>(*reihe, 2)));
        return reihe->SelectedIndex();
    };
    // Without the resource a finger behaves like a mouse: pressed on 1 and let go on 2 changes
    // nothing.
    EXPECT_EQ(gleite(), 0);
    reihe->Resources().Setze(SegmentedControl::Schieber, true);
    EXPECT_EQ(gleite(), 2);
}

TEST(SegmentedControl, VerteiltDieBreite) {
    auto reihe = Gruppe<SegmentedControl, SegmentedControlItem>({u"A", u"Langer Text"});
    Hosts::Probefenster fenster(reihe, 400, 60);
    fenster->Bilder();
    auto breite = [&](int32_t i) { return Knopf<SegmentedControlItem>(*reihe, i).ActualWidth(); };
    EXPECT_EQ(breite(0), breite(1));
    // For a segment Lage is its place in the row, while for a chip it is the rectangle used in the
    // wrapping test.
    EXPECT_EQ(Knopf<SegmentedControlItem>(*reihe, 0).Lage(), SegmentLage::Erstes);
    EXPECT_EQ(Knopf<SegmentedControlItem>(*reihe, 1).Lage(), SegmentLage::Letztes);
    reihe->SetIsEqualWidth(false);
    fenster->Bilder();
    const double a = breite(0), b = breite(1);
    EXPECT_LT(a, b);
    reihe->SetWidth(reihe->ActualWidth() + 40);
    fenster->Bilder();
    // The 40 extra are shared evenly between two segments, 20 each, whatever their own widths are.
    EXPECT_NEAR(breite(0), a + 20, 0.01);
    EXPECT_NEAR(breite(1), b + 20, 0.01);
}

TEST(SegmentedControl, EinSymbolBrauchtEinenNamen) {
    auto reihe = Neu<SegmentedControl>();
    auto segment = Neu<SegmentedControlItem>();
    segment->SetIcon(Symbole::Stern());
    reihe->Items().Add(segment);
    std::vector<std::u16string> meldungen;
    const Rueckruf<UnbehandelteAusnahmeEventArgs&> hoere = [&](UnbehandelteAusnahmeEventArgs& e) {
        meldungen.push_back(Beschreibe(e.Ausnahme).Nachricht);
        e.Handled = true;
    };
    // Registered before the window exists, so that the first drawing is heard. The handler holds a
    // reference to the local meldungen and has to be taken off again before the test ends.
    Anwendung::UnhandledException += hoere;
    Hosts::Probefenster fenster(reihe, 400, 60);
    fenster->Bilder();
    // Draws the segment a second time; the message must still have come just once.
    segment->InvalidateVisual();
    fenster->Bilder();
    Anwendung::UnhandledException -= hoere;
    EXPECT_EQ(meldungen, (std::vector<std::u16string>{u"Ein Segment nur mit Symbol braucht einen Namen "
                                                      u"(Automation.Name) für den Bildschirmleser."}));
}

} // namespace
} // namespace Tervan::UI::Controls
