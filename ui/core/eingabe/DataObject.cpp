#include "ui/core/eingabe/DataObject.h"

#include "basis/Ausnahme.h"
#include "basis/Kiste.h"
#include "basis/Meldung.h"
#include "ui/core/eingabe/Ziehordner.h"

namespace Tervan::UI::Eingabe {

namespace {

constexpr std::u16string_view Textformat = u"Text", Htmlformat = u"text/html", Dateiformat = u"FileDrop",
                              Adressformat = u"Tervan.Adressen";

class Textliste final : public Objekt {
    TERVAN_KLASSE(Textliste, Objekt, u"Tervan.UI.Eingabe")
public:
    explicit Textliste(std::vector<std::u16string> texte) : Texte(std::move(texte)) {}
    const std::vector<std::u16string> Texte;
};

std::vector<std::u16string> Liste(Objekt* daten) {
    auto* liste = Als<Textliste>(daten);
    return liste ? liste->Texte : std::vector<std::u16string>();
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
    if (!daten) {
        if (ort != formate_.end())
            formate_.erase(ort);
        return;
    }
    if (ort == formate_.end() && formate_.size() >= MaxFormate)
        throw InvalidOperationException(Verbinde(u"Höchstens ", MaxFormate, u" Formate je Datenobjekt."));
    formate_.insert_or_assign(std::u16string(format), std::move(daten));
}

Objekt* DataObject::GetData(std::u16string_view format) const {
    auto ort = formate_.find(format);
    return ort == formate_.end() ? nullptr : ort->second.get();
}

void DataObject::SetText(std::u16string text) { SetData(Textformat, Verpacke(text)); }
std::optional<std::u16string> DataObject::GetText() const { return Text(GetData(Textformat)); }
void DataObject::SetHtml(std::u16string html) { SetData(Htmlformat, Verpacke(html)); }
std::optional<std::u16string> DataObject::GetHtml() const { return Text(GetData(Htmlformat)); }

void DataObject::SetFiles(std::vector<std::u16string> dateien) {
    SetData(Dateiformat, Neu<Textliste>(std::move(dateien)));
}
std::vector<std::u16string> DataObject::GetFiles() const {
    auto dateien = Liste(GetData(Dateiformat));
    std::erase_if(dateien, [](const auto& pfad) { return Ziehordner::IstMarke(pfad); });
    return dateien;
}

void DataObject::SetAdressen(std::vector<std::u16string> adressen) {
    SetData(Adressformat, Neu<Textliste>(std::move(adressen)));
}
std::vector<std::u16string> DataObject::GetAdressen() const { return Liste(GetData(Adressformat)); }

bool DataObject::HatSystemformat() const {
    return GetText() || GetHtml() || !GetFiles().empty() || !GetAdressen().empty();
}

} // namespace Tervan::UI::Eingabe
