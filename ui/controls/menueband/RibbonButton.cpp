/*
 * Builds what a ribbon button shows and keeps it in step with its label, icon and size. Both
 * button classes own one RibbonInhalt as their content; a change of label or icon, or a new size
 * from the group, ends in Baue, which empties that panel and fills it afresh. Nothing is patched
 * in place, so the panel depends only on the three current values. A label change also passes on
 * the name that automation reads.
 */
#include "ui/controls/menueband/RibbonButton.h"

#include "ui/core/automation/AutomationDaten.h"
#include "ui/text/TextBlock.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Fluent.h"
#include "ui/vorlagen/PathIcon.h"

namespace Tervan::UI::Controls {

// Icon and label ----------------------------------------------------------------------------------

void RibbonInhalt::NimmSymbol(Objekt* icon, double groesse) {
    // A text icon gets a new TextBlock on each build, so one string can serve several buttons. An
    // element can't be shared like that.
    if (const auto* zeichen = Entpacke<std::u16string>(icon)) {
        auto text = Neu<TextBlock>();
        text->SetText(*zeichen);
        text->SetHorizontalAlignment(UI::HorizontalAlignment::Center);
        TextElement::SetFontSize(*text, groesse);
        text->Automation().SetVerborgen(true); // the button has a name
        return FuegeHinzu(text);
    }
    auto* element = Als<UIElement>(icon);
    if (!element || element->VisualParent())
        return; // it is shown elsewhere
    // Only a PathIcon is scaled to the wanted size; other elements keep their own.
    if (auto* symbol = Als<PathIcon>(element)) {
        symbol->SetWidth(groesse);
        symbol->SetHeight(groesse);
    }
    FuegeHinzu(element);
}

void RibbonInhalt::Baue(Objekt* icon, const std::u16string& label, RibbonItemSize groesse) {
    const bool gross = groesse == RibbonItemSize::Large;
    // The clearing must come before NimmSymbol: an icon element still in this panel from the last
    // build would have a parent and be turned away.
    Children.Clear();
    SetOrientation(gross ? Layout::Orientation::Vertical : Layout::Orientation::Horizontal);
    SetSpacing(gross ? 0 : 4);
    SetMinWidth(gross ? 44 : 0);
    SetHorizontalAlignment(gross ? UI::HorizontalAlignment::Center : UI::HorizontalAlignment::Left);
    NimmSymbol(icon, gross ? 24 : 14);
    // A small button drops its label only if an icon was really added. With no icon, or one shown
    // elsewhere, the label stays, so that the button isn't blank.
    if (label.empty() || (groesse == RibbonItemSize::Small && Children.Count() > 0))
        return;
    auto text = Neu<TextBlock>();
    text->SetText(label);
    text->SetVerticalAlignment(UI::VerticalAlignment::Center);
    text->Automation().SetVerborgen(true);
    if (gross) {
        text->SetTextAlignment(Media::TextAusrichtung::Mitte);
        text->SetHorizontalAlignment(UI::HorizontalAlignment::Center);
        if (label.find(u' ') != std::u16string::npos) { // a single word stays whole
            text->SetTextWrapping(TextWrapping::Wrap);
            text->SetMaxWidth(72);
            text->SetMaxHeight(33); // two lines; who wants to know more reads the tip
            text->SetClipToBounds(true);
        }
    }
    FuegeHinzu(text);
}

// The buttons -------------------------------------------------------------------------------------

TERVAN_DEFINIERE(RibbonButton, LabelProperty, .Changed = &RibbonButton::LabelGeaendert);
// Baue is virtual and is called through a member pointer, so a derived button's own Baue runs when
// the icon changes.
TERVAN_DEFINIERE(RibbonButton, IconProperty, .Changed = &RibbonButton::Baue);
TERVAN_DEFINIERE(RibbonButton, KeyTipProperty);
TERVAN_DEFINIERE(RibbonToggleButton, LabelProperty, .Changed = &RibbonToggleButton::LabelGeaendert);
TERVAN_DEFINIERE(RibbonToggleButton, IconProperty, .Changed = &RibbonToggleButton::Baue);
TERVAN_DEFINIERE(RibbonToggleButton, KeyTipProperty);

void RibbonButton::RichteKlasseEin() { Themes::Fluent::Gestalte<Aussehen>(Klasse()); }
void RibbonToggleButton::RichteKlasseEin() { Themes::Fluent::Gestalte<Aussehen>(Klasse()); }

void RibbonButton::Aufbau() {
    Button::Aufbau();
    SetContent(anzeige_);
    Baue();
}
void RibbonToggleButton::Aufbau() {
    ToggleButton::Aufbau();
    SetContent(anzeige_);
    Baue();
}

/// As its label says, unless the program has named it.
static void Benenne(UIElement& knopf, const std::u16string& alt, const std::u16string& neu) {
    // A name equal to the old label is taken to come from it. When the label goes from "A" to "B",
    // the name "A" becomes "B", but a name "X" stays.
    if (knopf.Automation().Name() == alt)
        knopf.Automation().SetName(neu);
}

void RibbonButton::LabelGeaendert(const std::u16string& alt, const std::u16string& neu) {
    Benenne(*this, alt, neu);
    Baue();
}
void RibbonButton::Baue() { anzeige_->Baue(Icon(), Label(), Groesse()); }
void RibbonToggleButton::LabelGeaendert(const std::u16string& alt, const std::u16string& neu) {
    Benenne(*this, alt, neu);
    Baue();
}
void RibbonToggleButton::Baue() { anzeige_->Baue(Icon(), Label(), Groesse()); }

} // namespace Tervan::UI::Controls
