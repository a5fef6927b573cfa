#pragma once

#include "larix/dokument/Abhaengigkeiten.h"
#include "larix/dokument/Fundbuch.h"
#include "larix/dokument/Schreiber.h"
#include "larix/projekt/Arbeitsbereich.h"
#include "larix/server/Dokumentablage.h"
#include "larix/server/Kontextleser.h"
#include "larix/server/Ordnerwache.h"
#include "larix/uebersetzer/Uebersetzer.h"

#include <map>
#include <set>

namespace Tervan::UI::Larix::Sprachserver {

/// All that is known of a document in one state of it and of its project.
struct DokumentAnalyse {
    std::u16string Uri;
    std::shared_ptr<const Schnappschuss> Stand;
    std::u16string GeneratorPfad; // the name under which the translator knows it
    Larix::Dokument Dokument;
    std::u16string Unbrauchbar; // why the text isn't the client's
    std::u16string Fehler;      // why only the form was checked, or what the project lacks

    // With a project:
    Ref<Projektstand> Projekt;
    int32_t Projektnummer = 0;
    std::optional<Larix::Eingabe> Eingabe;
    EquatableArray<Woerterbuch> Tabellen;
    std::optional<Larix::Ausgabe> Ausgabe; // none for what is not well-formed
    std::shared_ptr<const Fundbuch> Funde;

    int32_t Generation = 0; // of the markup files that it was compared with last

    const EquatableArray<DiagnoseInfo>& Diagnosen() const {
        return Ausgabe ? Ausgabe->Diagnosen : Dokument.Diagnosen;
    }
    const CSharp::Compilation* Kompilation() const { return Projekt ? Projekt->Kompilation.get() : nullptr; }
};

/// What a request about a place starts from.
struct Sicht {
    std::shared_ptr<const DokumentAnalyse> Analyse;
    Sprachserver::Kontext Kontext;
    size_t Offset = 0;
    std::shared_ptr<const Fundbuch> Funde;   // of a mended text while the real one is broken
    const ElementKontext* Element = nullptr; // one of theirs
};

/// How often the expensive steps were taken.
struct AnalyseZaehler {
    int32_t Uebersetzungen = 0, Gelesene = 0, Tabellen = 0, Reparaturen = 0, Nachgesehene = 0;
};

/// Understands the open documents and keeps each step of that as long as it is true, so that an edit costs
/// only what it changes. Belongs to one thread.
class Analysator {
public:
    using Ergebnis = std::shared_ptr<const DokumentAnalyse>;

    Analysator(Dokumentablage& dokumente, Arbeitsbereich& bereich);

    /// Null for documents that are not open.
    Ergebnis Analyse(const std::u16string& uri, const CancellationToken& abbruch);
    std::optional<Sicht> SichtAuf(const std::u16string& uri, Lsp::Position stelle,
                                  const CancellationToken& abbruch);

    /// What the translator finds in a document, also while that is not well-formed.
    std::shared_ptr<const Fundbuch> AlleFunde(const Ergebnis& analyse, const CancellationToken& abbruch);

    /// Of any markup file, as the client sees it. Null when it doesn't exist.
    Ergebnis AnalyseDatei(const std::u16string& pfad, const Ref<Projektstand>& projekt,
                          const CancellationToken& abbruch);
    std::optional<Eingabe> EingabeDatei(const std::u16string& pfad, const Ref<Projektstand>& projekt,
                                        const CancellationToken& abbruch);
    std::vector<std::u16string> OffeneDateien() const;

    /// A markup file on the disk.
    void DateiGeaendert(const std::u16string& pfad);
    /// Others may have changed files, and nobody knows which.
    void SiehNach();

    /// Forgets what new analyses have replaced. That takes time, so nobody should wait for an answer just
    /// now.
    void Raeume() { ersetzte_.clear(); }

    /// Another one whenever some page but this one may have changed. For those who have just asked for its
    /// analysis.
    std::vector<int32_t> StandDerAnderen(std::u16string_view pfad) const;

    /// Another one when a file on the disk was found to have changed.
    int32_t Dateistand() const { return dateistand_; }

    /// The documents whose diagnostics may have changed.
    std::set<std::u16string> Faellig;
    void MarkiereAlle();

