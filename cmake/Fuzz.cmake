# Fuzz targets: libFuzzer, which comes with clang, drives what GCC has compiled. Only the rooms with targets of their
# own tell where they have been; all others share their objects with the tests.

file(GLOB laufzeit /usr/lib/llvm-*/lib/clang/*/lib/linux/libclang_rt.fuzzer-${CMAKE_HOST_SYSTEM_PROCESSOR}.a)
list(GET laufzeit -1 laufzeit)
add_library(fuzzwege OBJECT cmake/Fuzzwege.cpp)
add_custom_target(fuzz)

# tervan_fuzz(ROOM SOURCES...): one program for each source.
function(tervan_fuzz raum)
    target_compile_options(${raum} PRIVATE -fsanitize-coverage=trace-pc,trace-cmp)
    target_precompile_headers(${raum} PRIVATE ${standardkoepfe})
    foreach(quelle ${ARGN})
        get_filename_component(ziel ${quelle} NAME_WE)
        add_executable(${ziel} ${quelle})
        set_target_properties(${ziel} PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/ziele)
        target_link_libraries(${ziel} PRIVATE ${raum} fuzzwege ${laufzeit})
        target_link_options(${ziel} PRIVATE -Wl,-z,muldefs) # libFuzzer refuses calls that Fuzzwege.cpp takes
        add_dependencies(fuzz ${ziel})
    endforeach()
endfunction()
