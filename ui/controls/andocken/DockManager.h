#pragma once

#include "basis/fehler/Solange.h"
#include "ui/controls/andocken/DockDropTarget.h"
#include "ui/controls/andocken/DockNavigator.h"
#include "ui/controls/andocken/DockRand.h"
#include "ui/controls/andocken/DockTabGroup.h"
#include "ui/controls/andocken/DockZug.h"
#include "ui/core/SignalArgs.h"
#include "ui/layout/DockPanel.h"

namespace Tervan::UI::Controls {

class Border;
class DockAufbau;
class DockFloatingWindow;
class DockSchwebeEbene;
class DockSplitPanel;
class DockTrennerEbene;
class Window;
struct DockAnordnung;

enum class DockFloatingWindowMode : uint8_t {
    Inline, // over the layout
    Native, // in windows of the desktop, where the application's own window has a place of its own
};
TERVAN_AUFZAEHLUNG(DockFloatingWindowMode, Inline, Native)

struct DockLayoutResult {
    bool Success = false;
    /// Why the text was refused, or what had to be repaired.
    std::vector<std::u16string> Messages;
};

/// Arranges documents and tool windows, which the user drags, hides and tears off:
///
///     auto manager = Neu<DockManager>();
///     manager->Show(DockDocument::Mit(u"/tmp/a.cpp", u"a.cpp", editor));
///     manager->Show(DockPane::Mit(u"ausgabe", u"Ausgabe", text), Dock::Bottom);
///     …
///     datei = manager->SaveLayout();
///     manager->LoadLayout(datei, [&](const std::u16string& id) { return FindeFenster(id); });
///
/// The layout is a tree of split panels and tab groups. A tool group that runs empty stays in it, unseen, as
/// long as a content may come back.
class DockManager : public Control {
    TERVAN_KLASSE(DockManager, Control, u"Tervan.UI.Controls")
    TERVAN_INHALT(Root)
    TERVAN_STANDARDEREIGNIS(ActiveContentChanged)
    TERVAN_ABLAGE(u"MinHeight=\"200\"")

public:
    DockManager();
    ~DockManager() override;

    /// The tree of DockSplitPanel and DockTabGroup.
    TERVAN_EIGENSCHAFT(Ref<UIElement>, Root)
    TERVAN_EIGENSCHAFT(Ref<DockContent>, ActiveContent)
    /// The document that was active last.
    TERVAN_EIGENSCHAFT(Ref<DockDocument>, ActiveDocument)
    /// Native counts once the application's window is shown: set it, or load a layout, after that.
    TERVAN_EIGENSCHAFT(DockFloatingWindowMode, FloatingWindowMode)
    Ereignis<DockManager&> ActiveContentChanged;

    // Contents --------------------------------------------------------------------------------

    /// Makes it the active content. One that isn't in the layout comes back to where it was; a new one stands
    /// at the side, documents among the others.
    void Show(const Ref<DockContent>& content, std::optional<Layout::Dock> side = {});
    /// Into a group; or with a side, into a new group beside that one or at the edge of the whole layout.
    void MoveTo(const Ref<DockContent>& content, DockTabGroup* gruppe, std::optional<Layout::Dock> side = {});
    /// All of them, group by group.
    std::vector<DockContent*> Contents() const;
    /// The first one with that id, or null.
    DockContent* Find(std::u16string_view id) const;
    bool Gehoert(const DockContent& inhalt) const;
    /// The group to which a closed tool window comes back, or null.
    DockTabGroup* FruehererPlatz(const DockContent& inhalt) const;
    /// Whether it stands somewhere, or would come back to where it was.
    bool HatPlatz(const DockContent& inhalt) const { return Gehoert(inhalt) || FruehererPlatz(inhalt); }

    /// The manager in which a visual stands, or null.
    static DockManager* Von(const Visual& visual);

    // Groups ----------------------------------------------------------------------------------

    /// Those of the tree, then those of the floating windows.
    std::vector<DockTabGroup*> Groups() const;
    /// The first one for documents, or null.
    DockTabGroup* DocumentGroup() const;

    // Floating windows ------------------------------------------------------------------------

    /// Tears a content off. The bounds are in the manager's coordinates.
    DockFloatingWindow& Float(const Ref<DockContent>& content, std::optional<Rect> bounds = {});
    /// Takes what is in a floating window back into the layout.
    void Redock(DockFloatingWindow* fenster);
    const std::vector<Ref<DockFloatingWindow>>& Fenster() const { return fenster_; }

    // At the edges ----------------------------------------------------------------------------

    /// Leaves only tabs of a tool group, at the nearest edge.
    void AutoHide(DockTabGroup* gruppe);
    /// The opposite, for all that was hidden together with the pane.
    void Restore(DockPane* pane);

    // Saving ----------------------------------------------------------------------------------

    /// As JSON in UTF-8. Contents are known by their ids; those without one are left out.
    std::string SaveLayout() const;
    /// The function finds the content for an id, or answers null. A text that is no layout changes nothing.
    DockLayoutResult LoadLayout(std::string_view json,
                                const std::function<Ref<DockContent>(const std::u16string&)>& inhalt);

    /// The list that Ctrl+Tab opens.
    void ShowNavigator(bool rueckwaerts = false) { navigator_.Oeffne(rueckwaerts); }
    /// What is selected in it while it is open, or null.
    DockContent* NavigatorSelection() const { return navigator_.Auswahl(); }

