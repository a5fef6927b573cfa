#pragma once

#include "app/fenster/Werkzeugfenster.h"
#include "ui/controls/andocken/DockManager.h"

namespace Tervan::Studio::App {

/// The tool windows, and where they and the documents stand in the main window.
class Anordnung final : public Objekt {
public:
    explicit Anordnung(IStudio& studio);

    const Ref<UI::Controls::DockManager> Manager = Neu<UI::Controls::DockManager>();

    /// By place and rank.
    static std::vector<const Werkzeugart*> Arten();
    /// The tool of that class; made now if need be.
    Werkzeugfenster& Hole(const Typ& klasse);
    /// Makes those that are there from the start.
    void MacheAnfaengliche();
    /// Tools of extensions stand in front of the studio's own.
    void FuegeVorn(const Ref<UI::Controls::DockPane>& fenster, Werkzeugplatz platz);

    /// Everything where it stands at first; open documents stay open.
    void BaueStandard();
    /// As it was when it was saved. The messages say what went wrong; without a usable text, it is the
    /// standard.
    std::vector<std::u16string> Lade(std::string_view text);

    /// Brings a content to the front and gives it the keyboard.
    void Zeige(const Ref<UI::Controls::DockContent>& inhalt);

private:
    struct Eintrag {
        const Werkzeugart* Art; // null for those of extensions
        std::u16string Id;
        Werkzeugplatz Platz;
        Ref<UI::Controls::DockPane> Fenster; // null as long as nobody has asked for it
    };
    const Ref<UI::Controls::DockPane>& Mache(Eintrag& eintrag);
    void Stelle(const Eintrag& eintrag);
    void Fokussiere();
    void NachLayout();

    IStudio& studio_; // owns this
    std::vector<Eintrag> werkzeuge_;
    size_t vordere_ = 0; // so many are of extensions
};

} // namespace Tervan::Studio::App
