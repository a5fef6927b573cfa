/*
 * Keeps the pages of a wizard in order and tells the wizard when one comes, goes or changes. A
 * page points back to its wizard from Insert until RemoveAt, and in that time a change to any
 * property defined here ends in Wizard::Aktualisiere. Insert makes its checks before it touches
 * the list, so a refused page stays as it was.
 */
#include "ui/controls/assistent/WizardPage.h"

#include "basis/fehler/Meldung.h"
#include "ui/controls/assistent/Wizard.h"
#include "ui/core/SignalArgs.h"
#include "ui/core/automation/AutomationDaten.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(WizardPage, TitleProperty, .Changed = &WizardPage::Geaendert);
TERVAN_DEFINIERE(WizardPage, DescriptionProperty, .Changed = &WizardPage::Geaendert);
TERVAN_DEFINIERE(WizardPage, IsIncludedProperty, .DefaultValue = true, .Changed = &WizardPage::Geaendert);
TERVAN_DEFINIERE(WizardPage, CanGoNextProperty, .DefaultValue = true, .Changed = &WizardPage::Geaendert);
TERVAN_DEFINIERE(WizardPage, CanFinishProperty, .Changed = &WizardPage::Geaendert);

void WizardPage::RichteKlasseEin() { FocusableProperty.OverrideMetadata(Klasse(), false); }

void WizardPage::Geaendert() {
    Automation().SetName(Title());
    if (assistent_)
        assistent_->Aktualisiere();
}

WizardPageCollection::~WizardPageCollection() {
    // Others may hold a Ref to a page and outlive the wizard. With the pointer left in place, a
    // later SetTitle would call into a destroyed wizard.
    for (const auto& seite : seiten_)
        seite->assistent_ = nullptr;
}

int32_t WizardPageCollection::IndexOf(const WizardPage* seite) const {
    const auto ort = std::ranges::find(seiten_, seite, [](const auto& s) { return s.get(); });
    return ort == seiten_.end() ? -1 : int32_t(ort - seiten_.begin());
}

void WizardPageCollection::Insert(size_t index, const Ref<WizardPage>& item) {
    if (!item)
        throw ArgumentNullException(u"item");
    assistent_.PruefeZugriff();
    if (item->assistent_)
        throw InvalidOperationException(u"Die Seite steht schon in einem Assistenten.");
    if (Count() >= Hoechstens)
        throw InvalidOperationException(Verbinde(u"Höchstens ", Hoechstens, u" Seiten."));
    if (index > Count())
        throw ArgumentOutOfRangeException(u"index");
    SignalArgs::Bereich bereich;
    seiten_.insert(seiten_.begin() + ptrdiff_t(index), item);
    item->assistent_ = &assistent_;
    assistent_.SeiteDazu(int32_t(index));
}

void WizardPageCollection::Loese(WizardPage& seite) {
    seite.assistent_ = nullptr;
    seite.schritt_ = nullptr;
    seite.besucht_ = false;
}

void WizardPageCollection::RemoveAt(size_t index) {
    assistent_.PruefeZugriff();
    SignalArgs::Bereich bereich;
    // A bad index throws from at() before anything has changed. The Ref keeps the page alive once
    // erase has dropped the list's own.
    const Ref<WizardPage> seite = seiten_.at(index);
    seiten_.erase(seiten_.begin() + ptrdiff_t(index));
    // The wizard hears of it while the page still has its step and its pointer; Loese clears them
    // afterwards.
    assistent_.SeiteWeg(int32_t(index));
    Loese(*seite);
}

void WizardPageCollection::Clear() {
    while (Count() > 0)
        RemoveAt(Count() - 1);
}

} // namespace Tervan::UI::Controls
