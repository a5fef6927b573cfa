/*
 * Converts between the framework's DataObject and the Ziehgut that programs exchange. Von puts the
 * object itself beside the copied fields, and Lies prefers it over them, so a drag within the
 * program loses nothing.
 */
#include "ui/hosts/windows/Oledaten.h"

#include "ui/core/dienste/Datei.h"

namespace Tervan::UI::Hosts::Windows::Oledaten {

using Eingabe::DataObject;

Win32::Ziehgut Von(const Ref<DataObject>& daten) {
    if (daten->GetVersprechen())
        return {.Eigenes = daten};
    Win32::Ziehgut gut{.Text = daten->GetText(), .Dateien = daten->AlleDateipfade(), .Eigenes = daten};
    // Only the first of several addresses is passed on.
    if (const auto adressen = daten->GetAdressen(); !adressen.empty())
        gut.Adresse = adressen.front();
    // An address without text is offered as text too, for targets that take nothing else.
    if (!gut.Text && !gut.Adresse.empty())
        gut.Text = gut.Adresse;
    return gut;
}

Ref<DataObject> Lies(const Win32::Ziehgut& gut) {
    if (auto* eigenes = Als<DataObject>(gut.Eigenes.get()))
        return eigenes;
    auto daten = Neu<DataObject>();
    if (gut.Text)
        daten->SetText(*gut.Text);
    if (!gut.Dateien.empty()) {
        // Each path is given in both forms, as a plain path and as a file object.
        std::vector<Ref<Dienste::Datei>> dateien;
        for (const auto& pfad : gut.Dateien)
            dateien.push_back(Neu<Dienste::Pfaddatei>(pfad));
        daten->SetFiles(gut.Dateien);
        daten->SetDateien(std::move(dateien));
    }
    if (!gut.Adresse.empty())
        daten->SetAdressen({gut.Adresse});
    if (gut.Html)
        daten->SetHtml(*gut.Html);
    return daten;
}

} // namespace Tervan::UI::Hosts::Windows::Oledaten
