/*
 * Keeps one page alive in a headless window and answers requests about it: load, picture, size,
 * input, hit test and properties. Beantworte hands each request to Bearbeite and turns exceptions
 * into an error in the answer. A load has to succeed first, since it creates the builder, window
 * and screen that the other requests work on. After a change, Beruhige lets layout and pending
 * work finish before Male compares the surface with gezeigt_, the last picture sent, and encodes
 * what differs.
 */
#include "app/vorschau/Vorschauseite.h"

#include "basis/fehler/Meldung.h"
#include "ui/controls/eigenschaften/PropertySource.h"
#include "ui/core/Anwendung.h"
#include "ui/core/Dispatcher.h"
#include "ui/hosts/PngSchreiber.h"
#include "ui/themes/Fluent.h"

namespace Tervan::UI::Designer {

using Eingabe::ModifierKeys;
using Eingabe::ZeigerTasten;
using Raster::PixelRechteck;

namespace {

constexpr int32_t MaxKante = 4096; // of a picture
constexpr int MaxBilder = 60;      // until an animation has to rest
// The chain is filled from the hit outwards, so in deeper nesting the outermost elements are the
// ones left out.
constexpr size_t MaxKette = 64;

/// What users of other systems see.
struct Umgebung {
    std::u16string_view Name;
    Media::Color Akzent;
    const char16_t* Schrift;
};
constexpr Umgebung Umgebungen[] = {{u"linux", {255, 53, 132, 228}, u"Cantarell"},
                                   {u"macos", {255, 0, 122, 255}, u"SF Pro Text"}};

/// What differs between two pictures of one size.
PixelRechteck Unterschied(const Raster::PixelFlaeche& a, const Raster::PixelFlaeche& b) {
    // The edges start inside out, so the first row that differs sets them all. Both pictures must
    // have the same size, which Male makes sure of. With a width of 10 and differences at x 3 and
    // 6, links becomes 3 and rechts 7, one past the last.
    int32_t links = a.Breite(), rechts = 0, oben = a.Hoehe(), unten = 0;
    for (int32_t y = 0; y < a.Hoehe(); y++) {
        const uint32_t *za = a.Zeile(y), *zb = b.Zeile(y), *ende = za + a.Breite();
        const auto erstes = std::mismatch(za, ende, zb).first;
        if (erstes == ende)
            continue;
        int32_t letztes = a.Breite();
        // Needs no bound: the row has a difference at erstes, where the search stops at the
        // latest.
        while (za[letztes - 1] == zb[letztes - 1])
            letztes--;
        links = std::min(links, int32_t(erstes - za));
        rechts = std::max(rechts, letztes);
        oben = std::min(oben, y);
        unten = y + 1;
    }
    return PixelRechteck::AusKanten(links, oben, rechts, unten);
}

} // namespace

VorschauInhalt Vorschauseite::Beantworte(const VorschauKopf& frage, std::span<const uint8_t> nutzlast) {
    Lebensbereich leben;
    VorschauInhalt antwort;
    try {
        Bearbeite(frage, nutzlast, antwort);
        antwort.Kopf.Ok = true;
    } catch (...) {
        // Drops what was filled in before the failure, so that an error never travels with half a
        // picture or chain.
        antwort = {};
        antwort.Kopf.Fehler = Tervan::Beschreibe(std::current_exception()).Nachricht;
    }
    // Hints go along with errors too, since the builder exists before the page is created.
    if (bau_)
        antwort.Kopf.Hinweise = bau_->Hinweise();
    // Has to come after the reset above, which would wipe it.
    antwort.Kopf.Id = frage.Id;
    return antwort;
}

void Vorschauseite::Bearbeite(const VorschauKopf& frage, std::span<const uint8_t> nutzlast,
                              VorschauInhalt& antwort) {
    if (frage.Art == u"laden") {
        Lade(frage, nutzlast);
        return Male(frage.Voll, antwort);
    }
    // Also reached after a load that failed early, because Lade clears the old page before it
    // reads the new one.
    if (!schirm_)
        throw InvalidOperationException(u"Es ist noch keine Seite geladen.");
    if (frage.Art == u"bild") {
        Beruhige();
        Male(true, antwort);
    } else if (frage.Art == u"groesse") {
        Setze(frage.Breite, frage.Hoehe, frage.Skalierung);
        Male(true, antwort);
    } else if (frage.Art == u"eingabe") {
        Gib(frage);
        Beruhige();
        Male(false, antwort);
    } else if (frage.Art == u"treffer") {
        // A point that hits nothing gives an empty list rather than none.
        antwort.Kopf.Kette.emplace();
        // Elements without a place in the markup are passed over, but the walk goes on through
        // them to their parents.
        for (const Visual* v = Treffer(fenster_->Oberstes(), {frage.X, frage.Y}); v; v = v->VisualParent())
            if (bau_->Herkunft(*v) && antwort.Kopf.Kette->size() < MaxKette)
                antwort.Kopf.Kette->push_back(Beschreibe(*v));
    } else if (frage.Art == u"eigenschaften") {
        Eigenschaften(frage, antwort.Kopf);
    } else {
        throw NotSupportedException(Verbinde(u"Die Vorschau kennt „", frage.Art, u"“ nicht."));
    }
}

// The page ----------------------------------------------------------------------------------

void Vorschauseite::Raeume() {
    fenster_ = nullptr;
    // schirm_ is emptied before Dispose runs, so a second call finds nothing to dispose. gezeigt_
    // stays, because the other side still has that picture and the next page may be sent as a
    // difference to it.
    if (const auto schirm = std::exchange(schirm_, nullptr))
        schirm->Dispose();
    bau_ = nullptr;
}

void Vorschauseite::Lade(const VorschauKopf& frage, std::span<const uint8_t> nutzlast) {
    // Comes before Nimm, which replaces the page texts that the old builder works with.
    Raeume();
    vorrat_.Nimm(Protokoll::Abbild::Lies(nutzlast));
    bau_ = std::make_unique<Seitenbau>(vorrat_);
    const Ref<Objekt> seite = bau_->Erzeuge(frage.Klasse);
    host_ = Neu<Hosts::HeadlessHost>();
    host_->Aussehen.Dunkel = frage.Dunkel;
    host_->Aussehen.BewegungReduziert = true; // what counts is how it looks in the end
    // A window is shown as it is, another element becomes the content of a new one, and anything
    // else, such as a resource dictionary, is refused.
    fenster_ = Als<Controls::Window>(seite);
    if (!fenster_) {
        auto* element = Als<UIElement>(seite);
        if (!element)
            throw InvalidOperationException(
                Verbinde(u"„", frage.Klasse, u"“ ist kein Element; zu sehen ist davon nichts."));
        fenster_ = Neu<Controls::Window>();
        fenster_->SetContent(Ref<Objekt>(element));
    }
    // Stays in place when the requested Umgebung is not in the table.
    Ref<Theme> theme = Themes::Fluent::Erzeuge(frage.Dunkel);
    for (const Umgebung& u : Umgebungen)
        if (u.Name == frage.Umgebung)
            theme = Themes::Fluent::Erzeuge(frage.Dunkel, u.Akzent, u.Schrift);
    fenster_->SetTheme(theme);
    fenster_->Show(host_);
    schirm_ = host_->Fenster().back();
    Setze(frage.Breite, frage.Hoehe, frage.Skalierung);
}

void Vorschauseite::Setze(double breite, double hoehe, double skalierung) {
    // Written as a negated test so that NaN is refused as well. It runs before the screen is
    // touched, so a refused size changes nothing.
    if (!(breite > 0 && hoehe > 0 && skalierung > 0) || breite * skalierung > MaxKante ||
        hoehe * skalierung > MaxKante)
        throw ArgumentException(u"In dieser Grösse lässt sich die Seite nicht zeigen.");
    schirm_->SetzeSkalierung(skalierung);
    schirm_->SetzeGroesse({breite, hoehe});
    Beruhige();
}

/// Until everything has found its place.
void Vorschauseite::Beruhige() {
    // Each round runs at most MaxBilder frames, then resolves open references or works off the
    // dispatcher's queue. Another round follows if either did something and Bild returns true at
    // the unchanged time.
    do
        schirm_->Bilder(MaxBilder);
    while ((bau_->LoeseVerweise() || Dispatcher::Aktuell()->Abarbeiten() > 0) &&
           schirm_->Bild(schirm_->Zeit()));
}

/// Buttons of the pointer are those of ZeigerTasten, modifiers those of ModifierKeys, keys have their names.
void Vorschauseite::Gib(const VorschauKopf& e) {
    const Point ort{e.X, e.Y};
    // A request that names no button, with 0, means button 1.
    const auto taste = ZeigerTasten(std::max(e.Taste, 1));
    // Set anew with each event, so a modifier that has been let go doesn't stick.
    schirm_->Gehalten = ModifierKeys(e.Mod);
    // Any other Ereignis falls through to the key; a key name that can't be read is ignored
    // without an error.
    if (e.Ereignis == u"bewegen")
        schirm_->Bewege(ort);
    else if (e.Ereignis == u"druecken")
        schirm_->Druecke(ort, taste);
    else if (e.Ereignis == u"loslassen")
        schirm_->Lasse(ort);
    else if (e.Ereignis == u"rad")
        schirm_->Rolle(ort, e.Rad);
    else if (e.Ereignis == u"text")
        schirm_->Tippe(e.Text);
    else if (const auto key = LiesAufzaehlung<Eingabe::Key>(e.Key))
        schirm_->Taste(*key);
}

// The picture -------------------------------------------------------------------------------

void Vorschauseite::Male(bool ganz, VorschauInhalt& antwort) {
    const Ref<Raster::PixelFlaeche> neu = schirm_->Flaeche();
    if (!neu)
        throw InvalidOperationException(u"Die Seite hat noch kein Bild.");
    // Unterschied can't compare with nothing or with another size, so the whole picture is sent
    // then, and Voll tells the other side.
    ganz |= !gezeigt_ || gezeigt_->Breite() != neu->Breite() || gezeigt_->Hoehe() != neu->Hoehe();
    const PixelRechteck teil = ganz ? neu->Gesamt() : Unterschied(*neu, *gezeigt_);
    VorschauKopf& kopf = antwort.Kopf;
    kopf.BildBreite = neu->Breite();
    kopf.BildHoehe = neu->Hoehe();
    kopf.Voll = ganz;
    kopf.Kacheln.emplace();
    // If nothing has changed, the answer has an empty list of tiles and no payload.
    if (!teil.IstLeer()) {
        antwort.Nutzlast = Hosts::PngAus(*neu, teil);
        kopf.Kacheln->push_back(
            Protokoll::Kachel{teil.X, teil.Y, teil.Breite, teil.Hoehe, int32_t(antwort.Nutzlast.size())});
    }
    // Copies the pixels instead of keeping the surface: if the screen drew into the same one
    // again, the next comparison would find no difference.
    gezeigt_ = Neu<Raster::PixelFlaeche>(neu->Breite(), neu->Hoehe());
    std::ranges::copy(neu->Pixel(), gezeigt_->Pixel().begin());
}

// Elements ----------------------------------------------------------------------------------

/// The frontmost element of the markup whose area has the point. Unlike for the pointer, empty panels count.
Visual* Vorschauseite::Treffer(Visual& v, Point ort) const {
    if (v.Visibility() != Visibility::Visible)
        return nullptr;
    // Goes from the last child to the first, as later ones lie on top. Children are asked before
    // the element's own area is checked, so one that sticks out of its parent is still found.
    for (size_t i = v.VisualChildrenCount(); i-- > 0;)
        if (Visual* treffer = Treffer(v.GetVisualChild(i), ort))
            return treffer;
    if (!bau_->Herkunft(v))
        return nullptr;
    const Protokoll::Glied g = Beschreibe(v);
    // The right and bottom edges don't belong to the element: from 20 with a width of 100, 119 is
    // inside and 120 is not.
    const bool innen = ort.X >= g.X && ort.Y >= g.Y && ort.X < g.X + g.B && ort.Y < g.Y + g.H;
    return innen ? &v : nullptr;
}

Protokoll::Glied Vorschauseite::Beschreibe(const Visual& element) const {
    const Rect r =
        Visual::Transformiere({0, 0, element.Lage().Width, element.Lage().Height}, element.LokalZuWurzel());
    // The element must have a place in the markup; callers check that or got the element by its
    // place.
    const Seitenbau::Ort ort = *bau_->Herkunft(element);
    return {ort.Zeile, ort.Spalte, r.X, r.Y, r.Width, r.Height, std::u16string(element.GetType().Name())};
}

void Vorschauseite::Eigenschaften(const VorschauKopf& frage, VorschauKopf& antwort) const {
    auto* element = Als<Visual>(bau_->Element({frage.Zeile, frage.Spalte}));
    // Covers places without an object as well as objects that aren't visual.
    if (!element)
        throw ArgumentException(u"Dieses Element zeigt die Vorschau nicht.");
    antwort.Kette = {{Beschreibe(*element)}};
    for (const Controls::PropertyItem& e :
         Controls::PropertySource::Fuer(Ref<TervanObject>(element))->LiesEigenschaften())
        antwort.Eigenschaften.push_back({e.Name,
                                         e.Werttyp ? std::u16string(e.Werttyp->Name()) : std::u16string(),
                                         e.Wert, e.Kategorie, e.NurLesbar});
}

} // namespace Tervan::UI::Designer
