#include "app/Startseite.h"

#include "app/Rollliste.h"
#include "ui/controls/text/TextBlock.h"
#include "ui/controls/text/TextElement.h"
#include "ui/layout/DockPanel.h"

namespace Tervan::Studio {

using namespace UI;
using Controls::TextBlock;
using Controls::TextElement;
using Layout::Dock;
using Layout::DockPanel;

namespace {

Ref<TextBlock> Zeile(std::u16string text, double groesse, const Thickness& rand) {
    auto zeile = Neu<TextBlock>();
    zeile->SetText(text);
    zeile->SetMargin(rand);
    TextElement::SetFontSize(*zeile, groesse);
    DockPanel::SetDock(*zeile, Dock::Top);
    return zeile;
}

} // namespace

Ref<Controls::Window> ErzeugeStartfenster() {
    auto seite = Neu<DockPanel>();
    seite->FuegeHinzu(Zeile(u"Tervan Studio", 32, {24, 20, 24, 4}));
    seite->FuegeHinzu(
        Zeile(u"Willkommen · Καλώς ήρθατε · Добро пожаловать · أهلا وسهلا · ברוכים הבאים · 欢迎 · "
              u"स्वागत है",
              16, {24, 0, 24, 16}));
    std::vector<std::u16string> zeilen;
    for (int i = 1; i <= 60; i++)
        zeilen.push_back(u"Eintrag " + WertText(i));
    auto liste = Neu<Rollliste>(std::move(zeilen));
    liste->SetMargin({24, 0, 24, 24});
    seite->FuegeHinzu(liste);

    auto fenster = Neu<Controls::Window>();
    fenster->SetTitle(u"Tervan Studio");
    fenster->SetContent(Ref<Objekt>(seite));
    return fenster;
}

} // namespace Tervan::Studio
