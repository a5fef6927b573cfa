#pragma once

#include "larix/server/vorschau/VorschauBau.h"
#include "larix/vorschau/ProzessKanal.h"
#include "larix/vorschau/Vorschaunachrichten.h"

namespace Tervan::UI::Larix::Sprachserver {

/// The designer's previews, one for each document that the editor has asked for. Requests that can't be done
/// fail with a JsonRpcFehler; what is wrong with the page or the host stands in the picture's status.
class Vorschauen {
public:
    using Abbruch = const CancellationToken&;
    /// Starts a host.
    using Fabrik = std::function<Designer::ProzessKanal::Antwort()>;
    Vorschauen(Analysator& analysator, Fabrik fabrik) : analysator_(analysator), fabrik_(std::move(fabrik)) {}

    VorschauBild Oeffne(const VorschauOeffnenParams& p, Abbruch abbruch);
    VorschauBild Groesse(const VorschauGroesseParams& p, Abbruch abbruch);
    VorschauBild Bild(const VorschauBildParams& p, Abbruch abbruch);
    void Schliesse(const std::u16string& uri);
    VorschauTreffer Treffer(const VorschauTrefferParams& p, Abbruch abbruch);
    VorschauWerkzeugkiste Werkzeugkiste(const VorschauWerkzeugkisteParams& p, Abbruch abbruch);
    VorschauAblage Ablegen(const VorschauAblegenParams& p, Abbruch abbruch);
    VorschauEigenschaften Eigenschaften(const VorschauEigenschaftenParams& p, Abbruch abbruch);
    VorschauSetzen Setze(const VorschauSetzenParams& p, Abbruch abbruch);
    VorschauSetzen Ziehe(const VorschauZiehenParams& p, Abbruch abbruch);
    VorschauEreignis Ereignis(const VorschauEreignisParams& p, Abbruch abbruch);
    VorschauBild Eingabe(const VorschauEingabeParams& p);

    /// Something has changed; the pictures follow when there is time.
    void MarkiereAlle();
    void Leerlauf(const std::function<void(const VorschauBild&)>& sende, Abbruch abbruch);

    static constexpr size_t MaxFenster = 16;
    static constexpr int32_t MaxLaden = 50, MaxStarts = 5; // of one host; of hosts that die

private:
    struct Fenster {
        std::u16string Uri;
        VorschauBau Bau;
        std::unique_ptr<Designer::IVorschauKanal> Kanal;
        std::u16string Umgebung;
        VorschauBau::Ergebnis Geladen;  // what the host shows; null when that isn't sure
        VorschauBau::Ergebnis BeimHost; // the pages that it has got
        std::u16string LetzterFehler;
        std::u16string Status = u"fehler";
        OptText Meldung;
        double Breite = 800, Hoehe = 600, Skalierung = 1;
        bool Dunkel = false;
        int32_t Starts = 0, Ladungen = 0, Fassung = 0;
        int32_t BildBreite = 0, BildHoehe = 0; // of the last good picture
        bool GanzesBild = false;               // the next one has to be whole

        bool Lebt() const { return Kanal && !Kanal->TotGrund(); }
        bool Zeigt() const { return Geladen && Lebt(); }
        const char16_t* Fehlstatus() const { return BildBreite > 0 ? u"veraltet" : u"fehler"; }
    };
    using Dokument = std::optional<Lsp::TextDocumentIdentifier>;
    using OptBild = std::optional<VorschauBild>;
    using Inhalt = std::optional<Designer::VorschauInhalt>;
    /// An element under a point, and the offset of its name.
    struct Getroffen {
        Designer::Protokoll::Glied Glied;
        size_t Offset;
    };
    struct Kette {
        Analysator::Ergebnis Analyse;
        std::vector<Getroffen> Glieder;
    };

    Fenster& Offen(const Dokument& dokument);
    Analysator::Ergebnis Geoeffnet(const Fenster& fenster, Abbruch abbruch);
    VorschauAblage FuegeEin(const VorschauAblegenParams& p, Abbruch abbruch);
    OptBild Aktualisiere(Fenster& fenster, bool mitBild, Abbruch abbruch);
    OptBild Lade(Fenster& fenster, const VorschauBau::Ergebnis& bau, int32_t fassung, bool mitBild);
    Designer::IVorschauKanal* Kanal(Fenster& fenster, std::u16string& fehler);
    VorschauBild Antwort(Fenster& fenster, const Inhalt& antwort, std::u16string status, OptText meldung,
                         const VorschauBau::Ergebnis& bau = nullptr, int32_t fassung = 0);
    OptBild Zustand(Fenster& fenster, std::u16string status, OptText meldung, bool mitBild,
                    std::vector<std::u16string> hinweise = {});
    Kette HoleKette(Fenster& fenster, double x, double y, Abbruch abbruch);

    static void PruefeGroesse(double breite, double hoehe, double skalierung);
    static std::u16string PruefeBild(const Designer::VorschauInhalt& antwort);
    static CSharp::ITypeSymbol ElementTyp(const DokumentAnalyse& analyse, Ort ort);
    static std::u16string_view Klasse(const DokumentAnalyse& analyse);

    Analysator& analysator_;
    const Fabrik fabrik_;
    std::map<std::u16string, std::unique_ptr<Fenster>> fenster_; // by URI
    std::set<std::u16string> veraltete_;
};

} // namespace Tervan::UI::Larix::Sprachserver
