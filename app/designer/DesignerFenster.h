#pragma once

#include "app/designer/Bildflaeche.h"
#include "app/fenster/Werkzeugfenster.h"
#include "global/lsp/Lsp.h"
#include "ui/controls/eigenschaften/PropertyGrid.h"
#include "ui/controls/klappfelder/ComboBox.h"
#include "ui/controls/knoepfe/ToggleButton.h"
#include "ui/controls/listen/ListBox.h"
#include "ui/text/TextBlock.h"

#include <set>

namespace Tervan::Studio::App {

class EditorDokument;

/// The page in front as it will look, with a toolbox and the properties of the selected element. All that is
/// done here is an edit of its markup.
class DesignerFenster final : public Werkzeugfenster {
    TERVAN_KLASSE(DesignerFenster, Werkzeugfenster, u"Tervan.Studio.App")

public:
    explicit DesignerFenster(IStudio& studio) : studio_(studio) {}
    void BereiteVor() override { Wechsle(); }

    /// What the language server sends by itself when the text has changed.
    void BeiBild(const Json& bild);
    /// Also when the server has started anew, and knows no preview.
    void BeginneNeu();
    Aufgabe<> SetzeAttribut(std::u16string name, std::optional<std::u16string> wert);

protected:
    void Aufbau() override;

private:
    using Stelle = Global::Lsp::Position;
    void BaueLeiste(UI::Layout::Panel& flaeche);
    void BaueWerkzeuge();
    void Wechsle();
    void Zeige(const Json& bild);
    void Melde(std::u16string text);
    double Skalierung() const;

    Aufgabe<Json> Frage(std::u16string methode, Json::Objekt parameter);
    /// Runs what nobody waits for; errors stand in the status.
    void Starte(Aufgabe<> schritt);
    static Aufgabe<> Fange(Ref<DesignerFenster> ich, Aufgabe<> schritt);
    Aufgabe<> Oeffne(bool neu);
    Aufgabe<> AendereGroesse();
    Aufgabe<> Schliesse();
    Aufgabe<> Klicke(Point ort);
    Aufgabe<> Waehle(Stelle stelle);
    void WaehleNichts();
    /// The element in whose tag the caret of the text stands.
    void FolgeText();
    Aufgabe<> FolgeAuswahl(Stelle stelle);
    Aufgabe<> Bearbeite(std::u16string methode, Json::Objekt parameter);
    Aufgabe<> Bediene(std::u16string ereignis, Point ort);

    IStudio& studio_;
    Schwach<EditorDokument> dokument_;
    std::optional<Stelle> auswahl_; // the name of the selected element
    int64_t bildstand_ = -1;        // of the text when the last picture came
    bool zugestimmt_ = false;       // the user lets the preview run what the projects say
    std::set<std::u16string> offene_; // URIs
    std::vector<std::u16string> typen_; // of the toolbox, by index

    const Ref<Bildflaeche> bild_ = Neu<Bildflaeche>();
    const Ref<UI::Controls::ListBox> werkzeuge_ = Neu<UI::Controls::ListBox>();
    const Ref<UI::Controls::PropertyGrid> eigenschaften_ = Neu<UI::Controls::PropertyGrid>();
    const Ref<UI::Controls::TextBlock> meldung_ = Neu<UI::Controls::TextBlock>();
    const Ref<UI::Controls::ComboBox> groesse_ = Neu<UI::Controls::ComboBox>(),
                                      skalierung_ = Neu<UI::Controls::ComboBox>();
    const Ref<UI::Controls::ToggleButton> an_ = Neu<UI::Controls::ToggleButton>(),
                                          dunkel_ = Neu<UI::Controls::ToggleButton>(),
                                          bedienen_ = Neu<UI::Controls::ToggleButton>();
    UI::Controls::Ziehbeginn ziehbeginn_;
};

} // namespace Tervan::Studio::App
