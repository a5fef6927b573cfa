#pragma once

#include "ui/controls/fenster/Window.h"
#include "ui/core/dienste/Systemdienste.h"
#include "ui/hosts/druck/Drucker.h"

namespace Tervan::UI::Controls {

/// A window's service for printing, where the system has none: asks for the printer and hands the pages to
/// it.
class Druckdialog final : public Objekt, public Dienste::IDruckdienst {
    TERVAN_KLASSE(Druckdialog, Objekt, u"Tervan.UI.Controls")

public:
    explicit Druckdialog(Window& besitzer) : besitzer_(besitzer) {}
    /// Gives it to all windows that are shown from now on.
    static void Biete();

    Aufgabe<bool> DruckeAsync(Ref<Dienste::Druckauftrag> auftrag, CancellationToken abbruch) override;

    /// Where the printers are; tests have others.
    static inline std::vector<Hosts::Drucken::Drucker> (*Alle)() = &Hosts::Drucken::Drucker::Alle;
    static inline void (*Drucke)(const Dienste::Druckauftrag& auftrag, std::u16string_view drucker,
                                 int32_t kopien,
                                 const CancellationToken& abbruch) = &Hosts::Drucken::Drucker::Drucke;

private:
    static Aufgabe<bool> FrageAsync(Ref<Window> besitzer, Ref<Dienste::Druckauftrag> auftrag,
                                    CancellationToken abbruch);

    Window& besitzer_; // it holds this
};

} // namespace Tervan::UI::Controls
