#pragma once

#include "basis/objekte/Objekt.h"

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Tervan {
class Warteereignis;
}

/// Windows, messages, painting and input under the names of the Windows
/// programming interface, on an X11 display. Calls, structures and constants have
/// what the window host needs of them; parameters that it never varies are left
/// out. One thread, the first that makes a window, owns the display and all
/// windows. Of the calls with a window, only PostMessageW, IsWindowVisible and
/// ClientToScreen work on other threads.
///
/// The frame of a window belongs to the window manager and does not count: the
/// rectangle of a window is that of its client area.
namespace Tervan::Win32 {

using HWND = struct Fenstergriff*;
using HDC = struct Malgriff*;
using HCURSOR = struct Zeigerform*;
using HBITMAP = struct Bitmap*;
using HMONITOR = struct Monitorgriff*;

struct POINT {
    int32_t x, y;
};
struct RECT {
    int32_t left, top, right, bottom;
    bool operator==(const RECT&) const = default;
};

// Messages ------------------------------------------------------------------

enum Nachricht : uint32_t {
    WM_DESTROY = 0x0002,
    WM_MOVE = 0x0003,
    WM_SIZE = 0x0005,
    WM_SETFOCUS = 0x0007,
    WM_KILLFOCUS = 0x0008,
    WM_PAINT = 0x000F,
    WM_CLOSE = 0x0010,
    WM_QUIT = 0x0012,
    WM_SETTINGCHANGE = 0x001A,
    WM_SETCURSOR = 0x0020,
    WM_GETOBJECT = 0x003D,
    WM_CONTEXTMENU = 0x007B,
    WM_NCCREATE = 0x0081,
    WM_KEYDOWN = 0x0100,
    WM_KEYUP = 0x0101,
    WM_CHAR = 0x0102,
    WM_IME_ENDCOMPOSITION = 0x010E,
    WM_IME_COMPOSITION = 0x010F,
    WM_SYSCOMMAND = 0x0112,
    WM_MOUSEMOVE = 0x0200,
    WM_LBUTTONDOWN = 0x0201,
    WM_LBUTTONUP = 0x0202,
    WM_RBUTTONDOWN = 0x0204,
    WM_RBUTTONUP = 0x0205,
    WM_MBUTTONDOWN = 0x0207,
    WM_MBUTTONUP = 0x0208,
    WM_MOUSEWHEEL = 0x020A,
    WM_XBUTTONDOWN = 0x020B,
    WM_XBUTTONUP = 0x020C,
    WM_MOUSEHWHEEL = 0x020E,
    WM_CAPTURECHANGED = 0x0215,
    WM_POINTERUPDATE = 0x0245,
    WM_POINTERDOWN = 0x0246,
    WM_POINTERUP = 0x0247,
    WM_POINTERLEAVE = 0x024A,
    WM_MOUSELEAVE = 0x02A3,
    WM_DPICHANGED = 0x02E0,
    WM_APP = 0x8000,
};
// In wParam: of WM_SIZE, of mouse messages, of WM_SYSCOMMAND.
constexpr uintptr_t SIZE_RESTORED = 0, SIZE_MINIMIZED = 1, SIZE_MAXIMIZED = 2;
constexpr uintptr_t MK_LBUTTON = 1, MK_RBUTTON = 2, MK_SHIFT = 4, MK_CONTROL = 8, MK_MBUTTON = 0x10,
                    MK_XBUTTON1 = 0x20, MK_XBUTTON2 = 0x40;
constexpr uintptr_t SC_CLOSE = 0xF060;
constexpr int HTCLIENT = 1;

struct MSG {
    HWND hwnd;
    uint32_t message;
    uintptr_t wParam;
    intptr_t lParam;
};

/// Takes the next message: posted ones first, then input, then WM_QUIT, last WM_PAINT. Messages about size,
/// place and focus go to the window procedure from here.
bool PeekMessageW(MSG& msg);
/// Queues the characters of a key as WM_CHAR right behind it.
void TranslateMessage(const MSG& msg);
intptr_t DispatchMessageW(const MSG& msg);
bool PostMessageW(HWND hwnd, uint32_t message, uintptr_t wParam, intptr_t lParam);
void PostQuitMessage();

constexpr uint32_t WAIT_FAILED = 0xFFFFFFFF, INFINITE = 0xFFFFFFFF;
/// Sleeps until there is a message or `griff` is set, which it takes, but not longer than so many
/// milliseconds. With 0 it only looks whether the display is still there.
uint32_t MsgWaitForMultipleObjectsEx(Warteereignis& griff, uint32_t hoechstens = INFINITE);

/// A connection that the loop serves besides, for example to a service of the desktop. It is served from its
/// creation to its end, on the thread of the windows.
class Quelle {
public:
    Quelle();
    Quelle(const Quelle&) = delete;
    virtual ~Quelle();
    /// Readable when something has come; -1 while there is no connection.
    virtual int Deskriptor() const = 0;
    /// Takes all that has come. Called before each sleep.
    virtual void Lies() = 0;
};

/// Goes along with the windows on behalf of assistive programs, on the thread of the windows. There is one at
/// most.
class Begleiter {
public:
    enum Vorgang { Gezeigt, Verborgen, Fokussiert, Verlassen };
    virtual void BeiFenster(HWND hwnd, Vorgang was) = 0;

