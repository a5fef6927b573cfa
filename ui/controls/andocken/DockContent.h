#pragma once

#include "ui/controls/knoepfe/IFormular.h"
#include "ui/core/CancelEventArgs.h"
#include "ui/vorlagen/ContentControl.h"

namespace Tervan::UI::Controls {

class DockManager;
class DockTabGroup;

/// Something that a DockManager arranges: a document or a tool window. It belongs to the application, which
/// may show it again after it was closed.
class DockContent : public ContentControl, public IFormular {
    TERVAN_KLASSE(DockContent, ContentControl, u"Tervan.UI.Controls")
    TERVAN_STANDARDEREIGNIS(Closing)

public:
    TERVAN_EIGENSCHAFT(std::u16string, Title)
    /// By which it is found, and gets its place back from a saved layout.
    TERVAN_EIGENSCHAFT(std::u16string, Id)
    TERVAN_EIGENSCHAFT(bool, CanClose)

    /// Asks whether it may close, and takes it out of the layout. False when it stays.
    bool Close();
    Ereignis<DockContent&, CancelEventArgs&> Closing;
    Ereignis<DockContent&> Closed;

    // Where it is; kept by the docking classes ------------------------------------------------

    DockTabGroup* Gruppe() const { return gruppe_.Hole().get(); }
    /// The group that it left last.
    DockTabGroup* VorigeGruppe() const { return vorigeGruppe_.Hole().get(); }
    /// The manager at whose edge it is hidden.
    DockManager* VerstecktIn() const { return verstecktIn_.Hole().get(); }
    /// Gives the keyboard focus to what had it last in here, else to the first element that takes it.
    virtual bool Fokussiere();
    /// The same, also for what has only just come into the window.
    bool NimmTastatur();
    /// Whether it is there now, or at the tabs and titles around.
    bool HatTastatur() const;
    /// What has the keyboard in here, or had it last; null for nothing.
    UIElement* LetzterFokus() const { return letzterFokus_.Hole().get(); }

protected:
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    friend class DockContentCollection;
    friend class DockManager;
    friend class DockRand;
    static void RichteKlasseEin();
    void KopfGeaendert();

    Schwach<DockTabGroup> gruppe_, vorigeGruppe_;
    Schwach<DockManager> verstecktIn_;
    Schwach<UIElement> letzterFokus_;
    uint32_t schliessungen_ = 0;
};

/// A tool window:
///
///     manager->Show(DockPane::Mit(u"ausgabe", u"Ausgabe", text), Dock::Bottom);
class DockPane : public DockContent {
    TERVAN_KLASSE(DockPane, DockContent, u"Tervan.UI.Controls")
    TERVAN_ABLAGE(u"Title=\"Werkzeug\"")

public:
    static Ref<DockPane> Mit(const std::u16string& id, const std::u16string& titel, Ref<Objekt> inhalt);
};

/// A document; it stands among other documents.
class DockDocument : public DockContent {
    TERVAN_KLASSE(DockDocument, DockContent, u"Tervan.UI.Controls")
    TERVAN_ABLAGE(u"Title=\"Dokument\"")

public:
    static Ref<DockDocument> Mit(const std::u16string& id, const std::u16string& titel, Ref<Objekt> inhalt);
};

} // namespace Tervan::UI::Controls
