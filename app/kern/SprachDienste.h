#pragma once

#include "app/kern/DiagnosenSammlung.h"
#include "app/kern/IStudioOberflaeche.h"
#include "app/kern/LspKunde.h"
#include "app/kern/SprachRegister.h"
#include "basis/aufgaben/Aufgabensperre.h"
#include "basis/prozesse/Prozess.h"

#include <set>

namespace Tervan::UI::Larix {
struct VorschauBild;
}

namespace Tervan::Studio {

class HostAnschluss;

/// Runs the language servers: one for a language, started when an extension asks for it. A server that dies
/// is started again, with all documents, until it has died three times within a minute.
///
/// Any thread may use it; events come on whatever thread caused them. DisposeAsync ends it.
class SprachDienste final : public Objekt {
public:
    using Wahltext = std::optional<std::u16string>;

    /// What servers ask to be done to documents runs on the thread that makes this object.
    SprachDienste(std::shared_ptr<IStudioOberflaeche> ui, Ref<DiagnosenSammlung> diagnosen,
                  std::function<int64_t()> uhr = JetztMs);
    ~SprachDienste() override;
    Aufgabe<> DisposeAsync();

    /// Lets extensions start servers, and tells them how they are. To be called once, before anything starts.
    void Verbinde(HostAnschluss& host, Ref<SprachRegister> sprachen);
    /// The value of a setting, for servers that ask. To be set before anything starts.
    std::function<Json(std::u16string_view schluessel)> Einstellung;
    /// Applies the edit that a server wants; gives the reason when that didn't work. To be set before
    /// anything starts.
    std::function<Aufgabe<std::optional<std::u16string>>(Global::Lsp::LspBearbeitung)> BearbeitungenAnwenden;
    /// What lies above a file, as far as the user doesn't trust it. To be set before anything starts.
    std::function<Aufgabe<Baudaten::Umfeld>(Baudaten::Umfeld)> OhneVertrautes;
    /// For servers that start from now on. Those of another folder hear of no file any more.
    void SetzeArbeitsordner(std::u16string ordner);

    // Servers ------------------------------------------------------------------

    /// Language, state ("startet", "bereit", "neugestartet" or "angehalten") and the reason for the last one;
    /// for a server that is ready, what it does without.
    Ereignis<const std::u16string&, const std::u16string&, const Wahltext&> ZustandGeaendert;
    /// Language, method and parameters of what a server tells and nobody here knows.
    Ereignis<const std::u16string&, const std::u16string&, const Json&> Gemeldet;
    /// A file with settings that a server does without until the user trusts the folder.
    Ereignis<const std::u16string&> EinstellungenAusgelassen;
    /// A new picture of a page that a language server previews.
    Ereignis<const UI::Larix::VorschauBild&> VorschauGezeichnet;

    /// Takes the place of a server that runs. Why it couldn't be started, or nothing; whether it works, the
    /// state tells later.
    Aufgabe<Wahltext> StarteAsync(SprachStartParameter start);
    Aufgabe<> NeuStartenAsync(std::u16string sprache);
    /// Null while there is no server that answers.
    Ref<LspKunde> Kunde(const std::u16string& sprache) const;
    /// Whether the server says that it is still reading the folder: it knows only some of the names then.
    bool LiestOrdner(const std::u16string& sprache) const;
    /// What the user needs for it, where the server formats nothing; mostly empty.
    std::u16string OhneFormat(const std::u16string& sprache) const;
    /// Where the output of the server stands.
    std::u16string KanalVon(std::u16string_view sprache) const;

    // Documents ----------------------------------------------------------------

    /// Known from now on to every server of its language, also to those that start later.
    void Oeffne(Ref<LspDokument> dokument);
    /// Sends what has changed since the last time.
    void Aendere(const Ref<LspDokument>& dokument);
    void Speichere(const Ref<LspDokument>& dokument);
    void Schliesse(const Ref<LspDokument>& dokument);

    /// What others than the editors have written.
    void MerkeGeschriebene(const std::vector<std::u16string>& pfade);
    /// To be awaited before a question about all files: servers that remember them look at a written one
    /// again only when it is opened.
    Aufgabe<> LasseLesenAsync(std::u16string sprache);

private:
    struct Server {
        Ref<Prozess> Programm;
        Ref<Global::RpcGegenstelle> Rpc;
        Ref<LspKunde> Kunde;
    };
    /// What is known of a language.
    struct Eintrag : Objekt {
        explicit Eintrag(std::u16string sprache) : Sprache(std::move(sprache)) {}
        const std::u16string Sprache;
        Aufgabensperre Reihe;     // starts and stops come one after the other
        Aufgabensperre Lesereihe; // who comes later also waits for what is being read
        Aufgabensperre Leseplaetze{4};

