#pragma once

#include "ui/core/TervanObject.h"
#include "ui/core/Visibility.h"
#include "ui/media/Matrix.h"

namespace Tervan::UI::Media {
class DrawingContext;
class DrawingList;
class PathGeometry;
} // namespace Tervan::UI::Media

namespace Tervan::UI {

class UIElement;

using Media::Matrix;
using Media::Point;
using Media::Rect;
using Media::Size;

/// A node of the element tree: has children, stands somewhere in its parent, and
/// draws itself. What it draws is recorded once and kept until it changes.
///
/// The parent holds its children. The topmost visual of a tree gathers the area
/// that must be drawn anew and asks for a frame.
class Visual : public TervanObject {
    TERVAN_KLASSE(Visual, TervanObject, u"Tervan.UI")

public:
    /// Applied in the visual's own coordinates, before its place in the parent.
    TERVAN_EIGENSCHAFT(Matrix, RenderTransform)
    TERVAN_EIGENSCHAFT(double, Opacity)
    /// In own coordinates; cuts drawing and hit tests of the whole subtree.
    TERVAN_EIGENSCHAFT(Ref<Media::PathGeometry>, Clip)
    TERVAN_EIGENSCHAFT(UI::Visibility, Visibility)
    TERVAN_EIGENSCHAFT(bool, IsHitTestVisible)
    TERVAN_EIGENSCHAFT(bool, ClipToBounds)

    ~Visual() override;

    // The tree --------------------------------------------------------------------

    Visual* VisualParent() const { return eltern_; }
    /// The top of the tree; for visuals without a parent themselves.
    Visual& Oberstes() const;
    size_t VisualChildrenCount() const { return kinder_.size(); }
    Visual& GetVisualChild(size_t index) const;
    /// The children as they stand now, whatever becomes of them meanwhile. For any thread.
    KinderStand NimmKinderStand() const;
    /// The same for a loop over those of one class.
    template <typename T = Visual>
    Kinderfolge<T> Kinder() const {
        return Kinderfolge<T>(kinder_);
    }

    /// Later children stand in front of earlier ones. A visual has one parent at a time.
    void AddVisualChild(Ref<Visual> kind);
    void InsertVisualChild(size_t index, Ref<Visual> kind);
    void RemoveVisualChild(Visual* kind);
    /// Gives a child another place among the others. It stays in the tree all the while, with focus and all.
    void MoveVisualChild(size_t von, size_t nach);

    /// Whether `v` is this visual or stands somewhere below it.
    bool Enthaelt(const Visual* v) const;
    /// The same, also for what is open over the window for something in there.
    bool Umfasst(const Visual* v) const;
    /// This visual, or the nearest one above it that is a T. Null without one.
    template <typename T>
    T* Naechstes() const {
        const Visual* v = this;
        for (int i = 0; v && i < MaxTiefe; i++, v = v->eltern_)
            if (auto* gefunden = Als<T>(static_cast<Objekt*>(const_cast<Visual*>(v))))
                return gefunden;
        return nullptr;
    }

    // Place -------------------------------------------------------------------------

    /// Position and size in the parent's coordinates.
    const Rect& Lage() const { return lage_; }
    /// What it fills, in own coordinates. In a window, the edges stand on whole pixels.
    Rect Kasten() const { return {0, 0, lage_.Width, lage_.Height}; }
    void SetzeLage(const Rect& lage);

    /// While a window takes on a new size, all of it is drawn anew: nothing below has to say where it stood.
    class GanzesBild {
    public:
        GanzesBild(Visual& oberstes, Size groesse);
        ~GanzesBild() { laeuft_ = davor_; }
        GanzesBild(const GanzesBild&) = delete;
        static bool Laeuft() { return laeuft_; }

    private:
        const bool davor_; // the layout of one window may cause that of another
        static constinit thread_local bool laeuft_;
    };

    Matrix LokalZuEltern() const;
    /// To the outer coordinates of the topmost visual: those of the window.
    Matrix LokalZuWurzel() const;
    /// Mirrored against the parent.
    bool Gespiegelt() const;
    bool AufSchirmGespiegelt() const;
    /// The rectangle around `r` after the transform.
    static Rect Transformiere(const Rect& r, const Matrix& m);

    // Drawing -----------------------------------------------------------------------

    /// What the visual draws itself has changed. For everything that is no property.
    void InvalidateVisual();
    /// The area must be drawn anew: that of the visual itself, or a rectangle in own coordinates that `m`
    /// takes to the parent's.
    void MeldeFlaeche() { MeldeFlaeche(Zeichenbereich(), LokalZuEltern()); }
    void MeldeFlaeche(const Rect& r, const Matrix& m);
    /// The same for the visual with everything below it.
    void MeldeTeilbaum();
    /// What the visual and all that is visible below it cover, in own coordinates.
    const Rect& Ausdehnung() const;

    /// Records the tree from here on. With an area in the outer coordinates, what lies outside may be left
    /// out.
    void Zeichne(Media::DrawingContext& ziel, const Rect* bereich = nullptr);

