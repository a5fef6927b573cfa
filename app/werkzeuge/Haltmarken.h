#pragma once

#include "app/debuggen/Haltepunkte.h"
#include "app/werkzeuge/DirektFenster.h"
#include "ui/editor/CodeHinweise.h"

namespace Tervan::Studio::App {

/// What the debugger shows in the open files: breakpoints and where the program stands, beside the lines, and
/// values under the pointer.
class Haltmarken final : public Objekt {
    TERVAN_KLASSE(Haltmarken, Objekt, u"Tervan.Studio.App")

public:
    using Haltestelle = DirektFenster::Haltestelle;
    Haltmarken(IStudio& studio, Ref<Haltepunkte> punkte, std::function<Haltestelle()> ziel)
        : studio_(studio), punkte_(std::move(punkte)), ziel_(std::move(ziel)) {}

    struct Ort {
        std::u16string Datei;
        int32_t Zeile;
        bool operator==(const Ort&) const = default;
    };
    /// Where the program stands, and from where the frame that the user looks at has called.
    void Setze(std::optional<Ort> ausfuehrung, std::optional<Ort> aufrufer);
    /// In all open files.
    void Aktualisiere() const;

protected:
    void Aufbau() override;

private:
    void RichteEin(EditorDokument& dokument);
    void Folge(const std::u16string& pfad, const UI::Controls::CodeZeilenVerschiebung& verschiebung);
    std::vector<UI::Controls::CodeZeilenmarke> Marken(const std::u16string& pfad) const;

    IStudio& studio_; // outlives this
    const Ref<Haltepunkte> punkte_;
    const std::function<Haltestelle()> ziel_;
    std::optional<Ort> ausfuehrung_, aufrufer_;
};

/// Tells the value of what is under the pointer; where there is none, it leaves that to who explained before.
class DebugKurzinfo final : public Objekt, public UI::Controls::ICodeKurzinfo {
    TERVAN_KLASSE(DebugKurzinfo, Objekt, u"Tervan.Studio.App")

public:
    DebugKurzinfo(std::function<Haltmarken::Haltestelle()> ziel, Ref<Objekt> bisherige)
        : ziel_(std::move(ziel)), bisherige_(std::move(bisherige)) {}

    Aufgabe<std::u16string> KurzinfoAsync(UI::Controls::CodeDokument& dokument, int32_t ort,
                                          CancellationToken abbruch) override;
    /// "a.b" for the "b" of "a.b.c"; empty where no name stands, or one of what is yet to be calculated.
    static std::u16string Ausdruck(const UI::Controls::CodeDokument& dokument, int32_t ort);

private:
    static Aufgabe<std::u16string> WerteAsync(Ref<DebugKurzinfo> ich, Haltmarken::Haltestelle ziel,
                                              std::u16string ausdruck,
                                              Ref<UI::Controls::CodeDokument> dokument, int32_t ort,
                                              CancellationToken abbruch);
    Aufgabe<std::u16string> FrageBisherige(UI::Controls::CodeDokument& dokument, int32_t ort,
                                           CancellationToken abbruch) const;

    const std::function<Haltmarken::Haltestelle()> ziel_;
    const Ref<Objekt> bisherige_;
};

} // namespace Tervan::Studio::App
