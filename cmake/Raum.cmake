# tervan_raum(NAME [NUTZT library...] [TEST_NUTZT library...])
#
# Makes one library of the folder's sources. The ending of a file name tells
# where it belongs, so a new file needs no line here:
#   X.cpp        the library NAME
#   X_test.cpp   the program NAME_test, run by ctest
#   X_bench.cpp  the program NAME_bench
#   X_fuzz.cpp   a program of its own, X_fuzz
# A subfolder without a CMakeLists.txt of its own belongs to the room.
# Tests and benchmarks find their fixtures in the folder's testdaten/ through basis/proben/Testdaten.h.

find_package(Threads REQUIRED)

# The standard headers, read once for all libraries and once for all tests.
file(WRITE ${CMAKE_BINARY_DIR}/leer.cpp "")
add_library(standardkoepfe STATIC ${CMAKE_BINARY_DIR}/leer.cpp)
set(standardkoepfe
    <algorithm> <array> <atomic> <bit> <cmath> <cstdint> <cstring> <exception> <functional> <limits>
    <memory> <mutex> <optional> <span> <string> <string_view> <type_traits> <unordered_map> <utility> <vector>)
target_precompile_headers(standardkoepfe PRIVATE ${standardkoepfe})
if(TERVAN_TESTS)
    add_library(testkoepfe STATIC ${CMAKE_BINARY_DIR}/leer.cpp)
    target_link_libraries(testkoepfe PRIVATE GTest::gtest)
    target_precompile_headers(testkoepfe PRIVATE
        <algorithm> <array> <cmath> <cstdint> <functional> <memory> <optional> <random> <span> <string>
        <vector> <gtest/gtest.h>)
endif()

