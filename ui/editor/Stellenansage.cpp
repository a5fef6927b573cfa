#include "ui/editor/Stellenansage.h"

#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/editor/CodeEditor.h"

namespace Tervan::UI::Controls {

void SageStelleAn(const CodeEditor& editor) {
    const CodeDokument& dokument = editor.Document();
    const int32_t zeile = dokument.ZeileVon(editor.CaretIndex());
    const std::u16string davor = editor.IsFocused() ? u"" : editor.Automation().Name() + u", ";
    editor.Automation().Melde(Verbinde(davor, u"Zeile ", zeile + 1, u": ", Trimme(dokument.Zeile(zeile))),
                              Automation::AutomationLiveSetting::Polite);
}

} // namespace Tervan::UI::Controls
