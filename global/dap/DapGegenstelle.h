#pragma once

#include "basis/aufgaben/Aufgabe.h"
#include "basis/aufgaben/CancellationToken.h"
#include "basis/json/Json.h"
#include "basis/objekte/Ereignis.h"
#include "global/jsonrpc/NachrichtenLeser.h"
#include "global/jsonrpc/NachrichtenSchreiber.h"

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

/// The studio's side of a connection to a debug adapter. Any thread may ask. Whatever the adapter sends,
/// nothing fails here and nobody is held up; only the end of the streams ends the connection. Started, it
/// lives until then, so its owner has to dispose it.
///
/// Requests of the adapter run in the pool, up to 64 at once. Events are handled in their order on the thread
/// that reads, so their handlers have to be short.
class DapGegenstelle final : public Objekt {
public:
    using Protokoll = std::function<void(std::u16string_view zeile)>;
    using Anfragebehandler = std::function<Aufgabe<Json>(Json argumente, CancellationToken)>;
    using Ereignisbehandler = std::function<void(const Json& inhalt)>;

    DapGegenstelle(Ref<Strom> ein, Ref<Strom> aus, Protokoll protokoll = {});

    /// Begins to read; handlers should stand by then.
    void Starte();
    /// Fails the open requests and forgets the handlers. What was sent still goes out.
    void Dispose();
    bool IstGetrennt() const { return getrennt_; }
    /// Raised once, on the thread that noticed it.
    Ereignis<> Getrennt;
    static DapFehler Getrenntfehler(std::u16string befehl);
    /// When the adapter was heard last, in JetztMs(); 0 before.
    int64_t ZuletztGehoert() const { return gehoert_; }

    /// The body of the answer; undefined when it has none. Waits as long as the adapter takes. Fails with a
    /// DapFehler.
    Aufgabe<Json> FrageAsync(std::u16string befehl, Json argumente = {}, CancellationToken abbruch = {}) {
        return Frage(std::move(befehl), std::move(argumente), std::move(abbruch));
    }

    /// A later handler of the same name takes the place of the earlier one.
    void Behandle(std::u16string befehl, Anfragebehandler behandler);
    void BeiEreignis(std::u16string ereignis, Ereignisbehandler behandler);

private:
    void Lesen();
    void Verarbeite(std::string_view inhalt);
    void Antwort(Json& nachricht);
    void MeldeEreignis(const std::u16string& name, const Json& inhalt);
    void Anfrage(int64_t nummer, std::u16string befehl, Json argumente);
    Aufgabe<> Bearbeite(Anfragebehandler behandler, int64_t nummer, std::u16string befehl, Json argumente);
    void Antworte(int64_t nummer, std::u16string_view befehl, const std::optional<std::u16string>& fehler,
                  Json inhalt = {});

    struct Offene {
        std::u16string Befehl;
        Aufgabenquelle<Json> Quelle;
    };
    Aufgabe<Json> Frage(std::u16string befehl, Json argumente, CancellationToken abbruch);
    std::optional<Offene> NimmOffene(int64_t nummer);
    void Schreibe(int64_t nummer, Json::Objekt nachricht);
    void Trenne();
    void Protokolliere(std::initializer_list<std::u16string_view> teile) noexcept;

    const Ref<Strom> ein_, aus_;
    NachrichtenLeser leser_;
    NachrichtenSchreiber schreiber_;
    const Protokoll protokoll_;
    const CancellationTokenSource abbruch_; // for the handlers at work
    std::atomic<bool> getrennt_ = false, gestartet_ = false;
    std::atomic<int64_t> letzteNummer_ = 0, gehoert_ = 0;
    std::atomic<int32_t> laufende_ = 0;

    std::mutex sperre_; // never held while anybody is called
    std::unordered_map<std::u16string, Anfragebehandler> anfragebehandler_;
    std::unordered_map<std::u16string, Ereignisbehandler> ereignisbehandler_;
    std::unordered_map<int64_t, Offene> offene_;
};

} // namespace Tervan::Global::Dap
