#pragma once

#include "basis/aufgaben/CancellationToken.h"
#include "global/jsonrpc/RpcGegenstelle.h"

#include <chrono>
#include <condition_variable>
#include <deque>
#include <thread>

namespace Tervan::UI::Larix::Sprachserver {

using Global::JsonRpcFehler;

/// Codes that the language server protocol adds.
enum : int32_t {
    NichtInitialisiert = -32002,
    GrenzeErreicht = -32802,
    Abgelehnt = -32803, ///< the request was understood, but can't be done
};

struct RpcOptionen {
    std::function<int64_t()> Uhr; ///< rising; empty for the clock of the system
    int64_t TakteProSekunde = 1'000'000'000;
    std::function<void(std::u16string_view zeile)> Protokoll; ///< empty for the standard error stream
    int64_t MaxWarteschlange = 64 << 20;                      ///< in bytes
    int32_t MaxOffen = 64;                                    ///< requests at once
    int32_t EimerGroesse = 200;                               ///< requests in a burst
    int32_t EimerProSekunde = 100;
    /// Comes on another thread when the client has gone and somebody still works for it some seconds later.
    std::function<void()> Verwaist;
    std::chrono::milliseconds Geduld{5'000};
};

struct RpcZaehler {
    std::atomic<int32_t> Ausnahmen = 0, Leerlaeufe = 0, Rueckstaus = 0, Abgebrochene = 0, Gelesene = 0,
                         Verworfene = 0;
};

/// The server's side of a connection. One thread reads, checks and limits what comes in; all handlers run one
/// by one, in the order of their messages, on the thread that called Lauf. Work that can wait runs when there
/// is nothing else to do, and is cancelled by the next message.
class Verbindung {
public:
    Verbindung(Ref<Strom> ein, Ref<Strom> aus, RpcOptionen optionen = {});
    ~Verbindung();

    /// Until the client says "exit" or is gone. 0 if it had said "shutdown" before.
    int32_t Lauf();

    // Before the start ------------------------------------------------------------

    /// A handler may fail with a JsonRpcFehler, which is then the answer. Undefiniert answers null.
    template <typename P>
    void Anfrage(std::u16string methode, std::function<Json(P, const CancellationToken&)> behandler) {
        anfragen_[methode] = [methode, behandler = std::move(behandler)](Json parameter,
                                                                         const CancellationToken& abbruch) {
            return behandler(Lies<P>(methode, std::move(parameter)), abbruch);
        };
    }
    template <typename P>
    void Meldung(std::u16string methode, std::function<void(P)> behandler) {
        meldungen_[methode] = [methode, behandler = std::move(behandler)](Json parameter) {
            behandler(Lies<P>(methode, std::move(parameter)));
        };
    }
    std::function<void(const CancellationToken&)> Leerlauf;

    // To the client ---------------------------------------------------------------

    template <typename P>
    void Sende(std::u16string_view methode, const P& parameter) {
        Schreibe(Json::Objekt{{u"jsonrpc", u"2.0"}, {u"method", methode}, {u"params", NachJson(parameter)}});
    }
    /// Asks for something whose answer doesn't matter.
    void Bitte(std::u16string_view methode, Json parameter);

    void Protokolliere(std::u16string_view zusammenhang, const std::exception_ptr& fehler) noexcept;
    const RpcZaehler& Zaehler() const { return zaehler_; }

private:
    enum class Zustand : uint8_t { Neu, Initialisiert, Heruntergefahren, Beendet };
    struct Eingang {
        std::u16string Methode;
        Json Parameter;
        std::string Id; // as written; empty for notifications
        int64_t Groesse = 0;
        CancellationTokenSource Abbruch;
    };

    template <typename P>
    static P Lies(const std::u16string& methode, Json parameter) {
        if constexpr (std::is_same_v<P, Json>) {
            return parameter;
        } else {
            if (!parameter.IstObjekt())
                throw JsonRpcFehler(JsonRpcFehler::FalscheParameter,
                                    methode + u": Parameter fehlen oder sind kein Objekt.");
            try {
                return VonJson<P>(parameter);
            } catch (const FormatException&) {
                throw JsonRpcFehler(JsonRpcFehler::FalscheParameter, methode + u": Parameter passen nicht.");
            }
        }
    }

    // On the thread that reads
    void LiesAlles();
    void Nimm(std::string_view nachricht);
    void BrichAb(const Json& parameter);
    bool NimmMeldungAn(std::u16string_view methode);
    bool NimmAusEimer();
    bool OeffneAnfrage(const Eingang& eingang);
    void ReiheEin(Eingang eingang);

    // On the thread of Lauf
    std::optional<Eingang> Naechster(std::unique_lock<std::mutex>& halt, bool gearbeitet);
    void LaufeLeer(std::unique_lock<std::mutex>& halt);
    void BearbeiteMeldung(Eingang& eingang);
    void BearbeiteAnfrage(Eingang& eingang);
    Json Beantworte(Eingang& eingang);

    void SendeErgebnis(const std::string& id, const Json& ergebnis);
    void SendeFehler(const std::string& id, int32_t code, std::u16string text);
    void Schreibe(const Json& nachricht);
    int64_t Jetzt() const;

    const Ref<Strom> ein_;
    Global::NachrichtenLeser leser_;
    Global::NachrichtenSchreiber schreiber_;
    const RpcOptionen optionen_;
    RpcZaehler zaehler_;
    std::unordered_map<std::u16string, std::function<Json(Json, const CancellationToken&)>> anfragen_;
    std::unordered_map<std::u16string, std::function<void(Json)>> meldungen_;
    Zustand zustand_ = Zustand::Neu; // changed on the thread of Lauf, under the lock
    bool sauber_ = false;            // "shutdown" came before "exit"
    int64_t letzteBitte_ = 0;
    std::thread faden_;

    std::mutex sperre_; // for all that follows
    std::condition_variable wecker_;
    std::deque<Eingang> schlange_;
    int64_t wartend_ = 0; // bytes
    std::unordered_map<std::string, CancellationTokenSource> offene_;
    std::optional<CancellationTokenSource> leerlauf_;
    double marken_;
    int64_t gefuellt_;
    bool zuEnde_ = false, exitGesehen_ = false, gelaufen_ = false;
};

} // namespace Tervan::UI::Larix::Sprachserver
