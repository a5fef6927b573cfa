/*
 * Turns the recorded commands of a scene into a list of display elements, each with its own copy
 * of the style in force when it was made. A command is looked up by name in a table, whose
 * handlers check the arguments and then call a method that changes the state, extends the path or
 * adds elements. Saved states lie on a stack and count the clips they must close. Layers gather
 * their elements apart from the page; the final step closes what is still open and merges them in.
 * Commands that don't fit are counted as findings, and playing goes on.
 */
#include "global/szenen/SzenenAbspieler.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"

namespace Tervan::Global::Szenen {

namespace {

using Grafik::Matrix;
using Grafik::Verlauf;
using Argumente = std::span<const Szenenwert>;
using Elemente = std::vector<AnzeigeElement>;

/// For one scene.
class Abspieler {
public:
    explicit Abspieler(const FontLibrary* schriften) : schriften_(schriften) {}

    void Befehl(const SzenenBefehl& befehl);
    Elemente Abschluss();
    // Moves the counts out, so it is good for one call, after the last command.
    Funde GefundeneMaengel() { return std::move(funde_); }

private:
    using Handlung = bool (*)(Abspieler&, Argumente);
    // A handler returns false when it can't use the arguments, and Befehl makes a finding of that.
    static const std::unordered_map<std::u16string_view, Handlung>& Handlungen();

    // What Sichere puts on the stack and Stelle brings back. The path and the open layers are not
    // part of it.
    struct Zustand {
        AnzeigeStil Stil;
        int32_t Gruppen = 0; // clips that were opened since it began
    };
    /// Elements that will stand below or above all others.
    struct Ebene {
        // Layers on the same side are put in ascending order of this key; equal keys keep the
        // order in which the layers ended.
        int64_t Schluessel;
        // True places the layer at the marked spot in the page, false on top of the whole page.
        bool Unterlage;
        Elemente Inhalt;
    };

    // State
    void Sichere();
    void Stelle();
    // The new matrix stands on the left and so acts on the coordinates first, the earlier ones
    // after it. Scaling by 2 with an offset of 5, followed by a shift of 10, gives an offset of 10
    // * 2 + 5 = 25.
    void Verkette(const Matrix& m) { zustand_.Stil.Matrix = m * zustand_.Stil.Matrix; }
    void Transformiere(double a, double b, double c, double d, double e, double f) {
        Verkette({a, b, c, d, e, f});
    }
    void Verschiebe(double x, double y) { Verkette(Matrix::CreateTranslation(x, y)); }
    void Skaliere(double x, double y) { Verkette(Matrix::CreateScale(x, y)); }
    void Drehe(double grad) { Verkette(Matrix::CreateRotation(grad)); }
    void DreheUm(double grad, double cx, double cy);
    void SpiegleUm(bool x, bool y, double cx, double cy);
    void Strichbreite(double breite) { zustand_.Stil.Linienbreite = breite; }
    void Strichende(LineCap ende) { zustand_.Stil.Linienende = ende; }
    void Strichstoss(LineJoin stoss) { zustand_.Stil.Linienstoss = stoss; }
    void Strichelung(const Zahlen& striche, double phase);
    // A number that isn't finite counts as opaque; others are clamped, so 2.5 becomes 1 and -1
    // becomes 0.
    void Deckkraft(double wert) { zustand_.Stil.Deckkraft = IstEndlich(wert) ? Begrenze(wert, 0.0, 1.0) : 1; }
    void Mischmodus(std::u16string_view name);
    void Fuellfarbe(const Zahlen& farbe);
    // The colour space is taken only so that the argument types match; the conversion sees nothing
    // but the numbers. The table tries the form without a space first, and as the two differ in
    // their number of arguments, at most one of them runs.
    void FuellfarbeIn(const Geteilt<Grafik::GeraeteFarbraum>&, const Zahlen& farbe) { Fuellfarbe(farbe); }
    void Strichfarbe(const Zahlen& farbe) { zustand_.Stil.Kontur = AnzeigeFarbe::Aus(*farbe); }
    void StrichfarbeIn(const Geteilt<Grafik::GeraeteFarbraum>&, const Zahlen& farbe) { Strichfarbe(farbe); }
    void Fuellverlauf(const Geteilt<Verlauf>& verlauf);
    void OhneMaske() { zustand_.Stil.Maske = nullptr; }

