/*
 * Lays out the buttons of a dialog and its symbol with text, following switches that are looked up
 * in the theme. Knopfreihe chooses between row and stack while measuring and keeps the choice in
 * gestapelt_; arranging and the arrow keys read it, so they follow the last measuring.
 * Meldungsinhalt keeps no state and finds its two parts anew in each pass. Collapsed buttons take
 * neither room nor spacing.
 */
#include "ui/controls/dialoge/Dialogpanels.h"

#include "ui/controls/knoepfe/ButtonBase.h"
#include "ui/controls/knoepfe/Knopfvorlage.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/Schreibrichtung.h"

namespace Tervan::UI::Controls {

namespace {
// Only Collapsed counts as gone; an element that is invisible in another way keeps its place.
bool IstDa(const UIElement& element) { return element.Visibility() != Visibility::Collapsed; }
} // namespace

// The buttons -----------------------------------------------------------------------------

void Knopfreihe::RichteKlasseEin() {
    Eingabe::KeyboardNavigation::DirectionalNavigationProperty.OverrideMetadata(
        Klasse(), Eingabe::KeyboardNavigationMode::Cycle);
    KeyDownEvent.RegisterClassHandler(Klasse(), &Knopfreihe::BeiTaste);
}

/// They lead where they point, also where the first button stands at the right.
void Knopfreihe::BeiTaste(Eingabe::KeyEventArgs& e) {
    using Eingabe::Key;
    const Key taste = Eingabe::Schreibrichtung::Waagrecht(*this, e.Key);
    const bool seitwaerts = taste == Key::Left || taste == Key::Right;
    if (e.Modifikatoren != Eingabe::ModifierKeys::None ||
        (!seitwaerts && taste != Key::Up && taste != Key::Down))
        return;
    // In a reversed row the next child stands to the left. With children A, B shown as B, A, Right
    // on B has vor and umgekehrt both true, so the focus goes back to A, which is on the right. A
    // stack keeps the order of the children and needs no turning.
    const bool umgekehrt = seitwaerts && !gestapelt_ && Gilt(BestaetigenZuletzt);
    const bool vor = taste == Key::Right || taste == Key::Down;
    auto* eingabe = Eingabe::EingabeVerwaltung::Von(*this); // none when a handler has closed the dialog
    e.Handled = eingabe && eingabe->BewegeFokusRichtung(vor != umgekehrt);
}

double Knopfreihe::Abstand() const {
    const double abstand = TryFindResource(Knopfabstand).value_or(8);
    // A theme value of 4000 gives 1000; one that IstLaenge turns down gives 8.
    return IstLaenge(abstand) ? std::min(abstand, 1000.0) : 8;
}

bool Knopfreihe::Gilt(const RessourcenSchluessel<bool>& schluessel) const {
    return TryFindResource(schluessel).value_or(false);
}

// Reads DesiredSize, so the children must have been measured. The sums leave out the spacing:
// buttons of 80x32 and 120x32 give Anzahl 2, Breiteste 120, Breiten 200, Hoehen 64.
Knopfreihe::Masse Knopfreihe::Miss() const {
    Masse m;
    for (const UIElement& knopf : Kinder<UIElement>()) {
        if (!IstDa(knopf))
            continue;
        const Size wunsch = knopf.DesiredSize();
        m = {m.Anzahl + 1, std::max(m.Breiteste, wunsch.Width), std::max(m.Hoechste, wunsch.Height),
             m.Breiten + wunsch.Width, m.Hoehen + wunsch.Height};
    }
    return m;
}

double Knopfreihe::Reihenbreite(const Masse& m, double einheitlich) const {
    // With those two buttons and a spacing of 8, equal widths need 2 * 120 + 8 = 248, text buttons
    // 200 + 8 = 208. The max keeps an empty row at 0 instead of -8.
    return (Gilt(Textknoepfe) ? m.Breiten : m.Anzahl * einheitlich) + std::max(0, m.Anzahl - 1) * Abstand();
}

Size Knopfreihe::MeasureOverride(Size verfuegbar) {
    const Ref<UI::Style> stil = Gilt(Textknoepfe) ? FluentTextknopfstil() : nullptr;
    for (UIElement& kind : Kinder<UIElement>()) {
        // The style must be in place before Measure, as it can change the size. It is set only
        // where it differs, so a repeated pass leaves the button alone; null takes a former text
        // style back.
        if (auto* knopf = Als<ButtonBase>(&kind); knopf && knopf->Style() != stil)
            knopf->SetValue(StyleProperty, stil, Vorrang::Theme);
        kind.Measure({Unendlich, Unendlich});
    }
    const Masse m = Miss();
    const double breite = Reihenbreite(m, m.Breiteste);
    // A row of 248 stacks when only 240 are available. A single button doesn't stack however
    // narrow it gets, and the theme's switch takes effect from three buttons on.
    gestapelt_ = m.Anzahl > 1 && ((m.Anzahl > 2 && Gilt(Gestapelt)) || breite > verfuegbar.Width);
    return gestapelt_ ? Size{m.Breiteste, m.Hoehen + (m.Anzahl - 1) * Abstand()} : Size{breite, m.Hoechste};
}

Size Knopfreihe::ArrangeOverride(Size endgueltig) {
    gestapelt_ ? Staple(endgueltig) : Reihe(endgueltig);
    return endgueltig;
}

void Knopfreihe::Staple(Size platz) {
    double y = 0;
    for (UIElement& knopf : Kinder<UIElement>()) {
        if (!IstDa(knopf)) {
            knopf.Arrange({});
            continue;
        }
        const Size wunsch = knopf.DesiredSize();
        // Text buttons keep their own width at the right edge: 80 in a place of 300 starts at 220.
        // Others fill the width.
        const double breite = Gilt(Textknoepfe) ? std::min(wunsch.Width, platz.Width) : platz.Width;
        knopf.Arrange({platz.Width - breite, y, breite, wunsch.Height});
        y += wunsch.Height + Abstand();
    }
}

void Knopfreihe::Reihe(Size platz) {
    const Masse m = Miss();
    const bool ueberAlles = Gilt(TextMittig) && m.Anzahl > 0;
    // Shares the whole width: 400 for two buttons with a spacing of 8 gives 196 each. ueberAlles
    // asks for at least one button, so this doesn't divide by zero.
    const double einheitlich =
        ueberAlles ? std::max(0.0, (platz.Width - (m.Anzahl - 1) * Abstand()) / m.Anzahl) : m.Breiteste;
    double x = ueberAlles ? 0 : std::max(0.0, platz.Width - Reihenbreite(m, einheitlich));
    std::vector<UIElement*> knoepfe; // as they stand now: who hears of a new size may remove some
    for (UIElement& knopf : Children)
        knoepfe.push_back(&knopf);
    // Only the places are reversed, not the children; BeiTaste turns the arrow keys to match.
    if (Gilt(BestaetigenZuletzt))
        std::ranges::reverse(knoepfe);
    for (UIElement* knopf : knoepfe) {
        if (!IstDa(*knopf)) {
            knopf->Arrange({});
            continue;
        }
        const double breite = Gilt(Textknoepfe) ? knopf->DesiredSize().Width : einheitlich;
        knopf->Arrange({x, 0, breite, platz.Height});
        x += breite + Abstand();
    }
}

// Symbol and text ---------------------------------------------------------------------------

namespace {
constexpr double Luecke = 16;
} // namespace

bool Meldungsinhalt::Mittig() const { return TryFindResource(Knopfreihe::TextMittig).value_or(false); }

// Counts from the end. The check of the count comes first, because anzahl - 2 would wrap around
// below two. A collapsed symbol is null, so no gap is kept for it.
Meldungsinhalt::Teile Meldungsinhalt::LiesTeile() const {
    const size_t anzahl = Children.Count();
    return {anzahl > 1 && IstDa(Children[anzahl - 2]) ? &Children[anzahl - 2] : nullptr,
            anzahl > 0 ? &Children[anzahl - 1] : nullptr};
}

Size Meldungsinhalt::MeasureOverride(Size verfuegbar) {
    const auto [symbol, text] = LiesTeile();
    if (!text)
        return {};
    if (!symbol) {
        text->Measure(verfuegbar);
        return text->DesiredSize();
    }
    // The symbol gets the size it wants, the text what is left: beside a symbol 32 wide, 400 leave
    // 400 - 32 - 16 = 352.
    symbol->Measure({Unendlich, Unendlich});
    const Size s = symbol->DesiredSize();
    if (Mittig()) {
        text->Measure({verfuegbar.Width, std::max(0.0, verfuegbar.Height - s.Height - Luecke)});
        const Size t = text->DesiredSize();
        return {std::max(s.Width, t.Width), s.Height + Luecke + t.Height};
    }
    text->Measure({std::max(0.0, verfuegbar.Width - s.Width - Luecke), verfuegbar.Height});
    const Size t = text->DesiredSize();
    return {s.Width + Luecke + t.Width, std::max(s.Height, t.Height)};
}

Size Meldungsinhalt::ArrangeOverride(Size endgueltig) {
    const auto [symbol, text] = LiesTeile();
    const auto [breite, hoehe] = endgueltig;
    // Without a symbol the text can be null too. With one there are at least two children, so the
    // code below uses text unchecked.
    if (!symbol) {
        if (text)
            text->Arrange({0, 0, breite, hoehe});
        return endgueltig;
    }
    const Size s = symbol->DesiredSize();
    if (Mittig()) {
        const double y = s.Height + Luecke;
        symbol->Arrange({std::max(0.0, (breite - s.Width) / 2), 0, s.Width, s.Height});
        text->Arrange({0, y, breite, std::max(0.0, hoehe - y)});
    } else {
        const double x = s.Width + Luecke;
        symbol->Arrange({0, 0, s.Width, s.Height});
        text->Arrange({x, 0, std::max(0.0, breite - x), hoehe});
    }
    return endgueltig;
}

} // namespace Tervan::UI::Controls
