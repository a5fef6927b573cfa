#include "app/fenster/EditorDokument.h"

#include "app/fenster/Lesestil.h"
#include "basis/dateien/Datei.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "global/sprachen/CodeSprachen.h"
#include "ui/core/automation/AutomationDaten.h"

namespace Tervan::Studio::App {

constexpr std::string_view Marke = "\xEF\xBB\xBF";

void EditorDokument::Aufbau() {
    DockDocument::Aufbau();
    SetId(IdVon(pfad_));
    SetTitle(std::u16string(Tervan::Pfad::Name(pfad_)));
    SetContent(Ref<Objekt>(editor_));
    editor_->SetStyle(Lesestil());
    editor_->Automation().SetName(std::u16string(Tervan::Pfad::Name(pfad_)));
    editor_->SetLanguage(Global::Sprachen::CodeSprachen::NachDateiname(pfad_));
}

Ref<EditorDokument> EditorDokument::Lies(std::u16string_view pfad) {
    auto dokument = Neu<EditorDokument>(Tervan::Pfad::Voll(pfad));
    const std::u16string text = dokument->LiesText();
    dokument->editor_->SetText(text);
    if (dokument->editor_->Text() != text)
        dokument->editor_->SetIsReadOnly(true);
    dokument->editor_->TextChanged += [ich = dokument.get()] { ich->SetzeGeaendert(true); };
    return dokument;
}

/// Notes how the file is, and lets nobody edit what a text can't hold.
std::u16string EditorDokument::LiesText() {
    Lesedatei datei(pfad_);
    if (datei.Laenge() > HoechsteGroesse)
        throw IOException(Verbinde(Tervan::Pfad::Name(pfad_), u" ist grösser als 64 MB."));
    stand_ = {datei.Schreibzeit(), datei.Laenge()};
    const Bytes bytes = datei.Lies(datei.Laenge());
    std::string_view inhalt = AlsZeichen(bytes);
    marke_ = inhalt.starts_with(Marke);
    if (marke_)
        inhalt.remove_prefix(Marke.size());
    if (auto text = VonUtf8Streng(inhalt))
        return std::move(*text);
    editor_->SetIsReadOnly(true);
    return VonUtf8(inhalt);
}

bool EditorDokument::Speichere(Schreibschutz schutz) {
    if (NurLesend())
        return false;
    editor_->UebernimmKomposition();
    const std::string inhalt = (marke_ ? std::string(Marke) : std::string()) + NachUtf8(editor_->Text());
    ErsetzeDatei(pfad_, AlsBytes(inhalt), schutz);
    stand_ = StandVon(pfad_);
    SetzeGeaendert(false);
    return true;
}

EditorDokument::Dateistand EditorDokument::StandVon(std::u16string_view pfad) {
    try {
        const Lesedatei datei(pfad);
        return {datei.Schreibzeit(), datei.Laenge()};
    } catch (const Ausnahme&) {
        return {};
    }
}

bool EditorDokument::IstFremdGeaendert() const { return StandVon(pfad_) != stand_; }

/// Only what differs is replaced, so the caret stays where it was in the text.
void EditorDokument::LiesNeu() {
    const std::u16string alt = editor_->Text(), neu = LiesText();
    const auto [a, b] = std::ranges::mismatch(alt, neu);
    const auto anfang = a - alt.begin();
    const auto hinten = std::mismatch(alt.rbegin(), alt.rend() - anfang, neu.rbegin(), neu.rend() - anfang);
    const auto ende = hinten.first - alt.rbegin();
    editor_->Document().ErsetzeMehrere(
        {{int32_t(anfang), int32_t(alt.size() - ende), neu.substr(anfang, neu.size() - anfang - ende)}});
    SetzeGeaendert(false);
}

void EditorDokument::SetzeGeaendert(bool geaendert) {
    if (std::exchange(geaendert_, geaendert) != geaendert)
        SetTitle(std::u16string(Tervan::Pfad::Name(pfad_)) + (geaendert ? u" *" : u""));
}

} // namespace Tervan::Studio::App
