#pragma once

namespace Tervan::UI::Controls {

class CodeEditor;

/// Readers say where the caret is only when the user has moved it by himself.
void SageStelleAn(const CodeEditor& editor);

} // namespace Tervan::UI::Controls
