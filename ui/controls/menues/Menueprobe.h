#pragma once

#include "basis/text/Text.h"
#include "ui/controls/menues/Menu.h"
#include "ui/controls/menues/MenuItem.h"
#include "ui/controls/menues/Separator.h"
#include "ui/hosts/Probefenster.h"
#include "ui/layout/DockPanel.h"
#include "ui/vorlagen/Border.h"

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
        UIElement* element = fenster.Fokus();
        if (auto* eintrag = Als<MenuItem>(element))
            return NachUtf8(eintrag->AnzeigeKopf()->ToString());
        return element ? element == inhalt.get() ? "-" : NachUtf8(element->GetType().Name()) : "";
    }
    Point Mitte(const UIElement& element) { return fenster->Mitte(element); }
    void Zeige(const char* name) { fenster->BehalteBild(u"Menue_" + VonUtf8(name)); }

    Ref<Menu> leiste = Neu<Menu>();
    Ref<Border> inhalt = Neu<Border>();
    Ref<Layout::DockPanel> wurzel = Neu<Layout::DockPanel>();
    Hosts::Probefenster fenster{wurzel, 400, 300};
    Hosts::Fensterbindung* const bindung = &fenster.Bindung();
};

} // namespace Tervan::UI::Controls
