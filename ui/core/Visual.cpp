#include "ui/core/Visual.h"

#include "basis/Meldung.h"
#include "ui/core/FrameworkElement.h"
#include "ui/core/OverlayEbene.h"
#include "ui/core/SignalArgs.h"
#include "ui/media/DrawingContext.h"
#include "ui/media/PathGeometry.h"

namespace Tervan::UI {

const TervanProperty<Matrix> Visual::RenderTransformProperty{
    Klasse(), u"RenderTransform", {.Changed = &Visual::TransformGeaendert}};
const TervanProperty<double> Visual::OpacityProperty{
    Klasse(),
    u"Opacity",
    {.DefaultValue = 1,
     .Changed = &Visual::MeldeTeilbaum,
     .Coerce = [](double wert) { return wert > 0 ? std::min(wert, 1.0) : 0.0; }}};
const TervanProperty<Ref<Media::PathGeometry>> Visual::ClipProperty{
    Klasse(), u"Clip", {.Changed = &Visual::MeldeTeilbaum}};
const TervanProperty<Visibility> Visual::VisibilityProperty{
    Klasse(),
    u"Visibility",
    {.Changed = &Visual::SichtbarkeitGeaendert,
     .Validate = [](UI::Visibility wert) { return wert <= UI::Visibility::Collapsed; }}};
const TervanProperty<bool> Visual::IsHitTestVisibleProperty{
    Klasse(), u"IsHitTestVisible", {.DefaultValue = true}};
const TervanProperty<bool> Visual::ClipToBoundsProperty{
    Klasse(), u"ClipToBounds", {.Changed = &Visual::MeldeTeilbaum}};

namespace {

Visual& AlsVisual(TervanObject& kind) { return static_cast<Visual&>(kind); }

/// What the walks that draw share on a thread.
struct Zeichenstand {
    int64_t bild = 0;
    int tiefe = 0;
    std::unique_ptr<Media::DrawingContext> kontext = std::make_unique<Media::DrawingContext>();
};
thread_local Zeichenstand zeichenstand;

bool Trifft(const Rect& a, const Rect& b) {
    return a.X < b.Right() && b.X < a.Right() && a.Y < b.Bottom() && b.Y < a.Bottom();
}

} // namespace

Visual::~Visual() {
    for (const auto& kind : kinder_)
        AlsVisual(*kind).eltern_ = nullptr;
}

// The tree ------------------------------------------------------------------------

Visual& Visual::GetVisualChild(size_t index) const {
    if (index >= kinder_.size())
        throw ArgumentOutOfRangeException(u"index");
    return AlsVisual(kinder_[index]);
}

bool Visual::Enthaelt(const Visual* v) const {
    for (int i = 0; v && i < MaxTiefe; i++, v = v->eltern_)
        if (v == this)
            return true;
    return false;
}

void Visual::AddVisualChild(const Ref<Visual>& kind) {
    if (!kind)
        throw ArgumentNullException(u"kind");
    FuegeEin(kinder_.size(), kind);
}

void Visual::InsertVisualChild(size_t index, const Ref<Visual>& kind) {
    if (!kind)
        throw ArgumentNullException(u"kind");
    if (index > kinder_.size())
        throw ArgumentOutOfRangeException(u"index", Verbinde(u"Erlaubt ist 0 bis ", kinder_.size(), u"."),
                                          Verbinde(index));
    FuegeEin(index, kind);
}

void Visual::FuegeEin(size_t index, const Ref<Visual>& kind) {
    PruefeZugriff();
    kind->PruefeZugriff();
    if (kind->eltern_)
        throw InvalidOperationException(u"Das Visual hat schon einen Elternteil; zuerst dort entfernen.");
    for (const Visual* v = this; v; v = v->eltern_)
        if (v == kind.get())
            throw InvalidOperationException(
                u"Ein Visual kann nicht unter sich selbst oder einem Nachkommen hängen.");

    SignalArgs::Bereich bereich;
    kinder_.FuegeEin(index, kind);
    kind->eltern_ = this;
    VergissAusdehnung();

    // Once the child hangs in the tree, it stays there: what fails after that is raised at the end.
    Sammler fehler;
    if (!fehler.Versuche([&] { kind->SetzeVererbungsEltern(this); }) && kind->VererbungsEltern() != this) {
        // A callback may have moved the child meanwhile; then there is nothing to undo.
        if (kind->eltern_ == this) {
            kinder_.Entferne(kinder_.Finde(*kind));
            kind->eltern_ = nullptr;
        }
        fehler.Wirf();
    }
    if (kind->eltern_ == this) {
        if (kind->hatVerweise_)
            MerkeVerweise();
        fehler.Versuche([&] { FrameworkElement::VerweiseNachEinhaengen(*kind); });
        kind->schmutz_ = {};
        kind->MeldeTeilbaum();
    }
    fehler.Wirf();
}

void Visual::RemoveVisualChild(Visual* kind) {
    if (!kind)
        throw ArgumentNullException(u"kind");
    PruefeZugriff();
    if (kind->eltern_ != this)
        throw InvalidOperationException(u"Das Visual ist kein Kind dieses Elternteils.");

    SignalArgs::Bereich bereich; // keeps the child alive until everybody has been told
    kind->MeldeTeilbaum();
    kinder_.Entferne(kinder_.Finde(*kind));
    kind->eltern_ = nullptr;

    Sammler fehler;
    fehler.Versuche([&] { kind->SetzeVererbungsEltern(nullptr); });
    if (fehler.Erster())
        SignalArgs::Versuche(fehler, [&] { KindEntfernt(*kind); });
    else
        KindEntfernt(*kind);
    if (fehler.Erster())
        SignalArgs::MerkeUnbehandelt(fehler.Erster());
    fehler.Wirf();
}

void Visual::MerkeVerweise() {
    Visual* v = this;
    for (int i = 0; v && !v->hatVerweise_ && i < MaxTiefe; i++, v = v->RoutenEltern())
        v->hatVerweise_ = true;
}

// Place -----------------------------------------------------------------------------

void Visual::SetzeLage(const Rect& lage) {
    PruefeZugriff();
    if (lage == lage_)
        return;
    MeldeTeilbaum();
    if (Size{lage.Width, lage.Height} != Size{lage_.Width, lage_.Height}) {
        zeichnung_ = nullptr;
        rahmen_ = nullptr;
        ausdehnungGilt_ = false;
    }
    lage_ = lage;
    MeldeTeilbaum();
}

bool Visual::Gespiegelt() const {
    return DarstellungRechtsNachLinks() != (eltern_ && eltern_->DarstellungRechtsNachLinks());
}

bool Visual::AufSchirmGespiegelt() const {
    bool gespiegelt = false;
    const Visual* v = this;
    for (int i = 0; v && i < MaxTiefe; i++, v = v->eltern_)
        gespiegelt ^= v->Gespiegelt();
    return gespiegelt;
}

Matrix Visual::LokalZuEltern() const {
    Matrix m = RenderTransform();
    if (Gespiegelt())
        m = Matrix{-1, 0, 0, 1, lage_.Width, 0} * m;
    return m * Matrix::CreateTranslation(lage_.X, lage_.Y);
}

Matrix Visual::LokalZuWurzel() const {
    Matrix m = LokalZuEltern();
    const Visual* v = eltern_;
    for (int i = 1; v && i < MaxTiefe; i++, v = v->eltern_)
        m = m * v->LokalZuEltern();
    return m;
}

Rect Visual::Transformiere(const Rect& r, const Matrix& m) {
    if (m.IsIdentity())
        return r;
    const Point a = m.Transform({r.X, r.Y}), b = m.Transform({r.Right(), r.Y}),
                c = m.Transform({r.X, r.Bottom()}), d = m.Transform({r.Right(), r.Bottom()});
    const double links = Min(Min(a.X, b.X), Min(c.X, d.X)), rechts = Max(Max(a.X, b.X), Max(c.X, d.X));
    const double oben = Min(Min(a.Y, b.Y), Min(c.Y, d.Y)), unten = Max(Max(a.Y, b.Y), Max(c.Y, d.Y));
    return {links, oben, rechts - links, unten - oben};
}

void Visual::TransformGeaendert(Matrix alt, Matrix) {
    const Rect ganz = Ausdehnung();
    MeldeFlaeche(ganz, alt * Matrix::CreateTranslation(lage_.X, lage_.Y));
    MeldeFlaeche(ganz, LokalZuEltern());
}

// Areas -------------------------------------------------------------------------------

const Rect& Visual::Ausdehnung() const {
    if (!ausdehnungGilt_) {
        ausdehnung_ = Zeichenbereich();
        for (const auto& eintrag : kinder_)
            if (Visual& kind = AlsVisual(*eintrag); kind.Visibility() == UI::Visibility::Visible)
                ausdehnung_ = ausdehnung_.Union(Transformiere(kind.Ausdehnung(), kind.LokalZuEltern()));
        ausdehnungGilt_ = true;
    }
    return ausdehnung_;
}

void Visual::VergissAusdehnung() const {
    ausdehnungGilt_ = false;
    for (const Visual* v = eltern_; v && v->ausdehnungGilt_; v = v->eltern_)
        v->ausdehnungGilt_ = false;
}

void Visual::MeldeFlaeche(const Rect& r, const Matrix& m) {
    if (eltern_)
        eltern_->VergissAusdehnung();
    Rect flaeche = Transformiere(r, m);
    if (flaeche.IsEmpty())
        return;
    Visual* wurzel = this;
    for (int i = 1; wurzel->eltern_ && i < MaxTiefe; i++) {
        wurzel = wurzel->eltern_;
        flaeche = Transformiere(flaeche, wurzel->LokalZuEltern());
    }
    const bool warLeer = wurzel->schmutz_.IsEmpty();
    wurzel->schmutz_ = wurzel->schmutz_.Union(flaeche);
    if (warLeer && !wurzel->eltern_)
        wurzel->BildAngefordert();
}

void Visual::MeldeTeilbaum() { MeldeFlaeche(Ausdehnung(), LokalZuEltern()); }

void Visual::InvalidateVisual() {
    PruefeZugriff();
    zeichnung_ = nullptr;
    VergissAusdehnung();
    MeldeFlaeche();
}

// Drawing -----------------------------------------------------------------------------

Ref<Media::DrawingList> Visual::EigeneZeichnung(bool gespiegelt) {
    if (zeichnung_ && gespiegeltAufgenommen_ == gespiegelt)
        return zeichnung_;
    zeichnung_ = nullptr;
    PruefeZugriff();
    if (nimmtAuf_) // OnRender asks for the drawing that it is making
        return letzte_ ? letzte_ : Media::DrawingList::LeereListe();

    Ref<Media::DrawingList> liste = vorletzte_;
    if (!liste || (vorletzteGezeichnet_ != 0 && vorletzteGezeichnet_ == zeichenstand.bild))
        liste = Media::DrawingList::CreateReusable();

    // The thread keeps one context; whoever records while another recording runs makes one of its own.
    auto kontext = std::move(zeichenstand.kontext);
    if (!kontext)
        kontext = std::make_unique<Media::DrawingContext>();
    kontext->Open(liste, gespiegelt);
    nimmtAuf_ = true;
    gespiegeltAufgenommen_ = gespiegelt;
    try {
        OnRender(*kontext);
    } catch (...) {
        nimmtAuf_ = false;
        throw;
    }
    nimmtAuf_ = false;

    vorletzte_ = std::move(letzte_);
    vorletzteGezeichnet_ = letzteGezeichnet_;
    letzte_ = kontext->Close();
    letzteGezeichnet_ = 0;
    zeichnung_ = letzte_;
    zeichenstand.kontext = std::move(kontext);
    return zeichnung_;
}

struct Visual::Gang {
    Media::DrawingContext& ziel;
    const Rect* bereich;
};

void Visual::Zeichne(Media::DrawingContext& ziel, const Rect* bereich) {
    struct Tiefe {
        Tiefe() {
            if (zeichenstand.tiefe++ == 0)
                zeichenstand.bild++;
        }
        ~Tiefe() { zeichenstand.tiefe--; }
    } tiefe;
    Gang gang{ziel, bereich};
    Zeichne(gang, {}, 0, false);
}

void Visual::Zeichne(Gang& gang, const Matrix& elternZuWurzel, int tiefe, bool gespiegelt) {
    const double deckkraft = Opacity();
    if (tiefe >= MaxTiefe || Visibility() != UI::Visibility::Visible || deckkraft <= 0)
        return;
    const Matrix m = LokalZuEltern();
    const Matrix zuWurzel = gang.bereich ? m * elternZuWurzel : Matrix();
    if (gang.bereich && !Trifft(Transformiere(Ausdehnung(), zuWurzel), *gang.bereich))
        return;
    zuletztGespiegelt_ = Gespiegelt();
    gespiegelt ^= zuletztGespiegelt_;

    struct Ebenen {
        Media::DrawingContext& ziel;
        int anzahl = 0;
        ~Ebenen() {
            while (anzahl-- > 0)
                ziel.Pop();
        }
    } ebenen{gang.ziel};
    if (!m.IsIdentity())
        gang.ziel.PushTransform(m), ebenen.anzahl++;
    if (deckkraft < 1)
        gang.ziel.PushOpacity(deckkraft), ebenen.anzahl++;
    if (auto* clip = Clip())
        gang.ziel.PushClip(clip), ebenen.anzahl++;
    if (ClipToBounds()) {
        if (!rahmen_)
            rahmen_ = Media::PathGeometry::Rectangle({0, 0, lage_.Width, lage_.Height});
        gang.ziel.PushClip(rahmen_), ebenen.anzahl++;
    }

    auto zeichnung = EigeneZeichnung(gespiegelt);
    letzteGezeichnet_ = zeichenstand.bild;
    gang.ziel.DrawDrawing(*zeichnung);

    const KinderStand kinder = kinder_;
    for (const auto& kind : kinder)
        AlsVisual(*kind).Zeichne(gang, zuWurzel, tiefe + 1, gespiegelt);
}

// Hit tests -----------------------------------------------------------------------------

Visual* Visual::HitTest(Point punkt) {
    if (!punkt.IstEndlich())
        return nullptr;
    SignalArgs::Bereich bereich;
    return Treffer(punkt, 0);
}

Visual* Visual::Treffer(Point punkt, int tiefe) {
    if (tiefe >= MaxTiefe || Visibility() != UI::Visibility::Visible || !IsHitTestVisible())
        return nullptr;
    const auto zuLokal = LokalZuEltern().TryInvert();
    if (!zuLokal)
        return nullptr;
    const Point lokal = zuLokal->Transform(punkt);
    if (auto* clip = Clip(); clip && !clip->Contains(lokal))
        return nullptr;
    if (ClipToBounds() && !Rect{0, 0, lage_.Width, lage_.Height}.Contains(lokal))
        return nullptr;
    for (size_t i = kinder_.size(); i-- > 0;)
        if (i < kinder_.size())
            if (Visual* treffer = AlsVisual(kinder_[i]).Treffer(lokal, tiefe + 1))
                return treffer;
    try {
        return HitTestCore(lokal) ? this : nullptr;
    } catch (...) {
        if (SignalArgs::MeldeEinmal(std::current_exception()))
            return nullptr;
        throw;
    }
}

bool Visual::HitTestCore(Point lokal) { return Rect{0, 0, lage_.Width, lage_.Height}.Contains(lokal); }

// Visibility ------------------------------------------------------------------------------

void Visual::SichtbarkeitGeaendert(UI::Visibility alt, UI::Visibility neu) {
    MeldeTeilbaum();
    if (auto* ebene = OverlayEbene::Von(*this))
        ebene->SichtbarkeitGeaendert();
    if (neu == UI::Visibility::Visible && alt != neu) {
        SichtbarWieder();
        WeckeNachkommen(1);
    }
}

void Visual::WeckeNachkommen(int tiefe) {
    const KinderStand kinder = kinder_;
    for (const auto& eintrag : kinder) {
        Visual& kind = AlsVisual(*eintrag);
        if (kind.Visibility() != UI::Visibility::Visible)
            continue;
        kind.SichtbarWieder();
        if (tiefe < MaxTiefe)
            kind.WeckeNachkommen(tiefe + 1);
    }
}

} // namespace Tervan::UI
