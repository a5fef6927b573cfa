#pragma once

#include "app/fenster/EditorDokument.h"
#include "basis/dateien/Pfad.h"

namespace Tervan::Studio::App {

/// Keeps the place of a file that was open last time until it is read.
class Dateiplatz final : public UI::Controls::DockDocument {
    TERVAN_KLASSE(Dateiplatz, DockDocument, u"Tervan.Studio.App")

public:
    Dateiplatz(std::u16string vollerPfad, int32_t caret) : Pfad(std::move(vollerPfad)), Caret(caret) {}
    const std::u16string Pfad;
    const int32_t Caret;

protected:
    void Aufbau() override {
        DockDocument::Aufbau();
        SetId(EditorDokument::IdVon(Pfad));
        SetTitle(std::u16string(Tervan::Pfad::Name(Pfad)));
    }
};

} // namespace Tervan::Studio::App