    // Paths and shapes
    void MoveTo(double x, double y) { pfad_.push_back({.X3 = x, .Y3 = y}); }
    void LineTo(double x, double y) { pfad_.push_back({.Art = PfadSchrittArt::LineTo, .X3 = x, .Y3 = y}); }
    void CurveTo(double x1, double y1, double x2, double y2, double x3, double y3) {
        pfad_.push_back({PfadSchrittArt::CurveTo, x1, y1, x2, y2, x3, y3});
    }
    void ClosePath() { pfad_.push_back({.Art = PfadSchrittArt::ClosePath}); }
    template <bool Fuellen, bool Konturieren, bool GeradeUngerade = false>
    void Male();
    template <bool GeradeUngerade>
    void Beschneide();
    void BeschneideAufRechteck(double x, double y, double w, double h);
    template <AnzeigeFormArt Art>
    void Flaeche(double x, double y, double w, double h, bool fuellen, bool konturieren) {
        Neu(AnzeigeForm{{Art, {x, y, w, h}}, fuellen, konturieren});
    }
    void Linie(double x1, double y1, double x2, double y2) {
        Neu(AnzeigeForm{{AnzeigeFormArt::Linie, {x1, y1, x2, y2}}, false, true});
    }
    void Hervorhebung(double x, double y, double w, double h, const Zahlen& farbe);
    // The gradient fills no path of its own; what bounds it are the clips open around the element.
    void FuelleMitVerlauf(const Geteilt<Verlauf>& verlauf) { Neu(AnzeigeVerlaufsFlaeche{Anzeige(*verlauf)}); }

    // Pictures
    void Bild(const Geteilt<Bytes>& datei, const Geteilt<ImagePlacement>& ort) {
        Neu(AnzeigeBild{*datei, *ort});
    }
    void GestrecktesBild(const Geteilt<Bytes>& datei, double x, double y, double w, double h) {
        Neu(AnzeigeBild{*datei, {x, y, w, h, ImageFit::Stretch}});
    }
    void BildImRahmen(const Geteilt<Bytes>& datei, double x, double y, double w, double h, ImageFit fit,
                      ImageAnchor anker) {
        Neu(AnzeigeBild{*datei, {x, y, w, h, fit, anker}});
    }
    template <bool Einpassen>
    void Svg(const Geteilt<Bytes>& datei, double x, double y, double w, double h) {
        Neu(AnzeigeSvg{*datei, x, y, w, h, Einpassen});
    }

    // Text
    bool Text(Argumente a);
    void ZeichneWort(const Geteilt<std::u16string>& text, double x, double y,
                     const Geteilt<TextStyle>& stil) {
        Wort(*text, x, y + stil->Rise, *stil);
    }
    void Wort(std::u16string_view text, double x, double y, const TextStyle& stil);
    // Draws runs one after another from x, each with the font it names.
    void Laeufe(double x, double y, const TextStyle& stil, std::span<const Fonts::FontRun> laeufe);
    void Lauf(std::u16string_view text, double x, double y, const TextStyle& stil,
              Geteilt<Fonts::PhysicalFont> schrift, Fonts::StandardFont standard, double breite);

    // Layers
    void BeginneEbene(bool unterlage, int64_t schluessel);
    bool BeendeEbene();
    void MerkeUnterlage() { unterlage_ = wurzel_.size(); }
    static void Haenge(Elemente& ziel, std::vector<Ebene>& ebenen);

    // Colours
    AnzeigeFarbe Farbe(const Grafik::Farbraum& raum, std::span<const double> werte);
    Geteilt<AnzeigeVerlauf> Anzeige(const Verlauf& verlauf);
    std::vector<AnzeigeHalt> Halte(const Grafik::Farbraum& raum, std::span<const Grafik::ColorStop> stopps);

