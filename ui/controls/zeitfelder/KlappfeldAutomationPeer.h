/*
 * Lets assistive programs see and change the drop-down of an element: the state is read from the
 * element at each query, and expanding or collapsing sets its IsDropDownOpen property, so that
 * whatever hangs on that property happens as with any other way of opening.
 */
#pragma once

#include "ui/core/automation/AutomationPeer.h"

namespace Tervan::UI::Automation::Peers {

/// What the fields with a drop-down have in common.
template <typename T>
class KlappfeldAutomationPeer
    : public PeerFuer<T, Provider::IValueProvider, Provider::IExpandCollapseProvider> {
    using Basis = PeerFuer<T, Provider::IValueProvider, Provider::IExpandCollapseProvider>;

public:
    using Basis::Basis;
    bool IsTextReadOnly() const override { return !this->Element().IsEnabled(); }
    Automation::ExpandCollapseState ExpandCollapseState() const override {
        return this->Element().IsDropDownOpen() ? Automation::ExpandCollapseState::Expanded
                                                : Automation::ExpandCollapseState::Collapsed;
    }
    void Expand() override { this->Aktives(u"Aufklappen").SetIsDropDownOpen(true); }
    void Collapse() override { this->Aktives(u"Zuklappen").SetIsDropDownOpen(false); }
};

} // namespace Tervan::UI::Automation::Peers
