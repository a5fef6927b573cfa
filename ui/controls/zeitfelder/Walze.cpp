/*
 * A drum on which one entry out of a list of texts or a series of numbers is chosen. It has a
 * fixed set of rows that keep their distance from the middle; turning changes the chosen index and
 * rewrites the texts of the rows, and an offset then slides them into place. Keys, typing, the
 * wheel, dragging and automation all end in Setze, which shows the new entry, starts the slide and
 * raises GewaehltGeaendert. Index brings a target into range first, by wrapping round or by
 * stopping at the ends. Number and height of the rows come from the theme, and a change there may
 * rebuild them.
 */
#include "ui/controls/zeitfelder/Walze.h"

#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "basis/text/Unicode.h"
#include "basis/zahlen/Zahl.h"
#include "ui/controls/kalender/Meldefolge.h"
#include "ui/controls/tabellendaten/Zelltext.h"
#include "ui/controls/zeitfelder/Feldtasten.h"
#include "ui/controls/zeitfelder/Zeitfeldthema.h"
#include "ui/core/animation/Animator.h"
#include "ui/core/automation/AutomationBeobachtung.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/automation/AutomationPeer.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/core/eingabe/TextEventArgs.h"
#include "ui/layout/Grid.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/Border.h"

namespace Tervan::UI::Automation::Peers {

using Controls::Walzenzeile;

class WalzePeer final
    : public PeerFuer<Controls::Walze, Provider::ISelectionProvider, Provider::IValueProvider> {
    TERVAN_KLASSE(WalzePeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using PeerFuer::PeerFuer;
    bool CanSelectMultiple() const override { return false; }
    bool IsSelectionRequired() const override { return true; }
    std::vector<UIElement*> GetSelection() const override { return {Element().GewaehlteZeile()}; }
    // The focus stays on the drum; for a reader it lies on the middle row, whose name changes as
    // the drum turns.
    UIElement* GetFokusNachfahre() const override { return Element().GewaehlteZeile(); }
    std::u16string ValueText() const override { return Element().TextVon(Element().Gewaehlt()); }
    bool IsTextReadOnly() const override { return true; }
    void SetValueText(std::u16string_view) override {
        throw InvalidOperationException(u"Der Text der Walze ist nur lesbar; einen Eintrag wählen.");
    }
};

// Speaks for a place on the drum and not for an entry: the name comes from the text that stands
// there at the moment, and the row in the middle is the selected one.
class WalzenzeilePeer final : public PeerFuer<Walzenzeile, Provider::ISelectionItemProvider> {
    TERVAN_KLASSE(WalzenzeilePeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using PeerFuer::PeerFuer;
    AutomationRolle GetRolle() const override {
        return IstSichtbar() ? AutomationRolle::Listeneintrag : AutomationRolle::Keine;
    }
    std::u16string GetName() const override { return Element().Text->Text(); }
    AutomationZustand GetZustand() const override {
        return PeerFuer::GetZustand() |
               (Element().Abstand ? AutomationZustand::Keiner : AutomationZustand::Ausgewaehlt);
    }
    int32_t GetPositionInSet() const override {
        // Counts the visible rows, not the entries: with 5 rows, distances -2, 0 and 2 give
        // positions 1, 3 and 5.
        return IstSichtbar() ? Element().Abstand + Zeilen() / 2 + 1 : 0;
    }
    int32_t GetSizeOfSet() const override { return IstSichtbar() ? Zeilen() : 0; }
    Objekt* GetPattern(PatternInterface muster) override {
        return IstSichtbar() ? PeerFuer::GetPattern(muster) : nullptr;
    }
    UIElement* SelectionContainer() const override { return Element().Halter().get(); }
    void Select() override {
        if (const auto walze = Element().Halter()) {
            ElementNotEnabledException::WennInaktiv(*walze, u"Wählen");
            // Turns by the row's own distance, which brings it to the middle. For the middle row
            // that is 0, and Setze returns without an event.
            walze->Drehe(Element().Abstand);
        }
    }
    void AddToSelection() override { Select(); }
    // One entry is chosen at all times, so there is nothing to take away.
    void RemoveFromSelection() override {}

private:
    int32_t Zeilen() const {
        const auto walze = Element().Halter();
        return walze ? walze->Zeilen() : 0;
    }
    bool IstSichtbar() const {
        // Leaves out the spare row at each edge and the rows beyond the ends of a drum that
        // doesn't wrap, which have no text.
        return std::abs(Element().Abstand) <= Zeilen() / 2 && !Element().Text->Text().empty();
    }
};

} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Controls {

using Eingabe::Key;
using Eingabe::ModifierKeys;

TERVAN_DEFINIERE(Walze, VersatzProperty, .Changed = &Walze::VersatzGeaendert);

// The rows ----------------------------------------------------------------------------------------

Walzenzeile::Walzenzeile(Walze& walze, int32_t abstand)
    : Abstand(abstand), Text(Neu<Zelltext>()), walze_(&walze) {}

void Walzenzeile::Aufbau() {
    FrameworkElement::Aufbau();
    // Presses go to the drum, which works out the row from the position.
    SetIsHitTestVisible(false);
    Text->SetTextAlignment(Media::TextAusrichtung::Mitte);
    Text->SetVerticalAlignment(UI::VerticalAlignment::Center);
    // The row's peer already gives this text as its name; a reader would otherwise meet it twice.
    Text->Automation().SetVerborgen(true);
    AddVisualChild(Text);
}

Ref<Automation::Peers::AutomationPeer> Walzenzeile::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::WalzenzeilePeer>(*this);
}

/// Lays the rows one below the other, as far as the drum has turned.
class Walze::Bahn final : public Layout::Panel {
    TERVAN_KLASSE(Bahn, Layout::Panel, u"Tervan.UI.Controls")

public:
    explicit Bahn(Walze& walze) : walze_(&walze) {}

protected:
    Size MeasureOverride(Size verfuegbar) override {
        Size wunsch;
        for (UIElement& zeile : Kinder<UIElement>()) {
            zeile.Measure({verfuegbar.Width, Unendlich});
            wunsch.Width = std::max(wunsch.Width, zeile.DesiredSize().Width);
        }
        // The height stays 0 on purpose: the drum's own MeasureOverride sets it from the number of
        // rows and their height.
        return wunsch;
    }
    Size ArrangeOverride(Size endgueltig) override {
        const auto walze = walze_.Hole();
        const double hoehe = walze ? walze->Zeilenhoehe() : 0;
        // The chosen row stays in the middle, also where there is less room than for all.
        double y = walze ? (endgueltig.Height - walze->Zeilen() * hoehe) / 2 +
                               (EndlichOder0(walze->Versatz()) - 1) * hoehe
                         : 0;
        for (UIElement& zeile : Kinder<UIElement>()) {
            zeile.Arrange({0, y, endgueltig.Width, hoehe});
            y += hoehe;
        }
        return endgueltig;
    }

private:
    const Schwach<Walze> walze_;
};

// The drum ----------------------------------------------------------------------------------------

Walze::Walze(Angaben angaben) : angaben_(std::move(angaben)) {
    constexpr int32_t hoechstens = 1000;
    // Texts decide the number of entries, whatever number was given with them.
    if (!angaben_.Texte.empty())
        angaben_.Anzahl = int32_t(angaben_.Texte.size());
    if (angaben_.Anzahl > hoechstens)
        MeldeUeberlauf(
            Verbinde(u"Eine Walze hat höchstens ", hoechstens, u" Einträge; die weiteren entfallen."));
    // At least one entry and a step of at least 1: Index and Suche divide by these.
    angaben_.Anzahl = std::clamp(angaben_.Anzahl, 1, hoechstens);
    angaben_.Schritt = std::max(angaben_.Schritt, 1);
}

void Walze::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    FocusableProperty.OverrideMetadata(Klasse(), true);
    KeyDownEvent.RegisterClassHandler(Klasse(), &Walze::BeiTaste);
    TextInputEvent.RegisterClassHandler(Klasse(), &Walze::BeiText);
    PointerWheelChangedEvent.RegisterClassHandler(Klasse(), &Walze::BeimRad);
    PointerPressedEvent.RegisterClassHandler(Klasse(), &Walze::Gedrueckt);
    PointerMovedEvent.RegisterClassHandler(Klasse(), &Walze::Bewegt);
    PointerReleasedEvent.RegisterClassHandler(Klasse(), &Walze::Losgelassen);
    PointerCaptureLostEvent.RegisterClassHandler(Klasse(), &Walze::FangVerloren);
    LostFocusEvent.RegisterClassHandler(Klasse(), &Walze::OhneFokus);
}

void Walze::Aufbau() {
    Control::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Liste);
}

