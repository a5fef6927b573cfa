#include "ui/hosts/windows/WindowsTaskleiste.h"

#include "basis/text/Text.h"
#include "ui/hosts/windows/WindowsFenster.h"

namespace Tervan::UI::Hosts::Windows {

using namespace Win32;
using Dienste::TrayIcon;

namespace {

constexpr size_t MaxSymbole = 64, MaxHinweis = 127;
constexpr uint32_t Nachricht = WM_APP + 0x4B;

} // namespace

WindowsTaskleiste::~WindowsTaskleiste() {
    while (!nummern_.empty())
        Entferne(*nummern_.begin()->first);
    if (fenster_)
        DestroyWindow(fenster_);
}

bool WindowsTaskleiste::OeffneFenster() {
    constexpr const char16_t* Klasse = u"TervanUI.Taskleiste";
    if (!fenster_) {
        RegisterClassExW({&Fensterprozedur, Klasse}); // once; a second time changes nothing
        fenster_ = CreateWindowExW(0, Klasse, u"", 0, this);
    }
    return fenster_ != nullptr;
}

void WindowsTaskleiste::Zeige(TrayIcon& symbol) {
    const auto ort = nummern_.find(Ref(&symbol));
    const bool neu = ort == nummern_.end();
    if (!OeffneFenster() || (neu && nummern_.size() >= MaxSymbole))
        return;
    const uint32_t nummer = neu ? nummern_.emplace(&symbol, naechste_++).first->second : ort->second;
    HBITMAP bild = symbol.Bild ? WindowsZeiger::ErzeugeBitmap(*symbol.Bild) : nullptr;
    Shell_NotifyIconW(neu ? NIM_ADD : NIM_MODIFY, {fenster_, nummer, Nachricht, bild,
                                                   std::u16string(Kuerze(symbol.Hinweis, MaxHinweis))});
    DeleteObject(bild);
}

void WindowsTaskleiste::Entferne(TrayIcon& symbol) {
    if (const auto ort = nummern_.find(Ref(&symbol)); ort != nummern_.end()) {
        Shell_NotifyIconW(NIM_DELETE, {fenster_, ort->second});
        nummern_.erase(ort);
    }
}

void WindowsTaskleiste::Rueckmeldung(uintptr_t ort, uint32_t was, uint32_t id) {
    const auto gemeint = std::ranges::find(nummern_, id, [](const auto& paar) { return paar.second; });
    if (gemeint == nummern_.end())
        return;
    const Ref<TrayIcon> symbol = gemeint->first; // who hears of it may remove it
    const Ref<Objekt> menue = symbol->Menue;
    const Point stelle{double(int16_t(ort)), double(int16_t(ort >> 16))};
    if (ZeigeHinweis)
        ZeigeHinweis(host_, was == NIN_POPUPOPEN ? symbol->Hinweis : u"", stelle);
    if (was == NIN_SELECT)
        symbol->Gewaehlt();
    else if (was == WM_CONTEXTMENU && menue && OeffneMenue)
        OeffneMenue(host_, *Als<Dienste::INativesMenue>(menue), stelle);
}

intptr_t WindowsTaskleiste::Fensterprozedur(HWND hwnd, uint32_t message, uintptr_t wParam, intptr_t lParam) {
    if (message == WM_NCCREATE)
        SetWindowLongPtrW(
            hwnd, GWLP_USERDATA,
            reinterpret_cast<intptr_t>(reinterpret_cast<CREATESTRUCTW*>(lParam)->lpCreateParams));
    if (message == Nachricht)
        try {
            reinterpret_cast<WindowsTaskleiste*>(GetWindowLongPtrW(hwnd, GWLP_USERDATA))
                ->Rueckmeldung(wParam, uint16_t(lParam), uint32_t(lParam) >> 16);
        } catch (...) {
            WindowsFenster::MerkeAusnahme(std::current_exception());
        }
    return DefWindowProcW(hwnd, message, wParam, lParam);
}

} // namespace Tervan::UI::Hosts::Windows
