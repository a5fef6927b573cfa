#include "app/Startseite.h"

#include "ui/controls/knoepfe/Button.h"
#include "ui/controls/menues/Menu.h"
#include "ui/controls/menues/MenuItem.h"
#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/layout/DockPanel.h"
#include "ui/layout/StackPanel.h"
#include "ui/text/TextBlock.h"
#include "ui/text/TextElement.h"

namespace Tervan::Studio {

using namespace UI;
using Controls::Button;
using Controls::MenuItem;
using Controls::TextBlock;
using Controls::TextElement;
using Layout::Dock;
using Layout::DockPanel;

namespace {

Ref<TextBlock> Zeile(std::u16string text, double groesse, const Thickness& rand) {
    auto zeile = Neu<TextBlock>();
    zeile->SetText(text);
    zeile->SetTextWrapping(Controls::TextWrapping::Wrap);
    zeile->SetMargin(rand);
    TextElement::SetFontSize(*zeile, groesse);
    DockPanel::SetDock(*zeile, Dock::Top);
    return zeile;
}

Ref<Controls::Menu> Menueleiste(Controls::Window& fenster) {
    auto beenden = Neu<MenuItem>();
    beenden->SetHeader(u"_Beenden");
    beenden->AddHandler(MenuItem::ClickEvent, [&fenster](UIElement&, RoutedEventArgs&) { fenster.Close(); });
    auto datei = Neu<MenuItem>();
    datei->SetHeader(u"_Datei");
    datei->Items().Add(beenden);
    auto leiste = Neu<Controls::Menu>();
    leiste->Items().Add(datei);
    DockPanel::SetDock(*leiste, Dock::Top);
    return leiste;
}

/// Buttons one below the other. The one that was clicked last is named in a line of text.
Ref<Layout::ScrollViewer> Liste(const Ref<TextBlock>& gewaehlt) {
    auto eintraege = Neu<Layout::StackPanel>();
    Eingabe::KeyboardNavigation::SetDirectionalNavigation(*eintraege,
                                                          Eingabe::KeyboardNavigationMode::Contained);
    for (int i = 1; i <= 60; i++) {
        const std::u16string name = u"Eintrag " + WertText(i);
        auto eintrag = Neu<Button>();
        eintrag->SetContent(name);
        eintrag->SetHorizontalContentAlignment(HorizontalAlignment::Left);
        eintrag->SetMargin({0, 0, 24, 4});
        eintrag->AddHandler(Button::ClickEvent, [gewaehlt, name](UIElement&, RoutedEventArgs&) {
            gewaehlt->SetText(u"Zuletzt gewählt: " + name);
        });
        eintraege->FuegeHinzu(eintrag);
    }
    auto liste = Neu<Layout::ScrollViewer>();
    liste->SetContent(eintraege);
    return liste;
}

} // namespace

Ref<Controls::Window> ErzeugeStartfenster() {
    auto fenster = Neu<Controls::Window>();
    auto seite = Neu<DockPanel>();
    seite->FuegeHinzu(Menueleiste(*fenster));
    seite->FuegeHinzu(Zeile(u"Tervan Studio", 32, {24, 16, 24, 4}));
    seite->FuegeHinzu(
        Zeile(u"Willkommen · Καλώς ήρθατε · Добро пожаловать · أهلا وسهلا · ברוכים הבאים · 欢迎 · "
              u"स्वागत है",
              16, {24, 0, 24, 16}));
    auto gewaehlt = Zeile(u"Noch nichts gewählt", 14, {24, 8, 24, 12});
    DockPanel::SetDock(*gewaehlt, Dock::Bottom);
    seite->FuegeHinzu(gewaehlt);
    auto liste = Liste(gewaehlt);
    liste->SetMargin({24, 0, 24, 0});
    seite->FuegeHinzu(liste);

    fenster->SetTitle(u"Tervan Studio");
    fenster->SetContent(Ref<Objekt>(seite));
    return fenster;
}

} // namespace Tervan::Studio
