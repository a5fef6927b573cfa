#pragma once

#include "ui/hosts/windows/UiaBruecke.h"

namespace Tervan::UI::Hosts::Windows {

/// A node of a window as assistive programs hold it. It has no state of its own: each answer is that of the
/// node as it is now, and actions go to the window. From any thread.
class UiaElement final : public Uia::IRawElementProviderSimple,
                         public Uia::IRawElementProviderFragment,
                         public Uia::IRawElementProviderFragmentRoot,
                         public Uia::IUiaInvoke,
                         public Uia::IUiaToggle,
                         public Uia::IUiaExpandCollapse,
                         public Uia::IUiaSelection,
                         public Uia::IUiaSelectionItem,
                         public Uia::IUiaValue,
                         public Uia::IUiaRangeValue,
                         public Uia::IUiaScroll,
                         public Uia::IUiaScrollItem,
                         public Uia::IUiaTransform,
                         public Uia::IUiaGrid,
                         public Uia::IUiaGridItem,
                         public Uia::IUiaTable,
                         public Uia::IUiaTableItem,
                         public Uia::IUiaText {
    TERVAN_KLASSE(UiaElement, Objekt, u"Tervan.UI.Hosts.Windows")
    using Elemente = std::vector<Uia::Element>;

public:
    UiaElement(UiaBruecke& bruecke, int32_t id, int32_t eltern, bool istWurzel)
        : bruecke_(&bruecke), id_(id), istWurzel_(istWurzel), letzteEltern_(eltern) {}

    struct Lesung {
        UiaBruecke::Standzeiger Stand;
        const BarriereKnoten& Knoten;
        const BarriereKnoten* operator->() const { return &Knoten; }
    };
    /// Fails when the node is gone.
    Lesung Lies();
    int32_t Id() const { return id_; }
    /// The parent that the node had when it was last read.
    int32_t LetzteEltern() const { return letzteEltern_; }

    // The element -----------------------------------------------------------------------------

    Objekt* GetPatternProvider(int32_t muster) override;
    Uia::Variante GetPropertyValue(int32_t eigenschaft) override;
    Uia::Element Navigate(int32_t richtung) override;
    std::vector<int32_t> GetRuntimeId() override;
    Uia::UiaRect GetBoundingRectangle() override;
    void SetFocus() override { Fuehre({BarriereAktion::Fokussieren}); }
    Uia::Element GetFragmentRoot() override { return bruecke_->Wurzel(); }
    Uia::Element ElementProviderFromPoint(double x, double y) override;
    Uia::Element GetFocus() override;

    // What it can do ----------------------------------------------------------------------------

    void Invoke() override { Fuehre(BarriereMuster::Aufruf, {BarriereAktion::Aufrufen}); }
    void Toggle() override { Fuehre(BarriereMuster::Umschalter, {BarriereAktion::Umschalten}); }
    int32_t GetToggleState() override { return int32_t(Mit(BarriereMuster::Umschalter)->Umschaltzustand); }
    void Expand() override { Fuehre(BarriereMuster::Klappbar, {BarriereAktion::Aufklappen}); }
    void Collapse() override { Fuehre(BarriereMuster::Klappbar, {BarriereAktion::Zuklappen}); }
    int32_t GetExpandCollapseState() override { return int32_t(Mit(BarriereMuster::Klappbar)->Klappzustand); }

    Elemente GetSelection() override;
    bool GetCanSelectMultiple() override { return Mit(BarriereMuster::Auswahlbereich)->Mehrfachauswahl; }
    bool GetIsSelectionRequired() override { return Mit(BarriereMuster::Auswahlbereich)->AuswahlNoetig; }
    void Select() override { Fuehre(BarriereMuster::Auswahleintrag, {BarriereAktion::Auswaehlen}); }
    void AddToSelection() override {
        Fuehre(BarriereMuster::Auswahleintrag, {BarriereAktion::AuswahlErweitern});
    }
    void RemoveFromSelection() override {
        Fuehre(BarriereMuster::Auswahleintrag, {BarriereAktion::AuswahlEntfernen});
    }
    bool GetIsSelected() override;
    Uia::Element GetSelectionContainer() override {
        return bruecke_->Element(Mit(BarriereMuster::Auswahleintrag)->Auswahlbehaelter);
    }

    void SetValueText(std::u16string_view text) override {
        Fuehre(BarriereMuster::Werthaltig, {BarriereAktion::WertSetzen, 0, 0, std::u16string(text)});
    }
    std::u16string GetValueText() override { return Mit(BarriereMuster::Werthaltig)->Wert; }
    bool GetIsTextReadOnly() override { return Mit(BarriereMuster::Werthaltig)->NurLesen; }

    void SetValue(double wert) override;
    double GetValue() override { return Bereich().Wert; }
    double GetMinimum() override { return Bereich().Minimum; }
    double GetMaximum() override { return Bereich().Maximum; }
    double GetSmallChange() override { return Bereich().KleinerSchritt; }
    double GetLargeChange() override { return Bereich().GrosserSchritt; }
    bool GetIsReadOnly() override { return Bereich().NurLesen; }

    void Scroll(int32_t waagrecht, int32_t senkrecht) override {
        Fuehre(BarriereMuster::Rollbar, {BarriereAktion::Rollen, double(waagrecht), double(senkrecht)});
    }
    void SetScrollPercent(double waagrecht, double senkrecht) override {
        Fuehre(BarriereMuster::Rollbar, {BarriereAktion::RollprozentSetzen, waagrecht, senkrecht});
    }
    double GetHorizontalScrollPercent() override { return Bildlauf().Waagrecht; }
    double GetVerticalScrollPercent() override { return Bildlauf().Senkrecht; }
    double GetHorizontalViewSize() override { return Bildlauf().SichtWaagrecht; }
    double GetVerticalViewSize() override { return Bildlauf().SichtSenkrecht; }
    bool GetHorizontallyScrollable() override { return Bildlauf().RolltWaagrecht; }
    bool GetVerticallyScrollable() override { return Bildlauf().RolltSenkrecht; }
    void ScrollIntoView() override { Fuehre(BarriereMuster::Rolleintrag, {BarriereAktion::InSichtRollen}); }

    void Move(double x, double y) override;
    void Resize(double breite, double hoehe) override;
    void Rotate(double grad) override;
    bool GetCanMove() override;
    bool GetCanResize() override { return false; }
    bool GetCanRotate() override { return false; }

    // Tables ------------------------------------------------------------------------------------

    Uia::Element GetItem(int32_t zeile, int32_t spalte) override;
    int32_t GetRowCount() override { return Mit(BarriereMuster::Gitter)->Zeilen; }
    int32_t GetColumnCount() override { return Mit(BarriereMuster::Gitter)->Spalten; }
    int32_t GetRow() override { return Mit(BarriereMuster::Gittereintrag)->Zeile; }
    int32_t GetColumn() override { return Mit(BarriereMuster::Gittereintrag)->Spalte; }
    int32_t GetRowSpan() override { return 1; }
    int32_t GetColumnSpan() override { return 1; }
    Uia::Element GetContainingGrid() override {
        return bruecke_->Element(Mit(BarriereMuster::Gittereintrag)->Gitter);
    }
    Elemente GetRowHeaders() override { return {}; }
    Elemente GetColumnHeaders() override;
    int32_t GetRowOrColumnMajor() override;
    Elemente GetRowHeaderItems() override;
    Elemente GetColumnHeaderItems() override;

    // Texts -------------------------------------------------------------------------------------

    std::vector<Uia::Textbereich> GetTextSelection() override;
    std::vector<Uia::Textbereich> GetVisibleRanges() override { return {GetDocumentRange()}; }
    Uia::Textbereich RangeFromChild(const Uia::Element& kind) override;
    Uia::Textbereich RangeFromPoint(Uia::UiaPoint punkt) override;
    Uia::Textbereich GetDocumentRange() override;
    int32_t GetSupportedTextSelection() override { return Uia::SupportedTextSelection_Single; }

private:
    /// Fails when the node has not these patterns.
    Lesung Mit(BarriereMuster muster);
    BarriereBereich Bereich() { return Mit(BarriereMuster::Bereich)->Bereich; }
    BarriereBildlauf Bildlauf() { return Mit(BarriereMuster::Rollbar)->Bildlauf; }
    /// Actions may happen later, on the thread of the window. What fails there, the window says itself.
    void Fuehre(BarriereAuftrag auftrag);
    void Fuehre(BarriereMuster muster, BarriereAuftrag auftrag) {
        Mit(muster);
        Fuehre(std::move(auftrag));
    }
    int32_t Stelle(const std::vector<int32_t>& kinder);

    const Ref<UiaBruecke> bruecke_;
    const int32_t id_;
    const bool istWurzel_;
    // Hints, which may be out of date.
    std::atomic<int32_t> letzteEltern_;
    std::atomic<int32_t> stelle_ = -1; // among the children of the parent
};

} // namespace Tervan::UI::Hosts::Windows
