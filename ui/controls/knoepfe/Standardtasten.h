#pragma once

/// How controls and their window agree on Enter and Escape.
namespace Tervan::UI::Controls {

/// An element that may keep Enter for itself.
class INimmtEnter {
public:
    /// Whether it does now, while it or something inside it has the focus.
    virtual bool NimmtEnter() const = 0;

protected:
    ~INimmtEnter() = default;
};

/// What buttons ask of the window in which they stand.
class IKnopffenster {
public:
    /// Finds out anew which button Enter presses.
    virtual void AktualisiereStandard() = 0;
    /// Answers a dialog with "no", unless it has an answer. Other windows stay.
    virtual void BrecheAb() = 0;

protected:
    ~IKnopffenster() = default;
};

} // namespace Tervan::UI::Controls
