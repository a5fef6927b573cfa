#pragma once

#include "basis/Ereignis.h"
#include "ui/core/CancelEventArgs.h"
#include "ui/core/UIElement.h"

namespace Tervan::Studio::App {

enum class Platz : uint8_t { Links, Rechts, Unten, Dokument };

/// What stands in the main window: a document, or a tool such as the terminal.
class Fensterinhalt : public Objekt {
    TERVAN_KLASSE(Fensterinhalt, Objekt, u"Tervan.Studio.App")

public:
    Fensterinhalt(std::u16string id, std::u16string titel) : Id(std::move(id)), titel_(std::move(titel)) {}

    /// By which it is found again, also in the next session.
    const std::u16string Id;
    const std::u16string& Titel() const { return titel_; }
    void SetTitel(std::u16string titel) {
        titel_ = std::move(titel);
        TitelGeaendert();
    }
    Ereignis<> TitelGeaendert;

    virtual UI::UIElement& Element() const = 0;
    /// Gives the keyboard to what the user wants to work with. False when that isn't laid out yet.
    virtual bool Fokussiere() { return Element().Focus(); }

    /// Asked before it closes.
    Ereignis<UI::CancelEventArgs&> Schliesst;
    Ereignis<> Geschlossen;

private:
    std::u16string titel_;
};

} // namespace Tervan::Studio::App
