/*
 * Stores one content under several format names. The typed setters wrap their value in an object
 * and pass it to SetData under a fixed name; the getters fetch it with GetData and unwrap it.
 * Since callers can put any object under any name, a value of an unexpected type reads as missing.
 */
#include "ui/core/eingabe/DataObject.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"
#include "basis/objekte/Kiste.h"
#include "ui/core/dienste/Datei.h"
#include "ui/core/eingabe/DragDrop.h"
#include "ui/core/eingabe/Ziehordner.h"

#include <unordered_set>

namespace Tervan::UI::Eingabe {

namespace {

constexpr std::u16string_view Textformat = u"Text", Htmlformat = u"text/html", Dateiformat = u"FileDrop",
                              Auswahlformat = u"Tervan.Dateien", Adressformat = u"Tervan.Adressen",
                              Versprechensformat = u"Tervan.Versprechen";

// Lets a vector be stored as an Objekt. The entries are const, so holders of the same list cannot
// change it for each other.
template <typename T>
struct Liste final : Objekt {
    explicit Liste(std::vector<T> eintraege) : Eintraege(std::move(eintraege)) {}
    const std::vector<T> Eintraege;
};

// The element type must match exactly: a list of strings is not a list of files. Null and other
// types give an empty list.
template <typename T>
std::vector<T> LiesListe(Objekt* daten) {
    auto* liste = dynamic_cast<Liste<T>*>(daten);
    return liste ? liste->Eintraege : std::vector<T>();
}

std::optional<std::u16string> Text(Objekt* daten) {
    auto* text = Entpacke<std::u16string>(daten);
    return text ? std::optional(*text) : std::nullopt;
}

} // namespace

void DataObject::SetData(std::u16string_view format, Ref<Objekt> daten) {
    if (format.empty())
        throw ArgumentException(u"Ein Format braucht einen Namen.", u"format");
    auto ort = formate_.find(format);
    // Taking out comes before the limit is checked, and an absent format is no error.
    if (!daten) {
        if (ort != formate_.end())
            formate_.erase(ort);
        return;
    }
    // Only a new name counts: with 64 formats, one can still be replaced, but a 65th throws.
    if (ort == formate_.end() && formate_.size() >= MaxFormate)
        throw InvalidOperationException(Verbinde(u"Höchstens ", MaxFormate, u" Formate je Datenobjekt."));
    formate_.insert_or_assign(std::u16string(format), std::move(daten));
}

// The pointer is borrowed. Without a Ref of their own, callers may lose the object once the format
// is replaced or taken out.
Objekt* DataObject::GetData(std::u16string_view format) const {
    auto ort = formate_.find(format);
    return ort == formate_.end() ? nullptr : ort->second.get();
}

void DataObject::SetText(std::u16string text) { SetData(Textformat, Verpacke(text)); }
std::optional<std::u16string> DataObject::GetText() const { return Text(GetData(Textformat)); }
void DataObject::SetHtml(std::u16string html) { SetData(Htmlformat, Verpacke(html)); }
std::optional<std::u16string> DataObject::GetHtml() const { return Text(GetData(Htmlformat)); }

// An empty list is stored too and takes up one of the formats; it does not remove the entry.
void DataObject::SetFiles(std::vector<std::u16string> dateien) {
    SetData(Dateiformat, Neu<Liste<std::u16string>>(std::move(dateien)));
}
std::vector<std::u16string> DataObject::GetFiles() const {
    auto dateien = LiesListe<std::u16string>(GetData(Dateiformat));
    // Filtered only on reading, so GetData still delivers the list with the markers.
    std::erase_if(dateien, [](const auto& pfad) { return Ziehordner::IstMarke(pfad); });
    return dateien;
}

void DataObject::SetDateien(std::vector<Ref<Dienste::Datei>> dateien) {
    SetData(Auswahlformat, Neu<Liste<Ref<Dienste::Datei>>>(std::move(dateien)));
}
std::vector<Ref<Dienste::Datei>> DataObject::GetDateien() const {
    return LiesListe<Ref<Dienste::Datei>>(GetData(Auswahlformat));
}

// The paths of GetFiles come first, then new ones from GetDateien: {A, B} and {B, C} give {A, B,
// C}. Paths are compared character by character.
std::vector<std::u16string> DataObject::AlleDateipfade() const {
    auto pfade = GetFiles();
    std::unordered_set<std::u16string> schon(pfade.begin(), pfade.end());
    // Null files and files without a path are passed over. The set receives a copy, so the path
    // can then be moved into the result.
    for (const auto& datei : GetDateien())
        if (auto pfad = datei ? datei->Pfad() : u""; !pfad.empty() && schon.insert(pfad).second)
            pfade.push_back(std::move(pfad));
    return pfade;
}

void DataObject::SetAdressen(std::vector<std::u16string> adressen) {
    SetData(Adressformat, Neu<Liste<std::u16string>>(std::move(adressen)));
}
std::vector<std::u16string> DataObject::GetAdressen() const {
    return LiesListe<std::u16string>(GetData(Adressformat));
}

void DataObject::SetVersprechen(Ref<Dateiversprechen> versprechen) {
    SetData(Versprechensformat, std::move(versprechen));
}
Ref<Dateiversprechen> DataObject::GetVersprechen() const {
    return Ref<Dateiversprechen>(Als<Dateiversprechen>(GetData(Versprechensformat)));
}

bool DataObject::HatSystemformat() const {
    // An empty text still counts, because only its presence is tested; lists need at least one
    // entry, and files a path that remains after filtering.
    return GetVersprechen() || GetText() || GetHtml() || !AlleDateipfade().empty() || !GetAdressen().empty();
}

} // namespace Tervan::UI::Eingabe
