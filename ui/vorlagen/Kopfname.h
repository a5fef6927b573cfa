#pragma once

#include "ui/vorlagen/ContentControl.h"

namespace Tervan::UI::Controls {

class ContentPresenter;

/// What readers call a header or another content: a text itself, an element by its name, and other objects
/// not at all.
std::u16string Kopfname(const Ref<Objekt>& inhalt);
/// The same for what stands in a template, whatever has made an element of it.
std::u16string Kopfname(const ContentPresenter* darsteller);
/// The name that the control was given, or else that of its content.
std::u16string Inhaltsname(const ContentControl& control);

} // namespace Tervan::UI::Controls
