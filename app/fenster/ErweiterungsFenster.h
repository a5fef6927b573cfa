#pragma once

#include "app/fenster/IStudio.h"
#include "app/kern/ErweiterungsVerwaltung.h"
#include "ui/controls/andocken/DockContent.h"
#include "ui/layout/StackPanel.h"
#include "ui/text/TextBlock.h"

namespace Tervan::Studio::App {

/// Lists the extensions, switches them on and off, installs and removes them. What changes takes effect when
/// the studio starts again.
class ErweiterungsFenster final : public UI::Controls::DockDocument {
    TERVAN_KLASSE(ErweiterungsFenster, DockDocument, u"Tervan.Studio.App")

public:
    /// `benutzerordner` is where packages are installed; only what is there can be removed.
    ErweiterungsFenster(IStudio& studio, Ref<ErweiterungsVerwaltung> verwaltung,
                        ErweiterungsSchalter& schalter, std::u16string benutzerordner);

    void Aktualisiere();
    /// With an empty path, the user chooses the file.
    static Aufgabe<> InstalliereAsync(Ref<ErweiterungsFenster> ich, std::u16string paket);

protected:
    void Aufbau() override;

private:
    struct Eintrag {
        std::u16string Id, Name, Version;
        bool Mitgeliefert;
    };
    bool IstMitgeliefert(const Manifest& manifest) const;
    std::vector<Eintrag> Eintraege() const;
    Ref<UI::UIElement> Zeile(const Eintrag& eintrag);
    void Schalte(const std::u16string& id, bool an);
    void Entferne(const std::u16string& id);

    IStudio& studio_; // owns this
    const Ref<ErweiterungsVerwaltung> verwaltung_;
    ErweiterungsSchalter& schalter_;
    const std::u16string benutzerordner_;
    std::vector<Manifest> installierte_; // since the studio was started
    const Ref<UI::Layout::StackPanel> zeilen_ = Neu<UI::Layout::StackPanel>();
    const Ref<UI::Controls::TextBlock> hinweis_ = Neu<UI::Controls::TextBlock>();
};

} // namespace Tervan::Studio::App
