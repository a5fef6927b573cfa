#include "ui/core/Visual.h"

#include "basis/fehler/Meldung.h"
#include "ui/core/OverlayEbene.h"
#include "ui/core/SignalArgs.h"
#include "ui/core/UIElement.h"
#include "ui/core/automation/AutomationBeobachtung.h"
#include "ui/media/DrawingContext.h"
#include "ui/media/PathGeometry.h"

namespace Tervan::UI {

using Automation::Anlass;
using Automation::AutomationBeobachtung;

TERVAN_DEFINIERE(Visual, RenderTransformProperty, .Changed = &Visual::TransformGeaendert);
TERVAN_DEFINIERE(
    Visual, OpacityProperty, .DefaultValue = 1, .Changed = &Visual::MeldeTeilbaum,
    .Coerce = [](double wert) { return wert > 0 ? std::min(wert, 1.0) : 0.0; });
TERVAN_DEFINIERE(Visual, ClipProperty, .Changed = &Visual::MeldeTeilbaum);
TERVAN_DEFINIERE(Visual, VisibilityProperty, .Changed = &Visual::SichtbarkeitGeaendert,
                 .Validate = IstMitglied<UI::Visibility>);
TERVAN_DEFINIERE(Visual, IsHitTestVisibleProperty, .DefaultValue = true);
TERVAN_DEFINIERE(Visual, ClipToBoundsProperty, .Changed = &Visual::AusschnittGeaendert);

namespace {

Visual& AlsVisual(TervanObject& kind) { return static_cast<Visual&>(kind); }

/// Counts the drawing walks on a thread; one inside another belongs to the same frame.
struct Zeichengang {
    Zeichengang() { bild += tiefe++ == 0; }
    ~Zeichengang() { tiefe--; }
    static constinit thread_local int64_t bild;
    static constinit thread_local int tiefe;
};
constinit thread_local int64_t Zeichengang::bild = 0;
constinit thread_local int Zeichengang::tiefe = 0;

/// What recordings on a thread share. Who records while another recording runs finds the places empty.
struct Zeichentisch {
    std::unique_ptr<Media::DrawingContext> kontext;
    Ref<Media::DrawingList> blatt; // unused: most elements turn out to draw nothing
};
thread_local Zeichentisch zeichentisch;

/// A subtree that is leaving its tree. Until everybody has been told, callbacks may take it apart; each piece
/// then leaves the tree in which all stood, not just the subtree.
class Abgang {
public:
    Abgang(const Visual& kind, Visual& oberstes) : kind_(kind), wurzel_(&oberstes), aussen_(innerster) {
        for (const Abgang* a = aussen_; a; a = a->aussen_)
            if (&a->kind_ == &oberstes)
                wurzel_ = a->wurzel_;
        innerster = this;
    }
    ~Abgang() { innerster = aussen_; }
    Visual& Wurzel() const { return *wurzel_; }

private:
    const Visual& kind_;
    Visual* wurzel_;
    const Abgang* aussen_;
    static constinit thread_local const Abgang* innerster;
};
constinit thread_local const Abgang* Abgang::innerster = nullptr;

/// Whether somebody else holds the child, too.
bool WirdGeteilt(const TervanObject& kind) {
    constexpr uint32_t marken = Innen::Wartet | Innen::Tot;
    return (Innen::KopfVon(&kind).stark.load(std::memory_order_relaxed) & ~marken) > 1;
}

// NaN counts as a hit: better drawn in vain than missing.
bool Trifft(const Rect& a, const Rect& b) {
    return !(a.X >= b.Right() || b.X >= a.Right() || a.Y >= b.Bottom() || b.Y >= a.Bottom());
}

Rect Schnitt(const Rect& a, const Rect& b) {
    const double x = std::max(a.X, b.X), y = std::max(a.Y, b.Y);
    const Rect beide{x, y, std::min(a.Right(), b.Right()) - x, std::min(a.Bottom(), b.Bottom()) - y};
    return beide.Width > 0 && beide.Height > 0 ? beide : Rect();
}

} // namespace

Visual::~Visual() {
    for (const auto& kind : kinder_) {
        AlsVisual(*kind).SetzeEltern(nullptr);
        if (WirdGeteilt(*kind))
            AlsVisual(*kind).LasseErbe();
    }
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

bool Visual::Umfasst(const Visual* v) const {
    for (int i = 0; v && i < MaxTiefe; i++, v = v->RoutenEltern())
        if (v == this)
            return true;
    return false;
}

Visual& Visual::Oberstes() const {
    const Visual* v = this;
    while (v->eltern_)
        v = v->eltern_;
    return const_cast<Visual&>(*v);
}

// Both hold the child themselves: a callback may empty the field from which it comes.

void Visual::AddVisualChild(Ref<Visual> kind) {
    if (!kind)
        throw ArgumentNullException(u"kind");
    FuegeEin(kinder_.size(), kind);
}

void Visual::InsertVisualChild(size_t index, Ref<Visual> kind) {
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
    const Visual* v = this; // up the road of events: what a popup shows can't be around the popup
    for (int i = 0; v && i < MaxTiefe; i++, v = v->RoutenEltern())
        if (v == kind.get())
            throw InvalidOperationException(
                u"Ein Visual kann nicht unter sich selbst oder einem Nachkommen hängen.");

    SignalArgs::Bereich bereich;
    NimmAuf(index, kind);
    kind->SetzeEltern(this);
    VergissAusdehnung();
    AutomationBeobachtung::Geaendert(this, Anlass::Aufbau);

    // Once the child hangs in the tree, it stays there: what fails then is raised at the end.
    Sammler fehler;
    Visual* erblasser = kind->RoutenEltern();
    if (!fehler.Versuche([&] { kind->SetzeVererbungsEltern(erblasser); }) &&
        kind->VererbungsEltern() != erblasser) {
        // Unless a callback has moved the child meanwhile, the insertion is undone.
        if (kind->eltern_ == this) {
            GibAb(kinder_.Finde(*kind));
            kind->SetzeEltern(nullptr);
        }
        fehler.Wirf();
    }
    if (kind->eltern_ == this) {
        kind->NimmSchmutzBereich(); // what the subtree gathered as a tree of its own
        kind->MeldeTeilbaum();
        SignalArgs::Versuche(fehler, [&] { kind->Eingefuegt(); });
    }
    fehler.Wirf();
}

KinderStand Visual::NimmKinderStand() const {
    const Speicherwache wache;
    return kinder_;
}

void Visual::NimmAuf(size_t index, Ref<Visual> kind) {
    const Speicherwache wache;
    kinder_.FuegeEin(index, std::move(kind));
}

void Visual::GibAb(size_t index) {
    const Speicherwache wache;
    kinder_.Entferne(index);
}

void Visual::RemoveVisualChild(Visual* kind) {
    if (!kind)
        throw ArgumentNullException(u"kind");
    PruefeZugriff();
    if (kind->eltern_ != this)
        throw InvalidOperationException(u"Das Visual ist kein Kind dieses Elternteils.");

    SignalArgs::Bereich bereich; // keeps all alive until everybody has been told
    const Abgang abgang(*kind, Oberstes());
    kind->MeldeTeilbaum();
    MeldeFlaeche(kind->NimmSchmutzBereich(), LokalZuEltern());
    GibAb(kinder_.Finde(*kind));
    kind->LeereFeld();
    kind->SetzeEltern(nullptr);
    VergissAusdehnung();
    AutomationBeobachtung::Geaendert(this, Anlass::Aufbau);

    Sammler fehler;
    fehler.Versuche([&] { kind->SetzeVererbungsEltern(nullptr); });
    if (fehler.Erster())
        SignalArgs::Versuche(fehler, [&] { KindEntfernt(*kind, abgang.Wurzel()); });
    else
        KindEntfernt(*kind, abgang.Wurzel());
    SignalArgs::Wirf(fehler);
}

void Visual::LeereFeld() {
    if (feld_ && feld_->get() == this)
        *feld_ = nullptr;
}

void Visual::MoveVisualChild(size_t von, size_t nach) {
    PruefeZugriff();
    const Ref<Visual> kind = &GetVisualChild(von);
    GetVisualChild(nach); // fails for a place that isn't there
    if (von == nach)
        return;
    GibAb(von);
    NimmAuf(nach, kind);
    kind->MeldeTeilbaum();
    AutomationBeobachtung::Geaendert(this, Anlass::Aufbau);
}

// Place -----------------------------------------------------------------------------

constinit thread_local bool Visual::GanzesBild::laeuft_ = false;

Visual::GanzesBild::GanzesBild(Visual& oberstes, Size groesse)
    : davor_(std::exchange(laeuft_, Size{oberstes.lage_.Width, oberstes.lage_.Height} != groesse)) {
    if (laeuft_)
        oberstes.MeldeFlaeche(oberstes.lage_.Union({0, 0, groesse.Width, groesse.Height}), Matrix());
}

void Visual::SetzeLage(const Rect& lage) {
    PruefeZugriff();
    if (lage == lage_)
        return;
    if (!GanzesBild::Laeuft()) {
        HalteSchmutzFest(LokalZuEltern());
        MeldeTeilbaum();
    }
    if (Size{lage.Width, lage.Height} != Size{lage_.Width, lage_.Height}) {
        zeichnung_ = nullptr;
        if (aufnahmen_)
            aufnahmen_->Rahmen = nullptr;
        ausdehnungGilt_ = false;
    }
    // What is below a mirrored visual hangs at its right edge.
    const bool wandert = lage.X != lage_.X || lage.Y != lage_.Y || Gespiegelt();
    lage_ = lage;
    if (!GanzesBild::Laeuft())
        MeldeTeilbaum();
    else if (eltern_)
        eltern_->VergissAusdehnung();
    AutomationBeobachtung::Geaendert(this, wandert ? Anlass::Aufbau : Anlass::Bild);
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

Matrix Visual::LokalZuEltern() const { return ZuEltern(RenderTransform(), Gespiegelt()); }

Matrix Visual::ZuEltern(const Matrix& transform, bool gespiegelt) const {
    const Matrix m = gespiegelt ? Matrix{-1, 0, 0, 1, lage_.Width, 0} * transform : transform;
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
    if (m.M11 == 1 && m.M12 == 0 && m.M21 == 0 && m.M22 == 1 && r.Width >= 0 && r.Height >= 0) {
        // Only moved, as most are.
        const double links = r.X + m.OffsetX, oben = r.Y + m.OffsetY;
        return {links, oben, r.Right() + m.OffsetX - links, r.Bottom() + m.OffsetY - oben};
    }
    const Point a = m.Transform({r.X, r.Y}), b = m.Transform({r.Right(), r.Y}),
                c = m.Transform({r.X, r.Bottom()}), d = m.Transform({r.Right(), r.Bottom()});
    const double links = Min(Min(a.X, b.X), Min(c.X, d.X)), rechts = Max(Max(a.X, b.X), Max(c.X, d.X));
    const double oben = Min(Min(a.Y, b.Y), Min(c.Y, d.Y)), unten = Max(Max(a.Y, b.Y), Max(c.Y, d.Y));
    return {links, oben, rechts - links, unten - oben};
}

void Visual::TransformGeaendert(Matrix alt, Matrix neu) {
    const Rect ganz = Ausdehnung();
    const bool gespiegelt = Gespiegelt();
    const Matrix vorher = ZuEltern(alt, gespiegelt);
    imElternteil_ = Elternweg::Unbekannt;
    HalteSchmutzFest(vorher);
    MeldeFlaeche(ganz, vorher);
    MeldeFlaeche(ganz, ZuEltern(neu, gespiegelt));
    AutomationBeobachtung::Geaendert(this, Anlass::Aufbau);
}

void Visual::SpiegelungGeaendert() {
    VergissAusdehnung();
    imElternteil_ = Elternweg::Unbekannt;
    for (const auto& kind : kinder_) // those with a direction of their own are mirrored now, or no longer
        AlsVisual(*kind).imElternteil_ = Elternweg::Unbekannt;
    AutomationBeobachtung::Geaendert(this, Anlass::Aufbau);
    if (!zuletztGespiegelt_ && !Gespiegelt())
        return MeldeTeilbaum(); // what has a direction of its own below it changes sides
    // Where everything stood before cannot be told any more, so the whole window is drawn anew.
    Oberstes().MeldeFlaeche();
}

// Areas -------------------------------------------------------------------------------

const Rect& Visual::Ausdehnung() const {
    if (!ausdehnungGilt_) {
        ausdehnung_ = Zeichenbereich();
        for (const auto& kind : kinder_)
            ausdehnung_ = ausdehnung_.Union(AlsVisual(*kind).ImElternteil());
        ausdehnungGilt_ = true;
    }
    return ausdehnung_;
}

/// What the visual covers in the parent's coordinates; empty for what is hidden.
Rect Visual::ImElternteil() const {
    if (imElternteil_ == Elternweg::Unbekannt)
        imElternteil_ = Visibility() != UI::Visibility::Visible           ? Elternweg::Verborgen
                        : RenderTransform().IsIdentity() && !Gespiegelt() ? Elternweg::Verschoben
                                                                          : Elternweg::Umgeformt;
    if (imElternteil_ == Elternweg::Verborgen)
        return {};
    const Rect& r = Ausdehnung();
    if (imElternteil_ == Elternweg::Verschoben)
        return {r.X + lage_.X, r.Y + lage_.Y, r.Width, r.Height};
    return Transformiere(r, LokalZuEltern());
}

void Visual::VergissAusdehnung() const {
    ausdehnungGilt_ = false;
    for (const Visual* v = eltern_; v && v->ausdehnungGilt_; v = v->eltern_)
        v->ausdehnungGilt_ = false;
}

void Visual::MeldeFlaeche(const Rect& r, const Matrix& m) {
    if (eltern_)
        eltern_->VergissAusdehnung();
    const Rect flaeche = Transformiere(r, m);
    if (flaeche.IsEmpty())
        return;
    schmutz_ = schmutz_.Union(flaeche);
    // Where the mark stands already, everybody above knows.
    for (Visual* v = this; v && !v->schmutzig_; v = v->eltern_) {
        v->schmutzig_ = true;
        if (!v->eltern_)
            v->BildAngefordert();
    }
}

Rect Visual::SammleSchmutz(const Matrix& zuEltern, bool auchVerdecktes) {
    if (!std::exchange(schmutzig_, false))
        return {};
    Rect darunter;
    for (const auto& eintrag : kinder_) {
        Visual& kind = AlsVisual(*eintrag);
        if (kind.schmutzig_)
            darunter = darunter.Union(kind.SammleSchmutz(kind.LokalZuEltern()));
    }
    if (auchVerdecktes)
        return std::exchange(schmutz_, {}).Union(Transformiere(darunter, zuEltern));
    if (Visibility() != UI::Visibility::Visible)
        darunter = {};
    else if (ClipToBounds())
        darunter = Schnitt(darunter, {0, 0, lage_.Width, lage_.Height});
    return std::exchange(schmutz_, {}).Union(Transformiere(darunter, zuEltern));
}

void Visual::HalteSchmutzFest(const Matrix& zuEltern, bool auchVerdecktes) {
    if (schmutzig_) {
        schmutz_ = SammleSchmutz(zuEltern, auchVerdecktes);
        schmutzig_ = true;
    }
}

/// What stood below the visual until now may have been seen where it is hidden or cut off from now on.
void Visual::AusschnittGeaendert() {
    HalteSchmutzFest(LokalZuEltern(), true);
    MeldeTeilbaum();
}

void Visual::MeldeTeilbaum() { MeldeFlaeche(Ausdehnung(), LokalZuEltern()); }

void Visual::InvalidateVisual() {
    PruefeZugriff();
    if (ausdehnungGilt_ && kinder_.size() == 0)
        MeldeTeilbaum(); // it may have covered more than it will
    zeichnung_ = nullptr;
    VergissAusdehnung();
    MeldeFlaeche();
    AutomationBeobachtung::Geaendert(this, Anlass::Bild);
}

// Drawing -----------------------------------------------------------------------------

Visual::Aufnahmen& Visual::EigeneAufnahmen() {
    if (!aufnahmen_)
        aufnahmen_ = std::make_unique<Aufnahmen>();
    return *aufnahmen_;
}

const Media::DrawingList& Visual::EigeneZeichnung(int64_t bild, bool gespiegelt) {
    if (zeichnung_ && gespiegeltAufgenommen_ == gespiegelt)
        return *zeichnung_;
    zeichnung_ = nullptr;
    PruefeZugriff();
    if (nimmtAuf_) // OnRender asks for the drawing that it is making
        return aufnahmen_ && aufnahmen_->Letzte ? *aufnahmen_->Letzte : *Media::DrawingList::LeereListe();

    const bool eigenes = aufnahmen_ && aufnahmen_->Vorletzte && aufnahmen_->VorletzteGezeichnet != bild;
    Ref<Media::DrawingList> liste = eigenes ? aufnahmen_->Vorletzte : std::move(zeichentisch.blatt);
    if (!liste)
        liste = Media::DrawingList::CreateReusable();
    auto kontext = std::move(zeichentisch.kontext);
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
    kontext->Close();
    zeichentisch.kontext = std::move(kontext);

    if (liste->Commands().empty()) {
        zeichnung_ = Media::DrawingList::LeereListe();
        if (!eigenes)
            zeichentisch.blatt = std::move(liste);
    } else {
        Aufnahmen& a = EigeneAufnahmen();
        a.Vorletzte = std::exchange(a.Letzte, liste);
        a.VorletzteGezeichnet = std::exchange(a.LetzteGezeichnet, 0);
        zeichnung_ = std::move(liste);
    }
    return *zeichnung_;
}

/// What all steps of a drawing walk share.
struct Visual::Gang {
    Media::DrawingContext& ziel;
    int64_t bild;
};

void Visual::Zeichne(Media::DrawingContext& ziel, const Rect* bereich) {
    Lebensbereich leben;
    Zeichengang gang;
    if (!bereich || Trifft(ImElternteil(), *bereich))
        Zeichne({ziel, gang.bild}, bereich, 0, false);
}

/// The area is in the parent's coordinates.
void Visual::Zeichne(const Gang& gang, const Rect* bereich, int tiefe, bool gespiegelt) {
    const double deckkraft = Opacity();
    if (tiefe >= MaxTiefe || Visibility() != UI::Visibility::Visible || deckkraft <= 0)
        return;
    const bool hierGespiegelt = Gespiegelt();
    const Matrix m = ZuEltern(RenderTransform(), hierGespiegelt);
    zuletztGespiegelt_ = hierGespiegelt;
    gespiegelt ^= hierGespiegelt;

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
        auto& rahmen = EigeneAufnahmen().Rahmen;
        if (!rahmen)
            rahmen = Media::PathGeometry::Rectangle({0, 0, lage_.Width, lage_.Height});
        gang.ziel.PushClip(rahmen), ebenen.anzahl++;
    }

    gang.ziel.DrawDrawing(EigeneZeichnung(gang.bild, gespiegelt));
    if (aufnahmen_)
        aufnahmen_->LetzteGezeichnet = gang.bild;
    if (kinder_.size() == 0)
        return;
    const auto zuLokal = bereich ? m.TryInvert() : std::nullopt;
    const Rect innen = zuLokal ? Transformiere(*bereich, *zuLokal) : Rect();
    const KinderStand kinder = kinder_; // drawing may change them
    for (const auto& eintrag : kinder)
        if (Visual& kind = AlsVisual(*eintrag); !zuLokal || Trifft(kind.ImElternteil(), innen))
            kind.Zeichne(gang, zuLokal ? &innen : nullptr, tiefe + 1, gespiegelt);
}

// Hit tests -----------------------------------------------------------------------------

Visual* Visual::HitTest(Point punkt) {
    if (!punkt.IstEndlich())
        return nullptr;
    SignalArgs::Bereich bereich;
    return Treffer(punkt, 0);
}

namespace {

/// Whether nothing there can be meant by a point. Elements may widen what counts as a hit, for a finger; and
/// those without an area go by rules of their own.
bool IstWeitWeg(const Rect& r, Point punkt) {
    constexpr double rand = 100;
    return !r.IsEmpty() && (punkt.X < r.X - rand || punkt.Y < r.Y - rand || punkt.X > r.Right() + rand ||
                            punkt.Y > r.Bottom() + rand);
}

} // namespace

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
            if (Visual& kind = AlsVisual(kinder_[i]); !IstWeitWeg(kind.ImElternteil(), lokal))
                if (Visual* treffer = kind.Treffer(lokal, tiefe + 1))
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
    imElternteil_ = Elternweg::Unbekannt;
    AusschnittGeaendert();
    AutomationBeobachtung::Geaendert(eltern_, Anlass::Aufbau);
    if (auto* ebene = OverlayEbene::Von(*this))
        ebene->SichtbarkeitImFensterGeaendert();
    if (neu == UI::Visibility::Visible && alt != neu) {
        SichtbarWieder();
        WeckeNachkommen(1);
    }
}

void Visual::WeckeNachkommen(int tiefe) {
    for (Visual& kind : Kinder()) {
        if (kind.Visibility() != UI::Visibility::Visible)
            continue;
        kind.SichtbarWieder();
        if (tiefe < MaxTiefe)
            kind.WeckeNachkommen(tiefe + 1);
    }
}

} // namespace Tervan::UI