Ref<Automation::Peers::AutomationPeer> Walze::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::WalzePeer>(*this);
}

int32_t Walze::Index(int64_t index) const {
    const int64_t n = angaben_.Anzahl;
    // The second addition and remainder are for negative values: with 60 entries, -1 gives -1 + 60
    // = 59, and 60 gives 0. Without wrapping, -1 gives 0 and 60 gives 59.
    return int32_t(angaben_.Umlaufend ? (index % n + n) % n : std::clamp<int64_t>(index, 0, n - 1));
}

std::optional<int32_t> Walze::Eintrag(int32_t abstand) const {
    const int32_t index = gewaehlt_ + abstand;
    // Rows past the ends of a drum that doesn't wrap have no entry and stay blank; Index alone
    // would repeat the last one there.
    return angaben_.Umlaufend || (index >= 0 && index < angaben_.Anzahl) ? std::optional(Index(index))
                                                                         : std::nullopt;
}

std::u16string Walze::TextVon(int32_t index) const {
    // Expects an index within the entries, as Index and Eintrag give it.
    if (!angaben_.Texte.empty())
        return angaben_.Texte[size_t(index)];
    const int32_t zahl = angaben_.Erster + index * angaben_.Schritt;
    return angaben_.Zweistellig && zahl >= 0 ? DezimalText(uint64_t(zahl), 2) : ZahlText(zahl);
}

