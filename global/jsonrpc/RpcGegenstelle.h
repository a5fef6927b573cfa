#pragma once

#include "basis/json/JsonForm.h"
#include "global/jsonrpc/Nachrichtenverbindung.h"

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

/// One side of a JSON-RPC 2.0 connection. Requests of the other side run in the pool, up to 64 at once.
/// Notifications are handled in their order on the thread that reads, so their handlers have to be short.
class RpcGegenstelle final : public Nachrichtenverbindung {
public:
    RpcGegenstelle(Ref<Strom> ein, Ref<Strom> aus, Protokoll protokoll = {});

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

    void Verarbeite(Json nachricht) override;
    void BeiKeinemJson() override;
    void BeiZuLanger(std::string_view anfang) override;
    void Anfrage(const std::u16string& methode, Json id, Json parameter);
    Aufgabe<> Bearbeite(Anfragebehandler behandler, Json id, Json parameter, CancellationTokenSource quelle);
    void Meldung(const std::u16string& methode, Json parameter);
    void Beantworte(Json& nachricht);

    void SendeFrage(int64_t nummer, const std::u16string& methode, const Json& parameter) override;
    void BeiVerzicht(int64_t nummer) override;
    std::exception_ptr Trennfehler(std::u16string methode) override;
    void BeiTrennung() override;
    struct Teil { // texts of documents are long: nothing is copied
        std::string_view Name;
        const Json& Wert;
    };
    void Sende(std::initializer_list<Teil> teile);
    void SendeFehler(const Json& id, int32_t code, std::u16string text);

    std::unordered_map<std::u16string, Anfragebehandler> anfragebehandler_;
    std::unordered_map<std::u16string, Meldungsbehandler> meldungsbehandler_;
    std::unordered_map<std::string, CancellationTokenSource>
        laufende_; // of the other side, by their id as written
    int32_t laufendeZahl_ = 0;
};

} // namespace Tervan::Global
