#pragma once

#include "ui/controls/assistent/WizardPage.h"
#include "ui/controls/assistent/WizardStepItem.h"

namespace Tervan::UI::Controls {

struct WizardPageChangedEventArgs {
    const Ref<WizardPage> OldPage, NewPage;
};
struct WizardPageChangingEventArgs : CancelEventArgs {
    WizardPageChangingEventArgs(Ref<WizardPage> alt, Ref<WizardPage> neu)
        : OldPage(std::move(alt)), NewPage(std::move(neu)) {}
    const Ref<WizardPage> OldPage, NewPage;
};

/// Leads through pages, one after the other:
///
///     <Wizard Finished="Fertig">
///       <WizardPage Title="Ordner">…</WizardPage>
///       <WizardPage Title="Vorlage">…</WizardPage>
///     </Wizard>
///
/// It closes nothing itself when it is finished or cancelled.
class Wizard : public Control {
    TERVAN_KLASSE(Wizard, Control, u"Tervan.UI.Controls")
    TERVAN_INHALT(Pages)
    TERVAN_STANDARDEREIGNIS(Finished)
    TERVAN_ABLAGE(u"Height=\"320\"")

public:
    WizardPageCollection Pages{*this};
    TERVAN_EIGENSCHAFT(bool, ShowStepList)

    /// Null without pages.
    WizardPage* CurrentPage() const { return index_ < 0 ? nullptr : &Pages[size_t(index_)]; }
    bool CanGoBack() const { return Nachbar(index_, -1) >= 0; }
    bool IsLastPage() const { return CurrentPage() && Nachbar(index_, 1) < 0; }

    // All of these answer false when nothing has come of it.

    /// Once the page agrees.
    bool GoNext();
    bool GoBack();
    /// To a page before this one.
    bool GoBackTo(WizardPage& page);
    bool Finish();
    bool Cancel();

    Ereignis<Wizard&, WizardPageChangingEventArgs&> PageChanging;
    Ereignis<Wizard&, const WizardPageChangedEventArgs&> PageChanged;
    Ereignis<Wizard&> Finished;
    Ereignis<Wizard&, CancelEventArgs&> Cancelling;
    Ereignis<Wizard&> Cancelled;

    /// The steps as they are listed.
    std::vector<Ref<WizardStepItem>> Schritte() const;

protected:
    void Aufbau() override;
    void OnApplyTemplate() override;
    Size ArrangeOverride(Size endgueltig) override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    friend class WizardPage;
    friend class WizardPageCollection;
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();

    int32_t Nachbar(int32_t index, int32_t schritt) const;
    bool WechsleZu(int32_t index);
    bool Pruefe(bool zumEnde);
    void Melde(std::u16string fehler);
    void SeiteDazu(int32_t index);
    void SeiteWeg(int32_t index);

    void Aktualisiere();
    void FuelleSchritte();
    void ZeigeTexte();
    void ZeigeKnoepfe();
    void BeiTaste(Eingabe::KeyEventArgs& e);

    int32_t index_ = -1;
    int32_t gezeigter_ = -1; // the step that was last brought into view
    std::u16string fehler_;  // why the user can't go on
};

} // namespace Tervan::UI::Controls
