/*
 * Joins header and body into one string for a single write, and stops for good after the first
 * write that fails.
 */
#include "global/jsonrpc/NachrichtenSchreiber.h"

#include "basis/speicher/Bytes.h"

namespace Tervan::Global {

void NachrichtenSchreiber::Schreibe(std::string_view inhalt) {
    if (getrennt_)
        return;
    std::string rahmen = "Content-Length: " + std::to_string(inhalt.size()) + "\r\n\r\n";
    rahmen += inhalt;
    if (!ziel_->Schreibe(AlsBytes(rahmen)))
        getrennt_ = true;
}

} // namespace Tervan::Global