// Added in 64 bits, so that a large distance can't overflow before Index brings it into range.
void Walze::Drehe(int32_t weite) { Setze(Index(int64_t(gewaehlt_) + weite), true); }

// Expects an index in range. The order matters: the choice is changed before Zeige, which reads
// it, and the event comes last, so handlers see the new entry.
void Walze::Setze(int32_t index, bool bewegt) {
    PruefeZugriff();
    if (index == gewaehlt_)
        return;
    int32_t weite = index - std::exchange(gewaehlt_, index);
    Zeige();
    // From 59 to 0 on a drum of 60 the difference is -59, more than half, and becomes 59: the drum
    // slides forwards, as for a single step.
    if (angaben_.Umlaufend && std::abs(weite) > angaben_.Anzahl / 2) // the short way round
        weite = -weite;
    if (bewegt && bahn_) {
        static const Animation::Uebergang<double> uebergang(std::chrono::milliseconds(120),
                                                            Animation::Interpolationen::Zahl);
        // The rows already carry their new texts, so the slide starts one row off and runs to 0.
        // For a step forwards it starts at 1, where the new entry stood below the middle. Larger
        // jumps slide by one row as well, since there is only one spare row at each edge.
        Animation::Animator::Animiere(*this, VersatzProperty, double(std::clamp(weite, -1, 1)), 0.0,
                                      uebergang, Vorrang::Lokal);
    }
    constexpr int hoechstens = 8;
    // A handler may choose again and so come back here. At the eighth level the new entry is still
    // set and shown, but no longer reported, which ends an endless chain.
    if (tiefe_ == hoechstens)
        return MeldeUeberlauf(Verbinde(u"GewaehltGeaendert wurde ", hoechstens,
                                       u"-mal verschachtelt ausgelöst; die weiteren Meldungen entfallen."));
    tiefe_++;
    Endlich([&] { Anwendung::Versuche([&] { GewaehltGeaendert(*this); }); }, [&] { tiefe_--; });
}

// What is shown -----------------------------------------------------------------------------------

int32_t Walze::Zeilen() const {
    const int32_t zeilen = Themes::Suche<int32_t>(*this, Zeitfeldthema::WalzeZeilen, 5);
    // Made odd so that one row is in the middle: 4 becomes 5. Values outside 1 to 15 fall back to
    // 5.
    return (zeilen < 1 || zeilen > 15 ? 5 : zeilen) | 1;
}

double Walze::Zeilenhoehe() const {
    const double hoehe = Themes::Suche(*this, Zeitfeldthema::WalzeZeilenHoehe, 32);
    // Heights under 8 fall back to 32, which also keeps zero and negative values out of the
    // divisions by the row height.
    return hoehe < 8 ? 32 : std::min(hoehe, 200.0);
}

Size Walze::MeasureOverride(Size verfuegbar) {
    const Size inhalt = Control::MeasureOverride(verfuegbar);
    // Asks for room for the visible rows, 160 for 5 rows of 32, but for no more than there is.
    return {std::max(48.0, inhalt.Width), std::min(Zeilen() * Zeilenhoehe(), verfuegbar.Height)};
}

void Walze::OnApplyTemplate() {
    // A template without the part leaves the drum without rows; choosing still works then, but
    // without the slide.
    bahn_ = nullptr;
    if (auto* platz = GetTemplateChild<Border>(u"PART_Zeilen")) {
        bahn_ = Neu<Bahn>(*this);
        platz->SetChild(bahn_);
    }
    BaueZeilen();
}

