/*
 * Puts a header above the content of a control. The default template stacks two presenters, and
 * the one for the header follows Header and HeaderTemplate through bindings. A change of Header
 * also updates HasHeader and the automation name, from which NameOderKopf starts.
 */
#include "ui/vorlagen/HeaderedContentControl.h"

#include "ui/core/automation/AutomationDaten.h"
#include "ui/vorlagen/ContentPresenter.h"
#include "ui/vorlagen/ControlTemplate.h"
#include "ui/vorlagen/Kopfname.h"
#include "ui/vorlagen/VorlagenKontext.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(HeaderedContentControl, HeaderProperty, .Changed = &HeaderedContentControl::KopfGeaendert,
                 .Coerce = &HeaderedContentControl::NimmKopf);
TERVAN_DEFINIERE(HeaderedContentControl, HeaderTemplateProperty);
TERVAN_DEFINIERE(HeaderedContentControl, HasHeaderPropertyKey);

namespace {

/// The header, and below it the content in what is left of the height.
class Kopfstapel final : public FrameworkElement {
    TERVAN_KLASSE(Kopfstapel, FrameworkElement, u"Tervan.UI.Controls")

public:
    Kopfstapel(Ref<UIElement> kopf, Ref<UIElement> inhalt)
        : kopf_(std::move(kopf)), inhalt_(std::move(inhalt)) {}

protected:
    void Aufbau() override {
        FrameworkElement::Aufbau();
        AddVisualChild(kopf_);
        AddVisualChild(inhalt_);
    }
    Size MeasureOverride(Size verfuegbar) override {
        kopf_->Measure(verfuegbar);
        const Size kopf = kopf_->DesiredSize();
        // Of a height of 100, a header of 30 leaves 70. A header of 120 leaves 0, as the content
        // must not be measured with a negative height.
        inhalt_->Measure({verfuegbar.Width, std::max(verfuegbar.Height - kopf.Height, 0.0)});
        const Size inhalt = inhalt_->DesiredSize();
        return {std::max(kopf.Width, inhalt.Width), kopf.Height + inhalt.Height};
    }
    Size ArrangeOverride(Size endgueltig) override {
        // When there is less room than the header wished for, it gets all of it and the content
        // gets a height of 0, not a negative one.
        const double oben = std::min(kopf_->DesiredSize().Height, endgueltig.Height);
        kopf_->Arrange({0, 0, endgueltig.Width, oben});
        inhalt_->Arrange({0, oben, endgueltig.Width, endgueltig.Height - oben});
        return endgueltig;
    }

private:
    const Ref<UIElement> kopf_, inhalt_;
};

} // namespace

ControlTemplate* HeaderedContentControl::StandardVorlage() const {
    // One template serves all controls of the class; the static Ref keeps it alive, so the plain
    // pointer returned stays valid.
    static const auto vorlage = ControlTemplate::Fuer<HeaderedContentControl>(
        [](HeaderedContentControl&, VorlagenKontext& kontext) -> Ref<UIElement> {
            return Neu<Kopfstapel>(Kopfdarsteller(kontext), Darsteller(kontext));
        });
    return vorlage.get();
}

void HeaderedContentControl::KopfGeaendert(Objekt*, Objekt* neu) {
    SetHasHeader(neu != nullptr);
    // Only a string becomes the name. Any other header, or none, sets it to empty, and
    // NameOderKopf then turns to Kopfname.
    auto* text = Entpacke<std::u16string>(neu);
    Automation().SetName(text ? *text : u"");
}

std::u16string HeaderedContentControl::NameOderKopf() const {
    const std::u16string& name = Automation().Name();
    return name.empty() ? Kopfname(Header()) : name;
}

Ref<UIElement> HeaderedContentControl::Kopfdarsteller(VorlagenKontext& kontext) {
    // Takes the name PART_Kopf, and a name can be given only once in a template, so a template may
    // call this once.
    auto kopf = kontext.Teil(u"PART_Kopf", Neu<ContentPresenter>());
    kontext.Binde(*kopf, ContentPresenter::ContentProperty, HeaderProperty);
    kontext.Binde(*kopf, ContentPresenter::ContentTemplateProperty, HeaderTemplateProperty);
    return kopf;
}

} // namespace Tervan::UI::Controls
