/*
 * Keeps, for each thread, the list of shown icons and the service that displays them. Icons shown
 * without a service wait in the list until SetDienst hands them over.
 */
#include "ui/core/dienste/TrayIcon.h"

namespace Tervan::UI::Dienste {

namespace {

thread_local std::vector<Ref<TrayIcon>> sichtbare;
thread_local ITaskleistendienst* derDienst = nullptr;

} // namespace

void TrayIcon::Zeige() {
    if (std::find(sichtbare.begin(), sichtbare.end(), this) == sichtbare.end())
        sichtbare.push_back(Ref(this));
    if (derDienst)
        derDienst->Zeige(*this);
}

void TrayIcon::Entferne() {
    // The list may hold the last reference, and the service still needs the icon after the erase.
    const Ref<TrayIcon> selbst(this);
    if (std::erase(sichtbare, selbst) && derDienst)
        derDienst->Entferne(*this);
}

const std::vector<Ref<TrayIcon>>& TrayIcon::Sichtbare() { return sichtbare; }

ITaskleistendienst* TrayIcon::Dienst() { return derDienst; }

void TrayIcon::SetDienst(ITaskleistendienst* dienst) {
    if (dienst == derDienst)
        return;
    ITaskleistendienst* const vorher = std::exchange(derDienst, dienst);
    // Loops over a copy, since a service may show or remove icons during these calls.
    for (const Ref<TrayIcon>& symbol : std::vector(sichtbare)) {
        if (vorher)
            vorher->Entferne(*symbol);
        if (dienst)
            dienst->Zeige(*symbol);
    }
}

} // namespace Tervan::UI::Dienste