function(tervan_raum name)
    cmake_parse_arguments(RAUM "" "" "NUTZT;TEST_NUTZT" ${ARGN})
    file(GLOB quellen CONFIGURE_DEPENDS *.cpp */*.cpp)
    file(GLOB eigene RELATIVE ${CMAKE_CURRENT_SOURCE_DIR} */CMakeLists.txt)
    foreach(liste ${eigene})
        cmake_path(GET liste PARENT_PATH ordner)
        list(FILTER quellen EXCLUDE REGEX "/${ordner}/[^/]+$")
    endforeach()
    set(tests ${quellen})
    set(benches ${quellen})
    set(fuzzer ${quellen})
    list(FILTER tests INCLUDE REGEX "_test\\.cpp$")
    list(FILTER benches INCLUDE REGEX "_bench\\.cpp$")
    list(FILTER fuzzer INCLUDE REGEX "_fuzz\\.cpp$")
    list(FILTER quellen EXCLUDE REGEX "_(test|bench|fuzz|main)\\.cpp$")
    if(NOT quellen)
        return()
    endif()

    add_library(${name} STATIC ${quellen})
    set_property(GLOBAL APPEND PROPERTY TERVAN_RAEUME ${name})
    target_include_directories(${name} PUBLIC ${PROJECT_SOURCE_DIR})
    target_link_libraries(${name} PUBLIC Threads::Threads ${RAUM_NUTZT})
    if(TERVAN_FUZZ AND fuzzer)
        tervan_fuzz(${name} ${fuzzer})
    else()
        target_precompile_headers(${name} REUSE_FROM standardkoepfe)
    endif()

    # For programs that want to know all classes, see tervan_klassen().
    file(GLOB_RECURSE koepfe CONFIGURE_DEPENDS RELATIVE ${PROJECT_SOURCE_DIR} *.h)
    foreach(liste ${eigene})
        cmake_path(GET liste PARENT_PATH ordner)
        file(RELATIVE_PATH ordner ${PROJECT_SOURCE_DIR} ${CMAKE_CURRENT_SOURCE_DIR}/${ordner})
        list(FILTER koepfe EXCLUDE REGEX "^${ordner}/")
    endforeach()
    if(koepfe)
        set(klassen ${CMAKE_CURRENT_BINARY_DIR}/Klassen.cpp)
        list(TRANSFORM koepfe PREPEND ${PROJECT_SOURCE_DIR}/ OUTPUT_VARIABLE abhaengig)
        add_custom_command(OUTPUT ${klassen} COMMAND tools/klassen ${klassen} ${koepfe}
            DEPENDS ${abhaengig} ${PROJECT_SOURCE_DIR}/tools/klassen
            WORKING_DIRECTORY ${PROJECT_SOURCE_DIR} VERBATIM)
        add_library(${name}_klassen OBJECT EXCLUDE_FROM_ALL ${klassen})
        target_link_libraries(${name}_klassen PRIVATE ${name})
        target_precompile_headers(${name}_klassen REUSE_FROM standardkoepfe)
    endif()

    # The path stands in a source of its own: on the command line it would keep checkouts from sharing objects.
    set(testdaten ${CMAKE_CURRENT_BINARY_DIR}/Testdaten.cpp)
    file(CONFIGURE OUTPUT ${testdaten} CONTENT
        "#include \"basis/proben/Testdaten.h\"\nconst char* const Tervan::Testdaten = \"${CMAKE_CURRENT_SOURCE_DIR}/testdaten/\";\n")

    if(TERVAN_TESTS AND tests)
        add_executable(${name}_test ${tests} ${testdaten})
        target_link_libraries(${name}_test PRIVATE ${name} ${RAUM_TEST_NUTZT} GTest::gtest_main)
        target_precompile_headers(${name}_test REUSE_FROM testkoepfe)
        # One process for all tests of a room: starting under the sanitizers takes longer than most tests.
        add_test(NAME ${name} COMMAND ${name}_test --gtest_brief=1)
        set_tests_properties(${name} PROPERTIES TIMEOUT 600 SKIP_REGULAR_EXPRESSION " 0 tests from 0 ")
        if(TERVAN_SANITIZER MATCHES "thread")
            set_tests_properties(${name} PROPERTIES
                ENVIRONMENT "TSAN_OPTIONS=suppressions=${PROJECT_SOURCE_DIR}/cmake/faeden.txt")
        endif()
    endif()
    if(TERVAN_BENCHMARKS AND benches)
        add_executable(${name}_bench ${benches} ${testdaten})
        target_link_libraries(${name}_bench PRIVATE ${name} ${RAUM_TEST_NUTZT} benchmark::benchmark_main)
    endif()
endfunction()

# tervan_klassen(PROGRAM [ALLER_RAEUME]): the program has all classes of its rooms, also those that nothing in it names;
# Typ::Alle() lists them. Tests that go through all classes ask for those of all rooms of the UI.
function(tervan_klassen programm)
    # Rooms may follow that the program uses.
    cmake_language(EVAL CODE
        "cmake_language(DEFER DIRECTORY [[${PROJECT_SOURCE_DIR}]] CALL tervan_fuege_klassen_ein ${programm} ${ARGN})")
endfunction()

function(tervan_fuege_klassen_ein programm)
    if("ALLER_RAEUME" IN_LIST ARGN)
        get_property(alle GLOBAL PROPERTY TERVAN_RAEUME)
        set(ui ${PROJECT_SOURCE_DIR}/ui)
        foreach(raum ${alle})
            get_target_property(ort ${raum} SOURCE_DIR)
            cmake_path(IS_PREFIX ui ${ort} unter_ui)
            if(unter_ui)
                target_link_libraries(${programm} PRIVATE ${raum})
            endif()
        endforeach()
    endif()
    set(offen ${programm})
    set(raeume)
    while(offen)
        list(POP_FRONT offen raum)
        get_target_property(nutzt ${raum} LINK_LIBRARIES)
        foreach(weiterer ${nutzt})
            if(TARGET ${weiterer}_klassen AND NOT weiterer IN_LIST raeume)
                list(APPEND raeume ${weiterer})
                list(APPEND offen ${weiterer})
                target_sources(${programm} PRIVATE $<TARGET_OBJECTS:${weiterer}_klassen>)
            endif()
        endforeach()
    endwhile()
endfunction()
