#pragma once

#include "ui/core/FrameworkElement.h"
#include "ui/layout/Streckung.h"
#include "ui/media/PathGeometry.h"
#include "ui/media/Pen.h"
#include "ui/media/Werteliste.h"

namespace Tervan::UI {
class Dispatcher;
}

namespace Tervan::UI::Shapes {

using Media::PathGeometry;

/// Base of the elements that draw one geometry: filled, outlined, and stretched
/// into their place where that is wanted.
///
/// Geometry and pen are made when they are needed and kept until something that
/// they depend on changes.
class Shape : public FrameworkElement, public Media::IWertelistenBeobachter {
    TERVAN_KLASSE(Shape, FrameworkElement, u"Tervan.UI.Shapes")

public:
    TERVAN_EIGENSCHAFT(Ref<Media::Brush>, Fill)
    TERVAN_EIGENSCHAFT(Ref<Media::Brush>, Stroke)
    TERVAN_EIGENSCHAFT(double, StrokeThickness)
    /// Lengths of dashes and gaps in turn, in multiples of the thickness. The shape follows the list.
    TERVAN_EIGENSCHAFT(Ref<Media::DoubleCollection>, StrokeDashArray)
    TERVAN_EIGENSCHAFT(double, StrokeDashOffset)
    TERVAN_EIGENSCHAFT(Media::PenLineJoin, StrokeLineJoin)
    TERVAN_EIGENSCHAFT(double, StrokeMiterLimit)
    TERVAN_EIGENSCHAFT(Media::PenLineCap, StrokeLineCap)
    TERVAN_EIGENSCHAFT(Media::Stretch, Stretch)

    void WertelisteGeaendert(Objekt& liste) final;

protected:
    Shape();

    // What kinds of shapes decide -------------------------------------------------------

    /// The geometry in its own coordinates, or null. Call GeometrieGeaendert when the answer changes.
    virtual Ref<PathGeometry> DefiningGeometry() = 0;
    /// The size that the shape wants, with an outline of that thickness.
    virtual Size MesseForm(Size verfuegbar, double dicke);
    /// The geometry as it is drawn in a place of that size, or null. May make the size smaller.
    virtual Ref<PathGeometry> BaueGerendert(Size& groesse, double dicke);

    void GeometrieGeaendert();
    /// Follows another list from now on.
    template <typename T>
    void Beobachte(Media::WertelistenKern<T>* alt, Media::WertelistenKern<T>* neu) {
        if (alt)
            alt->Vergiss(*this);
        if (neu && !neu->Beobachte(*this))
            MeldeVoll();
    }

    void Aufbau() override;
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;
    Rect Zeichenbereich() const override;
    void OnRender(Media::DrawingContext& zeichnung) override;
    /// By what is painted alone; dashes count as a solid line.
    bool HitTestCore(Point lokal) override;

private:
    /// Something made of properties. When one of them changes while it is being made, it is made anew the
    /// next time.
    template <typename T>
    class Gemerkt {
    public:
        const T& Wert() const { return wert_; }
        bool Gilt() const { return gilt_; }
        template <typename F>
        const T& Hole(F&& baue) {
            return gilt_ ? wert_ : Erneuere(baue);
        }
        template <typename F>
        const T& Erneuere(F&& baue) {
            const uint32_t stand = stand_;
            wert_ = baue();
            gilt_ = stand == stand_;
            return wert_;
        }
        void Verwirf() {
            stand_++;
            gilt_ = false;
        }

    private:
        T wert_{};
        uint32_t stand_ = 0;
        bool gilt_ = false;
    };

    /// What a list may have changed.
    enum Listenart : uint8_t { Muster = 1, Punkte = 2 };

    double Wirksam() const { return Stroke() ? StrokeThickness() : 0; }
    Ref<PathGeometry> HoleDefinierend();
    Ref<Media::Pen> HoleStift();
    Ref<PathGeometry> BaueDefinierend();
    Ref<Media::Pen> BaueStift() const;
    Layout::Streckung Faktoren(const Rect& grenzen, Size groesse, double dicke) const;

    void StiftGeaendert();
    void DickeGeaendert();
    /// Without a brush the outline has no thickness.
    void StrokeGeaendert(Media::Brush* alt, Media::Brush* neu) {
        !alt != !neu ? DickeGeaendert() : StiftGeaendert();
    }
    void MusterGeaendert(Media::DoubleCollection* alt, Media::DoubleCollection* neu);
    void NeueTinte();
    Rect Tinte() const;

    static void MeldeVoll();
    void Verarbeite(Listenart art);
    void VerarbeiteFremde();

    Gemerkt<Ref<PathGeometry>> definierend_;
    Gemerkt<Ref<PathGeometry>> gerendert_;
    Gemerkt<Ref<Media::Pen>> stift_;
    // For which thickness and size the drawn geometry was made, and the size that came out.
    double gerenderteDicke_ = 0;
    Size gerendertFuer_, angeordnet_;
    Rect tinte_; // how far the drawing may reach, also beyond the place

    // Lists may be changed on any thread. What they changed elsewhere waits here for the owner's.
    static constexpr uint8_t Bestellt = 4; // the owner has been called
    const Ref<Dispatcher> dispatcher_;
    std::atomic<const Objekt*> muster_ = nullptr; // the list of dashes, to tell it from points
    std::atomic<uint8_t> fremd_ = 0;
};

} // namespace Tervan::UI::Shapes