    struct Taste {
        uint32_t Nummer;  // counts the keys
        uint32_t Zeichen; // an xkb_keysym_t
        uint32_t Code;    // as the display counts keys
        uint32_t Zustand; // of the modifiers before it, as the display tells them
        uint32_t Zeit;
        bool Gedrueckt;
    };
    /// True: the key, and all behind it, waits for EntscheideTaste. A click doesn't: it takes them along.
    virtual bool PruefeTaste(const Taste& taste) = 0;

protected:
    ~Begleiter() = default;
};
void SetzeBegleiter(Begleiter* begleiter);
/// Whether somebody else has taken a key that waits, or the window gets it. From any thread.
void EntscheideTaste(uint32_t nummer, bool vergeben);

uint32_t GetLastError();
void SetLastError(uint32_t fehler);
constexpr uint32_t ERROR_BUSY = 170;
constexpr uint32_t ERROR_CLASS_ALREADY_EXISTS = 1410;
constexpr uint32_t ERROR_CANNOT_FIND_WND_CLASS = 1407;
constexpr uint32_t ERROR_REQUIRES_INTERACTIVE_WINDOWSTATION = 1459; // there is no display

// Windows -------------------------------------------------------------------

using WNDPROC = intptr_t (*)(HWND hwnd, uint32_t message, uintptr_t wParam, intptr_t lParam);
struct WNDCLASSEXW {
    WNDPROC lpfnWndProc;
    const char16_t* lpszClassName;
    HBITMAP hIcon = nullptr; // of its windows, for taskbars
};
struct CREATESTRUCTW {
    void* lpCreateParams;
};
constexpr uint32_t WS_OVERLAPPEDWINDOW = 0x00CF0000;
/// Set before the window is shown: it stands in front of all others, and pointer and keys are its own,
/// wherever the user points, unless it is disabled. For menus and tips.
constexpr uint32_t WS_POPUP = 0x80000000;
constexpr uint32_t WS_EX_TOOLWINDOW = 0x80, WS_EX_APPWINDOW = 0x40000;

bool RegisterClassExW(const WNDCLASSEXW& klasse);
bool UnregisterClassW(const char16_t* name);
/// Makes a hidden window of a size of the layer's choice.
HWND CreateWindowExW(uint32_t exStyle, const char16_t* klasse, const char16_t* titel, uint32_t style,
                     void* parameter);
void DestroyWindow(HWND hwnd);
intptr_t DefWindowProcW(HWND hwnd, uint32_t message, uintptr_t wParam, intptr_t lParam);

enum {
    SW_HIDE = 0,
    SW_SHOWMINIMIZED = 2,
    SW_SHOWMAXIMIZED = 3,
    SW_SHOWNOACTIVATE = 4,
    SW_SHOW = 5,
    SW_RESTORE = 9
};
void ShowWindow(HWND hwnd, int befehl);
/// True for minimized windows, too.
bool IsWindowVisible(HWND hwnd);
void SetWindowTextW(HWND hwnd, const char16_t* titel);
/// A disabled window gets no keys, no pointer and no close requests.
void EnableWindow(HWND hwnd, bool frei);
void SetForegroundWindow(HWND hwnd);

enum { GWLP_USERDATA = -21, GWL_STYLE = -16, GWLP_HWNDPARENT = -8 };
intptr_t GetWindowLongPtrW(HWND hwnd, int feld);
/// GWL_STYLE without WS_OVERLAPPEDWINDOW takes the decorations away, GWLP_HWNDPARENT sets the owner.
void SetWindowLongPtrW(HWND hwnd, int feld, intptr_t wert);

constexpr uint32_t SWP_NOSIZE = 1, SWP_NOMOVE = 2, SWP_NOZORDER = 4, SWP_NOACTIVATE = 0x10;
/// Without SWP_NOZORDER the window comes to the top. One without decorations that covers a whole monitor is
/// shown as full screen.
void SetWindowPos(HWND hwnd, int x, int y, int breite, int hoehe, uint32_t flags);
/// Only these parts of the window are there.
void SetWindowRgn(HWND hwnd, const std::vector<RECT>& teile);
bool GetClientRect(HWND hwnd, RECT& rect);
bool GetWindowRect(HWND hwnd, RECT& rect);
bool ClientToScreen(HWND hwnd, POINT& punkt);
bool ScreenToClient(HWND hwnd, POINT& punkt);

struct WINDOWPLACEMENT {
    int showCmd;
    RECT rcNormalPosition;
};
bool GetWindowPlacement(HWND hwnd, WINDOWPLACEMENT& lage);
void SetWindowPlacement(HWND hwnd, const WINDOWPLACEMENT& lage);

struct MONITORINFO {
    RECT rcMonitor;
};
/// That which shows most of the window, else the nearest.
HMONITOR MonitorFromWindow(HWND hwnd);
bool GetMonitorInfoW(HMONITOR monitor, MONITORINFO& info);
uint32_t GetDpiForWindow(HWND hwnd);

// Painting ------------------------------------------------------------------

struct PAINTSTRUCT {
    RECT rcPaint;
};
/// Asks for a WM_PAINT without damage.
void RedrawWindow(HWND hwnd);
/// rcPaint is the damaged area; empty when somebody only asked for a paint.
HDC BeginPaint(HWND hwnd, PAINTSTRUCT& paint);
void EndPaint(HWND hwnd);
HDC GetDC(HWND hwnd);
void ReleaseDC(HDC dc);

struct BITMAPINFOHEADER {
    int32_t biWidth;
    int32_t biHeight; // negative: rows from top to bottom, the only order there is
};
/// Copies pixels 0x..RRGGBB, in rows of biWidth, from column `quelleX` of the first row on.
void SetDIBitsToDevice(HDC dc, int x, int y, int breite, int hoehe, int quelleX, const void* bits,
                       const BITMAPINFOHEADER& kopf);
/// Sleeps until the display's next tick.
void DwmFlush();

// Input ---------------------------------------------------------------------

enum { VK_SHIFT = 0x10, VK_CONTROL = 0x11, VK_MENU = 0x12, VK_ESCAPE = 0x1B, VK_LWIN = 0x5B, VK_RWIN = 0x5C };
/// Negative while the key is down, as of the last message taken. For Shift, Ctrl, Alt and the Windows keys.
int16_t GetKeyState(int taste);
void SetCapture(HWND hwnd);
void ReleaseCapture();
/// Asks for one WM_MOUSELEAVE.
bool TrackMouseEvent(HWND hwnd);
bool GetCursorPos(POINT& punkt);

// Input methods. WM_IME_COMPOSITION says in lParam whether its text is done or under composition; then wParam
// has the place of the cursor in it.
constexpr intptr_t GCS_COMPSTR = 8, GCS_RESULTSTR = 0x800;
constexpr uint32_t IACE_DEFAULT = 0x10;
/// With IACE_DEFAULT the desktop's input method gets the keys of the window first, with 0 no more. Forgets
/// what was under composition.
void ImmAssociateContextEx(HWND hwnd, uint32_t art);
struct CANDIDATEFORM {
    RECT rcArea; // that of the caret in the window
};
void ImmSetCandidateWindow(HWND hwnd, const CANDIDATEFORM& form);
/// The text of the WM_IME_COMPOSITION just taken.
std::u16string ImmGetCompositionStringW();

constexpr uint32_t PT_TOUCH = 2, PT_PEN = 3;
constexpr uint32_t POINTER_FLAG_INCONTACT = 4, POINTER_FLAG_FIRSTBUTTON = 0x10; // four more buttons follow
constexpr uint32_t PEN_MASK_PRESSURE = 1;
struct POINTER_INFO {
    uint32_t pointerType; // a finger or a pen: mice send messages of their own
    uint32_t pointerId;
    uint32_t pointerFlags;
    POINT ptPixelLocation;     // on the screen
    uint32_t ButtonChangeType; // 1 and 2: the first button went down, or up; 3 and 4: the second …
};
struct POINTER_PEN_INFO {
    POINTER_INFO pointerInfo;
    uint32_t penMask;  // whether the pressure is known
    uint32_t pressure; // up to 1024
};
/// Of the pointer that the last message taken is about; its number is the low word of wParam.
bool GetPointerInfo(uint32_t id, POINTER_INFO& info);
/// The same for a pen; false for fingers.
bool GetPointerPenInfo(uint32_t id, POINTER_PEN_INFO& info);

/// Hears of the buttons that go down and up anywhere on the screen.
using HOOKPROC = std::function<void(uint32_t message, POINT ort)>;
/// Takes the mouse away from all programs, this one's windows too, and shows a cross for it. False while it
/// belongs to somebody else.
bool SetWindowsHookExW(HOOKPROC prozedur);
void UnhookWindowsHookEx();
constexpr uint32_t CLR_INVALID = 0xFFFFFFFF;
/// What the screen shows at a place, 0x00BBGGRR; CLR_INVALID where programs see only themselves, as on
/// Wayland.
uint32_t GetPixel(POINT ort);

enum {
    IDC_ARROW = 32512,
    IDC_IBEAM = 32513,
    IDC_WAIT = 32514,
    IDC_CROSS = 32515,
    IDC_SIZENWSE = 32642,
    IDC_SIZENESW = 32643,
    IDC_SIZEWE = 32644,
    IDC_SIZENS = 32645,
    IDC_SIZEALL = 32646,
    IDC_NO = 32648,
    IDC_HAND = 32649,
    IDC_APPSTARTING = 32650,
    IDC_HELP = 32651,
};
/// A shape of the desktop's cursor theme; it is shared and never destroyed.
HCURSOR LoadCursorW(int idc);
/// Shows a cursor over the window that the pointer is in; null hides it.
void SetCursor(HCURSOR zeiger);

struct ICONINFO {
    uint32_t xHotspot, yHotspot;
    HBITMAP hbmColor;
};
/// Memory for pixels 0xAARRGGBB with straight alpha.
HBITMAP CreateDIBSection(const BITMAPINFOHEADER& kopf, uint32_t*& bits);
void DeleteObject(HBITMAP bild);
/// A cursor with a copy of the pixels; DestroyIcon frees it.
HCURSOR CreateIconIndirect(const ICONINFO& info);
void DestroyIcon(HCURSOR zeiger);

// Appearance ----------------------------------------------------------------

/// What the user's registry says under "Personalize"; it has "AppsUseLightTheme", where the desktop tells.
std::optional<uint32_t> RegGetValueW(std::u16string_view name);
/// The user's accent colour, 0xAARRGGBB, where the desktop tells.
std::optional<uint32_t> DwmGetColorizationColor();
/// The family in which the user reads menus and messages; empty where the desktop doesn't tell.
std::u16string GetMessageFontW();
enum { SPI_GETHIGHCONTRAST = 0x42, SPI_GETCLIENTAREAANIMATION = 0x1042 };
bool SystemParametersInfoW(int was);

enum {
    COLOR_WINDOW = 5,
    COLOR_WINDOWTEXT = 8,
    COLOR_HIGHLIGHT = 13,
    COLOR_HIGHLIGHTTEXT = 14,
    COLOR_BTNFACE = 15,
    COLOR_GRAYTEXT = 17,
    COLOR_BTNTEXT = 18,
    COLOR_HOTLIGHT = 26,
};
/// 0x00BBGGRR; those of a scheme with high contrast.
uint32_t GetSysColor(int index);

// Icons beside the desktop's clock --------------------------------------------

enum { NIM_ADD, NIM_MODIFY, NIM_DELETE };
constexpr uint32_t NIN_SELECT = 0x400, NIN_POPUPOPEN = 0x406, NIN_POPUPCLOSE = 0x407;
struct NOTIFYICONDATAW {
    HWND hWnd;
    uint32_t uID;
    /// Posted when the user has chosen the icon, wants its menu, or its tip, which the program shows until
    /// the pointer has left the icon: wParam is the place on the screen, lParam NIN_SELECT, WM_CONTEXTMENU,
    /// NIN_POPUPOPEN or NIN_POPUPCLOSE with uID in the high word.
    uint32_t uCallbackMessage = 0;
    HBITMAP hIcon = nullptr; // copied
    std::u16string szTip;
};
/// The icons wait where the desktop has no panel for them.
bool Shell_NotifyIconW(int was, const NOTIFYICONDATAW& daten);

// Clipboard -----------------------------------------------------------------

/// Puts a text into the clipboard.
bool SetClipboardData(std::u16string_view text);
/// Nothing when it holds no text, or the program that has it doesn't answer.
std::optional<std::u16string> GetClipboardData();

// Drags between programs ------------------------------------------------------

/// What is dragged, in the forms that programs have in common.
struct Ziehgut {
    std::optional<std::u16string> Text;
    std::vector<std::u16string> Dateien; // their paths
    std::u16string Adresse;
    std::optional<std::u16string> Html; // only others give it
    /// For files that don't exist yet: hears in which folder others want them.
    std::function<void(std::u16string_view ordner)> Zielordner;
    Ref<Objekt> Eigenes; // comes back with the program's own drags; nobody else gets it
};

constexpr uint32_t DROPEFFECT_NONE = 0, DROPEFFECT_COPY = 1, DROPEFFECT_MOVE = 2, DROPEFFECT_LINK = 4;
constexpr uintptr_t MK_ALT = 0x20; // besides MK_SHIFT and MK_CONTROL

/// Hears of the drags over a window, with places on the screen. It answers with what a drop there does, or
/// has done, out of what the source allows.
class IDropTarget {
public:
    virtual uint32_t DragEnter(const Ziehgut& gut, uintptr_t tasten, POINT ort, uint32_t erlaubt) = 0;
    virtual uint32_t DragOver(uintptr_t tasten, POINT ort, uint32_t erlaubt) = 0;
    virtual void DragLeave() = 0;
    virtual uint32_t Drop(uintptr_t tasten, POINT ort, uint32_t erlaubt) = 0;

protected:
    ~IDropTarget() = default;
};
/// False when there is no such window. The target has to live until it is revoked, or the window is gone.
bool RegisterDragDrop(HWND hwnd, IDropTarget& ziel);
void RevokeDragDrop(HWND hwnd);
/// The user drags something out of a window, until no button is held any more. The call returns at once;
/// `ende` hears what became of it.
void DoDragDrop(HWND hwnd, Ziehgut gut, uint32_t erlaubt, std::function<void(uint32_t wirkung)> ende);

} // namespace Tervan::Win32