        // Under the lock of the services:
        std::optional<SprachStartParameter> Start;
        std::u16string Startordner; // that was open when somebody asked for it
        Studio::SprachDienste::Server Server;
        bool Bereit = false;
        Wahltext Luecke;        // what this server does without
        int32_t Generation = 0; // grows with every start and stop; calls from older servers do nothing
        std::vector<int64_t> Abstuerze;
        std::vector<Ref<LspDokument>> Dokumente;
        std::set<std::u16string> Geschriebene;
        std::vector<Ref<LspDokument>> Gelesene; // of them, open for the server only
        Json Lesevorgang;                       // its token while the server reads the folder
        struct Ausgabemenge {                   // within a minute
            int64_t Beginn = 0;
            int32_t Zeilen = 0;
        };
        Ausgabemenge Protokoll, Meldungen; // a busy log hides no warning
    };

    Ref<Eintrag> Finde(const std::u16string& sprache) const;
    Ref<Eintrag> FindeOderLege(const std::u16string& sprache);

    // Under the entry's Reihe:
    Wahltext Starte(const Ref<Eintrag>& eintrag, bool neustart);
    Aufgabe<> Stoppe(Ref<Eintrag> eintrag);

    Server Verbinde(const Ref<Eintrag>& eintrag, const Ref<Prozess>& prozess, int32_t generation);
    Aufgabe<> Initialisiere(Ref<Eintrag> eintrag, Ref<LspKunde> kunde, SprachStartParameter start,
                            int32_t generation, bool neustart);
    bool WirdBereit(Eintrag& eintrag, int32_t generation, std::vector<Ref<LspDokument>>& dokumente);
    bool IstAktuell(const Eintrag& eintrag, int32_t generation) const;
    Aufgabe<> BeiTrennung(Ref<Eintrag> eintrag, int32_t generation);
    void Trenne(const Ref<Eintrag>& eintrag, const Server& server);
    Aufgabe<> StoppeFuerImmer(Ref<Eintrag> eintrag);
    void Setze(const Ref<Eintrag>& eintrag, std::u16string_view zustand, const Wahltext& grund = {});

    Aufgabe<> LasseLesenAsync(Ref<Eintrag> eintrag, Ref<LspKunde> kunde, std::u16string pfad);
    void Ziehe(const Ref<LspKunde>& kunde, const Ref<LspDokument>& dokument);
    Aufgabe<> ZieheDiagnosenAsync(Ref<LspKunde> kunde, Ref<LspDokument> dokument);
    void Schreibe(std::u16string_view sprache, std::u16string_view zeile);
    void SucheLuecke(const Ref<Eintrag>& eintrag, std::u16string_view zeile);
    void SchreibeGedrosselt(Eintrag& eintrag, std::u16string_view zeile,
                            Eintrag::Ausgabemenge Eintrag::*menge = &Eintrag::Protokoll);

    // What servers ask and tell
    void MeldeAn(Global::RpcGegenstelle& rpc, const Ref<Eintrag>& eintrag);
    void BeiDiagnosen(Eintrag& eintrag, const Json& parameter);
    void BeiMeldung(Eintrag& eintrag, const Global::Lsp::ShowMessageParams& meldung);
    void BeiFortschritt(Eintrag& eintrag, const Json& parameter);
    void SetzeLesestand(const Eintrag& eintrag, const Wahltext& stand);
    Json Konfiguration(const Global::Lsp::ConfigurationParams& parameter) const;
    void ZieheAlle(const Eintrag& eintrag);
    Aufgabe<Global::Lsp::ApplyWorkspaceEditResult> WendeAn(Json edit);

    // What extensions ask
    Aufgabe<Wahltext> BeiStarten(SprachStartParameter start);
    Aufgabe<Json> BeiFragen(SprachFrageParameter frage, CancellationToken abbruch);
    void BeiMelden(const SprachMeldungParameter& meldung);
    bool Gehoert(const std::u16string& sprache, const std::u16string& erweiterung) const;

    const std::shared_ptr<IStudioOberflaeche> ui_;
    const Ref<DiagnosenSammlung> diagnosen_;
    const std::function<int64_t()> uhr_;
    const std::shared_ptr<SynchronizationContext> heimat_ = SynchronizationContext::Aktuell();
    Ref<SprachRegister> sprachen_ = Neu<SprachRegister>();

    mutable std::mutex sperre_; // guards what follows; never held while anybody is called
    std::map<std::u16string, Ref<Eintrag>> eintraege_;
    std::u16string arbeitsordner_;
    bool beendet_ = false;
};

} // namespace Tervan::Studio
