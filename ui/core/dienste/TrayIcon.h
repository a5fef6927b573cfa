#pragma once

#include "basis/objekte/Ereignis.h"
#include "ui/media/ImageSource.h"

namespace Tervan::UI::Dienste {

class TrayIcon;

/// Where a host shows the icons of its thread.
class ITaskleistendienst {
public:
    /// Shows an icon, or what has changed of it.
    virtual void Zeige(TrayIcon& symbol) = 0;
    virtual void Entferne(TrayIcon& symbol) = 0;

protected:
    ~ITaskleistendienst() = default;
};

/// An icon of the program beside the system's clock. It stays until it is removed.
class TrayIcon final : public Objekt {
    TERVAN_KLASSE(TrayIcon, Objekt, u"Tervan.UI.Dienste")

public:
    Ref<Media::BitmapSource> Bild;
    std::u16string Hinweis;
    /// Offers INativesMenue. Null for none.
    Ref<Objekt> Menue;
    /// The user has chosen the icon itself.
    Ereignis<> Gewaehlt;

    /// Shows the icon, or what has changed of it.
    void Zeige();
    void Entferne();

    /// The icons that this thread shows, also while no host can do so.
    static const std::vector<Ref<TrayIcon>>& Sichtbare();
    static ITaskleistendienst* Dienst();
    /// Called by a host that takes over the thread, and with null when it leaves. The icons move along.
    static void SetDienst(ITaskleistendienst* dienst);
};

} // namespace Tervan::UI::Dienste
