#pragma once

#include "ui/controls/menues/ContextMenu.h"
#include "ui/hosts/IHostWindow.h"
#include "ui/vorlagen/Border.h"

namespace Tervan::UI::Hosts {
class Fensterbindung;
}

namespace Tervan::UI::Controls {

/// The menu of an icon beside the desktop's clock, or its tip. The window covers the screen, so that submenus
/// have room and presses elsewhere close it, but only the menus, or the tip, can be seen of it.
class Symbolmenue final : public Objekt {
    TERVAN_KLASSE(Symbolmenue, Objekt, u"Tervan.UI.Controls")

public:
    /// At a place of the desktop, in pixels.
    static void Oeffne(Hosts::ITervanHost& host, Dienste::INativesMenue& quelle, Media::Point ort);
    /// For the pointer that rests there. An empty text takes it away.
    static void ZeigeHinweis(Hosts::ITervanHost& host, std::u16string_view text, Media::Point ort);

private:
    /// Answers where the place is in the window; nothing where the host has no such windows.
    std::optional<Media::Point> Bedecke(Hosts::ITervanHost& host, Media::Point ort);
    void Schliesse() { Ref<Hosts::IHostWindow>(fenster_)->Dispose(); }
    void BeiGeschlossen(ContextMenu&);
    void PasseFormAn();
    void Raste(Media::Point ort);

    const Ref<Border> flaeche_ = Neu<Border>();
    Ref<Hosts::IHostWindow> fenster_;
    Ref<Hosts::Fensterbindung> bindung_;
    std::optional<Media::Point> rast_; // where a tip waits for the first layout
};

} // namespace Tervan::UI::Controls
