/*
 * Draws a person as a filled circle holding a picture, a group sign or initials, with a smaller
 * badge circle at the right top. Property changes meet in Aktualisiere, which writes the two text
 * children and asks for new layout and drawing. Measuring then derives the font sizes from the
 * diameter, arranging centres the texts, and OnRender paints the circles, the picture and the
 * sign. Arranging and drawing both take the badge's place from Abzeichenplatz, so its text and its
 * circle stay together.
 */
#include "ui/controls/inhalt/PersonPicture.h"

#include "basis/text/Text.h"
#include "basis/text/Unicode.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/stil/Style.h"
#include "ui/media/DrawingContext.h"
#include "ui/text/TextBlock.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Farben.h"

namespace Tervan::UI::Controls {

using namespace Themes;

// The ground of the circle. It is painted first, so it shows wherever a picture is missing or
// transparent.
const Farbe PersonFlaeche{u"Theme.PersonFlaeche", 0xFFD8D8D8, 0xFF505050};

TERVAN_DEFINIERE(PersonPicture, DisplayNameProperty, .Changed = &PersonPicture::Aktualisiere);
TERVAN_DEFINIERE(PersonPicture, InitialsProperty, .Changed = &PersonPicture::Aktualisiere);
TERVAN_DEFINIERE(PersonPicture, BadgeTextProperty, .Changed = &PersonPicture::Aktualisiere);
// Negative numbers are refused, so Aktualisiere has only 0, 1 to 99 and 100 upwards to tell apart.
TERVAN_DEFINIERE(
    PersonPicture, BadgeNumberProperty, .Changed = &PersonPicture::Aktualisiere,
    .Validate = [](int32_t zahl) { return zahl >= 0; });
TERVAN_DEFINIERE(PersonPicture, ProfilePictureProperty, .Changed = &PersonPicture::Aktualisiere);
TERVAN_DEFINIERE(PersonPicture, IsGroupProperty, .Changed = &PersonPicture::Aktualisiere);

void PersonPicture::Aufbau() {
    FrameworkElement::Aufbau();
    for (auto* text : {&initialen_, &abzeichen_}) {
        *text = Neu<TextBlock>();
        (*text)->SetIsHitTestVisible(false);
        (*text)->Automation().SetVerborgen(true); // the picture has a name
        TextElement::SetFontWeight(**text, 600);
        AddVisualChild(*text);
    }
    abzeichen_->SetStyle(Stil<TextBlock>({{TextElement::ForegroundProperty, Farben::TextAufAkzent}}));
    Automation().SetRolle(Automation::AutomationRolle::Bild);
    // Catches up with properties that were set while there were no texts to write to.
    Aktualisiere();
}

const std::u16string& PersonPicture::ShownBadge() const { return abzeichen_->Text(); }

void PersonPicture::Aktualisiere() {
    // abzeichen_ is the last child that Aufbau makes, so once it is there, initialen_ is too.
    if (!abzeichen_)
        return; // still being made
    Automation().SetName(DisplayName());
    // A picture or a group leaves the initials empty. Otherwise those that were set win over those
    // taken from the name.
    initialen_->SetText(ProfilePicture() || IsGroup() ? std::u16string()
                        : Initials().empty()          ? InitialenAus(DisplayName())
                                                      : Initials());
    const int32_t zahl = BadgeNumber();
    // The text wins over the number: 99 gives "99", 100 gives "99+", and 0 gives an empty text,
    // for which OnRender leaves out the circle as well.
    abzeichen_->SetText(!BadgeText().empty() ? BadgeText()
                        : zahl >= 100        ? u"99+"
                        : zahl > 0           ? WertText(zahl)
                                             : std::u16string());
    InvalidateMeasure();
    InvalidateVisual();
}

/// Those of the first and the last word that is one.
std::u16string PersonPicture::InitialenAus(std::u16string_view name) {
    std::u16string initialen;
    for (const std::u16string_view wort : Teile(name, u' ')) {
        const std::u16string_view reines = Trimme(wort);
        // The test for empty must come first, as reines[0] needs a character. A word such as
        // "(Vertrieb)" is passed over because it starts with a bracket.
        if (reines.empty() || (!IstBuchstabe(reines[0]) && !IstZiffer(reines[0])))
            continue;
        // Keeps the first initial and drops the one after it, so the last word wins: "Anna Maria
        // Berg" gives "A", then "AM", then "AB". A single word gives one letter.
        initialen.resize(std::min<size_t>(initialen.size(), 1));
        initialen += reines[0];
    }
    return initialen;
}

// Place -------------------------------------------------------------------------------------------

namespace {

// The right top corner of the square around the circle: for d = 100 it reaches from 68 to 100
// across and from 0 to 32 down.
Rect Abzeichenplatz(double d) { return {0.68 * d, 0, 0.32 * d, 0.32 * d}; }

// Needs a text that has been measured. One larger than its place gets a negative offset and stands
// out equally on both sides.
void StelleInDieMitte(UIElement& text, const Rect& platz) {
    const Size groesse = text.DesiredSize();
    text.Arrange({platz.X + (platz.Width - groesse.Width) / 2, platz.Y + (platz.Height - groesse.Height) / 2,
                  groesse.Width, groesse.Height});
}

} // namespace

Size PersonPicture::MeasureOverride(Size verfuegbar) {
    // The 100 also gives a finite size when the room is unlimited in both directions.
    const double d = std::min({verfuegbar.Width, verfuegbar.Height, 100.0});
    // The font sizes must be set before Measure, since the desired sizes depend on them. At d =
    // 100 they are 40 and 14; the lower limit of 1 keeps them above zero in a box without room.
    TextElement::SetFontSize(*initialen_, std::max(1.0, 0.4 * d));
    TextElement::SetFontSize(*abzeichen_, std::max(1.0, 0.14 * d));
    initialen_->Measure({Unendlich, Unendlich});
    abzeichen_->Measure({Unendlich, Unendlich});
    return {d, d};
}

Size PersonPicture::ArrangeOverride(Size endgueltig) {
    // Same diameter as in OnRender, so in a box that isn't square circle and texts both keep to
    // the left top.
    const double d = std::min(endgueltig.Width, endgueltig.Height);
    StelleInDieMitte(*initialen_, {0, 0, d, d});
    StelleInDieMitte(*abzeichen_, Abzeichenplatz(d));
    return endgueltig;
}

// Drawing -----------------------------------------------------------------------------------------

namespace {

void ZeichneGruppe(Media::DrawingContext& zeichnung, const Ref<Media::Brush>& pinsel, double d) {
    // The sign is laid out on a grid of 16 units: at d = 32 a unit is 2, and the larger head
    // stands at (12, 13) with a radius of 4.
    const double u = d / 16;
    zeichnung.DrawEllipse(pinsel, nullptr, {6 * u, 6.5 * u}, 2 * u, 2 * u);
    zeichnung.DrawRoundedRectangle(pinsel, nullptr, {3 * u, 9.2 * u, 6 * u, 3.3 * u}, 1.6 * u, 1.6 * u);
    zeichnung.DrawEllipse(pinsel, nullptr, {10.8 * u, 7 * u}, 1.7 * u, 1.7 * u);
    zeichnung.DrawRoundedRectangle(pinsel, nullptr, {9.6 * u, 9.6 * u, 4.4 * u, 2.9 * u}, 1.4 * u, 1.4 * u);
}

/// Covers the circle, so a part of it may stand out.
void ZeichneBild(Media::DrawingContext& zeichnung, const Ref<Media::ImageSource>& bild, double d) {
    // The larger factor covers the circle: a picture of 200 by 100 at d = 50 gets k = 0.5, becomes
    // 100 by 50 and starts at x = -25. Both sides must be above zero, which OnRender checks.
    const double k = std::max(d / bild->Width(), d / bild->Height());
    const Size groesse{bild->Width() * k, bild->Height() * k};
    zeichnung.PushClip(Media::PathGeometry::Ellipse({d / 2, d / 2}, d / 2, d / 2));
    zeichnung.DrawImage(bild,
                        {(d - groesse.Width) / 2, (d - groesse.Height) / 2, groesse.Width, groesse.Height});
    // Without this the circle would clip the badge, too.
    zeichnung.Pop();
}

} // namespace

void PersonPicture::OnRender(Media::DrawingContext& zeichnung) {
    const double d = std::min(Kasten().Width, Kasten().Height);
    // A colour that isn't found becomes a null brush.
    const auto pinsel = [&](const Farbschluessel& farbe) { return TryFindResource(farbe).value_or(nullptr); };
    zeichnung.DrawEllipse(pinsel(PersonFlaeche), nullptr, {d / 2, d / 2}, d / 2, d / 2);
    if (const Ref<Media::ImageSource> bild = ProfilePicture();
        bild && bild->Width() > 0 && bild->Height() > 0)
        ZeichneBild(zeichnung, bild, d);
    else if (IsGroup())
        ZeichneGruppe(zeichnung, TextElement::WirksamerVordergrund(*this), d);
    if (ShownBadge().empty())
        return;
    // Drawn last, so the badge lies over the edge of the picture.
    const Rect platz = Abzeichenplatz(d);
    zeichnung.DrawEllipse(pinsel(Farben::Akzent), nullptr,
                          {platz.X + platz.Width / 2, platz.Y + platz.Height / 2}, platz.Width / 2,
                          platz.Height / 2);
}

} // namespace Tervan::UI::Controls
