/*
 * Plays the adapter's side of the debug adapter protocol over two streams. Laufe reads messages on
 * the caller's thread and hands them to Beantworte, which notes them on the tape band_, then
 * answers from Aufnahme if there is a recording, or else from Bei before the built-in Inhalt;
 * Danach sends the events that follow. A test thread watches through Warte and Band, which share
 * band_ under sperre_. Bei, Datei and Aufnahme have no lock, so set them before Laufe starts or in
 * a handler that it runs.
 */
#pragma once

#include "basis/json/Json.h"
#include "basis/text/Text.h"
#include "global/jsonrpc/NachrichtenLeser.h"
#include "global/jsonrpc/NachrichtenSchreiber.h"

#include <condition_variable>
#include <map>
#include <thread>

namespace Tervan::Studio {

/// For tests: a debug adapter that behaves, but for what a test puts in `Bei`. Its program has ten lines,
/// stops in the first one, and ends with "continue".
class Probeadapter {
public:
    // Thrown by a handler in Bei and caught in Beantworte, as is Lehntab; neither lets Danach run.
    struct Schweigt {}; // no answer
    struct Lehntab {    // a refusal
        std::u16string Grund;
    };
    using Antwort = std::function<Json(const Json& argumente)>;

    Probeadapter(Ref<Strom> ein, Ref<Strom> aus) : leser_(std::move(ein)), schreiber_(std::move(aus)) {}

    /// The body of the answer to a command.
    std::map<std::u16string, Antwort> Bei;
    Json Koennen = Json::Objekt{{u"supportsConfigurationDoneRequest", true},
                                {u"supportsTerminateRequest", true},
                                {u"supportsSetVariable", true},
                                {u"supportsEvaluateForHovers", true}};

    /// Of its program.
    std::u16string Datei;
    /// What a real adapter said and heard, as [time, "<" or ">", message]: then that is all it knows.
    std::vector<Json> Aufnahme;

    /// Answers until the other side has gone.
    void Laufe() {
        for (auto n = leser_.Lies(); n.Art != Global::LeseArt::Ende; n = leser_.Lies())
            Beantworte(Json::Lies(n.Inhalt));
    }
    void Melde(std::u16string_view ereignis, Json inhalt = {}) {
        Sende({{u"type", u"event"}, {u"event", ereignis}, {u"body", std::move(inhalt)}});
    }
    void Frage(std::u16string_view befehl, Json argumente = {}) {
        Sende({{u"type", u"request"}, {u"command", befehl}, {u"arguments", std::move(argumente)}});
    }
    void Halte(std::u16string_view grund) {
        Melde(u"stopped", Json::Objekt{{u"reason", grund}, {u"threadId", 1}, {u"allThreadsStopped", true}});
    }

    /// What was asked and how it was answered, one line each: "next {"threadId":1}".
    std::string Band() {
        std::lock_guard halt(sperre_);
        // Empties the tape, so a later call returns just what is new, and Warte no longer finds
        // the lines taken here.
        return std::exchange(band_, {});
    }
    /// Waits until a line begins so. False after ten seconds.
    bool Warte(const std::string& zeile) {
        std::unique_lock halt(sperre_);
        // The added "\n" lets the first line match too and ties the match to a line's start:
        // "next" finds "next {"threadId":1}" but not the same word inside an argument.
        return neues_.wait_for(halt, std::chrono::seconds(10),
                               [&] { return ("\n" + band_).find("\n" + zeile) != std::string::npos; });
    }

private:
    void Beantworte(const Json& n) {
        const std::u16string befehl(n[u"command"].AlsText().value_or(u""));
        {
            std::lock_guard halt(sperre_);
            band_ += NachUtf8(n[u"type"] == Json(u"response") ? u"> " + befehl : befehl);
            const Json& inhalt = n[n[u"type"] == Json(u"response") ? u"body" : u"arguments"];
            (band_ += inhalt.IstDa() ? " " + inhalt.Schreibe() : "") += '\n';
        }
        // A request is on the tape before its answer is sent, so a test that Warte wakes can't
        // count on the answer being out.
        neues_.notify_all();
        if (n[u"type"] != Json(u"request"))
            return;
        if (!Aufnahme.empty())
            return Spiele(n);
        Json::Objekt antwort{{u"type", u"response"}, {u"request_seq", n[u"seq"]}, {u"command", befehl}};
        try {
            const auto eigene = Bei.find(befehl);
            Json inhalt =
                eigene == Bei.end() ? Inhalt(befehl, n[u"arguments"]) : eigene->second(n[u"arguments"]);
            antwort.push_back({u"success", true});
            antwort.push_back({u"body", std::move(inhalt)});
        } catch (const Lehntab& e) {
            antwort.push_back({u"message", e.Grund});
            return Sende(std::move(antwort));
        } catch (const Schweigt&) {
            return;
        }
        Sende(std::move(antwort));
        // After the answer, so that a client hears that its "next" succeeded before the stop
        // arrives.
        Danach(befehl);
    }