void Walze::BaueZeilen() {
    zeilen_.clear();
    if (!bahn_)
        return;
    bahn_->Children.Clear();
    // One row more at each edge than is visible, so that a slide doesn't open a gap: 5 visible
    // rows make 7, from -3 to 3.
    const int32_t weiteste = Zeilen() / 2 + 1;
    for (int32_t abstand = -weiteste; abstand <= weiteste; abstand++) {
        zeilen_.push_back(Neu<Walzenzeile>(*this, abstand));
        bahn_->FuegeHinzu(zeilen_.back());
    }
    Zeige();
    Faerbe();
}

UIElement* Walze::GewaehlteZeile() const {
    // The number of rows is odd, so this is the one with distance 0.
    return zeilen_.empty() ? nullptr : zeilen_[zeilen_.size() / 2].get();
}

void Walze::Zeige() {
    for (const auto& zeile : zeilen_) {
        const auto eintrag = Eintrag(zeile->Abstand);
        zeile->Text->SetzeText(eintrag ? TextVon(*eintrag) : u"");
    }
    Automation::AutomationBeobachtung::Geaendert(this, Automation::Anlass::Aufbau);
}

void Walze::Faerbe() {
    for (const auto& zeile : zeilen_)
        TextElement::SetForeground(*zeile,
                                   Themes::Suche(*this, !IsEnabled()     ? Zeitfeldthema::WalzeTextAus
                                                        : zeile->Abstand ? Zeitfeldthema::WalzeText
                                                                         : Zeitfeldthema::WalzeAuswahlText));
}

void Walze::ThemaGeaendert() {
    // The two spare rows are counted in. If the number still fits, new colours are enough and the
    // rows with their peers are kept.
    if (int32_t(zeilen_.size()) == Zeilen() + 2)
        Faerbe();
    else
        BaueZeilen();
    InvalidateMeasure();
}

void Walze::OnRessourcenGeaendert() {
    Control::OnRessourcenGeaendert();
    ThemaGeaendert();
}

void Walze::EigenschaftGeaendert(const TervanProperty<>& eigenschaft) {
    Control::EigenschaftGeaendert(eigenschaft);
    if (&eigenschaft == &IsEnabledProperty)
        Faerbe();
    if (&eigenschaft == &ThemeProperty)
        ThemaGeaendert();
}

void Walze::VersatzGeaendert() {
    // The offset changes during the slide; moving the rows is enough, as neither their texts nor
    // their sizes change.
    if (bahn_)
        bahn_->InvalidateArrange();
}

// Keys --------------------------------------------------------------------------------------------

void Walze::BeiTaste(Eingabe::KeyEventArgs& e) {
    if (HatBefehlstaste(e.Modifikatoren))
        return;
    int32_t ziel = gewaehlt_;
    switch (e.Key) {
    case Key::Up:
        ziel--;
        break;
    case Key::Down:
        ziel++;
        break;
    case Key::PageUp:
        ziel -= Zeilen();
        break;
    case Key::PageDown:
        ziel += Zeilen();
        break;
    case Key::Home:
        ziel = 0;
        break;
    case Key::End:
        ziel = angaben_.Anzahl - 1;
        break;
    default:
        return;
    }
    e.Handled = true;
    // Moving by key ends a number begun by typing, so the next digit starts a new one.
    zahl_ = ziffern_ = 0;
    Setze(Index(ziel), true);
}

void Walze::BeiText(Eingabe::TextInputEventArgs& e) {
    const char32_t c = e.Zeichen;
    if (HatBefehlstaste(e.Modifikatoren))
        return;
    // Digits work on drums of numbers, letters on drums of texts. Anything else is left unhandled
    // for others.
    if (angaben_.Texte.empty() && c >= U'0' && c <= U'9') {
        e.Handled = true;
        NimmZiffer(int32_t(c - U'0'));
    } else if (!angaben_.Texte.empty() && IstBuchstabe(c) && c < 0x10000) {
        e.Handled = true;
        const char16_t anfang[] = {char16_t(c)};
        // Takes the first entry with this initial, so the same letter typed again stays there and
        // doesn't go on to the next match.
        const auto text = std::ranges::find_if(angaben_.Texte, [&](const auto& t) {
            return Tervan::Beginnt(t, {anfang, 1}, GrossKlein::Egal);
        });
        if (text != angaben_.Texte.end())
            Setze(int32_t(text - angaben_.Texte.begin()), true);
    }
}

