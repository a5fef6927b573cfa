#pragma once

#include "ui/core/FrameworkElement.h"
#include "ui/media/DrawingContext.h"
#include "ui/media/Pen.h"

namespace Tervan::UI::Controls {

/// Where an IDrawable draws: with colours that stay until others are set.
///
///     leinwand.FillColor = {255, 0, 120, 212};
///     leinwand.FillEllipse({10, 10, 40, 40});
class Zeichenleinwand {
public:
    Zeichenleinwand(const FrameworkElement& element, Media::DrawingContext& ziel)
        : element_(element), ziel_(ziel) {}
    Zeichenleinwand(const Zeichenleinwand&) = delete;
    /// Takes back what was saved and not restored.
    ~Zeichenleinwand();

    Media::Color FillColor{255, 255, 255, 255}, StrokeColor{255, 0, 0, 0}, FontColor{255, 0, 0, 0};
    double StrokeSize = 1;
    double FontSize = Unbestimmt; // that of the element

    /// Colours, sizes, transforms and clips come back with RestoreState.
    void SaveState();
    /// False when nothing was saved.
    bool RestoreState();

    void Translate(double x, double y) { Transformiere(Media::Matrix::CreateTranslation(x, y)); }
    void Scale(double x, double y) { Transformiere(Media::Matrix::CreateScale(x, y)); }
    /// Clockwise.
    void Rotate(double degrees) { Transformiere(Media::Matrix::CreateRotation(degrees)); }
    void ClipRectangle(const Rect& r);

    void DrawLine(Point from, Point to);
    void DrawRectangle(const Rect& r);
    void FillRectangle(const Rect& r);
    void DrawRoundedRectangle(const Rect& r, double radius);
    void FillRoundedRectangle(const Rect& r, double radius);
    void DrawEllipse(const Rect& r);
    void FillEllipse(const Rect& r);
    void DrawPath(const Ref<Media::PathGeometry>& path);
    void FillPath(const Ref<Media::PathGeometry>& path);
    void DrawImage(const Ref<Media::ImageSource>& image, const Rect& r);
    /// In the font of the element, from the left top corner.
    void DrawString(std::u16string_view text, Point at);

private:
    struct Zustand {
        Media::Color Fuellung, Strich, Schrift;
        double Strichdicke, Schriftgroesse;
        int Lagen; // transforms and clips since the one before
    };
    void Transformiere(const Media::Matrix& matrix);
    Ref<Media::Brush> Fuellung() const { return Neu<Media::SolidColorBrush>(FillColor); }
    Ref<Media::Pen> Strich() const;

    const FrameworkElement& element_;
    Media::DrawingContext& ziel_;
    std::vector<Zustand> gespeicherte_;
    int lagen_ = 0; // transforms and clips that are in force since the last save
};

/// Draws what a GraphicsView shows.
class IDrawable : public Objekt {
    TERVAN_KLASSE(IDrawable, Objekt, u"Tervan.UI.Controls")

public:
    virtual void Draw(Zeichenleinwand& canvas, const Rect& dirtyRect) = 0;
};

} // namespace Tervan::UI::Controls
