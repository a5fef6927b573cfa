/*
 * Builds a player's bar of buttons, slider and time text and keeps it in step with one
 * MediaElement. Wechsle subscribes to the target's events, which lead to Aktualisiere; that looks
 * up the parts by name in the current template and writes position, duration and icons into them.
 * The other way, clicks call the medium's methods and a moved slider sets its position. The flag
 * aktualisiert_ keeps the two directions apart, so that a slider moved by the medium does not seek
 * in it.
 */
#include "ui/controls/systemansichten/MediaTransportControls.h"

#include "basis/fehler/Meldung.h"
#include "basis/fehler/Solange.h"
#include "basis/zahlen/Arithmetik.h"
#include "ui/controls/knoepfe/Button.h"
#include "ui/controls/regler/Slider.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/layout/Grid.h"
#include "ui/text/TextBlock.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/ControlTemplate.h"
#include "ui/vorlagen/PathIcon.h"

namespace Tervan::UI::Controls {

using Layout::Grid;
using Layout::GridLength;

TERVAN_DEFINIERE(MediaTransportControls, TargetProperty, .Changed = &MediaTransportControls::Wechsle);

// The bar itself takes no focus by default; the buttons and the slider inside keep their own
// metadata.
void MediaTransportControls::RichteKlasseEin() { FocusableProperty.OverrideMetadata(Klasse(), false); }

void MediaTransportControls::Aufbau() {
    Control::Aufbau();
    SetValue(FlowDirectionProperty, UI::FlowDirection::LeftToRight, Vorrang::Theme); // time goes to the right
    Automation().SetRolle(Automation::AutomationRolle::Werkzeugleiste);
}

// The template -----------------------------------------------------------------------------------------

namespace {

using Symbol = Ref<Media::PathGeometry>;
Symbol Lies(std::u16string_view pfad) { return Media::PathGeometry::Parse(pfad); }

const Symbol& Spielen() {
    // Parsed at the first call and shared from then on, so setting an icon costs no parsing. The
    // other symbols do the same.
    static const Symbol symbol = Lies(u"M4 2.5L13 8L4 13.5Z");
    return symbol;
}
const Symbol& Pause() {
    static const Symbol symbol = Lies(u"M4 3H6.5V13H4Z M9.5 3H12V13H9.5Z");
    return symbol;
}
const Symbol& Halt() {
    static const Symbol symbol = Lies(u"M3.5 3.5H12.5V12.5H3.5Z");
    return symbol;
}
const Symbol& Ton() {
    static const Symbol symbol = Lies(
        u"M2 6H4.5L8 3V13L4.5 10H2Z M9.5 5.5C11 6.8 11 9.2 9.5 10.5L10.3 11.4C12.5 9.5 12.5 6.5 10.3 4.6Z");
    return symbol;
}
const Symbol& Stumm() {
    static const Symbol symbol = Lies(u"M2 6H4.5L8 3V13L4.5 10H2Z M10 5.9L10.9 5L14 10.1L13.1 11Z "
                                      u"M13.1 5L14 5.9L10.9 11L10 10.1Z");
    return symbol;
}

} // namespace

ControlTemplate* MediaTransportControls::StandardVorlage() const {
    // One template serves the whole class and lives in the static, which keeps the returned
    // pointer valid. The function captures nothing and gets the bar as an argument, because it
    // runs for different bars.
    static const auto vorlage = ControlTemplate::Fuer<MediaTransportControls>(
        [](MediaTransportControls& leiste, VorlagenKontext& kontext) {
            auto zeile = Neu<Grid>();
            auto stelle = [&](const Ref<FrameworkElement>& teil, GridLength breite = GridLength::Auto()) {
                auto spalte = Neu<Layout::ColumnDefinition>();
                spalte->SetWidth(breite);
                // Count is read before the new column is added and so is its index: the first part
                // gets 0, the fifth gets 4.
                Grid::SetColumn(*teil, zeile->ColumnDefinitions.Count());
                zeile->ColumnDefinitions.Add(spalte);
                teil->SetMargin({2, 2, 2, 2});
                teil->SetVerticalAlignment(UI::VerticalAlignment::Center);
                zeile->FuegeHinzu(teil);
            };
            using Klick = void (MediaTransportControls::*)(UIElement&, RoutedEventArgs&);
            auto knopf = [&](std::u16string_view teil, const Symbol& symbol, std::u16string name,
                             Klick klick) {
                // Aktualisiere finds the button by this name, so the two have to agree.
                auto neu = kontext.Teil(teil, Neu<Button>());
                neu->SetContent(PathIcon::Mit(symbol, 16));
                neu->SetPadding({8, 7, 8, 7});
                neu->Automation().SetName(std::move(name));
                neu->AddHandler(ButtonBase::ClickEvent, {&leiste, klick});
                stelle(neu);
            };
            knopf(u"PART_Spielen", Spielen(), u"Spielen", &MediaTransportControls::SpieleOderPausiere);
            knopf(u"PART_Stopp", Halt(), u"Stopp", &MediaTransportControls::Stoppe);
            auto regler = kontext.Teil(u"PART_Regler", Neu<Slider>());
            // A range of one second until a duration is known; Aktualisiere never goes below it
            // either.
            regler->SetMaximum(1);
            regler->SetMinWidth(120);
            regler->Automation().SetName(u"Stelle");
            regler->ValueChanged += {&leiste, &MediaTransportControls::Geschoben};
            // The slider takes the width that the Auto columns leave.
            stelle(regler, GridLength::Star(1));
            stelle(kontext.Teil(u"PART_Zeit", Neu<TextBlock>()));
            knopf(u"PART_Stumm", Ton(), u"Stumm", &MediaTransportControls::SchalteStumm);

            auto rahmen = Neu<Border>();
            kontext.Binde(*rahmen, Border::BackgroundProperty, BackgroundProperty);
            rahmen->SetChild(zeile);
            return rahmen;
        });
    return vorlage.get();
}

std::u16string MediaTransportControls::Zeit(TimeSpan zeit) {
    // Rounds down, so a second shows only when it is over: 65.9 s count as 65 and give "1:05".
    // Negative times count as zero.
    const int64_t sekunden = std::chrono::floor<std::chrono::seconds>(std::max(zeit, TimeSpan())).count();
    auto zwei = [](int64_t zahl) { return Verbinde(zahl < 10 ? u"0" : u"", zahl); };
    const int64_t minuten = sekunden / 60;
    // 247 s give 4 minutes and 7 seconds, "4:07". With 3723 s minuten is 62, so 62 / 60, 62 % 60
    // and 3723 % 60 give "1:02:03". The leading number is not padded.
    return minuten < 60 ? Verbinde(minuten, u":", zwei(sekunden % 60))
                        : Verbinde(minuten / 60, u":", zwei(minuten % 60), u":", zwei(sekunden % 60));
}

// The medium -------------------------------------------------------------------------------------------

void MediaTransportControls::Wechsle(MediaElement* alt, MediaElement* neu) {
    // Made of the same object and method as in the call that subscribed, which is how -= finds the
    // old entry.
    const Rueckruf<MediaElement&> folge(this, &MediaTransportControls::Geaendert);
    if (alt)
        for (auto* ereignis : {&alt->PositionChanged, &alt->CurrentStateChanged, &alt->MediaOpened})
            *ereignis -= folge;
    if (neu)
        for (auto* ereignis : {&neu->PositionChanged, &neu->CurrentStateChanged, &neu->MediaOpened})
            *ereignis += folge;
    // The new medium may raise no event for a while, so its values are shown at once. Without a
    // medium the text is "0:00 / 0:00".
    Aktualisiere();
}

void MediaTransportControls::Aktualisiere() {
    auto* zeit = GetTemplateChild<TextBlock>(u"PART_Zeit");
    auto* regler = GetTemplateChild<Slider>(u"PART_Regler");
    auto* spielen = GetTemplateChild<Button>(u"PART_Spielen");
    auto* stumm = GetTemplateChild<Button>(u"PART_Stumm");
    // The target can be set before a template is applied, and another template may lack parts.
    // Nothing is written unless all four are there; OnApplyTemplate calls again once a template is
    // applied.
    if (!zeit || !regler || !spielen || !stumm)
        return;
    const Ref<MediaElement> medium = Target();
    const TimeSpan stelle = medium ? medium->Position() : TimeSpan();
    // A duration that is not known yet counts as zero.
    const TimeSpan dauer = medium ? medium->NaturalDuration().value_or(TimeSpan()) : TimeSpan();
    zeit->SetText(Zeit(stelle) + u" / " + Zeit(dauer));
    auto zeige = [](Button& knopf, const Symbol& symbol) {
        if (auto* icon = Als<PathIcon>(knopf.Content())) // other templates may have texts there
            icon->SetData(symbol);
    };
    // This icon shows what a click would do, the other one shows how things are.
    zeige(*spielen, medium && medium->CurrentState() == MediaElementState::Spielt ? Pause() : Spielen());
    zeige(*stumm, medium && medium->IsMuted() ? Stumm() : Ton());
    // While this runs, Geschoben ignores the ValueChanged that it causes; otherwise each report of
    // the position would seek in the medium.
    Solange(aktualisiert_, [&] {
        // The maximum goes first, since the value is limited by it: with an old maximum of 1, a
        // position of 65 would end at 1.
        regler->SetMaximum(std::max(1.0, std::chrono::duration<double>(dauer).count()));
        regler->SetValue(std::min(Stelle(), regler->Maximum()));
    });
}

double MediaTransportControls::Stelle() const {
    return Target() ? std::chrono::duration<double>(Target()->Position()).count() : 0;
}

void MediaTransportControls::SetStelle(double sekunden) {
    constexpr double ticks = 10'000'000;
    // One second has ten million ticks, so 590 becomes 5,900,000,000. NaN and infinity have no
    // tick and are dropped, negative values become zero, and SetPosition limits the rest to a
    // known duration.
    if (const Ref<MediaElement> medium = Target(); medium && std::isfinite(sekunden))
        medium->SetPosition(TimeSpan(Ganz<int64_t>(std::max(0.0, sekunden) * ticks)));
}

void MediaTransportControls::Geschoben(RangeBase&, const WertGeaendertArgs& e) {
    // The slider's range is in seconds, so its value needs no conversion.
    if (!aktualisiert_)
        SetStelle(e.NeuerWert);
}

void MediaTransportControls::SpieleOderPausiere(UIElement&, RoutedEventArgs&) {
    // States other than Spielt go to Play, which itself ignores those without an open medium.
    if (const Ref<MediaElement> medium = Target())
        medium->CurrentState() == MediaElementState::Spielt ? medium->Pause() : medium->Play();
}

void MediaTransportControls::Stoppe(UIElement&, RoutedEventArgs&) {
    if (const Ref<MediaElement> medium = Target())
        medium->Stop();
}

void MediaTransportControls::SchalteStumm(UIElement&, RoutedEventArgs&) {
    const Ref<MediaElement> medium = Target();
    if (!medium)
        return;
    medium->SetIsMuted(!medium->IsMuted());
    // Wechsle subscribes to no event for muting, so the icon is refreshed here.
    Aktualisiere();
}

} // namespace Tervan::UI::Controls
