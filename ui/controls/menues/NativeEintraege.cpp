#include "ui/controls/menues/NativeEintraege.h"

#include "basis/text/Text.h"
#include "ui/controls/datum/Anzeigetext.h"
#include "ui/controls/menues/MenuItem.h"
#include "ui/controls/menues/Separator.h"

namespace Tervan::UI::Controls {

using Dienste::NativerMenueeintrag;
using Dienste::NativesMenue;

namespace {

constexpr int MaxEbenen = 32;
constexpr int32_t MaxEintraege = 4096;

std::u16string Woertlich(const Objekt* objekt) { return NativesMenue::Woertlich(Anzeigetext(objekt)); }

void Beschrifte(NativerMenueeintrag& eintrag, std::u16string_view text) {
    auto [mitMarke, klartext, taste] = NativesMenue::Zerlege(text);
    eintrag.Text = std::move(mitMarke);
    eintrag.Klartext = std::move(klartext);
    eintrag.Zugriffstaste = taste;
}

std::vector<NativerMenueeintrag> Ebene(ItemsControl& menue, int tiefe, int32_t& naechsteId);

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

bool ZeigtDaten(const ItemsControl& menue, int tiefe) {
    bool daten = menue.ItemsSource() != nullptr;
    for (int32_t i = 0; i < menue.AnzeigeAnzahl() && !daten && tiefe < MaxEbenen; i++)
        if (const auto* untermenue = Als<MenuItem>(menue.LiesElement(i)))
            daten = ZeigtDaten(*untermenue, tiefe + 1);
    return daten;
}

std::vector<NativerMenueeintrag> Ebene(ItemsControl& menue, int tiefe, int32_t& naechsteId) {
    // Data get entries that can be chosen when a menu opens, which this one may never do in a window. Their
    // clicks go up through the menus around them.
    if (!menue.Host() && ZeigtDaten(menue, tiefe))
        menue.ApplyTemplate();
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

std::vector<NativerMenueeintrag> NativeEintraege(ItemsControl& menue) {
    int32_t naechsteId = 1;
    return Ebene(menue, 1, naechsteId);
}

} // namespace Tervan::UI::Controls
