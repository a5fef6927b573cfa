#pragma once

#include "global/jsonrpc/Nachrichtenverbindung.h"

namespace Tervan::Global::Dap {

/// Why a debug adapter did not do what it was asked for. The message is for the user.
class DapFehler : public Ausnahme {
public:
    DapFehler(std::u16string befehl, std::u16string nachricht, bool istGetrennt = false)
        : Ausnahme(std::move(nachricht)), befehl_(std::move(befehl)), istGetrennt_(istGetrennt) {}
    const std::u16string& Befehl() const { return befehl_; }
    /// The connection is lost; otherwise the adapter refused.
    bool IstGetrennt() const { return istGetrennt_; }
    const char* Typname() const noexcept override { return "DapFehler"; }

private:
    std::u16string befehl_;
    bool istGetrennt_;
};

namespace DapGrenzen {
/// Texts of adapters may have any length; what is too long ends in "…".
std::u16string Kuerze(std::u16string_view text);
} // namespace DapGrenzen

/// The studio's side of a connection to a debug adapter. Requests of the adapter run in the pool, up to 64 at
/// once. Events are handled in their order on the thread that reads, so their handlers have to be short.
/// Disposed, it forgets its handlers.
class DapGegenstelle final : public Nachrichtenverbindung {
public:
    using Anfragebehandler = std::function<Aufgabe<Json>(Json argumente, CancellationToken)>;
    using Ereignisbehandler = std::function<void(const Json& inhalt)>;

    DapGegenstelle(Ref<Strom> ein, Ref<Strom> aus, Protokoll protokoll = {});

    static DapFehler Getrenntfehler(std::u16string befehl);

    /// The body of the answer; undefined when it has none. Waits as long as the adapter takes. Fails with a
    /// DapFehler.
    Aufgabe<Json> FrageAsync(std::u16string befehl, Json argumente = {}, CancellationToken abbruch = {}) {
        return Frage(std::move(befehl), std::move(argumente), std::move(abbruch));
    }

    /// A later handler of the same name takes the place of the earlier one.
    void Behandle(std::u16string befehl, Anfragebehandler behandler);
    void BeiEreignis(std::u16string ereignis, Ereignisbehandler behandler);

private:
    void Verarbeite(Json nachricht) override;
    void BeiKeinemJson() override;
    void Antwort(Json& nachricht);
    void MeldeEreignis(const std::u16string& name, const Json& inhalt);
    void Anfrage(int64_t nummer, std::u16string befehl, Json argumente);
    Aufgabe<> Bearbeite(Anfragebehandler behandler, int64_t nummer, std::u16string befehl, Json argumente);
    void Antworte(int64_t nummer, std::u16string_view befehl, const std::optional<std::u16string>& fehler,
                  Json inhalt = {});

    void SendeFrage(int64_t nummer, const std::u16string& befehl, const Json& argumente) override;
    void Schreibe(int64_t nummer, Json::Objekt nachricht);
    std::exception_ptr Trennfehler(std::u16string befehl) override;
    void BeiTrennung() override;

    const CancellationTokenSource abbruch_; // for the handlers at work
    std::atomic<int32_t> laufende_ = 0;
    std::unordered_map<std::u16string, Anfragebehandler> anfragebehandler_;
    std::unordered_map<std::u16string, Ereignisbehandler> ereignisbehandler_;
};

} // namespace Tervan::Global::Dap