    // Adds an element to the innermost open layer, or to the page if none is open. The style is
    // copied, so later changes of state don't reach it. The returned reference holds only until
    // the next element is added, because the vector may then move its contents.
    template <typename T>
    AnzeigeElement& Neu(T inhalt) {
        Elemente& ziel = offeneEbenen_.empty() ? wurzel_ : offeneEbenen_.back().Inhalt;
        return ziel.emplace_back(AnzeigeElement{folge_++, zustand_.Stil, std::move(inhalt)});
    }
    // Equal texts share one entry, so a command that fails a thousand times gives one finding with
    // the count 1000.
    void Fund(std::u16string_view text) { ++funde_[std::u16string(text)]; }

    // Calls a method with the arguments, if there are as many as it takes, each of just its type.
    template <auto Methode>
    static bool Rufe(Abspieler& a, Argumente argumente) {
        return Rufe(a, argumente, Methode);
    }
    // The parameter types are deduced from the method itself, and decay_t turns a `const Zahlen&`
    // into the `Zahlen` that the variant holds. A new command therefore needs only a method and a
    // line in the table, provided that its parameters are alternatives of Szenenwert.
    template <typename R, typename... P>
    static bool Rufe(Abspieler& a, Argumente argumente, R (Abspieler::*methode)(P...)) {
        if (argumente.size() != sizeof...(P))
            return false;
        return [&]<size_t... I>(std::index_sequence<I...>) {
            // All arguments are checked before the call, so a refused command leaves the state
            // untouched.
            if (!(Passt<std::decay_t<P>>(argumente[I]) && ...))
                return false;
            // A method that returns bool can still refuse by itself, as BeendeEbene does; one that
            // returns nothing has done its work.
            if constexpr (std::is_same_v<R, bool>)
                return (a.*methode)(std::get<std::decay_t<P>>(argumente[I])...);
            (a.*methode)(std::get<std::decay_t<P>>(argumente[I])...);
            return true;
        }
        (std::index_sequence_for<P...>{});
    }
    // Asks for the exact alternative, without conversion: an int64_t doesn't pass for a double.
    // Shared pointers are told by their get() and must not be null, which is why the methods can
    // dereference them without a check of their own.
    template <typename T>
    static bool Passt(const Szenenwert& wert) {
        const T* fund = std::get_if<T>(&wert);
        if constexpr (requires { fund->get(); })
            return fund && *fund; // there may be nothing behind it
        return fund != nullptr;
    }

