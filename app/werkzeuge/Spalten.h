#pragma once

#include "ui/controls/baumtabelle/DataGridExpanderColumn.h"
#include "ui/controls/tabelle/DataGrid.h"
#include "ui/controls/tabelle/Tabellenmasse.h"
#include "ui/controls/tabelle/spalten/DataGridCheckBoxColumn.h"
#include "ui/controls/tabelle/spalten/DataGridTextColumn.h"

/// Tables of tool windows, whose rows are objects of one class.
namespace Tervan::Studio::App {

/// Tool windows are low: more rows fit in than elsewhere.
inline void MacheNiedrig(UI::Controls::DataGrid& tabelle) {
    tabelle.SetRowHeight(26);
    tabelle.Resources().Setze(UI::Themes::Tabelle::ZellAbstand, {6, 0, 6, 0});
}

/// `name` is that of the member which the row names when it changes. Without a way to write it, a value can
/// only be read.
template <typename TSpalte, typename TZeile, typename TWert>
Ref<TSpalte> Spalte(const char16_t* kopf, double breite, const char16_t* name, TWert (*lies)(TZeile&),
                    std::type_identity_t<std::function<void(TZeile&, const TWert&)>> schreibe = nullptr) {
    auto spalte = Neu<TSpalte>();
    spalte->SetHeader(Verpacke(kopf));
    spalte->SetWidth(UI::Layout::GridLength::Pixel(breite));
    const bool bearbeitbar = schreibe != nullptr;
    spalte->SetBinding(UI::Controls::Zellbindung::Aus(
        UI::Bindung::BindingPath::Stufe<TZeile, TWert>(name, lies, std::move(schreibe)), bearbeitbar));
    return spalte;
}

template <typename TZeile>
using Textleser = std::u16string (*)(TZeile&);

} // namespace Tervan::Studio::App
