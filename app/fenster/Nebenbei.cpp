#include "app/fenster/Nebenbei.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/text/Text.h"

namespace Tervan::Studio::App {

std::u16string Grund(const std::exception_ptr& fehler) {
    try {
        std::rethrow_exception(fehler);
    } catch (const Ausnahme& e) {
        return e.Nachricht();
    } catch (const std::exception& e) {
        return VonUtf8(e.what());
    } catch (...) {
        return u"Unbekannter Fehler";
    }
}

} // namespace Tervan::Studio::App
