#pragma once

#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/core/daten/ObservableCollection.h"
#include "ui/core/eingabe/TextEventArgs.h"
#include "ui/hosts/Probefenster.h"
#include "ui/vorlagen/DataTemplate.h"

namespace Tervan::UI::Controls {

/// Takes what is typed while it has the focus. For tests.
class Tippfeld : public FrameworkElement {
    TERVAN_KLASSE(Tippfeld, FrameworkElement, u"Test")
public:
    std::u16string Text;

protected:
    void Aufbau() override {
        FrameworkElement::Aufbau();
        SetFocusable(true);
        SetHeight(20);
        AddHandler(TextInputEvent, [this](UIElement&, Eingabe::TextInputEventArgs& e) {
            Text += char16_t(e.Zeichen);
            e.Handled = true;
        });
    }
};

/// What arrives in a field of the first item of a list while the items around it come, go and move: all of
/// "abcdefgh". For tests.
template <typename L>
std::u16string TippeWaehrendSichAllesAendert() {
    auto daten = Neu<ObservableCollection>();
    for (const char16_t* name : {u"eins", u"zwei", u"drei", u"vier"})
        daten->Add(name);
    Ref<Tippfeld> feld;
    auto liste = Neu<L>();
    liste->SetItemTemplate(Neu<DataTemplate>([&](Objekt*) {
        auto neues = Neu<Tippfeld>();
        feld = feld ? feld : neues;
        return neues;
    }));
    liste->SetItemsSource(daten);
    auto rolle = Neu<Layout::ScrollViewer>();
    rolle->SetContent(liste);
    Hosts::Probefenster fenster(rolle, 300, 250);
    fenster->Bilder();
    feld->Focus();
    const std::function<void()> aenderungen[] = {
        [&] { daten->Add(u"neu"); },        [&] { daten->Insert(0, u"neu"); }, [&] { daten->RemoveAt(2); },
        [&] { daten->Replace(0, u"neu"); }, [&] { daten->Move(1, 2); },        [&] { daten->RemoveAt(0); },
        [&] { daten->Insert(0, u"neu"); },
    };
    fenster->Tippe(u"a");
    for (size_t i = 0; i < std::size(aenderungen); i++) {
        aenderungen[i]();
        fenster->Bilder();
        fenster->Tippe(std::u16string(1, char16_t(u'b' + i)));
    }
    return feld->Text;
}

} // namespace Tervan::UI::Controls
