/*
 * Answers documentation queries from an XML file that lies beside a library. The first query reads
 * the file and notes where the text of its named member elements begins and ends; later queries
 * only look up the id. The map holds views into the text kept in the object, so that text mustn't
 * change once loading is done.
 */
#include "larix/projekt/XmlDoku.h"

#include "basis/dateien/Datei.h"
#include "basis/dateien/Textdatei.h"
#include "basis/xml/Xml.h"

namespace Tervan::UI::Larix {

namespace {

constexpr int64_t MaxLaenge = 134'217'728;
constexpr size_t MaxGlieder = 500'000;

} // namespace

Ref<XmlDoku> XmlDoku::Neben(const Referenz& referenz) {
    for (const std::u16string& pfad : {referenz.Pfad, referenz.Implementierung}) {
        const std::u16string doku = pfad.substr(0, pfad.size() - Pfad::Endung(pfad).size()) + u".xml";
        if (!pfad.empty() && ArtVon(doku) == Dateiart::Datei)
            return Neu<XmlDoku>(doku);
    }
    return nullptr;
}

std::u16string XmlDoku::GetDocumentation(std::u16string_view id) {
    // The flag is set before loading, so a file that can't be read is tried once and then yields
    // empty answers.
    if (!std::exchange(geladen_, true))
        Lade();
    auto glied = glieder_.find(std::u16string(id));
    return glied == glieder_.end() ? std::u16string() : std::u16string(glied->second);
}

void XmlDoku::Lade() {
    try {
        text_ = TextVon(LiesDatei(pfad_, MaxLaenge));
        XmlLeser leser(text_);
        std::u16string name;
        size_t anfang = 0, tiefe = 0; // of the member that is open
        auto beende = [&](const XmlKnoten& knoten) {
            glieder_[name] = std::u16string_view(text_).substr(anfang, knoten.Ende - anfang);
        };
        while (const XmlKnoten* knoten = leser.Lies()) {
            // A member with one child that holds text takes tiefe through 1, 2, 1 and 0. Only the
            // last end tag closes it, and the stored part runs from its start tag to there.
            if (knoten->Art == XmlArt::EndElement && tiefe && --tiefe == 0)
                beende(*knoten);
            if (knoten->Art != XmlArt::Element)
                continue;
            if (!tiefe && knoten->Name == u"member") {
                if (glieder_.size() >= MaxGlieder)
                    return;
                auto benannt = std::find_if(knoten->Attribute.begin(), knoten->Attribute.end(),
                                            [](const XmlAttribut& a) { return a.Name == u"name"; });
                if (benannt == knoten->Attribute.end())
                    continue;
                name = benannt->Wert;
                anfang = knoten->Anfang;
                if (knoten->IstLeer)
                    beende(*knoten);
                tiefe = !knoten->IstLeer;
            } else if (tiefe && !knoten->IstLeer) {
                tiefe++;
            }
        }
    } catch (const Ausnahme&) {
        // What could be read holds.
    }
}

} // namespace Tervan::UI::Larix
