/*
 * Lets assistive technology read and set the parts of a Segmentfeld one by one. The peer of the
 * field names the marked cell as its focused descendant, and each cell has a peer that offers its
 * part both as a number with limits and as text. The cells keep no value of their own: their peers
 * pass the cell's index to the field, which the cell holds weakly. Reading therefore goes through
 * Frage, which copes with a field that is gone, and writing through Beschreibbares, which throws
 * instead.
 */
#include "basis/fehler/Meldung.h"
#include "ui/controls/zeitfelder/Segmentfeld.h"
#include "ui/core/automation/AutomationPeer.h"
#include "ui/text/Standardtexte.h"

namespace Tervan::UI::Automation::Peers {

using Controls::Segmente;
using Controls::Segmentzelle;

class SegmentfeldPeer final : public PeerFuer<Controls::Segmentfeld> {
    TERVAN_KLASSE(SegmentfeldPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using PeerFuer::PeerFuer;
    // The marked part counts as focused, so that a reader announces the hour or the minute and not
    // just the whole field. Null when no part is marked.
    UIElement* GetFokusNachfahre() const override { return Element().AktiveZelle(); }
};

class SegmentzellePeer final
    : public PeerFuer<Segmentzelle, Provider::IRangeValueProvider, Provider::IValueProvider> {
    TERVAN_KLASSE(SegmentzellePeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using PeerFuer::PeerFuer;
    std::u16string GetName() const override {
        using enum Controls::Segmentart;
        using Controls::Standardtext;
        auto text = [](Standardtext t) { return Controls::Standardtexte::Text(t); };
        switch (Element().Art) {
        case Tag:
            return text(Standardtext::Tag);
        case MonatZahl:
        case MonatName:
            return text(Standardtext::Monat);
        case Jahr:
        case JahrLang:
            return text(Standardtext::Jahr);
        case Stunde:
        case Stunde12:
            return text(Standardtext::Stunde);
        case Minute:
            return text(Standardtext::Minute);
        case Sekunde:
            return text(Standardtext::Sekunde);
        case Tageszeit:
            return text(Standardtext::Tageszeit);
        default:
            // A part without a word of its own goes by the text it shows.
            return ValueText();
        }
    }
    Objekt* GetPattern(PatternInterface muster) override {
        // Parts that can't be edited offer no pattern at all, so a client finds neither a range
        // nor a value to set on them.
        return Segmente::IstBearbeitbar(Element().Art) ? PeerFuer::GetPattern(muster) : nullptr;
    }
    int32_t GetPositionInSet() const override { return Position().first; }
    int32_t GetSizeOfSet() const override { return Position().second; }
    bool SetFocus() override {
        // The strong reference keeps the field alive during the call. False when it is gone or
        // doesn't take the mark.
        const auto feld = Element().Feld();
        return feld && feld->Aktiviere(Element().Index);
    }

    double Value() const override {
        return Frage([](auto& feld, int32_t i) { return feld.Zahl(i); });
    }
    double Minimum() const override {
        return Frage([](auto& feld, int32_t i) { return feld.Bereich(i).Min; });
    }
    double Maximum() const override {
        return Frage([](auto& feld, int32_t i) { return feld.Bereich(i).Max; });
    }
    double SmallChange() const override { return 1; }
    double LargeChange() const override { return 1; }
    bool IsReadOnly() const override {
        // A disabled field counts as read-only too, although its own flag may be off.
        return Frage([](auto& feld, int32_t) { return feld.IstSchreibgeschuetzt() || !feld.IsEnabled(); });
    }
    void SetValue(double wert) override {
        const auto feld = Beschreibbares();
        const auto [unten, oben] = feld->Bereich(Element().Index);
        // Written as a negation so that NaN fails as well: with limits of 1 and 12, both 13 and
        // NaN throw, while 1 and 12 pass.
        if (!(wert >= unten && wert <= oben))
            throw ArgumentOutOfRangeException(
                u"value",
                Formatiere(Controls::Standardtexte::Text(Controls::Standardtext::UngueltigerWert), wert));
        feld->SetzeSegment(Element().Index, GanzInt(wert));
    }
    std::u16string ValueText() const override {
        return Frage([](auto& feld, int32_t i) { return feld.TextVon(i); });
    }
    bool IsTextReadOnly() const override { return IsReadOnly(); }
    void SetValueText(std::u16string_view text) override {
        Beschreibbares()->SetzeSegmentText(Element().Index, text);
    }

private:
    template <typename F>
    auto Frage(F frage) const -> decltype(frage(std::declval<Controls::Segmentfeld&>(), 0)) {
        // Without a field the answer is the empty value of whatever type the question returns: 0
        // for a number, an empty text, or the pair 0 and 0 for the position.
        const auto feld = Element().Feld();
        if (!feld)
            return {};
        return frage(*feld, Element().Index);
    }
    std::pair<int32_t, int32_t> Position() const {
        return Frage([](auto& feld, int32_t i) {
            int32_t anzahl = 0;
            // The field counts from 1 among the parts that can be edited, so separators leave no
            // gaps in the numbering.
            const int32_t position = feld.Position(i, anzahl);
            return std::pair(position, anzahl);
        });
    }
    Ref<Controls::Segmentfeld> Beschreibbares() const {
        Aktives(u"Wert setzen");
        const auto feld = Element().Feld();
        // A field that is gone is reported like a read-only one; the caller gets a usable
        // reference or an exception, so it needs no null check.
        if (!feld || feld->IstSchreibgeschuetzt())
            throw InvalidOperationException(u"Wert setzen ist nicht möglich: Das Feld ist schreibgeschützt.");
        return feld;
    }
};

} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Controls {

Ref<Automation::Peers::AutomationPeer> Segmentzelle::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::SegmentzellePeer>(*this);
}

Ref<Automation::Peers::AutomationPeer> Segmentfeld::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::SegmentfeldPeer>(*this);
}

} // namespace Tervan::UI::Controls
