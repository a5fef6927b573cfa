#pragma once

#include "ui/core/CancelEventArgs.h"
#include "ui/vorlagen/ContentControl.h"

namespace Tervan::UI::Controls {

class Wizard;
class WizardPageCollection;
class WizardStepItem;

struct WizardValidatingEventArgs : CancelEventArgs {
    /// The wizard is to be finished, not just to go on.
    bool IsFinishing = false;
    /// What the user is told when the page can't be left.
    std::u16string ErrorMessage;
};

/// A page of a Wizard.
class WizardPage : public ContentControl {
    TERVAN_KLASSE(WizardPage, ContentControl, u"Tervan.UI.Controls")
    TERVAN_STANDARDEREIGNIS(Validating)
    TERVAN_ABLAGE(u"Title=\"Seite\"")

public:
    TERVAN_EIGENSCHAFT(std::u16string, Title)
    TERVAN_EIGENSCHAFT(std::u16string, Description)
    /// Otherwise the wizard skips it.
    TERVAN_EIGENSCHAFT(bool, IsIncluded)
    TERVAN_EIGENSCHAFT(bool, CanGoNext)
    /// The wizard can be finished here, though there are more pages.
    TERVAN_EIGENSCHAFT(bool, CanFinish)

    /// Asked before the user goes on.
    Ereignis<WizardPage&, WizardValidatingEventArgs&> Validating;

protected:
    /// The title names the page.
    void OnContentChanged(Objekt*) override {}

private:
    friend class Wizard;
    friend class WizardPageCollection;
    static void RichteKlasseEin();
    void Geaendert();

    Wizard* assistent_ = nullptr; // cleared when it lets the page go
    Ref<WizardStepItem> schritt_; // since it was first listed
    bool besucht_ = false;
};

/// The pages of a wizard in their order. Each stands in one wizard only.
class WizardPageCollection {
public:
    explicit WizardPageCollection(Wizard& assistent) : assistent_(assistent) {}
    WizardPageCollection(const WizardPageCollection&) = delete;
    ~WizardPageCollection();
    static constexpr size_t Hoechstens = 256;

    size_t Count() const { return seiten_.size(); }
    WizardPage& operator[](size_t index) const { return *seiten_.at(index); }
    /// -1 for none of them.
    int32_t IndexOf(const WizardPage* seite) const;

    void Add(const Ref<WizardPage>& item) { Insert(Count(), item); }
    void Insert(size_t index, const Ref<WizardPage>& item);
    void RemoveAt(size_t index);
    void Clear();

private:
    static void Loese(WizardPage& seite);

    Wizard& assistent_; // owns this
    std::vector<Ref<WizardPage>> seiten_;
};

} // namespace Tervan::UI::Controls
