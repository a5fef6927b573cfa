#pragma once

#include "ui/controls/menues/ContextMenu.h"
#include "ui/hosts/IHostWindow.h"

namespace Tervan::UI::Hosts {
class Fensterbindung;
}

namespace Tervan::UI::Controls {

/// The menu of an icon beside the desktop's clock. Its window covers the screen, so that submenus have room
/// and presses elsewhere close it, but only the menus can be seen of it.
class Symbolmenue final : public Objekt {
    TERVAN_KLASSE(Symbolmenue, Objekt, u"Tervan.UI.Controls")

public:
    /// At a place of the desktop, in pixels.
    static void Oeffne(Hosts::ITervanHost& host, Dienste::INativesMenue& quelle, Media::Point ort);

private:
    void BeiGeschlossen(ContextMenu&);
    void PasseFormAn();

    Ref<Hosts::IHostWindow> fenster_;
    Ref<Hosts::Fensterbindung> bindung_;
    const Ref<ContextMenu> menue_ = Neu<ContextMenu>();
};

} // namespace Tervan::UI::Controls
