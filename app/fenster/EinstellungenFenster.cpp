/*
 * Offers the settings as a page among the documents, and tells the user when a settings file can't
 * be read. The page is a property grid over a source that turns each contributed setting into a
 * row of text, and turns edited text back into a JSON value of the contributed type. Changes go
 * through the studio's shared settings, whose event makes the source announce itself again,
 * whoever made the change. Apart from the page, the settings are read anew when files change, when
 * the studio has begun and when its folder changes.
 */
#include "app/fenster/Baustein.h"
#include "app/fenster/Dialoge.h"
#include "app/kern/Arbeitsbereich.h"
#include "app/kern/BeitragsRegister.h"
#include "app/kern/Einstellungen.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "basis/zahlen/Zahl.h"
#include "ui/controls/andocken/DockManager.h"
#include "ui/controls/eigenschaften/PropertyGrid.h"
#include "ui/controls/eigenschaften/Spaltenpaar.h"
#include "ui/core/Nebenbei.h"
#include "ui/layout/DockPanel.h"
#include "ui/text/TextBlock.h"

namespace Tervan::Studio::App {

using UI::Controls::PropertyItem;
using Herkunft = Einstellungen::Herkunft;

// The names are spelled as the values stand in the settings: the grid gets the stored text, and
// what it returns is stored as text. Renaming one would leave stored values without a match.
enum class Farbschema : uint8_t { dunkel, hell, system };
TERVAN_AUFZAEHLUNG(Farbschema, dunkel, hell, system)

/// What the studio and its extensions let the user set. A change counts where the value stands so far: for
/// the open folder, or else for the user.
class Einstellungsquelle final : public UI::Controls::PropertySource {
    TERVAN_KLASSE(Einstellungsquelle, PropertySource, u"Tervan.Studio.App")

public:
    explicit Einstellungsquelle(IStudio& studio) : studio_(studio) {}
    std::vector<PropertyItem> LiesEigenschaften() const override;
    Aufgabe<> SetzeEigenschaft(PropertyItem eintrag, std::optional<std::u16string> wert) override;

protected:
    void Aufbau() override { studio_.Einstellung().Geaendert += {this, &Einstellungsquelle::Melde}; }

private:
    // Which setting has changed doesn't matter, as the rows are built together.
    void Melde(const std::u16string&) { Geaendert(); }

    IStudio& studio_;
};

// The key of the theme is looked at before the contributed type, which would offer no choice of
// names. Null means that no particular type is known and the value is plain text.
static const Typ* Werttyp(const EinstellungsBeitrag& e) {
    return e.Schluessel == u"studio.thema" ? &TypVon<Farbschema>()
           : e.Typ == u"bool"              ? &TypVon<bool>()
           : e.Typ == u"zahl"              ? &TypVon<double>()
                                           : nullptr;
}

// The part before the first dot names the category: "studio.thema" belongs to "studio". A key
// without a dot is taken whole.
static std::u16string Kategorie(const EinstellungsBeitrag& e) {
    return BeitragsRegister::Titel(std::u16string_view(e.Schluessel).substr(0, e.Schluessel.find(u'.')));
}

std::vector<PropertyItem> Einstellungsquelle::LiesEigenschaften() const {
    std::vector<PropertyItem> eintraege;
    for (const EinstellungsBeitrag& e : studio_.Beitraege().Einstellungen()) {
        const Json wert = studio_.Einstellung().Roh(e.Schluessel);
        // The text follows what is really stored, not the contributed type, so a value of the
        // wrong type can still be seen. Texts go without quotes, and whatever is neither a truth
        // value nor a text appears as JSON. "True" is spelled as SetzeEigenschaft compares it.
        eintraege.push_back({.Name = e.Titel,
                             .Werttyp = Werttyp(e),
                             .Wert = wert.AlsWahrheitswert() ? *wert.AlsWahrheitswert() ? u"True" : u"False"
                                     : wert.AlsText()        ? std::u16string(*wert.AlsText())
                                                             : VonUtf8(wert.Schreibe()),
                             .Kategorie = Kategorie(e),
                             .IstGesetzt = studio_.Einstellung().Von(e.Schluessel) != Herkunft::Vorgabe,
                             .Schluessel = e.Schluessel});
    }
    return eintraege;
}

// Both checks throw before anything is set, so a rejected entry leaves the settings as they were.
// Without a value, an empty Json goes to Setze.
Aufgabe<> Einstellungsquelle::SetzeEigenschaft(PropertyItem eintrag, std::optional<std::u16string> wert) {
    const auto& alle = studio_.Beitraege().Einstellungen();
    const auto e = std::ranges::find(alle, eintrag.Schluessel, &EinstellungsBeitrag::Schluessel);
    // The row may be older than the list of contributions; a key that is no longer in it is passed
    // over silently.
    if (e == alle.end())
        co_return;
    Json neu;
    if (wert && e->Typ == u"bool")
        neu = *wert == u"True";
    else if (wert && e->Typ == u"zahl") {
        // Read independently of the user's language, since the rows show numbers in JSON notation,
        // with a point.
        const auto zahl = LiesZahl(*wert, Kultur::Invariant());
        if (!zahl)
            throw ArgumentException(Verbinde(u"„", *wert, u"“ ist keine Zahl."));
        // Put as a negated range so that NaN is refused, too: it fails every comparison. 1 and 16
        // pass, 0 and 17 don't.
        if (e->Schluessel == u"editor.tabweite" && !(*zahl >= 1 && *zahl <= 16))
            throw ArgumentException(u"Die Tabulatorweite liegt zwischen 1 und 16.");
        neu = *zahl;
    } else if (wert)
        neu = *std::move(wert);
    Einstellungen& einstellungen = studio_.Einstellung();
    // The last argument is true where the value comes from the folder. If the user has 4 and the
    // folder 2, the folder's 2 is the one shown, so that is the one replaced.
    einstellungen.Setze(e->Schluessel, std::move(neu),
                        einstellungen.Von(e->Schluessel) == Herkunft::Arbeitsbereich);
    studio_.SpeichereEinstellungen();
}

/// Shows the settings among the documents.
class Einstellungsbefehle final : public Objekt {
    TERVAN_KLASSE(Einstellungsbefehle, Objekt, u"Tervan.Studio.App")

public:
    explicit Einstellungsbefehle(IStudio& studio) : studio_(studio) {}

protected:
    void Aufbau() override {
        studio_.Biete({.Id = u"studio.einstellungen",
                       .Titel = u"Einstellungen",
                       .Kategorie = u"Extras",
                       .Taste = u"Strg+,",
                       .Menue = u"hauptmenue/extras",
                       .Gruppe = u"9_einstellungen"},
                      this, &Einstellungsbefehle::Zeige);
        const auto lies = [this] { Nebenbei(LiesNeuAsync()); };
        studio_.DateienGeaendert += lies;
        // The folder's event is only subscribed to once the studio has begun, and the first
        // reading takes place then. `lies` is captured by copy because this function outlives
        // Aufbau.
        studio_.Begonnen += [this, lies] {
            studio_.Ordner().Geaendert += lies;
            lies();
        };
    }

private:
    void Zeige();
    Aufgabe<> LiesNeuAsync();

