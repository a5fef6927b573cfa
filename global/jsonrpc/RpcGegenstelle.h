#pragma once

#include "basis/aufgaben/Aufgabe.h"
#include "basis/aufgaben/CancellationToken.h"
#include "basis/json/JsonForm.h"
#include "basis/objekte/Ereignis.h"
#include "global/jsonrpc/NachrichtenLeser.h"
#include "global/jsonrpc/NachrichtenSchreiber.h"

namespace Tervan::Global {

/// An error with the code and text that JSON-RPC carries, in both directions.
class JsonRpcFehler : public Ausnahme {
public:
    enum : int32_t {
        KeinJson = -32700,
        KeineNachricht = -32600,
        UnbekannteMethode = -32601,
        FalscheParameter = -32602,
        Intern = -32603,
        Abgebrochen = -32800,
        Getrennt = -32099, ///< only for own callers, never sent
    };

    JsonRpcFehler(int32_t code, std::u16string nachricht) : Ausnahme(std::move(nachricht)), code_(code) {}
    int32_t Code() const { return code_; }
    const char* Typname() const noexcept override { return "JsonRpcFehler"; }

private:
    int32_t code_;
};

/// One side of a JSON-RPC 2.0 connection. Both may ask and tell at any time, from any thread. Nothing that
/// the other side does ends in an exception here or holds anybody up; only the end of the streams ends the
/// connection. Started, it lives until then, so its owner has to dispose it.
///
/// Requests of the other side run in the pool, up to 64 at once. Notifications are handled in their order on
/// the thread that reads, so their handlers have to be short.
class RpcGegenstelle final : public Objekt {
public:
    using Protokoll = std::function<void(std::u16string_view zeile)>;

    RpcGegenstelle(Ref<Strom> ein, Ref<Strom> aus, Protokoll protokoll = {});

    /// Begins to read; handlers should stand by then.
    void Starte();
    /// Fails the open requests, on both sides. What was sent still goes out.
    void Dispose();
    bool IstGetrennt() const { return getrennt_; }
    /// Raised once, on the thread that noticed it.
    Ereignis<> Getrennt;

    // To the other side --------------------------------------------------------

    /// Waits as long as the other side takes; cancelling tells it, too. Fails with its JsonRpcFehler.
    template <typename TE = Json, typename TP>
    Aufgabe<TE> FrageAsync(std::u16string methode, const TP& parameter, CancellationToken abbruch = {}) {
        if constexpr (std::is_same_v<TE, Json>)
            return Frage(std::move(methode), NachJson(parameter), std::move(abbruch));
        else
            return Umgeformt<TE>(Frage(std::move(methode), NachJson(parameter), std::move(abbruch)));
    }
    /// Sends nothing once disconnected.
    template <typename TP>
    void Melde(std::u16string_view methode, const TP& parameter) {
        Sende({{"method", methode}, {"params", NachJson(parameter)}});
    }

    // From the other side ------------------------------------------------------

    /// A later handler of the same method takes the place of the earlier one. Those that take a Json get it
    /// as it came, undefined if it is missing.
    template <typename TP, typename TE>
    void Behandle(std::u16string methode, std::function<Aufgabe<TE>(TP, CancellationToken)> behandler) {
        Trage(std::move(methode),
              [behandler = std::move(behandler)](Json parameter, CancellationToken abbruch) {
                  return AlsJson(behandler(LiesParameter<TP>(std::move(parameter)), std::move(abbruch)));
              });
    }
    template <typename TP>
    void BeiMeldung(std::u16string methode, std::function<void(TP)> behandler) {
        TrageMeldung(std::move(methode), [behandler = std::move(behandler)](Json parameter) {
            behandler(LiesParameter<TP>(std::move(parameter)));
        });
    }
    /// Takes the notifications without a handler of their own. To be set before the start.
    std::function<void(const std::u16string& methode, Json parameter)> BeiSonstigerMeldung;

    template <typename T>
    static T LiesParameter(Json parameter) {
        if (!std::is_same_v<T, Json> && (!parameter.IstDa() || parameter.IstNull()))
            throw JsonRpcFehler(JsonRpcFehler::FalscheParameter, u"Die Parameter fehlen.");
        try {
            return VonJson<T>(parameter);
        } catch (const FormatException& e) {
            throw JsonRpcFehler(JsonRpcFehler::FalscheParameter,
                                u"Die Parameter passen nicht: " + e.Nachricht());
        }
    }

private:
    using Anfragebehandler = std::function<Aufgabe<Json>(Json, CancellationToken)>;
    using Meldungsbehandler = std::function<void(Json)>;

    template <typename T>
    static Aufgabe<T> Umgeformt(Aufgabe<Json> antwort) {
        co_return VonJson<T>(co_await antwort);
    }
    template <typename T>
    static Aufgabe<Json> AlsJson(Aufgabe<T> ergebnis) {
        co_return NachJson(co_await std::move(ergebnis));
    }

    void Trage(std::u16string methode, Anfragebehandler behandler);
    void TrageMeldung(std::u16string methode, Meldungsbehandler behandler);

    void Lesen();
    void Verarbeite(std::string_view nachricht);
    void Anfrage(const std::u16string& methode, Json id, Json parameter);
    Aufgabe<> Bearbeite(Anfragebehandler behandler, Json id, Json parameter, CancellationTokenSource quelle);
    void Meldung(const std::u16string& methode, Json parameter);
    void Beantworte(Json& nachricht);

    Aufgabe<Json> Frage(std::u16string methode, Json parameter, CancellationToken abbruch);
    std::optional<Aufgabenquelle<Json>> NimmOffene(int64_t id);
    struct Teil { // texts of documents are long: nothing is copied
        std::string_view Name;
        const Json& Wert;
    };
    void Sende(std::initializer_list<Teil> teile);
    void SendeFehler(const Json& id, int32_t code, std::u16string text);
    void Trenne();
    void Protokolliere(std::initializer_list<std::u16string_view> teile) noexcept;

    Ref<Strom> ein_, aus_;
    NachrichtenLeser leser_;
    NachrichtenSchreiber schreiber_;
    const Protokoll protokoll_;
    std::atomic<bool> getrennt_ = false, gestartet_ = false;

    std::mutex sperre_; // never held while anybody is called
    std::unordered_map<std::u16string, Anfragebehandler> anfragebehandler_;
    std::unordered_map<std::u16string, Meldungsbehandler> meldungsbehandler_;
    std::unordered_map<int64_t, Aufgabenquelle<Json>> offene_; // own requests
    std::unordered_map<std::string, CancellationTokenSource>
        laufende_; // of the other side, by their id as written
    int64_t letzteId_ = 0;
    int32_t laufendeZahl_ = 0;
};

} // namespace Tervan::Global
