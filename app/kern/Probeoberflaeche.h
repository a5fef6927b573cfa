/*
 * Takes the place of the real surface in tests and keeps a log instead of showing anything.
 * Output, messages, tree changes and status texts go through Notiere into one string, which
 * Notizen returns as a copy. Questions for a folder, a text or a terminal are answered at once and
 * leave no line.
 */
#pragma once

#include "app/kern/IStudioOberflaeche.h"

#include <mutex>

namespace Tervan::Studio {

/// For tests: notes what it is told to show, one line each, and answers questions with their own text.
class Probeoberflaeche : public IStudioOberflaeche {
public:
    void Schreibe(std::u16string_view kanal, std::u16string_view text) override { Notiere(kanal, text); }
    Aufgabe<std::optional<std::u16string>> ZeigeMeldungAsync(MeldungsArt art, std::u16string text,
                                                             std::vector<std::u16string> knoepfe) override {
        Notiere(AufzaehlungsText(art), text);
        // The last button counts as pressed; without buttons there is no answer.
        co_return knoepfe.empty() ? std::nullopt : std::optional(knoepfe.back());
    }
    void BaumGeaendert(std::u16string_view ansicht, std::optional<std::u16string> knoten) override {
        // No node means that the whole tree has changed, noted as "alles".
        Notiere(ansicht, knoten.value_or(u"alles"));
    }
    void SetzeStatus(std::u16string_view id, std::u16string_view text) override { Notiere(id, text); }
    Aufgabe<std::optional<std::u16string>> WaehleOrdnerAsync(std::u16string titel) override {
        co_return titel;
    }
    Aufgabe<std::optional<std::u16string>> FrageAsync(std::u16string, std::u16string vorgabe) override {
        co_return vorgabe;
    }
    Aufgabe<std::optional<int32_t>>
    StarteImTerminalAsync(std::u16string, std::vector<std::u16string>, std::u16string,
                          std::map<std::u16string, std::optional<std::u16string>>) override {
        // Nothing is started, so there is no number to give back.
        co_return std::nullopt;
    }

    std::u16string Notizen() const {
        std::lock_guard halt(sperre_);
        return notizen_;
    }

private:
    void Notiere(std::u16string_view was, std::u16string_view text) {
        // One lock for the whole line, so lines from several threads don't mix.
        std::lock_guard halt(sperre_);
        ((notizen_ += was) += u": ") += text;
        // Text that brings its own line break gets no second one, so no empty lines arise from it.
        if (!text.ends_with(u'\n'))
            notizen_ += u'\n';
    }

    mutable std::mutex sperre_;
    std::u16string notizen_;
};

} // namespace Tervan::Studio