    IStudio& studio_;                      // owns this
    Einstellungsdatei::Fehler gemeldeter_; // the user knows of it
};

// Nothing refers to it by name, but it is what brings the commands into the studio.
static const Baustein<Einstellungsbefehle> baustein;

/// Who mistypes a setting would look long for why it doesn't count.
Aufgabe<> Einstellungsbefehle::LiesNeuAsync() {
    // Fetched before the first wait, so a message belongs to the window that was there when
    // reading began.
    const auto fenster = studio_.Fenster();
    co_await studio_.Einstellung().LiesNeuAsync();
    const auto fehler = studio_.Einstellung().Lesefehler();
    // Remembers the new state in any case, even when there is no error. The same error twice in a
    // row is reported once; if it was corrected in between, it is reported again. As this happens
    // before the message is awaited, another run meanwhile doesn't show it a second time.
    if (std::exchange(gemeldeter_, fehler) != fehler && !fehler.Text.empty())
        co_await Dialoge::MeldungAsync(
            fenster, MeldungsArt::Warnung,
            u"Diese Einstellungen gelten erst, wenn sie sich lesen lassen. Auch was "
            u"Sie im Studio einstellen, wird erst dann gespeichert.\n" +
                fehler.Text);
}

void Einstellungsbefehle::Zeige() {
    constexpr const char16_t* Id = u"studio.einstellungen";
    // The fixed id keeps the page single: an open one is brought forward, and only otherwise is
    // one built.
    if (auto* offenes = studio_.Andockung().Find(Id))
        return studio_.Zeige(Ref(offenes));
    auto hinweis = Neu<UI::Controls::TextBlock>();
    hinweis->SetText(u"Was hier geändert wird, gilt sofort; eine andere Shell für neue Terminals.");
    hinweis->SetTextWrapping(UI::Controls::TextWrapping::Wrap);
    hinweis->SetMargin({12, 8, 12, 8});
    UI::Layout::DockPanel::SetDock(*hinweis, UI::Layout::Dock::Bottom);
    auto raster = Neu<UI::Controls::PropertyGrid>();
    raster->SetValue(UI::Controls::Spaltenpaar::NamensbreiteProperty, 340); // the titles are sentences
    // The grid talks only to this source: it gets its rows from it and hands edited values back.
    // Each newly built page has its own.
    raster->SetSelectedObject(Neu<Einstellungsquelle>(studio_));
    auto flaeche = Neu<UI::Layout::DockPanel>();
    // The order counts: the hint takes its strip at the bottom first, and the grid, added last,
    // gets the space that is left.
    flaeche->FuegeHinzu(hinweis);
    flaeche->FuegeHinzu(raster);
    studio_.Zeige(UI::Controls::DockDocument::Mit(Id, u"Einstellungen", Ref<Objekt>(flaeche)));
}

} // namespace Tervan::Studio::App
