#pragma once

#include "ui/controls/rollen/IScrollInhalt.h"
#include "ui/controls/textfelder/Feldsatz.h"
#include "ui/text/Schreibmarke.h"

namespace Tervan::UI::Controls {

class TextBoxBase;

/// What a text field shows in its content host: the text, the selection and the
/// caret. It scrolls itself, so that only the lines in view are drawn. Places are
/// those of the whole text, unless they are called local.
class TextAnsicht final : public FrameworkElement, public Layout::IScrollInhalt {
    TERVAN_KLASSE(TextAnsicht, FrameworkElement, u"Tervan.UI.Controls")

public:
    explicit TextAnsicht(TextBoxBase& feld);
    /// The field goes; what is left of the view shows nothing.
    void Trenne() { feld_ = nullptr; }

    void TextGeaendert(int32_t von, int32_t alteLaenge, int32_t neueLaenge);
    /// The same text looks different.
    void Verwirf();
    void ZeigeCaret(bool sichtbar);

    /// The lines as they are now; null while there is no font.
    const Feldsatz* Satz();
    /// Empty without lines.
    Rect CaretBei(int32_t index);
    int32_t IndexBei(Point lokal);
    int32_t ZeichenBei(Point lokal);

    Size ExtentSize() const override { return ganz_; }
    Point Offset() const override { return offset_; }
    void SetOffset(Point offset) override;

protected:
    void Aufbau() override;
    void EigenschaftGeaendert(const TervanProperty<>& eigenschaft) override;
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;
    void OnRender(Media::DrawingContext& zeichnung) override;
    bool BleibtUngespiegelt() const override { return true; }
    void SchreibrichtungGeaendert() override { Verwirf(); }

private:
    void Setze(double breite);
    void ZeichneText(Media::DrawingContext& zeichnung, const Ref<Media::Brush>& farbe) const;
    void ZeichneGedaempft(Media::DrawingContext& zeichnung, const Ref<Media::Brush>& farbe,
                          const Ref<Media::Brush>& blass) const;
    std::span<const Feldsatz::Absatz> Sichtbare() const;
    enum class Seite : bool { Innen, Aussen };
    Ref<Media::PathGeometry> Umriss(int32_t von, int32_t bis, Seite seite = Seite::Innen) const;

    TextBoxBase* feld_; // which holds this
    Feldsatz satz_;
    bool gesetzt_ = false;
    double breite_ = 0; // at which lines are wrapped
    const Ref<Schreibmarke> strich_ = Neu<Schreibmarke>();
    Size ganz_;
    Point offset_;
};

} // namespace Tervan::UI::Controls
