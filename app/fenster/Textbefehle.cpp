/*
 * Offers cut, copy and paste as studio commands and passes each to the element that has, or last
 * had, the keyboard. Ziel finds that element, and Bearbeite tries it as one type after another
 * until one fits.
 */
#include "app/designer/Bildflaeche.h"
#include "app/fenster/Baustein.h"
#include "app/fenster/EditorDokument.h"
#include "ui/controls/andocken/DockManager.h"
#include "ui/controls/terminal/TerminalView.h"
#include "ui/controls/textfelder/TextBoxBase.h"
#include "ui/core/dienste/Datei.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"

namespace Tervan::Studio::App {

using UI::Controls::CodeEditor;
using UI::Controls::TerminalView;
using UI::Controls::TextBoxBase;

/// Cut, copy and paste as commands. They act where the keyboard is, or was before the menu opened.
class Textbefehle final : public Objekt {
    TERVAN_KLASSE(Textbefehle, Objekt, u"Tervan.Studio.App")

public:
    explicit Textbefehle(IStudio& studio) : studio_(studio) {}

protected:
    void Aufbau() override {
        studio_.Biete({.Id = u"studio.ausschneiden"}, [this] {
            // The chain ends without the terminal, whose text can be copied but not cut.
            if (!Bearbeite(&CodeEditor::Cut) && !Bearbeite(&TextBoxBase::Cut))
                Bearbeite(&Bildflaeche::Cut);
        });
        studio_.Biete({.Id = u"studio.kopieren"}, [this] {
            if (!Bearbeite(&CodeEditor::Copy) && !Bearbeite(&TextBoxBase::Copy) &&
                !Bearbeite(&Bildflaeche::Copy))
                Bearbeite(&TerminalView::Kopiere);
        });
        studio_.Biete({.Id = u"studio.einfuegen"}, [this] {
            // The terminal takes text instead of fetching it, so it needs a step of its own rather
            // than Bearbeite.
            if (!Bearbeite(&CodeEditor::Paste) && !Bearbeite(&TextBoxBase::Paste) &&
                !Bearbeite(&Bildflaeche::Paste))
                FuegeInsTerminalEin();
        });
    }

private:
    UI::UIElement* Ziel() const {
        const auto* aktiver = studio_.Andockung().ActiveContent();
        if (auto* element = aktiver ? aktiver->LetzterFokus() : nullptr)
            return element;
        // Without a remembered focus the active editor stands in, but not while some other content
        // is active: a paste would then land in a document the user isn't working in.
        const auto dokument = studio_.AktiverEditor();
        return dokument && (!aktiver || aktiver == dokument.get()) ? &dokument->Editor() : nullptr;
    }
    /// False when the keyboard is in something else.
    template <typename T>
    bool Bearbeite(bool (T::*befehl)()) const {
        const Ref<T> feld(Als<T>(Ziel()));
        if (feld)
            (feld.get()->*befehl)();
        // Tells whether the type fitted, not whether the command did anything: a Cut that returns
        // false still ends the chain.
        return feld != nullptr;
    }
    void FuegeInsTerminalEin() const {
        const Ref<TerminalView> terminal(Als<TerminalView>(Ziel()));
        auto* eingabe = terminal ? UI::Eingabe::EingabeVerwaltung::Von(*terminal) : nullptr;
        // Without a clipboard, or without text in it, nothing happens.
        if (eingabe && eingabe->Zwischenablage)
            if (const auto text = eingabe->Zwischenablage->LeseText())
                terminal->FuegeEin(*text);
    }

    IStudio& studio_; // owns this
};

static const Baustein<Textbefehle> baustein;

} // namespace Tervan::Studio::App
