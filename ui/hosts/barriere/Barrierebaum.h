#pragma once

#include "ui/hosts/barriere/BarriereAktion.h"
#include "ui/hosts/barriere/BarriereStand.h"
#include "ui/hosts/barriere/Barriereaufnahme.h"

#include <deque>
#include <mutex>

namespace Tervan::UI {
class Dispatcher;
class DispatcherTimer;
} // namespace Tervan::UI

namespace Tervan::UI::Hosts {

using Automation::Provider::Textspanne;

/// A window for assistive programs. Until the first of them asks, it does nothing;
/// then it keeps a snapshot of the window that any thread may read, tells what
/// changes, and carries out what they demand.
class Barrierebaum final : public Objekt, public Automation::IAutomationsBeobachter {
    TERVAN_KLASSE(Barrierebaum, Objekt, u"Tervan.UI.Hosts")

public:
    explicit Barrierebaum(Fensterwurzel& wurzel) : wurzel_(&wurzel) {}
    ~Barrierebaum() override;

    // From any thread -----------------------------------------------------------------------

    /// Null while nobody has asked for it.
    std::shared_ptr<const BarriereStand> Stand() const;
    /// Whether the action was done; from other threads: whether the window will try. What fails then, and
    /// what was refused by the element, is read out to the user.
    bool FuehreAus(int32_t id, BarriereAuftrag auftrag);

    // On the thread of the window -----------------------------------------------------------

    void Aktiviere();
    void Deaktiviere();
    bool IstAktiv() const { return aufnahme_ != nullptr; }
    /// After each frame. True when there is a new snapshot.
    bool Aktualisiere();
    /// Something has changed while no frame was due.
    Ereignis<> AktualisierungAngefordert;
    /// What is different in a new snapshot.
    Ereignis<const BarriereStand&, std::span<const BarriereEreignis>> Ereignisse;

    // More about texts than the snapshot tells. Other threads get the rectangle of the node, and nothing.

    /// In the coordinates of the window.
    Media::Rect ZeichenRechteck(int32_t id, int32_t index);
    struct Textlauf {
        Textspanne Spanne;
        Automation::Provider::TextAttribute Attribute;
    };
    std::optional<Textlauf> TextAttribute(int32_t id, int32_t index);
    std::optional<Textspanne> TextZeile(int32_t id, int32_t index);
    std::optional<Textspanne> TextAbsatz(int32_t id, int32_t index);

    void Geaendert(const Visual& v, Automation::Anlass anlass) override;
    void NimmMeldung(UIElement& element, std::u16string_view text,
                     Automation::AutomationLiveSetting dringlichkeit) override;

protected:
    int32_t Heimatfaden() const override { return faden_; }

private:
    void MeldeAb();
    void FordereAn();
    void PlaneLesen(bool noetig);
    void LiesNachRuhe(DispatcherTimer& uhr);

    using Standzeiger = std::shared_ptr<const BarriereStand>;
    Standzeiger Erneuere(const Standzeiger& alt, std::vector<BarriereEreignis>& ereignisse);
    void NimmMeldungen(const BarriereStand& stand, std::vector<BarriereEreignis>& ereignisse);
    void PruefeKuerzung(bool gekuerzt);

    bool FuehreHier(int32_t id, const BarriereAuftrag& auftrag);
    template <typename T, typename F>
    auto FrageText(int32_t id, F frage) -> std::optional<std::invoke_result_t<F, const T&>>;

    const int32_t faden_ = FadenId();
    const Ref<Fensterwurzel> wurzel_;
    std::shared_ptr<Barriereaufnahme> aufnahme_; // null while inactive; a reading outlives its end
    Ref<DispatcherTimer> ruhe_;
    bool angefordert_ = false;
    bool kuerzungGemeldet_ = false;

    struct Meldung {
        Schwach<UIElement> Element;
        std::u16string Text;
        Automation::AutomationLiveSetting Dringlichkeit;
    };
    std::deque<Meldung> meldungen_;

    mutable std::mutex schloss_; // of the next two
    Standzeiger stand_;
    Ref<Dispatcher> dispatcher_;
    std::atomic<int> wartende_ = 0; // actions that other threads have sent
    std::atomic<bool> ueberlaufGemeldet_ = false;
};

} // namespace Tervan::UI::Hosts