int32_t Walze::Suche(int32_t zahl) const {
    const int32_t weit = zahl - angaben_.Erster;
    // With quarter hours from 0, that is 4 entries with step 15, the number 30 gives index 2,
    // while 20 lies between two entries and 60 past the last; both give -1.
    return weit >= 0 && weit % angaben_.Schritt == 0 && weit / angaben_.Schritt < angaben_.Anzahl
               ? weit / angaben_.Schritt
               : -1;
}

/// Whether more digits can follow.
bool Walze::Beginnt(int32_t zahl) const {
    for (int32_t i = 0; i < angaben_.Anzahl; i++) {
        const int32_t eintrag = angaben_.Erster + i * angaben_.Schritt;
        // Dividing drops the last one, two or three digits. On a drum from 0 to 23, 2 is the
        // beginning of 20 to 23, but 3 begins nothing. A leading 0 counts if there are entries
        // below 10, so 05 can be typed.
        if (eintrag / 10 == zahl || eintrag / 100 == zahl || eintrag / 1000 == zahl)
            return true;
    }
    return false;
}

void Walze::NimmZiffer(int32_t ziffer) {
    int32_t zahl = ziffern_ ? zahl_ * 10 + ziffer : ziffer;
    // If the longer number neither exists nor leads to one, the digit starts afresh. From 0 to 23,
    // typing 2 and then 5 chooses 2 and then 5, while 2 and then 3 chooses 23.
    if (Suche(zahl) < 0 && !Beginnt(zahl)) {
        zahl = ziffer;
        ziffern_ = 0;
    }
    zahl_ = zahl;
    ziffern_++;
    // A number that is only a beginning chooses nothing yet: on quarter hours, 3 waits and the 0
    // after it chooses 30.
    if (const int32_t index = Suche(zahl); index >= 0)
        Setze(index, true);
    const size_t stellen = ZahlText(angaben_.Erster + (angaben_.Anzahl - 1) * angaben_.Schritt).size();
    // The number is finished once it has as many digits as the last entry or no further digit can
    // fit. The next digit then starts a new one.
    if (size_t(ziffern_) >= stellen || !Beginnt(zahl))
        ziffern_ = 0;
}

// Pointers ----------------------------------------------------------------------------------------

void Walze::BeimRad(Eingabe::PointerWheelEventArgs& e) {
    if (e.RadY == 0 || !IsEnabled())
        return;
    e.Handled = true;
    // One entry for each event, however far the wheel turned; upwards goes back.
    Drehe(e.RadY > 0 ? -1 : 1);
}

void Walze::Gedrueckt(Eingabe::PointerEventArgs& e) {
    Focus();
    if (!fang_.Nimm(e))
        return;
    zugbeginn_ = e.PositionIn(*this).Y;
    gedreht_ = 0;
    gezogen_ = false;
}

void Walze::Bewegt(Eingabe::PointerEventArgs& e) {
    if (!fang_.Haelt(e))
        return;
    e.Handled = true;
    // Positive when pulled upwards, which moves on to later entries.
    const double weg = zugbeginn_ - e.PositionIn(*this).Y;
    // Once the pointer has gone 4 units the press counts as a drag, even if it comes back to where
    // it began.
    gezogen_ |= std::abs(weg) >= 4;
    const int32_t soll = GanzInt(weg / Zeilenhoehe());
    // Turns by what is new since the last move. With rows of 32, a way of 40 makes 1; at 70 the
    // goal is 2, so one more is turned.
    Drehe(soll - std::exchange(gedreht_, soll));
}

void Walze::Losgelassen(Eingabe::PointerEventArgs& e) {
    if (!fang_.Endet(e))
        return;
    e.Handled = true;
    fang_.Lasse();
    const double ausDerMitte = e.PositionIn(*this).Y - Kasten().Height / 2; // where the chosen row is
    // Rounds to the nearest row: with rows of 32, a release 40 below the middle gives 1.25 and so
    // row 1, one 10 above it stays at row 0.
    const int32_t abstand = GanzInt(std::floor(ausDerMitte / Zeilenhoehe() + 0.5));
    // A press without a drag brings the row under the pointer to the middle; blank rows and places
    // outside the visible rows do nothing.
    if (!gezogen_ && std::abs(abstand) <= Zeilen() / 2 && Eintrag(abstand))
        Drehe(abstand);
}

void Walze::FangVerloren(Eingabe::PointerEventArgs& e) {
    // Losing the pointer ends the drag, but the entry reached so far stays chosen.
    if (fang_.Haelt(e))
        fang_.Lasse();
}

} // namespace Tervan::UI::Controls
