#pragma once

#include "basis/Text.h"
#include "ui/controls/menues/Menu.h"
#include "ui/controls/menues/MenuItem.h"
#include "ui/controls/menues/Separator.h"
#include "ui/controls/text/TextBlock.h"
#include "ui/hosts/Fensterbindung.h"
#include "ui/hosts/HeadlessHost.h"
#include "ui/hosts/PngSchreiber.h"
#include "ui/layout/DockPanel.h"
#include "ui/markup/Border.h"
#include "ui/themes/Schlicht.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Controls {

/// For tests: an entry that writes its header into a trace when it is clicked.
class Menueprobe : public testing::Test {
protected:
    Ref<MenuItem> Eintrag(const Objektgabe& kopf, std::initializer_list<Ref<Control>> kinder = {}) {
        auto eintrag = Neu<MenuItem>();
        eintrag->SetHeader(kopf);
        for (const auto& kind : kinder)
            eintrag->Items().Add(kind);
        eintrag->AddHandler(MenuItem::ClickEvent, [this](UIElement& e, RoutedEventArgs& args) {
            if (args.Source == &e)
                spur += NachUtf8(static_cast<MenuItem&>(e).AnzeigeKopf()->ToString()) + " ";
        });
        return eintrag;
    }
    std::string Spur() { return std::exchange(spur, ""); }

    std::string spur;
};

/// A window of 400 × 300 with a menu bar above an element that has the focus.
class Menuefenster : public Menueprobe {
protected:
    Menuefenster() {
        Theme::SetzeStandard(Themes::Schlicht);
        TextBlock::ZeigeInhalte();
        Layout::DockPanel::SetDock(*leiste, Layout::Dock::Top);
        inhalt->SetFocusable(true);
        inhalt->SetBackground(Neu<Media::SolidColorBrush>(Media::Color{255, 255, 255, 255}));
        wurzel->Children.Add(leiste);
        wurzel->Children.Add(inhalt);
        fenster->Zeige();
    }
    ~Menuefenster() override { fenster->Dispose(); }

    /// The header of the entry that has the focus, or "-" for the content, "" for nobody.
    std::string Fokus() {
        UIElement* element = bindung->EingabeVerwaltung().FokusElement();
        if (auto* eintrag = Als<MenuItem>(element))
            return NachUtf8(eintrag->AnzeigeKopf()->ToString());
        return element ? element == inhalt.get() ? "-" : NachUtf8(element->GetType().Name()) : "";
    }
    /// The middle of an element as it stands now.
    Point Mitte(const UIElement& element) {
        fenster->Bilder();
        return element.LokalZuWurzel().Transform({element.Lage().Width / 2, element.Lage().Height / 2});
    }
    void Zeige(const char* name) {
        fenster->Bilder();
        if (const char* ordner = std::getenv("MENUE_PNG"))
            Hosts::SchreibePng(VonUtf8(ordner) + VonUtf8(name) + u".png", *fenster->Flaeche());
    }

    Ref<Hosts::HeadlessHost> host = Neu<Hosts::HeadlessHost>();
    Ref<Menu> leiste = Neu<Menu>();
    Ref<Border> inhalt = Neu<Border>();
    Ref<Layout::DockPanel> wurzel = Neu<Layout::DockPanel>();
    Ref<Hosts::HeadlessFenster> fenster =
        Als<Hosts::HeadlessFenster>(host->ErzeugeFenster({.Breite = 400, .Hoehe = 300}));
    Ref<Hosts::Fensterbindung> bindung = Neu<Hosts::Fensterbindung>(fenster, Ref<UIElement>(wurzel));
};

} // namespace Tervan::UI::Controls
