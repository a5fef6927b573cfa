/*
 * Colours the comments of makefiles and knows such files by their names.
 */
#include "global/sprachen/MakeSprache.h"

#include "global/sprachen/Zeilenleser.h"

namespace Tervan::Global::Sprachen {

const Ref<MakeSprache>& MakeSprache::Gemeinsame() {
    static const Ref<MakeSprache>& eine = *new Ref(Neu<MakeSprache>());
    return eine;
}

// Only what stands before the first dot counts, in lower case: "GNUmakefile.am" gives
// "gnumakefile".
bool MakeSprache::Heisst(std::u16string_view dateiname) {
    const std::u16string stamm = NachKlein(dateiname.substr(0, dateiname.find(u'.')));
    return stamm == u"makefile" || stamm == u"gnumakefile";
}

int32_t MakeSprache::Zerlege(std::u16string_view zeile, int32_t zustand,
                             std::vector<CodeAbschnitt>& abschnitte) const {
    Zeilenleser l(zeile, abschnitte);
    const bool istBefehl = l.Steht(u"\t"); // the shell reads it, where the sign means other things, too
    if (zustand == 0) {
        l.Weiter();
        // A backslash takes the next sign with it, so "\#" begins no comment. Command lines skip
        // this search; there "#" counts only where Weiter() has stopped.
        while (!istBefehl && !l.AmEnde() && l[0] != u'#')
            l.Lasse(l[0] == u'\\' ? 2 : 1);
        if (l[0] != u'#')
            return 0;
    }
    l.NimmRest(CodeArt::Kommentar);
    return Lexerhilfe::EndetMitFlucht(zeile, 0) ? 1 : 0;
}

} // namespace Tervan::Global::Sprachen