    // For the docking classes -----------------------------------------------------------------

    void TrennerGeaendert();
    void Entfernt(DockContent& inhalt, DockTabGroup& gruppe);
    void MerkeGeschlossen(DockContent& inhalt);
    void VerstecktGeschlossen(DockContent& inhalt);
    void BeginneZiehen(DockContent& inhalt, Eingabe::PointerEventArgs& e) { zug_.Beginne(inhalt, e); }
    void AktivGeaendert();
    /// Runs a step that changes the layout. Handlers of ActiveContentChanged run after it: they may change
    /// the layout, too. What others want shown in the middle of the step is shown after it.
    template <typename F>
    void BaueUm(F&& schritt) {
        SignalArgs::Bereich bereich;
        Endlich([&] { Solange(baut_, schritt); },
                [&] {
                    if (!baut_)
                        HoleNach();
                });
    }
    /// Whether the keyboard focus is in there.
    static bool HatFokus(const UIElement& bereich);
    /// Also for floating windows, whose events don't come by here.
    void Fokus(UIElement* quelle);
    /// What had the keyboard is gone: the user goes on with the active content, or else with the document.
    void GibTastaturWeiter();

    static std::vector<DockTabGroup*> GruppenIn(UIElement* knoten);
    static std::vector<DockSplitPanel*> TeilungenIn(UIElement* knoten);
    DockSplitPanel* ElternVon(const UIElement& element) const;
    void AnDieSeite(const Ref<UIElement>& element, Layout::Dock seite);
    void Neben(DockTabGroup& gruppe, const Ref<UIElement>& element, Layout::Dock seite);
    void Entferne(UIElement& element);
    static Ref<DockTabGroup> NeueGruppe(bool fuerDokumente);
    /// How long a new group at that side is.
    static double Vorgabelaenge(Layout::Dock seite);
    static constexpr Size Schwebegroesse{300, 200}, KleinsteSchwebegroesse{160, 100};

    void SchliesseFenster(DockTabGroup& gruppe);
    void NachVorn(DockFloatingWindow& fenster);
    Rect SchwebeLageAm(const DockContent& inhalt, Point ort) const;
    /// A point of a window of the desktop, in the manager's coordinates.
    Point AusNativ(const DockFloatingWindow& fenster, Point punkt) const;
    /// Where the manager stands on the screen, if that is known.
    std::optional<Point> ManagerAufBildschirm() const;
    void NimmZurueck(DockFloatingWindow& fenster);
    DockRand& Rand() { return rand_; }
    DockZug& Zug() { return zug_; }
    void ZeichneZieleNeu();

protected:
    ControlTemplate* StandardVorlage() const override;
    void OnApplyTemplate() override;
    void OnThemeChanged(UI::Theme& alt, UI::Theme& neu) override;

private:
    static void RichteKlasseEin();
    template <typename T>
    Ref<T> PruefeAktiven(T* neu) {
        if (neu)
            PruefeGehoert(*neu);
        return neu;
    }
    void PruefeGehoert(const DockContent& inhalt) const;
    void WurzelGeaendert();
    void HoleNach();

    // Places
    Ref<DockTabGroup> PlatzFuer(DockContent& inhalt, std::optional<Layout::Dock> seite);
    Ref<DockTabGroup> Dokumentplatz();
    Ref<DockTabGroup> DokumentbereichImBaum();
    bool IstImBaum(const DockTabGroup* gruppe) const;
    bool WirdErwartet(const DockTabGroup& gruppe) const;
    void RaeumeAuf(const Ref<DockTabGroup>& gruppe);
    void MerkePlatz(const std::u16string& id, DockTabGroup* gruppe);
    void BaueAb();
    void Ordne(const DockAnordnung& plan, DockAufbau& aufbau, std::vector<std::u16string>& meldungen);

    // The tree
    void LoeseWurzel();
    void Ersetze(UIElement& alt, const Ref<UIElement>& neu, DockSplitPanel* panel);
    template <typename F>
    void BehalteFokus(F&& umbau);

    // Floating windows
    void ZeigeFenster(DockFloatingWindow& fenster);
    void OeffneNativ(DockFloatingWindow& fenster, Window& besitzer);
    void SchliesseNativ(DockFloatingWindow& fenster);
    void HaengeUm();
    Window* NativesHauptfenster() const;

    /// Where closed tool windows were, in the order in which their ids first came.
    struct Platz {
        std::u16string Id;
        Schwach<DockTabGroup> Gruppe;
    };
    static constexpr size_t MaxPlaetze = 10'000;
    std::vector<Platz> plaetze_;
    std::vector<Schwach<DockContent>> geschlosseneOhneId_;
    std::vector<Ref<DockFloatingWindow>> fenster_; // the last one is in front
    DockRand rand_{*this};
    DockZug zug_{*this};
    DockNavigator navigator_{*this};

    // Parts of the template.
    Ref<Border> wurzelteil_;
    Ref<DockTrennerEbene> trenner_;
    Ref<DockSchwebeEbene> schwebeebene_;
    Ref<DockZielEbene> ziele_;
    bool wirdUmgebaut_ = false; // the root is missing only for a moment
    bool baut_ = false, meldetAktiven_ = false, holtNach_ = false;
    std::vector<std::pair<Ref<DockContent>, std::optional<Layout::Dock>>> zuZeigen_; // once the step is done
};

} // namespace Tervan::UI::Controls
