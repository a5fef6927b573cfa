#pragma once

#include "basis/aufgaben/Aufgabe.h"
#include "basis/dateien/Datei.h"
#include "global/lsp/LspLeser.h"
#include "global/sprachen/CodeErsetzung.h"

#include <map>

namespace Tervan::Studio {

using Global::Sprachen::CodeErsetzung;

/// A document in an editor.
class IOffenesDokument {
public:
    virtual ~IOffenesDokument() = default;
    virtual const std::u16string& Pfad() const = 0;
    /// Without links, which other programs have followed.
    virtual const std::u16string& EchterPfad() const = 0;
    /// Why it is only shown; empty when it can be changed.
    virtual std::u16string Sperrgrund() const = 0;
    virtual std::u16string Text() const = 0;
    /// Another number after every change.
    virtual int64_t Stand() const = 0;
    /// As its language server counts; nothing if it has none.
    virtual std::optional<int32_t> Version() const = 0;
    /// As one change and one step to undo; false if two of them overlap, and nothing has changed then.
    virtual bool ErsetzeMehrere(const std::vector<CodeErsetzung>& ersetzungen) = 0;
    /// What the file would hold if it were saved now.
    virtual std::string Inhalt() const = 0;
};

/// A file that was changed, on disk or in an editor.
struct Dateitausch {
    enum class Stand : uint8_t { Alt, Neu, Anders };

    std::u16string Pfad; // without links
    Bytes Alt, Neu;
    bool ImEditor = false;

    /// What is on the disk.
    Stand Jetzt() const;
    /// Puts one of the two there, in place of the other only.
    void Schreibe(Stand stand) const;
};

/// All that an edit has changed.
class Dateiaenderungen {
public:
    /// Keeps what a file holds, so that it is only changed if it still does then.
    void Lies(const std::u16string& pfad);
    /// On disk.
    void Aendere(const std::u16string& pfad, std::span<const Global::Lsp::TextEdit> edits);
    void Aendere(IOffenesDokument& dokument, std::span<const Global::Lsp::TextEdit> edits);
    /// On disk. Says which files couldn't be written.
    std::u16string NimmZurueck();
    const std::vector<Dateitausch>& Alle() const { return alle_; }

private:
    std::vector<Dateitausch> alle_;
    std::map<std::u16string, Bytes> gelesene_; // by path
};

/// Applies what language servers want to be edited: open documents are changed in their editors, all other
/// files on disk. Belongs to the UI thread.
class Bearbeitungen final : public Objekt {
public:
    using Staende = std::map<std::u16string, int64_t>;

    explicit Bearbeitungen(std::function<std::vector<IOffenesDokument*>()> offene)
        : offene_(std::move(offene)) {}

    /// The open documents as they are. To be taken before a server is asked for an edit.
    Staende Merke() const;
    /// Why it didn't work, or nothing. Files are changed all or none. When the edit answers a question,
    /// `vorher` keeps it from hitting a text that has changed meanwhile. `dateien` tells what has changed.
    Aufgabe<std::optional<std::u16string>> AnwendenAsync(Global::Lsp::LspBearbeitung bearbeitung,
                                                         std::optional<Staende> vorher = {},
                                                         std::shared_ptr<Dateiaenderungen> dateien = {});

    static std::vector<CodeErsetzung> Bereiche(std::u16string_view text,
                                               std::span<const Global::Lsp::TextEdit> edits);
    /// The text with all edits; nothing if two of them overlap.
    static std::optional<std::u16string> Neu(std::u16string_view text,
                                             std::span<const Global::Lsp::TextEdit> edits);

private:
    IOffenesDokument* Finde(std::u16string_view echterPfad) const;

    const std::function<std::vector<IOffenesDokument*>()> offene_;
};

} // namespace Tervan::Studio
