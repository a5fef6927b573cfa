#pragma once

#include "ui/core/UIElement.h"
#include "ui/core/automation/Provider.h"

namespace Tervan::UI::Automation {

/// Raised by actions on an element that is not enabled.
class ElementNotEnabledException : public InvalidOperationException {
public:
    using InvalidOperationException::InvalidOperationException;
    const char* Typname() const noexcept override { return "ElementNotEnabledException"; }
    /// For the start of every action that changes something; `aktion` names it for the user.
    static void WennInaktiv(const UIElement& element, std::u16string_view aktion);
};

} // namespace Tervan::UI::Automation

namespace Tervan::UI::Automation::Peers {

/// An element's voice towards assistive programs: its role, name and state, and
/// what can be done with it. Made when the first of them asks; it only watches
/// its element, which may be gone while somebody still holds the peer.
class AutomationPeer : public Objekt {
    TERVAN_KLASSE(AutomationPeer, Objekt, u"Tervan.UI.Automation.Peers")

public:
    explicit AutomationPeer(UIElement& owner);

    /// Fails once the element is gone.
    UIElement& Owner() const;
    bool IstVerwaist() const { return !owner_.Hole(); }
    /// Tells all peers of the process apart, also later ones.
    int32_t Id() const { return id_; }

    virtual AutomationRolle GetRolle() const;
    virtual std::u16string GetName() const;
    virtual std::u16string GetHelpText() const;
    virtual AutomationOrientation GetOrientation() const { return AutomationOrientation::None; }
    virtual AutomationZustand GetZustand() const;
    AutomationLiveSetting GetLiveSetting() const;
    virtual bool IsPassword() const { return false; }
    virtual int32_t GetLevel() const { return 0; }
    /// From 1 on; 0 for elements that are in no set.
    virtual int32_t GetPositionInSet() const { return 0; }
    virtual int32_t GetSizeOfSet() const { return 0; }

    /// Who implements the pattern, mostly the peer itself, or null. It belongs to the peer: use it at once.
    virtual Objekt* GetPattern(PatternInterface muster) = 0;
    virtual bool SetFocus() { return Owner().Focus(); }
    /// The element that stands for the focused part of an element that draws its content itself, or null.
    virtual UIElement* GetFokusNachfahre() const { return nullptr; }

private:
    Schwach<UIElement> owner_;
    const int32_t id_;
};

/// The peer of elements that have none of their own, and the base of all others. The element's data say what
/// it is and does.
class UIElementAutomationPeer : public AutomationPeer {
    TERVAN_KLASSE(UIElementAutomationPeer, AutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using AutomationPeer::AutomationPeer;
    /// The one peer of the element, which lives as long as it.
    static AutomationPeer& CreatePeerForElement(UIElement& element);
    /// The same, but null when nobody has asked for it yet.
    static AutomationPeer* VorhandenerPeer(const UIElement& element);

    Objekt* GetPattern(PatternInterface muster) override;

private:
    class DatenMuster;
    Ref<DatenMuster> muster_;
};

/// Base of the peers of one class, with the patterns that they offer themselves:
///
///     class ExpanderAutomationPeer final : public PeerFuer<Controls::Expander,
///     Provider::IExpandCollapseProvider> {
///         TERVAN_KLASSE(ExpanderAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")
template <typename T, typename... Anbieter>
class PeerFuer : public UIElementAutomationPeer, public Anbieter... {
public:
    explicit PeerFuer(T& element) : UIElementAutomationPeer(element) {}

    Objekt* GetPattern(PatternInterface muster) override {
        return ((muster == Provider::MusterVon<Anbieter>) || ...)
                   ? this
                   : UIElementAutomationPeer::GetPattern(muster);
    }

protected:
    T& Element() const { return static_cast<T&>(Owner()); }
    /// The element for an action, which fails when it is disabled. `aktion` tells the user what was tried.
    T& Aktives(std::u16string_view aktion) const {
        ElementNotEnabledException::WennInaktiv(Owner(), aktion);
        return Element();
    }
};

} // namespace Tervan::UI::Automation::Peers