    /// On the topmost visual: a frame is needed. Raised once, until NimmSchmutzBereich is called.
    Ereignis<> BildAngefordert;
    bool HatSchmutz() const { return schmutzig_; }
    Rect NimmSchmutzBereich() { return SammleSchmutz(LokalZuEltern()); }

    // Hit tests -----------------------------------------------------------------------

    /// The frontmost visual at a point in the parent's coordinates, or null.
    Visual* HitTest(Point punkt);

    /// The next visual on the road of an event; inherited values take the same road down.
    virtual Visual* RoutenEltern() const { return eltern_; }

    /// No road up or down the tree is longer.
    static constexpr int MaxTiefe = 1024;

protected:
    // What kinds of visuals decide ------------------------------------------------------

    virtual void OnRender(Media::DrawingContext&) {}
    /// The area that OnRender covers, in own coordinates.
    virtual Rect Zeichenbereich() const { return Kasten(); }
    /// Whether the visual itself, without its children, is hit. Right and bottom edge lie outside.
    virtual bool HitTestCore(Point lokal);
    /// Whether the visual lays out from right to left and is mirrored for that. Call SpiegelungGeaendert when
    /// the answer changes.
    virtual bool DarstellungRechtsNachLinks() const { return false; }
    void SpiegelungGeaendert();

    /// A child has left, and `wurzel` was the top of the tree. Since then callbacks may have taken this
    /// visual from there, too. All of them still live.
    virtual void KindEntfernt(Visual& /*kind*/, Visual& /*wurzel*/) {}
    /// The visual has got a parent, with all that stands below it.
    virtual void Eingefuegt() {}
    virtual void SichtbarkeitGeaendert(UI::Visibility alt, UI::Visibility neu);
    /// The visual is seen again, by its own Visibility or that of an ancestor.
    virtual void SichtbarWieder() {}

    KinderStand NimmVererbungsStand() const override { return kinder_; }

    /// The parent has a field of its own for this visual. It is emptied when the visual leaves, whoever
    /// takes it out.
    void HaltIn(Ref<UIElement>& feld) { feld_ = &feld; }

private:
    struct Gang;
    void FuegeEin(size_t index, const Ref<Visual>& kind);
    void SetzeEltern(Visual* eltern) {
        eltern_ = eltern;
        feld_ = nullptr;
        imElternteil_ = Elternweg::Unbekannt;
    }
    void LeereFeld();
    Matrix ZuEltern(const Matrix& transform, bool gespiegelt) const;
    void VergissAusdehnung() const;
    Rect ImElternteil() const;
    Rect SammleSchmutz(const Matrix& zuEltern, bool auchVerdecktes = false);
    void HalteSchmutzFest(const Matrix& zuEltern, bool auchVerdecktes = false);
    void AusschnittGeaendert();
    void TransformGeaendert(Matrix alt, Matrix neu);
    void WeckeNachkommen(int tiefe);
    void Zeichne(const Gang& gang, const Rect* bereich, int tiefe, bool gespiegelt);
    const Media::DrawingList& EigeneZeichnung(int64_t bild, bool gespiegelt);
    Visual* Treffer(Point punkt, int tiefe);

    // What layout touches on its way stands together, at the beginning and the end.
    void NimmAuf(size_t index, Ref<Visual> kind);
    void GibAb(size_t index);

    KinderStand kinder_;
    Visual* eltern_ = nullptr;
    Ref<UIElement>* feld_ = nullptr; // of the parent
    // What must be drawn anew, in the parent's coordinates. Each visual keeps what it reported itself until
    // the frame gathers it, or until one above it moves.
    Rect schmutz_;
    mutable Rect ausdehnung_;

    /// For visuals that draw something themselves, or cut off what they don't cover.
    struct Aufnahmen {
        // Two recordings take turns: the one that the running frame has drawn is never recorded over.
        Ref<Media::DrawingList> Letzte, Vorletzte;
        int64_t LetzteGezeichnet = 0, VorletzteGezeichnet = 0; // the last frames that they were drawn in
        Ref<Media::PathGeometry> Rahmen;                       // the bounds as a clip
    };
    Aufnahmen& EigeneAufnahmen();
    std::unique_ptr<Aufnahmen> aufnahmen_;
    Ref<Media::DrawingList> zeichnung_; // null when it must be recorded
    // How `ausdehnung_` gets into the parent's coordinates. Hit tests ask it of all siblings.
    enum class Elternweg : uint8_t { Unbekannt, Verborgen, Verschoben, Umgeformt };
    mutable Elternweg imElternteil_ = Elternweg::Unbekannt;
    mutable bool ausdehnungGilt_ = false; // only while it holds for all visible descendants, too
    bool schmutzig_ = false;              // there is something to gather, here or below
    bool nimmtAuf_ = false;
    bool gespiegeltAufgenommen_ = false;
    bool zuletztGespiegelt_ = false;
    Rect lage_;
};

} // namespace Tervan::UI
