#include "ui/controls/menues/NativeEintraege.h"

#include "basis/text/Text.h"
#include "ui/controls/menues/MenuItem.h"
#include "ui/controls/menues/Separator.h"

namespace Tervan::UI::Controls {

using Dienste::NativerMenueeintrag;
using Dienste::NativesMenue;

namespace {

constexpr int MaxEbenen = 32;
constexpr int32_t MaxEintraege = 4096;

std::u16string Woertlich(const Objekt* objekt) {
    return objekt ? NativesMenue::Woertlich(objekt->ToString()) : u"";
}

void Beschrifte(NativerMenueeintrag& eintrag, std::u16string_view text) {
    auto [mitMarke, klartext, taste] = NativesMenue::Zerlege(text);
    eintrag.Text = std::move(mitMarke);
    eintrag.Klartext = std::move(klartext);
    eintrag.Zugriffstaste = taste;
}

std::vector<NativerMenueeintrag> Ebene(const ItemsControl& menue, int tiefe, int32_t& naechsteId);

void Uebernimm(NativerMenueeintrag& eintrag, MenuItem& element, int tiefe, int32_t& naechsteId) {
    const auto* text = Entpacke<std::u16string>(element.Header());
    Beschrifte(eintrag, text ? *text : Woertlich(element.Header()));
    eintrag.Element = &element;
    eintrag.Gestentext = Kuerze(element.InputGestureText(), NativesMenue::MaxText);
    eintrag.Aktiv = element.IsEnabled();
    eintrag.Abhakbar = element.IsCheckable();
    eintrag.Abgehakt = element.IsChecked();
    if (tiefe < MaxEbenen && element.HasItems())
        eintrag.Kinder = Ebene(element, tiefe + 1, naechsteId);
}

std::vector<NativerMenueeintrag> Ebene(const ItemsControl& menue, int tiefe, int32_t& naechsteId) {
    std::vector<NativerMenueeintrag> eintraege;
    for (int32_t i = 0; i < menue.AnzeigeAnzahl() && naechsteId <= MaxEintraege; i++) {
        const Ref<Objekt> element = menue.LiesElement(i);
        auto* container = menue.ItemContainerGenerator.ContainerFromIndex(i);
        Objekt* gezeigt = container ? container : element.get();
        if (auto* visual = Als<Visual>(gezeigt); visual && visual->Visibility() != Visibility::Visible)
            continue;
        NativerMenueeintrag& eintrag = eintraege.emplace_back();
        eintrag.Id = naechsteId++;
        if (Als<Separator>(gezeigt))
            eintrag.Trennlinie = true;
        else if (auto* menueeintrag = Als<MenuItem>(gezeigt))
            Uebernimm(eintrag, *menueeintrag, tiefe, naechsteId);
        else
            Beschrifte(eintrag, Woertlich(gezeigt));
    }
    return eintraege;
}

} // namespace

std::vector<NativerMenueeintrag> NativeEintraege(const ItemsControl& menue) {
    int32_t naechsteId = 1;
    return Ebene(menue, 1, naechsteId);
}

} // namespace Tervan::UI::Controls
