#pragma once

#include "basis/aufgaben/Aufgabe.h"
#include "basis/aufgaben/CancellationToken.h"
#include "basis/json/Json.h"
#include "basis/objekte/Ereignis.h"
#include "global/jsonrpc/NachrichtenLeser.h"
#include "global/jsonrpc/NachrichtenSchreiber.h"

#include <unordered_map>

namespace Tervan::Global {

/// One side of a connection on which both ask and tell in JSON, whatever their protocol. Nothing that the
/// other side does ends in an exception here or holds anybody up; only the end of the streams ends the
/// connection. Started, it lives until then, so its owner has to dispose it.
class Nachrichtenverbindung : public Objekt {
public:
    using Protokoll = std::function<void(std::u16string_view zeile)>;

    /// Begins to read; handlers should stand by then.
    void Starte();
    /// Fails the open requests, on both sides. What was sent still goes out.
    void Dispose();
    bool IstGetrennt() const { return getrennt_; }
    /// Waits until the other side has read most of what was sent.
    void WarteAufPlatz() { aus_->WarteAufPlatz(); }
    /// Raised once, on the thread that noticed it.
    Ereignis<> Getrennt;
    /// When the other side was heard last, in JetztMs(); 0 before.
    int64_t ZuletztGehoert() const { return gehoert_; }

protected:
    /// The name is that of the protocol, for the log and the thread.
    Nachrichtenverbindung(const char* name, Ref<Strom> ein, Ref<Strom> aus, Protokoll protokoll);

    // What the protocol brings; called on the thread that reads ------------------
    virtual void Verarbeite(Json nachricht) = 0;
    virtual void BeiKeinemJson() = 0;
    /// A message was too large to be read.
    virtual void BeiZuLanger(std::string_view /*anfang*/) {}

    // Own requests; any thread may ask --------------------------------------------
    virtual void SendeFrage(int64_t nummer, const std::u16string& name, const Json& inhalt) = 0;
    virtual void BeiVerzicht(int64_t /*nummer*/) {}
    virtual std::exception_ptr Trennfehler(std::u16string name) = 0;
    /// Whoever is at work for the other side gives up.
    virtual void BeiTrennung() = 0;

    struct Offene {
        std::u16string Name;
        Aufgabenquelle<Json> Quelle;
    };
    /// Waits as long as the other side takes.
    Aufgabe<Json> Frage(std::u16string name, Json inhalt, CancellationToken abbruch);
    /// Whoever takes it out settles it.
    std::optional<Offene> NimmOffene(int64_t nummer);
    int64_t NaechsteNummer() { return ++letzteNummer_; }

    void Sende(std::string_view nachricht);
    void Protokolliere(std::initializer_list<std::u16string_view> teile) noexcept;
    /// "Typename: message", as logs and answers say it.
    static std::u16string Angaben(const std::exception_ptr& fehler);

    static constexpr int32_t Hoechsttiefe = 64;       ///< of a message
    static constexpr int32_t HoechstensLaufende = 64; ///< requests of the other side

    std::mutex sperre_; // never held while anybody is called

private:
    void Lesen();
    void LiesNachricht(std::string_view inhalt);
    void Trenne();

    const char* const name_;
    const Ref<Strom> ein_, aus_;
    NachrichtenLeser leser_;
    NachrichtenSchreiber schreiber_;
    const Protokoll protokoll_;
    std::atomic<bool> getrennt_ = false, gestartet_ = false;
    std::atomic<int64_t> letzteNummer_ = 0, gehoert_ = 0;
    std::unordered_map<int64_t, Offene> offene_;
};

} // namespace Tervan::Global
