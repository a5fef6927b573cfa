#include "app/designer/Markupstelle.h"

#include <algorithm>

namespace Tervan::Studio::App {

/// Behind the ">" of the tag that begins at `von`; none in quotes counts.
static size_t Tagende(std::u16string_view text, size_t von) {
    char16_t zitat = 0;
    for (size_t i = von; i < text.size(); i++)
        if (zitat)
            zitat = text[i] == zitat ? 0 : zitat;
        else if (text[i] == u'"' || text[i] == u'\'')
            zitat = text[i];
        else if (text[i] == u'>')
            return i + 1;
    return text.npos;
}

std::pair<size_t, size_t> Elementbereich(std::u16string_view text, size_t name) {
    const size_t anfang = name - 1;
    int tiefe = 0;
    for (size_t von = anfang; von != text.npos;) {
        const std::u16string_view rest = text.substr(von);
        size_t bis;
        if (rest.starts_with(u"<!--"))
            bis = text.find(u"-->", von + 4);
        else if (rest.starts_with(u"<![CDATA["))
            bis = text.find(u"]]>", von);
        else {
            bis = Tagende(text, von);
            if (bis == text.npos)
                break;
            if (rest.starts_with(u"</"))
                tiefe--;
            else if (text[bis - 2] != u'/')
                tiefe++;
            if (tiefe <= 0)
                return {anfang, bis};
        }
        von = text.find(u'<', bis);
    }
    return {name, std::min(text.find_first_of(u" \t\r\n/>", name), text.size())};
}

std::u16string_view Wurzeltag(std::u16string_view text) {
    for (size_t von = text.find(u'<'); von != text.npos; von = text.find(u'<', von + 1)) {
        const std::u16string_view rest = text.substr(von);
        if (rest.starts_with(u"<!--"))
            von = std::min(text.find(u"-->", von), text.size());
        else if (!rest.starts_with(u"<?") && !rest.starts_with(u"<!"))
            return rest.substr(1, std::min(Tagende(text, von), text.size() + 1) - von - 2);
    }
    return {};
}

} // namespace Tervan::Studio::App