    const FontLibrary* const schriften_;
    Zustand zustand_;
    std::vector<Zustand> stapel_;
    // Points are kept as given, and the matrix in force when the path is painted or clipped with
    // goes into the element. Either use takes the path and leaves this empty.
    std::vector<PfadSchritt> pfad_;
    // Counts elements in the order of the commands. Layers change places at the end, but their
    // elements keep these numbers.
    int32_t folge_ = 0;
    Elemente wurzel_;
    // Open layers form a stack, as they can be nested; ended ones wait in the other two lists for
    // Abschluss.
    std::vector<Ebene> offeneEbenen_, untere_, obere_;
    size_t unterlage_ = 0; // how many elements of the page lie below the lower layers
    Funde funde_;
};

const std::unordered_map<std::u16string_view, Abspieler::Handlung>& Abspieler::Handlungen() {
    using A = Abspieler;
    using enum AnzeigeFormArt;
    // Accepts whatever arguments come, so that these commands bring no findings.
    constexpr Handlung nichts = [](A&, Argumente) { return true; };
    // Built once, on first use. The keys are views of literals and so stay valid as long as the
    // program runs.
    static const std::unordered_map<std::u16string_view, Handlung> handlungen = {
        {u"Save", Rufe<&A::Sichere>},
        {u"Restore", Rufe<&A::Stelle>},
        {u"ConcatMatrix", Rufe<&A::Transformiere>},
        {u"Translate", Rufe<&A::Verschiebe>},
        {u"Scale", Rufe<&A::Skaliere>},
        {u"Rotate", Rufe<&A::Drehe>},
        {u"RotateAround", Rufe<&A::DreheUm>},
        {u"MirrorAround", Rufe<&A::SpiegleUm>},
        {u"SetLineWidth", Rufe<&A::Strichbreite>},
        {u"SetLineCap", Rufe<&A::Strichende>},
        {u"SetLineJoin", Rufe<&A::Strichstoss>},
        {u"SetDashPattern", Rufe<&A::Strichelung>},
        {u"SetOpacity", Rufe<&A::Deckkraft>},
        {u"SetBlendMode",
         [](A& a, Argumente w) {
             // Takes one argument of any type: what isn't text clears the mode, just as an unknown
             // name does.
             if (w.size() != 1)
                 return false;
             const bool text = Passt<Geteilt<std::u16string>>(w[0]);
             a.Mischmodus(text ? *std::get<Geteilt<std::u16string>>(w[0]) : std::u16string_view());
             return true;
         }},
        {u"SetFillColor",
         [](A& a, Argumente w) { return Rufe<&A::Fuellfarbe>(a, w) || Rufe<&A::FuellfarbeIn>(a, w); }},
        {u"SetStrokeColor",
         [](A& a, Argumente w) { return Rufe<&A::Strichfarbe>(a, w) || Rufe<&A::StrichfarbeIn>(a, w); }},
        {u"SetFillShading", Rufe<&A::Fuellverlauf>},
        {u"ClearSoftMask", Rufe<&A::OhneMaske>},

        {u"MoveTo", Rufe<&A::MoveTo>},
        {u"LineTo", Rufe<&A::LineTo>},
        {u"CurveTo", Rufe<&A::CurveTo>},
        {u"ClosePath", Rufe<&A::ClosePath>},
        {u"FillPath", Rufe<&A::Male<true, false>>},
        {u"FillPathEvenOdd", Rufe<&A::Male<true, false, true>>},
        {u"StrokePath", Rufe<&A::Male<false, true>>},
        {u"FillThenStrokePath", Rufe<&A::Male<true, true>>},
        {u"FillThenStrokePathEvenOdd", Rufe<&A::Male<true, true, true>>},
        {u"ClipPath", Rufe<&A::Beschneide<false>>},
        {u"ClipPathEvenOdd", Rufe<&A::Beschneide<true>>},
        {u"ClipRectangle", Rufe<&A::BeschneideAufRechteck>},
        {u"DrawRectangle", Rufe<&A::Flaeche<Rechteck>>},
        {u"DrawEllipse", Rufe<&A::Flaeche<Ellipse>>},
        {u"DrawLine", Rufe<&A::Linie>},
        {u"Hervorhebung", Rufe<&A::Hervorhebung>},
        {u"FillWithShading", Rufe<&A::FuelleMitVerlauf>},

        {u"DrawImage",
         [](A& a, Argumente w) { return Rufe<&A::Bild>(a, w) || Rufe<&A::GestrecktesBild>(a, w); }},
        {u"DrawImageInFrame", Rufe<&A::BildImRahmen>},
        // What follows the rectangle of a drawing doesn't matter here.
        {u"DrawSvg",
         [](A& a, Argumente w) { return Rufe<&A::Svg<false>>(a, w.first(std::min(w.size(), size_t{5}))); }},
        {u"DrawSvgInFrame",
         [](A& a, Argumente w) { return Rufe<&A::Svg<true>>(a, w.first(std::min(w.size(), size_t{5}))); }},
        {u"DrawText", [](A& a, Argumente w) { return a.Text(w); }},
        {u"ZeichneWort", Rufe<&A::ZeichneWort>},

        {u"EbeneBeginn", Rufe<&A::BeginneEbene>},
        {u"EbeneEnde", Rufe<&A::BeendeEbene>},
        {u"MarkUnderlayStart", Rufe<&A::MerkeUnterlage>},

        // They say something about a page, but show nothing.
        {u"AddLink", nichts},
        {u"BeginArtifact", nichts},
        {u"BeginLayer", nichts},
        {u"BeginMarkedContent", nichts},
        {u"BeginNamedObject", nichts},
        {u"EndArtifact", nichts},
        {u"EndLayer", nichts},
        {u"EndMarkedContent", nichts},
        {u"EndNamedObject", nichts},
        {u"NoteNamed", nichts},
        {u"RecordSourceObject", nichts},
        {u"Sprungziel", nichts},
        {u"UseSpreadSide", nichts},
    };
    return handlungen;
}

void Abspieler::Befehl(const SzenenBefehl& befehl) {
    static const auto& handlungen = Handlungen();
    const auto fund = handlungen.find(befehl.Befehl);
    // An unknown name and unfit arguments give the same text, so both add to the same count for a
    // command.
    if (fund == handlungen.end() || !fund->second(*this, befehl.Argumente))
        Fund(Verbinde(u"Szenenbefehl '", befehl.Befehl, u"' wird noch nicht abgebildet"));
}

// State -----------------------------------------------------------------------

void Abspieler::Sichere() {
    stapel_.push_back(zustand_);
    // The saved copy keeps its own count. Starting again from zero makes the matching Stelle close
    // only the clips opened after this point.
    zustand_.Gruppen = 0;
}

// The group ends come first, while the state that opened the clips is still in force and the same
// layer is open.
void Abspieler::Stelle() {
    for (; zustand_.Gruppen > 0; zustand_.Gruppen--)
        Neu(AnzeigeGruppenEnde{});
    // With nothing on the stack the state falls back to its defaults. This happens on a Restore
    // without a Save, and at the very end in Abschluss.
    zustand_ = {};
    if (stapel_.empty())
        return;
    zustand_ = std::move(stapel_.back());
    stapel_.pop_back();
}

void Abspieler::DreheUm(double grad, double cx, double cy) {
    // Read from left to right: move the centre to the origin, turn, move it back. The point (cx,
    // cy) itself stays where it is.
    Verkette(Matrix::CreateTranslation(-cx, -cy) * Matrix::CreateRotation(grad) *
             Matrix::CreateTranslation(cx, cy));
}

void Abspieler::SpiegleUm(bool x, bool y, double cx, double cy) {
    // A mirrored coordinate becomes 2 * cx - x: around cx = 50, the x of 10 goes to 90. With both
    // flags false this is the identity.
    Verkette({x ? -1.0 : 1, 0, 0, y ? -1.0 : 1, x ? 2 * cx : 0, y ? 2 * cy : 0});
}

void Abspieler::Strichelung(const Zahlen& striche, double phase) {
    // An empty list is stored as null, which stands for a solid line. The phase is taken over in
    // either case.
    zustand_.Stil.Strichelung =
        striche->empty() ? nullptr : std::make_shared<const std::vector<double>>(*striche);
    zustand_.Stil.StrichPhase = phase;
}

void Abspieler::Mischmodus(std::u16string_view name) {
    static constexpr std::u16string_view Modi[] = {u"Multiply",   u"Screen",     u"Overlay",   u"Darken",
                                                   u"Lighten",    u"ColorDodge", u"ColorBurn", u"HardLight",
                                                   u"SoftLight",  u"Difference", u"Exclusion", u"Hue",
                                                   u"Saturation", u"Color",      u"Luminosity"};
    const auto* modus = std::ranges::find(Modi, name);
    // The view kept in the style points into the table and not at the argument, so it stays valid
    // when the scene is gone. Names must match in case; all others, "Normal" too, give an empty
    // mode.
    zustand_.Stil.Mischmodus = modus == std::end(Modi) ? std::u16string_view() : *modus;
}

void Abspieler::Fuellfarbe(const Zahlen& farbe) {
    zustand_.Stil.Fuellung = AnzeigeFarbe::Aus(*farbe);
    // A plain colour takes the place of an earlier gradient or pattern, so both must go.
    zustand_.Stil.FuellVerlauf = nullptr;
    zustand_.Stil.FuellMuster = nullptr;
}

void Abspieler::Fuellverlauf(const Geteilt<Verlauf>& verlauf) {
    // Null if the kind of gradient can't be shown. The fill colour isn't touched here, so it is
    // still there in that case.
    zustand_.Stil.FuellVerlauf = Anzeige(*verlauf);
    zustand_.Stil.FuellMuster = nullptr;
}

// Paths and shapes --------------------------------------------------------------

template <bool Fuellen, bool Konturieren, bool GeradeUngerade>
void Abspieler::Male() {
    // Without a path there is nothing to paint, and no element is made.
    if (pfad_.empty())
        return;
    // The exchange hands over the path and starts a new one, so the same outline can't be painted
    // twice by two commands.
    Neu(AnzeigeForm{
        {.Pfad = std::exchange(pfad_, {}), .GeradeUngerade = GeradeUngerade}, Fuellen, Konturieren});
}

template <bool GeradeUngerade>
void Abspieler::Beschneide() {
    // Unlike painting, this makes an element for an empty path as well, and with it a group that
    // has to be ended.
    Neu(AnzeigeBeschneidung{{.Pfad = std::exchange(pfad_, {}), .GeradeUngerade = GeradeUngerade}});
    zustand_.Gruppen++;
}

void Abspieler::BeschneideAufRechteck(double x, double y, double w, double h) {
    Neu(AnzeigeBeschneidung{{AnzeigeFormArt::Rechteck, {x, y, w, h}}});
    // Must go with every clip element: Stelle writes as many group ends as are counted here.
    zustand_.Gruppen++;
}

void Abspieler::Hervorhebung(double x, double y, double w, double h, const Zahlen& farbe) {
    // The colour is set on the finished element alone, so the fill colour of the state stays as it
    // was for what follows.
    Neu(AnzeigeForm{{AnzeigeFormArt::Rechteck, {x, y, w, h}}, true, false}).Stil.Fuellung =
        AnzeigeFarbe::Aus(*farbe);
}

// Text --------------------------------------------------------------------------

/// Text, place, font (a standard one, a physical one or a name), size and colour.
bool Abspieler::Text(Argumente a) {
    if (a.size() != 6 || !Passt<Geteilt<std::u16string>>(a[0]) || !Passt<double>(a[1]) ||
        !Passt<double>(a[2]) || !Passt<double>(a[4]))
        return false;
    // What isn't set here, such as the rise, keeps the defaults of TextStyle.
    TextStyle stil{.FontSize = std::get<double>(a[4])};
    if (Passt<Fonts::StandardFont>(a[3]))
        stil.Font = std::get<Fonts::StandardFont>(a[3]);
    else if (Passt<Geteilt<Fonts::PhysicalFont>>(a[3]))
        stil.EmbeddedFont = std::get<Geteilt<Fonts::PhysicalFont>>(a[3]);
    else if (Passt<Geteilt<std::u16string>>(a[3]))
        stil.FontName = *std::get<Geteilt<std::u16string>>(a[3]);
    else
        return false;
    // Any other value, such as monostate, leaves the colour unset, and Lauf then takes the default
    // colour.
    if (Passt<Zahlen>(a[5]))
        stil.Color = std::get<Zahlen>(a[5]);
    Wort(*std::get<Geteilt<std::u16string>>(a[0]), std::get<double>(a[1]), std::get<double>(a[2]), stil);
    return true;
}

void Abspieler::Wort(std::u16string_view text, double x, double y, const TextStyle& stil) {
    // Leaving early also spares the font lookup, so empty text brings no finding about a font.
    if (text.empty())
        return;
    // A font name goes before an embedded font, and that before the standard font.
    if (!stil.FontName.empty()) {
        Geteilt<CatalogFont> schrift;
        // A font that can't be found must not end the playing of the scene. These three exceptions
        // leave the pointer null, which leads to the substitute below.
        try {
            schrift = StyleFontResolver::ResolveCatalogFont(stil.FontName, schriften_);
        } catch (const InvalidOperationException&) {
        } catch (const KeyNotFoundException&) {
        } catch (const ArgumentException&) {
        }
        if (schrift)
            return Laeufe(x, y, stil, schrift->Runs(text));
        Fund(u"Katalogschrift nicht auflösbar, Ersatzschrift");
        TextStyle ersatz = stil;
        // With the name still in place, Measure would look for the same font again and could
        // throw, here outside the try block.
        ersatz.FontName.clear();
        return Lauf(text, x, y, ersatz, nullptr, ersatz.Font,
                    StyleFontResolver::Measure(ersatz, text, schriften_));
    }
    // One run with the whole text, so that embedded fonts take the same path as those of a
    // catalog. The temporary array lives until the call returns, which is as long as the span is
    // used.
    if (stil.EmbeddedFont)
        return Laeufe(x, y, stil, std::array{Fonts::FontRun{stil.EmbeddedFont, std::u16string(text)}});
    Lauf(text, x, y, stil, nullptr, stil.Font, StyleFontResolver::Measure(stil, text, schriften_));
}

void Abspieler::Laeufe(double x, double y, const TextStyle& stil, std::span<const Fonts::FontRun> laeufe) {
    for (const Fonts::FontRun& lauf : laeufe) {
        const double breite = lauf.Font->Measure(lauf.Text, stil.FontSize);
        // Only an embedded font travels with the element. For the others the pointer is null, and
        // the standard face has to do.
        Lauf(lauf.Text, x, y, stil, lauf.Font->Embedded() ? lauf.Font : nullptr, lauf.Font->StandardFace(),
             breite);
        // The next run starts where this one ends: after a run 18 wide at x = 100 it starts at
        // 118.
        x += breite;
    }
}

void Abspieler::Lauf(std::u16string_view text, double x, double y, const TextStyle& stil,
                     Geteilt<Fonts::PhysicalFont> schrift, Fonts::StandardFont standard, double breite) {
    // Runs from a catalog font may be empty, too, and make no element.
    if (text.empty())
        return;
    const AnzeigeFarbe farbe = stil.Color ? AnzeigeFarbe::Aus(*stil.Color) : AnzeigeFarbe();
    Neu(AnzeigeText{std::u16string(text), x, y, stil.FontSize, farbe, stil.RenderMode, std::move(schrift),
                    standard, breite});
}

// Layers ------------------------------------------------------------------------

void Abspieler::BeginneEbene(bool unterlage, int64_t schluessel) {
    offeneEbenen_.push_back({schluessel, unterlage, {}});
    // The layer inherits the current matrix and colours, but starts with no clips to close. Clips
    // of the page around it stay open and are ended there.
    Sichere();
}

bool Abspieler::BeendeEbene() {
    // An end without a beginning is refused and so becomes a finding. Abschluss also uses this
    // result to stop its loop.
    if (offeneEbenen_.empty())
        return false;
    // Must come before the layer is taken off the stack, so that the group ends land in the layer
    // and not in what surrounds it.
    Stelle();
    Ebene ebene = std::move(offeneEbenen_.back());
    offeneEbenen_.pop_back();
    (ebene.Unterlage ? untere_ : obere_).push_back(std::move(ebene));
    return true;
}

void Abspieler::Haenge(Elemente& ziel, std::vector<Ebene>& ebenen) {
    // Stable, so that layers with equal keys stay in the order in which they ended.
    std::ranges::stable_sort(ebenen, {}, &Ebene::Schluessel);
    for (Ebene& ebene : ebenen)
        std::ranges::move(ebene.Inhalt, std::back_inserter(ziel));
}

Elemente Abspieler::Abschluss() {
    // Layers come first, as their group ends belong to them; after that only the page is left to
    // receive the rest.
    while (BeendeEbene())
        ;
    while (!stapel_.empty())
        Stelle();
    Stelle(); // the outermost state has clips, too
    // Without layers the elements of the page are already in their final order.
    if (untere_.empty() && obere_.empty())
        return std::move(wurzel_);

    Elemente alle;
    // The page only grows, so the size noted at the mark is never beyond its end. Without a mark
    // it is 0, and the lower layers go below everything.
    const auto grenze = wurzel_.begin() + static_cast<ptrdiff_t>(unterlage_);
    std::move(wurzel_.begin(), grenze, std::back_inserter(alle));
    Haenge(alle, untere_);
    std::move(grenze, wurzel_.end(), std::back_inserter(alle));
    Haenge(alle, obere_);
    return alle;
}

// Colours -----------------------------------------------------------------------

AnzeigeFarbe Abspieler::Farbe(const Grafik::Farbraum& raum, std::span<const double> werte) {
    // The numbers can be read as they are only in a device space.
    if (dynamic_cast<const Grafik::GeraeteFarbraum*>(&raum))
        return AnzeigeFarbe::Aus(werte);
    Fund(Verbinde(u"Farbraum '", raum.Typname(), u"' als Schwarz gezeigt"));
    return {};
}

Geteilt<AnzeigeVerlauf> Abspieler::Anzeige(const Verlauf& verlauf) {
    AnzeigeVerlauf a;
    // The kinds of gradient are told apart by their dynamic type; an unknown one brings a finding
    // and a null result.
    if (auto* achse = dynamic_cast<const Grafik::AchsenVerlauf*>(&verlauf)) {
        a.Form = AnzeigeAchsenVerlauf{achse->X0, achse->Y0, achse->X1, achse->Y1};
    } else if (auto* kreis = dynamic_cast<const Grafik::KreisVerlauf*>(&verlauf)) {
        a.Form = AnzeigeKreisVerlauf{kreis->X0, kreis->Y0, kreis->R0, kreis->X1, kreis->Y1, kreis->R1};
    } else {
        Fund(Verbinde(u"Verlauf '", verlauf.Typname(), u"' wird noch nicht abgebildet"));
        return nullptr;
    }
    a.Halte = Halte(*verlauf.Farbraum, verlauf.Stopps);
    a.ErweiterungAnfang = verlauf.ExtendStart;
    a.ErweiterungEnde = verlauf.ExtendEnd;
    return std::make_shared<const AnzeigeVerlauf>(std::move(a));
}

std::vector<AnzeigeHalt> Abspieler::Halte(const Grafik::Farbraum& raum,
                                          std::span<const Grafik::ColorStop> stopps) {
    // Elsewhere than here, colours of other spaces don't change evenly: steps between the stops follow them.
    const bool gerade = dynamic_cast<const Grafik::GeraeteFarbraum*>(&raum) && raum.Komponenten() != 4;
    // Two stops in RGB stay two, while in CMYK they become 1 + 8 = 9.
    const int schritte = gerade ? 1 : 8;
    // Needs at least one stop, and neighbouring stops with equally many components. The first
    // stands alone, since each later stop is reached as the last step of its stretch.
    std::vector<AnzeigeHalt> halte = {{stopps[0].Position, Farbe(raum, stopps[0].Components)}};
    std::vector<double> komponenten;
    for (size_t i = 1; i < stopps.size(); i++) {
        const Grafik::ColorStop &p = stopps[i - 1], &q = stopps[i];
        for (int k = 1; k <= schritte; k++) {
            // Runs up to exactly 1, so the given stop itself is always among the results.
            // Positions and components are interpolated with the same t, before the colour is
            // converted.
            const double t = static_cast<double>(k) / schritte;
            komponenten.clear();
            for (size_t j = 0; j < p.Components.size(); j++)
                komponenten.push_back(std::lerp(p.Components[j], q.Components[j], t));
            halte.push_back({std::lerp(p.Position, q.Position, t), Farbe(raum, komponenten)});
        }
    }
    return halte;
}

} // namespace

Anzeigeliste SzenenAbspieler::Spiele(const Seitenszene& szene) {
    // The player only borrows the font library, and the scene holds it during the whole call. All
    // state lives in this object, so nothing passes from one scene to the next.
    Abspieler abspieler(szene.Schriften.get());
    for (size_t i = 0; i < szene.Anzahl(); i++)
        abspieler.Befehl(szene[i]);
    // The last groups may bring further findings.
    auto elemente = abspieler.Abschluss();
    return {szene.Seitengroesse.Width, szene.Seitengroesse.Height, std::move(elemente),
            abspieler.GefundeneMaengel()};
}

} // namespace Tervan::Global::Szenen
