#pragma once

#include "ui/controls/tabelle/DataGrid.h"
#include "ui/controls/tabelle/spalten/DataGridTextColumn.h"

/// Tables of tool windows, whose rows are objects of one class:
///
///     MacheNiedrig(*tabelle_);
///     tabelle_->Columns().Add(Spalte<Notiz>(u"Text", 400, &Notiz::Text));
///     BeiWahl<Notiz>(*tabelle_, [this](Notiz& notiz) { Geoeffnet(notiz.Ort); });
///     tabelle_->SetItemsSource(notizen_);
///
/// Rows that go on when something changes keep what the user is doing there.
namespace Tervan::Studio::App {

/// Tool windows are low: more rows fit in than elsewhere.
void MacheNiedrig(UI::Controls::DataGrid& tabelle);

/// Tables keep texts, not views of them.
template <typename T>
using Spaltenwert = std::conditional_t<std::is_same_v<T, std::u16string_view>, std::u16string, T>;

/// `lies` is a member, or a function of the row. Without a way to write it, a value can only be read. A row
/// whose values change names them like their columns.
template <typename TZeile, typename TSpalte = UI::Controls::DataGridTextColumn, typename F,
          typename TWert = Spaltenwert<std::decay_t<std::invoke_result_t<F, TZeile&>>>>
Ref<TSpalte> Spalte(const char16_t* kopf, double breite, F lies,
                    std::type_identity_t<std::function<void(TZeile&, const TWert&)>> schreibe = nullptr) {
    auto spalte = Neu<TSpalte>();
    spalte->SetHeader(Verpacke(kopf));
    spalte->SetWidth(UI::Layout::GridLength::Pixel(breite));
    const auto wert = [lies](TZeile& zeile) { return TWert(std::invoke(lies, zeile)); };
    const bool bearbeitbar = schreibe != nullptr;
    spalte->SetBinding(UI::Controls::Zellbindung::Aus(
        UI::Bindung::BindingPath::Stufe<TZeile, TWert>(kopf, wert, std::move(schreibe)), bearbeitbar));
    return spalte;
}

/// The selected row, or null.
template <typename TZeile>
Ref<TZeile> GewaehlteZeile(const UI::Controls::DataGrid& tabelle) {
    return Ref<TZeile>(Als<TZeile>(tabelle.ZeileBei(tabelle.SelectedIndex())));
}

/// The user clicks or presses Enter. False when there was nothing to do.
void BeiWahl(UI::Controls::DataGrid& tabelle, std::function<bool()> folge);
template <typename TZeile, typename F>
void BeiWahl(UI::Controls::DataGrid& tabelle, F folge) {
    BeiWahl(tabelle, [&tabelle, folge] {
        const Ref<TZeile> zeile = GewaehlteZeile<TZeile>(tabelle);
        if (zeile)
            folge(*zeile);
        return zeile != nullptr;
    });
}

/// The user has typed into a cell of this column or confirmed it with Enter, even if it is what stood there:
/// then nothing is written.
void BeiEingabe(UI::Controls::DataGrid& tabelle, const UI::Controls::DataGridColumn& spalte,
                std::function<void(Objekt& zeile)> folge);

} // namespace Tervan::Studio::App