    const AnalyseZaehler& Zaehler() const { return zaehler_; }
    static std::u16string LiesDatei(const std::u16string& pfad);

private:
    /// Which state of a file something was made from.
    struct Kennung {
        int64_t Zeit = 0, Laenge = Fehlt;
        static constexpr int64_t Fehlt = -1, Offen = -2; // an open one has its number in place of the time
        bool operator==(const Kennung&) const = default;
    };
    struct Gelesen {
        Sprachserver::Analysator::Kennung Kennung;
        Larix::Dokument Dokument;
    };
    struct Tabelle {
        Sprachserver::Analysator::Kennung Kennung;
        Ref<CSharp::Compilation> Kompilation;
        Larix::Woerterbuch Woerterbuch;
    };
    struct Nachgesehen {
        Sprachserver::Analysator::Kennung Kennung;
        int32_t Plattenstand;
    };
    /// The pages of a project together.
    struct Seitenwissen {
        Ref<Projektstand> Projekt;
        int32_t Generation = 0, Plattenstand = 0;
        std::vector<std::u16string> Offene; // the open documents
        std::vector<Uebersetzer::Seitenklasse> Klassen;

        struct {
            Ref<CSharp::Compilation> Kompilation;
            int32_t Plattenstand = 0, Dokumentstand = 0;
            std::vector<std::u16string> Offene;
            EquatableArray<Woerterbuch> Alle;
        } Tabellen;
    };
    struct Repariert {
        Ergebnis Analyse;
        std::u16string Text;
        std::shared_ptr<const Fundbuch> Funde;
    };

    static Kennung KennungVon(const OffenesDokument& offen) {
        return {offen.Aenderungsnummer, Kennung::Offen};
    }
    Kennung KennungVon(const std::u16string& pfad);
    static Kennung Inspiziere(const std::u16string& pfad);
    static std::u16string GeneratorPfad(const OffenesDokument& offen) {
        return offen.Pfad.empty() ? offen.Uri : offen.Pfad;
    }

    Arbeitsbereich::Antwort Projekt(const std::u16string& pfad, const CancellationToken& abbruch);
    const Dokument& LiesOffenes(const OffenesDokument& offen);
    const Dokument& LiesVonPlatte(const std::u16string& pfad);
    Dokument Lies(std::u16string pfad, std::u16string text);
    template <typename F>
    void FuerAndere(const Projektstand& projekt, const std::u16string& pfad, const CancellationToken& abbruch,
                    F&& besuche);
    bool SindErklaert(const Projektstand& projekt, Seitenwissen& bekannt);
    void ErklaereSeiten(Projektstand& projekt, const CancellationToken& abbruch);
    const EquatableArray<Woerterbuch>& Tabellen(const Projektstand& projekt,
                                                const CancellationToken& abbruch);
    const Woerterbuch& HoleTabelle(const std::u16string& pfad, const Kennung& kennung,
                                   const Dokument& dokument, const Projektstand& projekt,
                                   const CancellationToken& abbruch);
    Ergebnis Analysiere(const OffenesDokument& offen, const Arbeitsbereich::Antwort& projekt,
                        const CancellationToken& abbruch);
    void Uebersetze(DokumentAnalyse& analyse, const CancellationToken& abbruch);
    Ergebnis Merke(DokumentAnalyse neue);
    Ergebnis Behalte(const Ergebnis& alte, const OffenesDokument& offen, const Dokument& dokument);
    std::shared_ptr<const Fundbuch> FundeIn(const DokumentAnalyse& analyse, std::u16string reparierter,
                                            const CancellationToken& abbruch);
    std::shared_ptr<const Fundbuch> FundeNachReparatur(const Ergebnis& analyse, const Kontext& kontext,
                                                       size_t offset, const CancellationToken& abbruch);

    Dokumentablage& dokumente_;
    Arbeitsbereich& bereich_;
    AnalyseZaehler zaehler_;
    std::map<std::u16string, Ergebnis> analysen_; // by URI, like the next one
    std::map<std::u16string, Repariert> reparaturen_;
    std::unordered_map<std::u16string, Gelesen> gelesene_; // by path, like the next ones
    std::unordered_map<std::u16string, Tabelle> tabellen_;
    std::unordered_map<std::u16string, Nachgesehen> platte_;
    std::unordered_map<std::u16string, std::optional<Uebersetzer::Seitenklasse>> seitenklassen_;
    std::unordered_map<std::u16string, Seitenwissen> seiten_; // by project file
    std::vector<Ergebnis> ersetzte_;
    int32_t generation_ = 0;   // rises with each change of a markup file
    int32_t plattenstand_ = 0; // rises when files on the disk may have changed
    int32_t dateistand_ = 0;   // rises when one of them was found to have changed

    Ordnerwache wache_;
    std::unordered_map<std::u16string, int64_t> geprueft_; // when the disk was looked at, by project file
};

} // namespace Tervan::UI::Larix::Sprachserver
