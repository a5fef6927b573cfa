#pragma once

#include "ui/controls/klappknoepfe/DropDownButton.h"
#include "ui/controls/klappknoepfe/SplitButton.h"
#include "ui/controls/leisten/StatusBar.h"
#include "ui/controls/leisten/ToolBarTray.h"
#include "ui/controls/menues/Separator.h"
#include "ui/vorlagen/Label.h"

/// Other names for the bars and what stands in them, as programs and markup may know them.
namespace Tervan::UI::Controls {

/// Content that is a text; empty when it is something else.
inline std::u16string Inhaltstext(const ContentControl& control) {
    auto* text = Entpacke<std::u16string>(control.Content());
    return text ? *text : std::u16string();
}

class ToolStrip : public ToolBar {
    TERVAN_KLASSE(ToolStrip, ToolBar, u"Tervan.UI.Controls")
};
class ToolStripContainer : public ToolBarTray {
    TERVAN_KLASSE(ToolStripContainer, ToolBarTray, u"Tervan.UI.Controls")
};
class ToolStripSeparator : public Separator {
    TERVAN_KLASSE(ToolStripSeparator, Separator, u"Tervan.UI.Controls")
};
class StatusStrip : public StatusBar {
    TERVAN_KLASSE(StatusStrip, StatusBar, u"Tervan.UI.Controls")
};

class ToolStripStatusLabel : public StatusBarItem {
    TERVAN_KLASSE(ToolStripStatusLabel, StatusBarItem, u"Tervan.UI.Controls")

public:
    std::u16string Text() const { return Inhaltstext(*this); }
    void SetText(const std::u16string& text) { SetContent(text); }
};
class ToolStripButton : public Button {
    TERVAN_KLASSE(ToolStripButton, Button, u"Tervan.UI.Controls")

public:
    std::u16string Text() const { return Inhaltstext(*this); }
    void SetText(const std::u16string& text) { SetContent(text); }
};
class ToolStripLabel : public Label {
    TERVAN_KLASSE(ToolStripLabel, Label, u"Tervan.UI.Controls")

public:
    std::u16string Text() const { return Inhaltstext(*this); }
    void SetText(const std::u16string& text) { SetContent(text); }
};
class ToolStripDropDownButton : public DropDownButton {
    TERVAN_KLASSE(ToolStripDropDownButton, DropDownButton, u"Tervan.UI.Controls")

public:
    std::u16string Text() const { return Inhaltstext(*this); }
    void SetText(const std::u16string& text) { SetContent(text); }
};
class ToolStripSplitButton : public SplitButton {
    TERVAN_KLASSE(ToolStripSplitButton, SplitButton, u"Tervan.UI.Controls")

public:
    std::u16string Text() const { return Inhaltstext(*this); }
    void SetText(const std::u16string& text) { SetContent(text); }
};

} // namespace Tervan::UI::Controls
