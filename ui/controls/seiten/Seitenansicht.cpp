#include "ui/controls/seiten/Seitenansicht.h"

#include "basis/fehler/Ausnahme.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/daten/ObservableCollection.h"
#include "ui/media/Brush.h"
#include "ui/media/DrawingContext.h"
#include "ui/text/TextElement.h"

namespace Tervan::UI::Controls {

using Global::Szenen::Seitenszene;
using Media::Matrix;

TERVAN_DEFINIERE(Seitenansicht, DokumentProperty, .Changed = &Seitenansicht::DokumentGeaendert);
TERVAN_DEFINIERE(Seitenansicht, SzenenProperty, .Changed = &Seitenansicht::SzenenGeaendert);
TERVAN_DEFINIERE(
    Seitenansicht, MassstabProperty, .DefaultValue = 96.0 / 72, .Changed = &Seitenansicht::LageGeaendert,
    .Validate = [](double m) { return m > 0 && m <= 100; });
TERVAN_DEFINIERE(Seitenansicht, SeitenabstandProperty, .DefaultValue = 16,
                 .Changed = &Seitenansicht::LageGeaendert, .Validate = IstLaenge);

void Seitenansicht::Aufbau() {
    FrameworkElement::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Bild);
}

// Pages -----------------------------------------------------------------------------

void Seitenansicht::DokumentGeaendert() {
    Ref<ObservableCollection> szenen;
    if (const auto* dokument = Dokument()) {
        szenen = Neu<ObservableCollection>();
        for (const auto& szene : dokument->Seiten())
            szenen->Add(szene);
    }
    SetSzenen(szenen);
}

void Seitenansicht::SzenenGeaendert() {
    std::vector<Media::GezeichneteSeite> seiten;
    if (const auto* szenen = Szenen())
        szenen->Durchlaufe([&](const Ref<Objekt>& objekt) {
            const auto* szene = Als<Seitenszene>(objekt);
            if (!szene)
                throw ArgumentNullException(u"szene", u"Eine Seitenansicht zeigt nur Seitenszenen.");
            seiten.push_back(
                Media::SeitenZeichner::Zeichne(*szene, TextElement::WirksameBibliothek(*this).get()));
            return true;
        });
    seiten_ = std::move(seiten);
    LageGeaendert();
}

void Seitenansicht::LageGeaendert() {
    InvalidateMeasure();
    InvalidateVisual();
}

// Places ----------------------------------------------------------------------------

double Seitenansicht::Breiteste() const {
    double breite = 0;
    for (const auto& seite : seiten_)
        breite = Max(breite, seite.Breite);
    return breite;
}

std::optional<Rect> Seitenansicht::Seitenlage(int32_t index) const {
    if (index < 0 || static_cast<size_t>(index) >= seiten_.size())
        return std::nullopt;
    const double s = Massstab(), abstand = Seitenabstand();
    double y = abstand;
    for (int32_t i = 0; i < index; i++)
        y += s * seiten_[static_cast<size_t>(i)].Hoehe + abstand;
    const auto& seite = seiten_[static_cast<size_t>(index)];
    const double breite = s * seite.Breite;
    return Rect{(Breiteste() * s - breite) * 0.5 + abstand, y, breite, s * seite.Hoehe};
}

Size Seitenansicht::MeasureOverride(Size) {
    if (seiten_.empty())
        return {};
    const Rect letzte = *Seitenlage(static_cast<int32_t>(seiten_.size()) - 1);
    return {Breiteste() * Massstab() + 2 * Seitenabstand(), letzte.Bottom() + Seitenabstand()};
}

void Seitenansicht::OnRender(Media::DrawingContext& zeichnung) {
    static const Ref<Media::Brush> papier = Neu<Media::SolidColorBrush>(Media::Color{255, 255, 255, 255});
    static const Ref<Media::Brush> schatten = Neu<Media::SolidColorBrush>(Media::Color{60, 0, 0, 0});
    for (size_t i = 0; i < seiten_.size(); i++) {
        const Rect r = *Seitenlage(static_cast<int32_t>(i));
        zeichnung.DrawRectangle(schatten, nullptr, {r.X + 2, r.Y + 2, r.Width, r.Height});
        zeichnung.DrawRectangle(papier, nullptr, r);
        zeichnung.PushClip(r);
        zeichnung.PushTransform(Matrix::CreateScale(Massstab(), Massstab()) *
                                Matrix::CreateTranslation(r.X, r.Y));
        zeichnung.DrawDrawing(*seiten_[i].Zeichnung);
        zeichnung.Pop();
        zeichnung.Pop();
    }
}

} // namespace Tervan::UI::Controls
