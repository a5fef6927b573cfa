/*
 * Fills a node from what the peer of an element answers, pattern by pattern. Lies is the way in
 * and passes selection, value and grid on to helpers of their own. Calls that may fail run through
 * Sicher, which leaves the exception to NimmFehler and then goes on with a substitute. Nimm
 * fetches a pattern and marks it in the node, and only then are its values asked for. Numbers,
 * texts and rectangles are brought into bounds before they are stored. BeendeLesung has to follow
 * each full reading, since the two sets of failed peers change places there.
 */
#include "ui/hosts/barriere/Peerleser.h"

#include "basis/text/Text.h"
#include "ui/core/Anwendung.h"
#include "ui/core/Baumlauf.h"

namespace Tervan::UI::Hosts {

using namespace Automation;
using namespace Automation::Provider;
using Media::Matrix;
using Media::Rect;
using Peers::AutomationPeer;
using Peers::UIElementAutomationPeer;

namespace {

// 0 stands for no element or no peer; Kennungen leaves such elements out.
int32_t Kennung(const UIElement* element) {
    auto* peer = element ? UIElementAutomationPeer::VorhandenerPeer(*element) : nullptr;
    return peer ? peer->Id() : 0;
}

std::vector<int32_t> Kennungen(std::vector<UIElement*> elemente) {
    // The limit counts the elements looked at, not the ids found, so a huge selection costs no
    // more than this many lookups.
    constexpr size_t hoechstens = 10'000;
    std::vector<int32_t> ids;
    for (auto* element : std::span(elemente).first(std::min(elemente.size(), hoechstens)))
        if (const int32_t id = Kennung(element))
            ids.push_back(id);
    return ids;
}

// NaN, infinities and what lies below -1 become -1, and what lies above 100 becomes 100: 250 gives
// 100, -3 gives -1, while -0.5 stays.
double Prozent(double x) { return std::isfinite(x) && x >= -1 ? std::min(x, 100.0) : -1; }

BarriereBereich LiesBereich(const IRangeValueProvider& p) {
    return {EndlichOder0(p.Value()),       EndlichOder0(p.Minimum()),     EndlichOder0(p.Maximum()),
            EndlichOder0(p.SmallChange()), EndlichOder0(p.LargeChange()), p.IsReadOnly()};
}

BarriereBildlauf LiesBildlauf(const IScrollProvider& p) {
    return {Prozent(p.HorizontalScrollPercent()), Prozent(p.VerticalScrollPercent()),
            Prozent(p.HorizontalViewSize()),      Prozent(p.VerticalViewSize()),
            p.HorizontallyScrollable(),           p.VerticallyScrollable()};
}

BarriereText LiesText(const ITextProvider& p, const Matrix& zuFenster) {
    // The rectangle is that of the character before the caret, index 4 for a caret at 5. A caret
    // at 0 has none before it, so character 0 is asked for instead.
    const int32_t caret = p.CaretIndex();
    return {p.TextLength(),
            p.SelectionStart(),
            p.SelectionLength(),
            caret,
            Peerleser::ImFenster(p.GetCharacterBounds(std::max(0, caret - 1)), zuFenster),
            dynamic_cast<const ITextAttributeProvider*>(&p) != nullptr};
}

} // namespace

/// Called while the failure is being caught.
void Peerleser::NimmFehler(const AutomationPeer& peer) {
    // The application is asked only if the peer failed neither in the last reading nor earlier in
    // this one. If it doesn't take the failure, the bare throw passes the same exception on, which
    // works only while a handler is active.
    if (!frueher_.contains(peer.Id()) && !jetzt_.contains(peer.Id()) &&
        !Anwendung::MeldeAusnahme(std::current_exception()))
        throw;
    // Known peers are noted again too, or they would be missing from the next comparison. One that
    // fails in readings 1 and 2 is reported once; after a reading without failure its next one is
    // reported anew.
    jetzt_.insert(peer.Id());
}

std::u16string Peerleser::Begrenze(std::u16string text, size_t hoechstens) {
    if (text.size() > hoechstens) {
        // One unit less than the limit is asked for, which leaves room for the ellipsis: 4095 for
        // a limit of 4096.
        text.resize(Kuerze(text, hoechstens - 1).size());
        text += u'…';
    }
    return text;
}

Rect Peerleser::ImFenster(const Rect& r, const Matrix& zuFenster) {
    if (r.IsEmpty() || !r.IstEndlich())
        return {};
    // Finite numbers can still overflow in the transformation, so the result is checked once more.
    const Rect dort = Visual::Transformiere(r, zuFenster);
    return dort.IstEndlich() ? dort : Rect();
}

// The answers -------------------------------------------------------------------------------

AutomationRolle Peerleser::Rolle(const AutomationPeer& peer) {
    return Sicher(peer, &AutomationDaten::Rolle, [&] { return peer.GetRolle(); });
}
std::u16string Peerleser::Name(const AutomationPeer& peer) {
    // The cut is made outside of Sicher, so a substitute from the element's data is bounded as
    // well.
    return Begrenze(Sicher(peer, &AutomationDaten::Name, [&] { return peer.GetName(); }), MaxName);
}
std::u16string Peerleser::Hilfetext(const AutomationPeer& peer) {
    return Begrenze(Sicher(peer, &AutomationDaten::HelpText, [&] { return peer.GetHelpText(); }), MaxName);
}

/// The pattern as its interface, if the peer has it; the node then has its bit.
template <typename T>
T* Peerleser::Nimm(BarriereKnoten& ziel, AutomationPeer& peer, PatternInterface muster, BarriereMuster bit) {
    // The null needs its type here, because Sicher takes its return type from the substitute. A
    // peer that fails is treated as one without the pattern, and its bit stays unset.
    T* anbieter = Sicher(peer, static_cast<T*>(nullptr), [&]() -> T* {
        if constexpr (std::is_same_v<T, Objekt>)
            return peer.GetPattern(muster);
        else
            return Als<T>(peer.GetPattern(muster));
    });
    if (anbieter)
        ziel.Muster |= bit;
    return anbieter;
}

// Bits are only added to ziel.Muster, and the fields of a pattern that the peer lacks aren't
// touched. A node that was filled before would therefore keep old answers.
void Peerleser::Lies(BarriereKnoten& ziel, AutomationPeer& peer, const Matrix& zuFenster) {
    const UIElement& element = peer.Owner();
    ziel.Rechteck = ImFenster({0, 0, element.Lage().Width, element.Lage().Height}, zuFenster);
    ziel.Abgeschnitten = IstAbgeschnitten(element);
    ziel.Hilfetext = Hilfetext(peer);
    ziel.Zustand = Sicher(peer, &AutomationDaten::Zustand, [&] { return peer.GetZustand(); });
    ziel.Live = peer.GetLiveSetting();
    // The role is read here and not set, so the caller must have stored it before.
    if (ziel.Rolle == AutomationRolle::Teiler)
        ziel.Ausrichtung = Sicher(peer, AutomationOrientation::None, [&] { return peer.GetOrientation(); });
    // Negative answers become 0, the same value that a failure gives.
    ziel.Ebene = std::max(0, Sicher(peer, 0, [&] { return peer.GetLevel(); }));
    ziel.PositionImSatz = std::max(0, Sicher(peer, 0, [&] { return peer.GetPositionInSet(); }));
    ziel.GroesseDesSatzes = std::max(0, Sicher(peer, 0, [&] { return peer.GetSizeOfSet(); }));

    using enum BarriereMuster;
    if (auto* p = Nimm<IToggleProvider>(ziel, peer, PatternInterface::Toggle, Umschalter))
        ziel.Umschaltzustand = Sicher(peer, ToggleState::Off, [&] { return p->ToggleState(); });
    if (auto* p = Nimm<IExpandCollapseProvider>(ziel, peer, PatternInterface::ExpandCollapse, Klappbar))
        ziel.Klappzustand =
            Sicher(peer, ExpandCollapseState::Collapsed, [&] { return p->ExpandCollapseState(); });
    if (auto* p = Nimm<IScrollProvider>(ziel, peer, PatternInterface::Scroll, Rollbar))
        ziel.Bildlauf = Sicher(peer, BarriereBildlauf(), [&] { return LiesBildlauf(*p); });
    LiesAuswahl(ziel, peer);
    LiesWert(ziel, peer, zuFenster);
    LiesGitter(ziel, peer);
    // Of these three only the bit counts; the returned interface isn't needed.
    Nimm<IInvokeProvider>(ziel, peer, PatternInterface::Invoke, Aufruf);
    Nimm<IScrollItemProvider>(ziel, peer, PatternInterface::ScrollItem, Rolleintrag);
    Nimm<ITransformProvider>(ziel, peer, PatternInterface::Transform, Verschiebbar);
}

void Peerleser::LiesAuswahl(BarriereKnoten& ziel, AutomationPeer& peer) {
    using enum BarriereMuster;
    if (auto* p = Nimm<ISelectionProvider>(ziel, peer, PatternInterface::Selection, Auswahlbereich)) {
        ziel.Mehrfachauswahl = Sicher(peer, false, [&] { return p->CanSelectMultiple(); });
        ziel.AuswahlNoetig = Sicher(peer, false, [&] { return p->IsSelectionRequired(); });
        // If the peer fails midway, the selection is empty and not half filled.
        ziel.Auswahl = Sicher(peer, std::vector<int32_t>(), [&] { return Kennungen(p->GetSelection()); });
    }
    if (auto* p = Nimm<ISelectionItemProvider>(ziel, peer, PatternInterface::SelectionItem, Auswahleintrag))
        ziel.Auswahlbehaelter = Sicher(peer, 0, [&] { return Kennung(p->SelectionContainer()); });
}

/// Of a password, assistive programs learn only that there is one.
void Peerleser::LiesWert(BarriereKnoten& ziel, AutomationPeer& peer, const Matrix& zuFenster) {
    using enum BarriereMuster;
    ziel.Kennwort = Sicher(peer, false, [&] { return peer.IsPassword(); });
    // The text pattern is fetched before the value, because the value branch below depends on
    // whether there is one.
    auto* text = Nimm<ITextProvider>(ziel, peer, PatternInterface::Text, Textinhalt);
    if (auto* p = Nimm<IValueProvider>(ziel, peer, PatternInterface::Value, Werthaltig)) {
        // A peer that fails here counts as read-only, so no editing is offered that may not work.
        ziel.NurLesen = Sicher(peer, true, [&] { return p->IsTextReadOnly(); });
        std::u16string wert;
        if (!ziel.Kennwort)
            wert = Sicher(peer, std::u16string(), [&] { return p->ValueText(); });
        // With a text pattern, a value of 70,000 units is kept whole in Langtext, while Wert gets
        // the shortened one. The copy has to be made before wert is moved from.
        if (text && wert.size() > MaxWert)
            ziel.Langtext = wert;
        ziel.Wert = Begrenze(std::move(wert), MaxWert);
    }
    if (auto* p = Nimm<IRangeValueProvider>(ziel, peer, PatternInterface::RangeValue, Bereich))
        ziel.Bereich = Sicher(peer, BarriereBereich(), [&] { return LiesBereich(*p); });
    if (text && !ziel.Kennwort)
        ziel.Text = Sicher(peer, BarriereText(), [&] { return LiesText(*text, zuFenster); });
}

void Peerleser::LiesGitter(BarriereKnoten& ziel, AutomationPeer& peer) {
    using enum BarriereMuster;
    if (auto* p = Nimm<IGridProvider>(ziel, peer, PatternInterface::Grid, Gitter)) {
        ziel.Zeilen = std::max(0, Sicher(peer, 0, [&] { return p->RowCount(); }));
        ziel.Spalten = std::max(0, Sicher(peer, 0, [&] { return p->ColumnCount(); }));
    }
    if (auto* p = Nimm<IGridItemProvider>(ziel, peer, PatternInterface::GridItem, Gittereintrag)) {
        // Row and column 0 are real places, so -1 stands for an unknown one. The counts above can
        // use 0 for that.
        ziel.Zeile = std::max(-1, Sicher(peer, -1, [&] { return p->Row(); }));
        ziel.Spalte = std::max(-1, Sicher(peer, -1, [&] { return p->Column(); }));
        ziel.Gitter = Sicher(peer, 0, [&] { return Kennung(p->ContainingGrid()); });
    }
    // Objekt skips the conversion to an interface: for tables it is enough that the peer returns
    // something.
    Nimm<Objekt>(ziel, peer, PatternInterface::Table, Tabellenmuster);
    Nimm<Objekt>(ziel, peer, PatternInterface::TableItem, Tabelleneintrag);
}

} // namespace Tervan::UI::Hosts
