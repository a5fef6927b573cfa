#pragma once

#include "global/lsp/Lsp.h"

/// What the designer and the language server say to each other about a page's preview. A question knows its
/// method and what answers it. Elements are named by the place of their names in the markup, or by points in
/// the picture, in its units.
namespace Tervan::UI::Larix {

namespace Lsp = Global::Lsp;
using OptText = std::optional<std::u16string>;

struct VorschauKachel {
    int32_t X = 0, Y = 0, B = 0, H = 0;
    std::u16string Png; // in Base64
    TERVAN_VERBUND(VorschauKachel, X, Y, B, H, Png)
};

/// Also sent by the server itself, when the text has changed.
struct VorschauBild {
    static constexpr const char16_t* Methode = u"larix/vorschau/bild";
    std::u16string Uri;
    int32_t Fassung = 0;   // of the text that the picture shows
    std::u16string Status; // "aktuell", "veraltet" or "fehler"
    OptText Meldung;
    std::optional<std::vector<std::u16string>> Hinweise;
    int32_t Breite = 0, Hoehe = 0;
    bool Voll = false; // else the tiles replace parts of the picture before
    std::vector<VorschauKachel> Kacheln;
    TERVAN_VERBUND(VorschauBild, Uri, Fassung, Status, Meldung, Hinweise, Breite, Hoehe, Voll, Kacheln)
};

struct VorschauGlied {
    Lsp::Range Range; // of its name
    std::u16string Typ;
    double X = 0, Y = 0, B = 0, H = 0;
    TERVAN_VERBUND(VorschauGlied, Range, Typ, X, Y, B, H)
};

struct VorschauTreffer {
    std::u16string Uri;
    std::vector<VorschauGlied> Kette; // from the inside out
    TERVAN_VERBUND(VorschauTreffer, Uri, Kette)
};

struct VorschauWerkzeug {
    std::u16string Name, Typ, Gruppe;
    TERVAN_VERBUND(VorschauWerkzeug, Name, Typ, Gruppe)
};

struct VorschauWerkzeugkiste {
    std::vector<VorschauWerkzeug> Eintraege;
    TERVAN_VERBUND(VorschauWerkzeugkiste, Eintraege)
};

struct VorschauAblage {
    Json Edit;
    Lsp::Range Auswahl; // the name of the new element, after the edit
    TERVAN_VERBUND(VorschauAblage, Edit, Auswahl)
};

struct VorschauEigenschaft {
    std::u16string Name, Typ, Wert, Kategorie;
    bool NurLesbar = false;
    TERVAN_VERBUND(VorschauEigenschaft, Name, Typ, Wert, Kategorie, NurLesbar)
};

struct VorschauEigenschaften {
    std::u16string Typ;
    double X = 0, Y = 0, B = 0, H = 0;
    std::vector<VorschauEigenschaft> Eigenschaften;
    TERVAN_VERBUND(VorschauEigenschaften, Typ, X, Y, B, H, Eigenschaften)
};

struct VorschauSetzen {
    Json Edit;
    TERVAN_VERBUND(VorschauSetzen, Edit)
};

struct VorschauEreignis {
    Json Edit;
    Lsp::Location Ziel;
    std::u16string Ereignis, Handler;
    TERVAN_VERBUND(VorschauEreignis, Edit, Ziel, Ereignis, Handler)
};

// Questions ---------------------------------------------------------------------------------

struct VorschauBildParams {
    using Antwort = VorschauBild;
    static constexpr const char16_t* Methode = u"larix/vorschau/bild";
    std::optional<Lsp::TextDocumentIdentifier> TextDocument;
    TERVAN_VERBUND(VorschauBildParams, TextDocument)
};

struct VorschauWerkzeugkisteParams {
    using Antwort = VorschauWerkzeugkiste;
    static constexpr const char16_t* Methode = u"larix/vorschau/werkzeugkiste";
    std::optional<Lsp::TextDocumentIdentifier> TextDocument;
    TERVAN_VERBUND(VorschauWerkzeugkisteParams, TextDocument)
};

struct VorschauSchliessenParams {
    using Antwort = Json;
    static constexpr const char16_t* Methode = u"larix/vorschau/schliessen";
    std::optional<Lsp::TextDocumentIdentifier> TextDocument;
    bool Zugestimmt = true; // false when the user takes back what he has agreed to
    TERVAN_VERBUND(VorschauSchliessenParams, TextDocument, Zugestimmt)
};

struct VorschauOeffnenParams {
    using Antwort = VorschauBild;
    static constexpr const char16_t* Methode = u"larix/vorschau/oeffnen";
    std::optional<Lsp::TextDocumentIdentifier> TextDocument;
    double Breite = 0, Hoehe = 0, Skalierung = 0;
    bool Dunkel = false;
    bool Zugestimmt = false; // the preview may run what the project says
    std::u16string Umgebung;
    TERVAN_VERBUND(VorschauOeffnenParams, TextDocument, Breite, Hoehe, Skalierung, Dunkel, Zugestimmt,
                   Umgebung)
};

struct VorschauGroesseParams {
    using Antwort = VorschauBild;
    static constexpr const char16_t* Methode = u"larix/vorschau/groesse";
    std::optional<Lsp::TextDocumentIdentifier> TextDocument;
    double Breite = 0, Hoehe = 0, Skalierung = 0;
    TERVAN_VERBUND(VorschauGroesseParams, TextDocument, Breite, Hoehe, Skalierung)
};

struct VorschauTrefferParams {
    using Antwort = VorschauTreffer;
    static constexpr const char16_t* Methode = u"larix/vorschau/treffer";
    std::optional<Lsp::TextDocumentIdentifier> TextDocument;
    double X = 0, Y = 0;
    TERVAN_VERBUND(VorschauTrefferParams, TextDocument, X, Y)
};

struct VorschauAblegenParams {
    using Antwort = VorschauAblage;
    static constexpr const char16_t* Methode = u"larix/vorschau/ablegen";
    std::optional<Lsp::TextDocumentIdentifier> TextDocument;
    std::u16string Typ;
    double X = 0, Y = 0;
    int32_t TabSize = 0;
    bool InsertSpaces = false;
    std::optional<Lsp::Position> Position; // of the element that is to take it, else one around or in it
    OptText Markup;                        // a whole element, which is copied there instead of a new one
    TERVAN_VERBUND(VorschauAblegenParams, TextDocument, Typ, X, Y, TabSize, InsertSpaces, Position, Markup)
};

struct VorschauEreignisParams {
    using Antwort = VorschauEreignis;
    static constexpr const char16_t* Methode = u"larix/vorschau/ereignis";
    std::optional<Lsp::TextDocumentIdentifier> TextDocument;
    double X = 0, Y = 0;
    int32_t TabSize = 0;
    bool InsertSpaces = false;
    TERVAN_VERBUND(VorschauEreignisParams, TextDocument, X, Y, TabSize, InsertSpaces)
};

struct VorschauEigenschaftenParams {
    using Antwort = VorschauEigenschaften;
    static constexpr const char16_t* Methode = u"larix/vorschau/eigenschaften";
    std::optional<Lsp::TextDocumentIdentifier> TextDocument;
    std::optional<Lsp::Position> Position;
    TERVAN_VERBUND(VorschauEigenschaftenParams, TextDocument, Position)
};

struct VorschauSetzenParams {
    using Antwort = VorschauSetzen;
    static constexpr const char16_t* Methode = u"larix/vorschau/setzen";
    std::optional<Lsp::TextDocumentIdentifier> TextDocument;
    std::optional<Lsp::Position> Position;
    std::u16string Name;
    OptText Wert; // nothing removes the attribute
    TERVAN_VERBUND(VorschauSetzenParams, TextDocument, Position, Name, Wert)
};

struct VorschauZiehenParams {
    using Antwort = VorschauSetzen;
    static constexpr const char16_t* Methode = u"larix/vorschau/ziehen";
    std::optional<Lsp::TextDocumentIdentifier> TextDocument;
    std::optional<Lsp::Position> Position;
    std::u16string Modus; // "lage" or "groesse"
    double Dx = 0, Dy = 0, Breite = 0, Hoehe = 0;
    TERVAN_VERBUND(VorschauZiehenParams, TextDocument, Position, Modus, Dx, Dy, Breite, Hoehe)
};

struct VorschauEingabeParams {
    using Antwort = VorschauBild;
    static constexpr const char16_t* Methode = u"larix/vorschau/eingabe";
    std::optional<Lsp::TextDocumentIdentifier> TextDocument;
    std::u16string Ereignis; // "bewegen", "druecken", "loslassen", "rad", "taste", "text"
    double X = 0, Y = 0;
    int32_t Taste = 0;
    double Rad = 0;
    std::u16string Text, Key;
    int32_t Mod = 0;
    TERVAN_VERBUND(VorschauEingabeParams, TextDocument, Ereignis, X, Y, Taste, Rad, Text, Key, Mod)
};

} // namespace Tervan::UI::Larix
