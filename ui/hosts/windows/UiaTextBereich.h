#pragma once

#include "ui/hosts/windows/UiaElement.h"

namespace Tervan::UI::Hosts::Windows {

/// A part of an element's text. Places count UTF-16 units; before each answer they are fitted to the text as
/// it is now, and to whole characters.
class UiaTextBereich final : public Uia::IUiaTextRange {
    TERVAN_KLASSE(UiaTextBereich, Objekt, u"Tervan.UI.Hosts.Windows")

public:
    UiaTextBereich(UiaElement& element, UiaBruecke& bruecke, int32_t anfang, int32_t ende)
        : element_(&element), bruecke_(&bruecke), anfang_(std::max(anfang, 0)),
          ende_(std::max(anfang_, ende)) {}

    Bereich Clone() override;
    bool Compare(const IUiaTextRange& anderer) override;
    int32_t CompareEndpoints(int32_t eigener, const IUiaTextRange& anderer, int32_t dessen) override;
    void ExpandToEnclosingUnit(int32_t einheit) override;
    Bereich FindAttribute(int32_t attribut, const Uia::Variante& wert, bool rueckwaerts) override;
    Bereich FindText(std::u16string_view text, bool rueckwaerts, bool grossKleinEgal) override;
    Uia::Variante GetAttributeValue(int32_t attribut) override;
    std::vector<Uia::UiaRect> GetBoundingRectangles() override;
    Uia::Element GetEnclosingElement() override { return element_; }
    std::u16string GetText(int32_t hoechstens) override;
    int32_t Move(int32_t einheit, int32_t anzahl) override;
    int32_t MoveEndpointByUnit(int32_t ende, int32_t einheit, int32_t anzahl) override;
    void MoveEndpointByRange(int32_t eigener, const IUiaTextRange& anderer, int32_t dessen) override;
    void Select() override;
    void AddToSelection() override;
    void RemoveFromSelection() override;
    void ScrollIntoView(bool) override {}
    std::vector<Uia::Element> GetChildren() override { return {}; }

    int32_t Anfang() const override { return anfang_; }
    int32_t Ende() const override { return ende_; }
    void Lege(int32_t anfang, int32_t ende) override;

protected:
    void Aufbau() override;

private:
    using Spanne = Textspanne;
    /// The text as it is now; it lives as long as the reading.
    struct Lesung {
        UiaElement::Lesung Knoten;
        std::u16string_view Text;
    };
    /// Reads the text, and fits the range to it.
    Lesung Lies();
    const UiaTextBereich& Eigener(const IUiaTextRange& anderer) const;
    int32_t Ort(int32_t endpunkt) const {
        return endpunkt == Uia::TextPatternRangeEndpoint_Start ? anfang_ : ende_;
    }
    void Setze(int32_t endpunkt, int32_t ort);
    template <typename T>
    std::optional<T> Frage(std::optional<T> (Barrierebaum::*was)(int32_t, int32_t), int32_t ort);
    Spanne Einheit(std::u16string_view text, int32_t einheit, int32_t ort);
    int32_t Schritt(std::u16string_view text, int32_t einheit, int32_t ort, bool vor);
    int32_t Schiebe(std::u16string_view text, int32_t& ort, int32_t einheit, int32_t anzahl);

    const Ref<UiaElement> element_;
    const Ref<UiaBruecke> bruecke_;
    int32_t anfang_, ende_;
};

/// How a text looks, in the words of assistive programs.
namespace UiaTextattribute {
bool Bekannt(int32_t attribut);
Uia::Variante Wert(int32_t attribut, const Automation::Provider::TextAttribute& attribute);
} // namespace UiaTextattribute

} // namespace Tervan::UI::Hosts::Windows
