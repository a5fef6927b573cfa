#include "ui/vorlagen/ContentPresenter.h"

#include "basis/fehler/Meldung.h"
#include "ui/controls/datum/Anzeigetext.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/stil/Theme.h"
#include "ui/media/schrift/TextZeichner.h"
#include "ui/text/TextBlock.h"
#include "ui/text/TextElement.h"
#include "ui/vorlagen/Control.h"

namespace Tervan::UI::Controls {

namespace {

/// Pale in a disabled control, unless the presenter has a colour of its own.
class Inhaltstext final : public TextBlock {
    TERVAN_KLASSE(Inhaltstext, TextBlock, u"Tervan.UI.Controls")

protected:
    void Aufbau() override {
        TextBlock::Aufbau();
        SetTextTrimming(Controls::TextTrimming::CharacterEllipsis);
        HoereMit();
    }
    const Typ* GenuegsameKlasse() const override { return &Klasse(); }
    void EigenschaftGeaendert(const TervanProperty<>& eigenschaft) override {
        TextBlock::EigenschaftGeaendert(eigenschaft);
        if (&eigenschaft == &IsEnabledProperty)
            InvalidateVisual();
    }
    void OnRender(Media::DrawingContext& zeichnung) override {
        const auto* presenter = VisualParent();
        if (IsEnabled() || !Layout() || presenter->HasLocalValue(TextElement::ForegroundProperty))
            return TextBlock::OnRender(zeichnung);
        const auto blass = TryFindResource(Theme::TextfarbeAus).value_or(nullptr);
        Media::TextZeichner::DrawTextLayout(
            zeichnung, blass ? blass : TextElement::WirksamerVordergrund(*this), *Layout(), {});
    }
};

} // namespace

TERVAN_DEFINIERE(ContentPresenter, ContentProperty, .Changed = &ContentPresenter::InhaltGeaendert);
TERVAN_DEFINIERE(ContentPresenter, ContentTemplateProperty, .Changed = &ContentPresenter::VorlageGeaendert);

void ContentPresenter::InhaltGeaendert() {
    // Lists empty rows and use them again. Where the same item comes back, its data may have changed
    // meanwhile without a word, so the bindings read them again; not while somebody types there.
    if (auto* element = Als<FrameworkElement>(ausVorlage_);
        element && Content() && element->DataContext() == Content()) {
        const auto* eingabe = Eingabe::EingabeVerwaltung::Von(*this);
        if (!eingabe || !element->Enthaelt(eingabe->FokusElement()))
            element->SetDataContext(nullptr);
    }
    veraltet_ = true;
    InvalidateMeasure();
    // An element that was content may go elsewhere at once.
    if (gezeigt_ != text_ && gezeigt_ != ausVorlage_ && gezeigt_ != Als<UIElement>(Content()))
        TauscheKind(gezeigt_, nullptr);
}

void ContentPresenter::VorlageGeaendert() {
    ausVorlage_ = nullptr;
    InhaltGeaendert();
}

void ContentPresenter::LeereSofort() {
    veraltet_ = true;
    TauscheKind(gezeigt_, nullptr);
}

Ref<UIElement> ContentPresenter::Bestimme() {
    const Ref<Objekt> inhalt = Content();
    if (auto* element = Als<UIElement>(inhalt))
        return element;
    if (const Ref<DataTemplate> vorlage = ContentTemplate()) {
        if (!ausVorlage_)
            ausVorlage_ = vorlage->Baue(inhalt.get());
        if (auto* element = Als<FrameworkElement>(ausVorlage_))
            element->SetDataContext(inhalt);
        return ausVorlage_;
    }
    if (!inhalt)
        return nullptr;
    if (!text_)
        text_ = Neu<Inhaltstext>();
    text_->SetText(Anzeigetext(inhalt.get()));
    return text_;
}

void ContentPresenter::Aktualisiere() {
    if (!std::exchange(veraltet_, false))
        return;
    const Ref<UIElement> neu = Bestimme();
    if (neu == gezeigt_)
        return;
    TauscheKind(gezeigt_, nullptr);
    if (!neu)
        return;
    // Content outlives the templates that it is shown in: the presenter of a discarded one gives it back.
    if (auto* frueherer = Als<ContentPresenter>(neu->VisualParent());
        frueherer && frueherer->gezeigt_ == neu && Control::IstAbgeloest(*frueherer))
        frueherer->LeereSofort();
    if (auto* eltern = neu->VisualParent()) {
        veraltet_ = true; // it may be free the next time
        throw InvalidOperationException(Formatiere(u"Das Element hat schon einen Elternteil ({0}) und kann "
                                                   u"nicht zusätzlich im ContentPresenter stehen.",
                                                   eltern->GetType().Name()));
    }
    TauscheKind(gezeigt_, neu);
}

Size ContentPresenter::MeasureOverride(Size verfuegbar) {
    Aktualisiere();
    return FrameworkElement::MeasureOverride(verfuegbar);
}

} // namespace Tervan::UI::Controls
