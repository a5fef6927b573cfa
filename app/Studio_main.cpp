#include <cstdio>

int main() {
    std::fputs("Tervan Studio kann auf diesem System noch kein Fenster öffnen.\n", stderr);
    return 1;
}
