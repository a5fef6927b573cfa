#pragma once

#include "app/fenster/IStudio.h"
#include "app/kern/IStudioOberflaeche.h"
#include "app/protokoll/HostProtokoll.h"
#include "ui/core/Dispatcher.h"

#include <semaphore>

namespace Tervan::Studio::App {

/// Takes what services ask for to the thread of the main window. When that is gone, nothing happens, and who
/// waits for an answer is cancelled. Other threads that bring more than the window can take wait here: a
/// program that talks without end is read slowly, and the user isn't held up.
class Oberflaeche final : public IStudioOberflaeche {
public:
    Oberflaeche(IStudio& studio, Ref<UI::Dispatcher> dispatcher);

    /// Runs it on the window's thread: here if this is the one.
    void Auf(std::function<void(IStudio&)> schritt) const;
    /// There, too, but never before the caller has returned.
    void Spaeter(std::function<void(IStudio&)> schritt) const;
    /// For states: what waits under the same name is out of date and never runs.
    void Neuestes(const std::u16string& name, std::function<void(IStudio&)> schritt);
    template <typename T>
    Aufgabe<T> AufAsync(std::function<Aufgabe<T>(IStudio&)> frage) const;

    void Schreibe(std::u16string_view kanal, std::u16string_view text) override;
    Aufgabe<std::optional<std::u16string>> ZeigeMeldungAsync(MeldungsArt art, std::u16string text,
                                                             std::vector<std::u16string> knoepfe) override;
    void BaumGeaendert(std::u16string_view ansicht, std::optional<std::u16string> knoten) override;
    void SetzeStatus(std::u16string_view id, std::u16string_view text) override;
    Aufgabe<std::optional<std::u16string>> WaehleOrdnerAsync(std::u16string titel) override;
    Aufgabe<std::optional<std::u16string>> FrageAsync(std::u16string titel, std::u16string vorgabe) override;
    Aufgabe<std::optional<int32_t>>
    StarteImTerminalAsync(std::u16string titel, std::vector<std::u16string> befehlszeile,
                          std::u16string ordner,
                          std::map<std::u16string, std::optional<std::u16string>> umgebung) override;
    /// The id of the new instance.
    Aufgabe<std::optional<std::u16string>> OeffneAnsichtAsync(OeffnenParameter parameter);

private:
    bool IstHier() const { return UI::Dispatcher::Aktuell() == dispatcher_.get(); }

    const Schwach<UI::Controls::Window> fenster_;
    IStudio& studio_; // lives as long as the window
    const Ref<UI::Dispatcher> dispatcher_;
    const std::shared_ptr<std::counting_semaphore<>> plaetze_; // in the window's queue
    std::mutex schloss_;                                       // guards what follows
    std::map<std::u16string, std::function<void(IStudio&)>> neueste_;
};

} // namespace Tervan::Studio::App
