#pragma once

#include "basis/fehler/Ausnahme.h"
#include "ui/core/dienste/Systemansichten.h"

#include <map>

namespace Tervan::UI::Hosts {

class HeadlessFenster;

/// A view that nobody sees; notes where it was put.
template <typename Ansicht>
class HeadlessAnsicht : public Ansicht {
public:
    Media::Rect Lage, Ausschnitt;
    bool Sichtbar = false, Geschlossen = false;

    void SetzeLage(const Media::Rect& lage, const Media::Rect& ausschnitt, bool sichtbar) override {
        if (Geschlossen)
            throw ObjectDisposedException(u"Systemansicht");
        Lage = lage;
        Ausschnitt = ausschnitt;
        Sichtbar = sichtbar;
    }
    void Dispose() override { Geschlossen = true; }
};

/// A web view that knows the pages which a test gives it.
class HeadlessWebAnsicht final : public HeadlessAnsicht<Dienste::Webansicht> {
    TERVAN_KLASSE(HeadlessWebAnsicht, Dienste::Webansicht, u"Tervan.UI.Hosts")

public:
    std::map<std::u16string, std::u16string, std::less<>> Seiten; // by address
    std::vector<std::u16string> Verlauf;
    std::u16string Html;

    void Navigiere(std::u16string_view ziel) override;
    void ZeigeHtml(std::u16string_view html) override;
    std::optional<std::u16string> Titel() const override;

private:
    bool Betritt(std::u16string_view ziel);
};

/// A media view that plays in the time of its window's frames.
class HeadlessMedienAnsicht final : public HeadlessAnsicht<Dienste::Medienansicht> {
    TERVAN_KLASSE(HeadlessMedienAnsicht, Dienste::Medienansicht, u"Tervan.UI.Hosts")

public:
    explicit HeadlessMedienAnsicht(HeadlessFenster& fenster);

    std::map<std::u16string, TimeSpan, std::less<>> Medien; // how long each lasts, by address
    Wiedergabe Einstellung;

    void Oeffne(std::u16string_view quelle) override;
    void Pruefe() override;
    void Spiele() override;
    void Pausiere() override;
    void Stoppe() override;
    void Setze(const Wiedergabe& wiedergabe) override;
    TimeSpan Position() const override;
    void SetzePosition(TimeSpan position) override;
    std::optional<TimeSpan> Dauer() const override { return dauer_; }

private:
    int64_t Jetzt() const;
    /// Since the beginning, also beyond the end.
    TimeSpan Gespielt() const;

    const Schwach<HeadlessFenster> fenster_;
    std::optional<std::u16string> quelle_; // still to be opened
    std::optional<TimeSpan> dauer_;
    TimeSpan anfang_;  // the position at…
    int64_t seit_ = 0; // …this time
    bool spielt_ = false;
};

} // namespace Tervan::UI::Hosts