    /// What followed the next request of that name.
    void Spiele(const Json& frage) {
        const auto gefragt = [&](const Json& n) {
            return n[1] == Json(u">") && n[2][u"command"] == frage[u"command"];
        };
        // Searches from where the last answer ended, so that a second "next" gets the recording's
        // second one. With no match nothing is sent.
        auto n = std::find_if(Aufnahme.begin() + ort_, Aufnahme.end(), gefragt);
        for (n += n != Aufnahme.end(); n != Aufnahme.end() && (*n)[1] == Json(u"<"); ++n) {
            Json antwort = (*n)[2];
            // The recorded number belongs to the old session; a client matches answers by the
            // number of its own request.
            if (antwort[u"type"] == Json(u"response"))
                antwort.Setze(u"request_seq", frage[u"seq"]);
            schreiber_.Schreibe(antwort.Schreibe());
        }
        ort_ = n - Aufnahme.begin();
    }

    Json Inhalt(const std::u16string& befehl, const Json& argumente) {
        if (befehl == u"initialize")
            return Koennen;
        if (befehl == u"setBreakpoints") {
            Json::Liste punkte;
            // Confirms the lines as asked and in the same order, since the protocol matches
            // answers to breakpoints by position.
            for (const Json& p : argumente[u"breakpoints"].AlsListe())
                punkte.push_back(Json::Objekt{{u"verified", true}, {u"line", p[u"line"]}});
            return Json::Objekt{{u"breakpoints", std::move(punkte)}};
        }
        if (befehl == u"threads")
            return Json::Lies(R"({"threads":[{"id":1,"name":"Hauptfaden"},{"id":2,"name":"Nebenfaden"}]})");
        if (befehl == u"stackTrace") {
            Json::Objekt rahmen{{u"id", 1}, {u"name", u"main"}, {u"line", zeile_}};
            if (!Datei.empty())
                rahmen.push_back({u"source", Json::Objekt{{u"path", Datei}}});
            return Json::Objekt{{u"stackFrames", Json::Liste{std::move(rahmen)}}};
        }
        if (befehl == u"scopes")
            return Json::Lies(R"({"scopes":[{"name":"Lokal","variablesReference":1}]})");
        if (befehl == u"variables")
            return Json::Lies(R"({"variables":[{"name":"a","value":"1","variablesReference":0}]})");
        return {};
    }
    void Danach(const std::u16string& befehl) {
        if (befehl == u"launch" || befehl == u"attach") {
            Melde(u"initialized");
        } else if (befehl == u"configurationDone") {
            Halte(u"entry");
        } else if (befehl == u"next" || befehl == u"stepIn" || befehl == u"stepOut") {
            zeile_++;
            Halte(u"step");
        } else if (befehl == u"pause") {
            Halte(u"exception");
        } else if (befehl == u"continue" || befehl == u"terminate") {
            Melde(u"exited", Json::Objekt{{u"exitCode", 3}});
            Melde(u"terminated");
        }
    }
    void Sende(Json::Objekt nachricht) {
        nachricht.push_back({u"seq", ++nummer_});
        schreiber_.Schreibe(Json(std::move(nachricht)).Schreibe());
    }

    Global::NachrichtenLeser leser_;
    Global::NachrichtenSchreiber schreiber_;
    // Atomic, since Melde and Frage may be called from other threads than that of Laufe; the first
    // message gets 1.
    std::atomic<int32_t> nummer_ = 0;
    int32_t zeile_ = 1;
    ptrdiff_t ort_ = 0; // in the recording
    std::mutex sperre_;
    std::condition_variable neues_;
    std::string band_;
};

} // namespace Tervan::Studio
