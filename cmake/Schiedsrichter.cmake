# What only tests and benchmarks use: their frameworks, and the libraries that serve them as referees and peers.

find_package(GTest REQUIRED)
find_package(benchmark QUIET)
find_package(Freetype REQUIRED)
find_package(PNG REQUIRED)
find_package(JPEG REQUIRED)
find_package(PkgConfig REQUIRED)
pkg_check_modules(GObject REQUIRED IMPORTED_TARGET gobject-2.0)
pkg_check_modules(HarfBuzz REQUIRED IMPORTED_TARGET harfbuzz)
pkg_check_modules(HarfBuzzSubset REQUIRED IMPORTED_TARGET harfbuzz-subset)
pkg_check_modules(Rsvg REQUIRED IMPORTED_TARGET librsvg-2.0)
set_target_properties(PkgConfig::Rsvg PROPERTIES INTERFACE_COMPILE_OPTIONS "") # the shared headers are compiled without
pkg_check_modules(XTest REQUIRED IMPORTED_TARGET xcb-xtest)
find_library(VTERM vterm REQUIRED)
