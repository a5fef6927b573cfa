#pragma once

#include "app/designer/Bildflaeche.h"
#include "app/designer/Werkzeugkiste.h"
#include "app/fenster/IStudio.h"
#include "global/lsp/Lsp.h"
#include "ui/controls/eigenschaften/PropertySource.h"
#include "ui/controls/klappfelder/ComboBox.h"
#include "ui/controls/knoepfe/ToggleButton.h"
#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/layout/StackPanel.h"
#include "ui/layout/WrapPanel.h"
#include "ui/text/TextBlock.h"

namespace Tervan::Studio::App {

/// A page as it will look, with a toolbox; its text stands below. All that is done here is an edit of that
/// text.
class Seitendesigner final : public UI::Layout::DockPanel {
    TERVAN_KLASSE(Seitendesigner, DockPanel, u"Tervan.Studio.App")

public:
    Seitendesigner(IStudio& studio, EditorDokument& dokument);

    /// Whether the user has agreed to what the preview runs. Without that, it asks.
    void Erlaube(bool erlaubt);
    /// Shows the page, now and after every change.
    void Beginne();
    /// Keeps the last picture.
    void Ruhe();
    bool Laeuft() const { return laeuft_; }
    /// What the language server sends by itself when the text has changed.
    void BeiBild(const Json& bild);

    /// Of the selected element; null without one.
    const Ref<UI::Controls::PropertySource>& Auswahl() const { return quelle_; }
    Ereignis<> AuswahlGeaendert;
    Ereignis<> Zugestimmt;

    Aufgabe<> SetzeAttribut(std::u16string name, std::optional<std::u16string> wert);

protected:
    void Aufbau() override;

private:
    using Stelle = Global::Lsp::Position;

    void BaueFrage(UI::Layout::Panel& flaeche);
    void BaueLeiste();
    void BaueMeldung();
    void Melde(std::u16string_view fehler, std::u16string_view hinweise = {});
    UI::Size Seitenmass() const;
    std::optional<double> Zoom() const;

    Aufgabe<Json> Frage(std::u16string methode, Json::Objekt parameter);
    /// Runs what nobody waits for; errors stand below the picture.
    void Starte(Aufgabe<> schritt);
    static Aufgabe<> Fange(Ref<Seitendesigner> ich, Aufgabe<> schritt);
    Aufgabe<> Oeffne();
    Aufgabe<> AendereGroesse();
    void Zeige(const Json& bild);

    Aufgabe<> Klicke(Point ort);
    void WaehleImText(Stelle name);
    Aufgabe<> Waehle(Stelle name);
    void SetzeAuswahl(Ref<UI::Controls::PropertySource> quelle);
    /// The element in whose tag the caret of the text stands.
    void FolgeText();
    Aufgabe<> FolgeAuswahl(Stelle name);

    Aufgabe<Json> FrageEdit(std::u16string methode, Json::Objekt parameter, Ref<EditorDokument> ziel = {});
    Aufgabe<bool> WendeAn(Json antwort);
    Aufgabe<> Bearbeite(std::u16string methode, Json::Objekt parameter);
    Aufgabe<> LegeAb(std::u16string typ, Point ort);
    Aufgabe<> Verdrahte(Point ort);
    Aufgabe<> Bediene(Bedienung eingabe);

    IStudio& studio_;
    const Schwach<EditorDokument> dokument_; // which holds this
    bool laeuft_ = false, erlaubt_ = false;
    std::optional<Stelle> auswahl_; // the name of the selected element
    Ref<UI::Controls::PropertySource> quelle_;
    int64_t bildstand_ = -1; // of the text when the last picture came
    UI::Size gezeigtesMass_; // for which the preview was asked last
    int bedienungen_ = 0;    // that the preview hasn't answered yet

    const Ref<Bildflaeche> bild_ = Neu<Bildflaeche>();
    const Ref<UI::Layout::ScrollViewer> roller_ = Neu<UI::Layout::ScrollViewer>(); // around it
    const Ref<UI::Layout::StackPanel> frage_ = Neu<UI::Layout::StackPanel>();
    const Ref<UI::Layout::WrapPanel> leiste_ = Neu<UI::Layout::WrapPanel>();
    const Ref<Werkzeugkiste> kiste_ = Neu<Werkzeugkiste>();
    const Ref<UI::Controls::TextBlock> fehler_ = Neu<UI::Controls::TextBlock>(),
                                       hinweise_ = Neu<UI::Controls::TextBlock>();
    const Ref<UI::Controls::ComboBox> groesse_ = Neu<UI::Controls::ComboBox>(),
                                      zoom_ = Neu<UI::Controls::ComboBox>();
    const Ref<UI::Controls::ToggleButton> dunkel_ = Neu<UI::Controls::ToggleButton>(),
                                          bedienen_ = Neu<UI::Controls::ToggleButton>();
};

} // namespace Tervan::Studio::App
