# g++ 12 frees the temporaries of a co_await expression twice.
if(NOT CMAKE_CXX_COMPILER_ID STREQUAL "Clang" OR CMAKE_CXX_COMPILER_VERSION VERSION_LESS 16)
    message(FATAL_ERROR "Zolvan needs clang 16 or later: name it in CMAKE_CXX_COMPILER.")
endif()

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/bin)
set(CMAKE_LINK_DEPENDS_USE_LINKER OFF) # mold lists names with spaces in a way that Ninja misreads.

add_compile_options(
    -O2 -gline-tables-only -ffunction-sections
    -Wall -Wextra -Wno-missing-field-initializers
    -ffp-contract=off # Every peer must compute the same ambient city.
    -fno-math-errno
    "SHELL:-Xclang -fno-pch-timestamp") # Lets ccache reuse the precompiled header.
add_link_options(-fuse-ld=mold -Wl,--gc-sections -Wl,--as-needed
    -Wl,-z,keep-text-section-prefix) # Start-up code lies together, and so loads few pages.

if(ZOLVAN_SANITIZE)
    add_compile_options(-O1 -fno-omit-frame-pointer -fno-sanitize-recover=all
        -fsanitize=address,undefined,fuzzer-no-link)
    add_link_options(-fsanitize=address,undefined,fuzzer-no-link)
endif()
