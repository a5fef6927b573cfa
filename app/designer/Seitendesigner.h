#pragma once

#include "app/designer/Bildflaeche.h"
#include "app/designer/Werkzeugkiste.h"
#include "app/fenster/IStudio.h"
#include "basis/aufgaben/Aufgabensperre.h"
#include "global/lsp/Lsp.h"
#include "ui/controls/eigenschaften/PropertySource.h"
#include "ui/controls/klappfelder/ComboBox.h"
#include "ui/controls/knoepfe/ToggleButton.h"
#include "ui/controls/leisten/ToolBar.h"
#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/layout/StackPanel.h"
#include "ui/text/TextBlock.h"

namespace Tervan::Studio::App {

/// An element by the offset of its name, in the text as it was then.
struct Elementort {
    std::u16string Text;
    size_t Name;
};

/// A page as it will look, with a toolbox; its text stands below. All that is done here is an edit of that
/// text.
class Seitendesigner final : public UI::Layout::DockPanel, public UI::Eingabe::ITaktTeilnehmer {
    TERVAN_KLASSE(Seitendesigner, DockPanel, u"Tervan.Studio.App")

public:
    Seitendesigner(IStudio& studio, EditorDokument& dokument);

    /// Whether the user has agreed to what the preview runs. Without that, it asks.
    void Erlaube(bool erlaubt);
    /// The page has come to the front.
    void Erscheine();
    /// Shows the page, now and after every change.
    void Beginne();
    /// Keeps the last picture.
    void Ruhe();
    bool Laeuft() const { return laeuft_; }
    /// What the language server sends by itself when the text has changed.
    void BeiBild(const UI::Larix::VorschauBild& bild);

    /// Of the selected element; null without one.
    const Ref<UI::Controls::PropertySource>& Auswahl() const { return quelle_; }
    Ereignis<> AuswahlGeaendert;
    Ereignis<> Zugestimmt;

    Aufgabe<> SetzeAttribut(Elementort element, std::u16string name, std::optional<std::u16string> wert);
    bool Takt(int64_t zeit) override;

protected:
    void Aufbau() override;

private:
    /// What the language server says, and the text of which it says that.
    template <typename P>
    struct Antwort {
        typename P::Antwort Inhalt;
        std::u16string Text;
    };

    void BaueFrage(UI::Layout::Panel& flaeche);
    void VorKlickAufFrage(UI::Eingabe::PointerEventArgs& e);
    void BaueLeiste();
    void BaueMeldung();
    void Melde(std::u16string_view fehler, std::u16string_view hinweise = {});
    UI::Size Seitenmass() const;
    std::optional<double> Zoom() const;
    double Schaerfe() const;

    template <typename P>
    Aufgabe<typename P::Antwort> Frage(P frage);
    template <typename P>
    Aufgabe<Antwort<P>> FrageBild(P frage);
    /// Runs what nobody waits for; errors stand below the picture.
    void Starte(Aufgabe<> schritt);
    static Aufgabe<> Fange(Ref<Seitendesigner> ich, Aufgabe<> schritt);
    Aufgabe<> Oeffne();
    Aufgabe<> AendereGroesse();
    void Zeige(const UI::Larix::VorschauBild& bild);
    Aufgabe<> FuelleKiste();

    Aufgabe<> Klicke(Point ort);
    void ZeigeImText(size_t name);
    Aufgabe<> Waehle(size_t name);
    std::optional<size_t> Jetzt(const Elementort& element) const;
    std::optional<size_t> Auswahlort() const;
    void HebeAuswahlAuf();
    /// The element in whose tag the caret of the text stands.
    void FolgeText();
    Aufgabe<> FolgeAuswahl(size_t name);
    void BeiTaste(UI::Eingabe::KeyEventArgs& e);

    Aufgabe<> Befolge(Elementbefehl befehl);
    void Loesche(size_t name);
    Aufgabe<> FuegeEin(Elementort element);
    Aufgabe<> WaehleNeues(UI::Larix::VorschauAblage neues);

    template <typename P>
    Aufgabe<typename P::Antwort> FrageEdit(P frage, std::optional<Elementort> element,
                                           Ref<EditorDokument> ziel = {});
    Aufgabe<> WendeAn(Json edit);
    template <typename P>
    Aufgabe<> Bearbeite(P frage, Elementort element);
    Aufgabe<> Ziehe(UI::Larix::VorschauZiehenParams frage);
    Aufgabe<> LegeAb(std::u16string typ, Point ort, std::optional<Elementort> element);
    Aufgabe<> Verdrahte(Point ort);
    Aufgabe<> Bediene(Bedienung eingabe);

    IStudio& studio_;
    const Schwach<EditorDokument> dokument_; // which holds this
    bool laeuft_ = false, erlaubt_ = false;
    std::optional<int64_t> gefragt_; // since when the question is seen
    std::optional<Elementort> auswahl_;
    std::optional<Aufgabe<>> klick_; // the last one
    Aufgabensperre reihe_;           // Each edit is for the text that the one before has left.
    Ref<UI::Controls::PropertySource> quelle_;
    int64_t bildstand_ = -1; // of the text when the last picture came
    UI::Larix::VorschauWerkzeugkiste werkzeuge_;
    UI::Size gezeigtesMass_; // for which the preview was asked last
    int bedienungen_ = 0;    // that the preview hasn't answered yet

    const Ref<Bildflaeche> bild_ = Neu<Bildflaeche>();
    const Ref<UI::Layout::ScrollViewer> roller_ = Neu<UI::Layout::ScrollViewer>(); // around it
    const Ref<UI::Layout::StackPanel> frage_ = Neu<UI::Layout::StackPanel>();
    const Ref<UI::Layout::DockPanel> kopf_ = Neu<UI::Layout::DockPanel>(); // tool bar and hints
    const Ref<UI::Controls::ToolBar> leiste_ = Neu<UI::Controls::ToolBar>();
    const Ref<Werkzeugkiste> kiste_ = Neu<Werkzeugkiste>();
    const Ref<UI::Controls::TextBlock> fehler_ = Neu<UI::Controls::TextBlock>(),
                                       hinweise_ = Neu<UI::Controls::TextBlock>();
    const Ref<UI::Controls::ComboBox> groesse_ = Neu<UI::Controls::ComboBox>(),
                                      zoom_ = Neu<UI::Controls::ComboBox>();
    const Ref<UI::Controls::ToggleButton> dunkel_ = Neu<UI::Controls::ToggleButton>(),
                                          bedienen_ = Neu<UI::Controls::ToggleButton>();
};

} // namespace Tervan::Studio::App
