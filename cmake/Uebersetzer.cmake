# Compiler settings that hold for every target.

# Equal pixels and equal layouts on every machine need equal arithmetic. That comparisons of floats raise no
# traps changes no result, but lets GCC vectorize them.
add_compile_options(-Wall -Wextra -Werror -Wno-missing-field-initializers -ffp-contract=off -fno-trapping-math
                    -Woverloaded-virtual
                    $<$<CXX_COMPILER_ID:GNU>:-Wduplicated-cond$<SEMICOLON>-Wduplicated-branches$<SEMICOLON>-Wlogical-op>)

if(TERVAN_SANITIZER)
    # With sanitizers GCC takes members of an empty std::optional for uninitialized.
    add_compile_options(-fsanitize=${TERVAN_SANITIZER} -fno-sanitize-recover=all -fno-omit-frame-pointer
                        $<$<CXX_COMPILER_ID:GNU>:-Wno-maybe-uninitialized>)
    # Locals that were never set hold the same wild values in each run, so tests see that they are read.
    add_compile_options(-ftrivial-auto-var-init=pattern)
    if(TERVAN_SANITIZER MATCHES "undefined")
        # A third of the time to build, for faults that the address sanitizer finds as well.
        add_compile_options(-fno-sanitize=null,alignment,vptr,object-size)
    endif()
    add_link_options(-fsanitize=${TERVAN_SANITIZER})
endif()
if(CMAKE_CXX_COMPILER_ID STREQUAL "GNU" AND CMAKE_CXX_COMPILER_VERSION VERSION_LESS 13 AND
   NOT TERVAN_SANITIZER MATCHES "address")
    # GCC 12 sees overflows that aren't there once it inlines far enough, and takes members of an empty
    # std::optional for uninitialized; the address sanitizer finds the real ones.
    add_compile_options(-Wno-array-bounds -Wno-stringop-overflow -Wno-stringop-overread -Wno-restrict
                        -Wno-maybe-uninitialized)
endif()

# A program loads only the libraries that it uses, whatever its rooms could use.
add_link_options(-Wl,--as-needed)
# Some eighty test programs: the compiler's own linker takes five times as long for each.
find_program(LLD ld.lld)
if(LLD)
    add_link_options(-fuse-ld=lld)
endif()

# ccache is used where it is installed. Paths below this folder are made
# relative, so that several checkouts share their objects. It remembers the
# precompiled headers: reading them costs more than all the rest of a hit.
# It expands variables in its own settings, so a folder's "$" has to come out of one.
find_program(CCACHE ccache)
if(CCACHE)
    set(CMAKE_CXX_COMPILER_LAUNCHER
        env CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime
        HIER=${CMAKE_SOURCE_DIR} CCACHE_BASEDIR=$HIER CCACHE_NOHASHDIR=1 CCACHE_INODECACHE=1
        ${CCACHE})
    if(CMAKE_CXX_COMPILER_ID STREQUAL "GNU")
        add_compile_options(-fpch-preprocess)
    endif()
endif()
