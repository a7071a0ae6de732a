# One precompiled header, built twice: tests and smoke-test scripts wait far more than they
# compute, so they are compiled UNOPTIMISED, which is three times as fast.
set(carrier ${CMAKE_BINARY_DIR}/generated/Empty.cpp) # CMake precompiles only for a target with a source.
file(CONFIGURE OUTPUT ${carrier} CONTENT "\n")
foreach(variant IN ITEMS precompiled precompiled-O0)
    add_library(${variant} OBJECT ${carrier})
    target_link_libraries(${variant} PRIVATE fmt::fmt Boost::headers)
    target_precompile_headers(${variant} PRIVATE ${PROJECT_SOURCE_DIR}/cmake/Precompiled.h)
endforeach()
target_compile_options(precompiled-O0 PRIVATE -O0)

function(zolvan_precompile target unoptimised)
    if(unoptimised)
        target_compile_options(${target} PRIVATE -O0)
        target_precompile_headers(${target} REUSE_FROM precompiled-O0)
    else()
        target_precompile_headers(${target} REUSE_FROM precompiled)
    endif()
endfunction()

# A static library of all sources under src/FOLDER. Its include path holds a link to its own folder
# and nothing else, so it sees its own headers and those of the layers it USES: an include that runs
# the wrong way does not compile. Libraries that it HIDES are not passed on.
function(zolvan_layer name)
    cmake_parse_arguments(arg UNOPTIMISED "FOLDER;EXCEPT" "USES;HIDES" ${ARGN})
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS src/${arg_FOLDER}/*.cpp)
    if(arg_EXCEPT)
        list(FILTER sources EXCLUDE REGEX "/src/${arg_EXCEPT}")
    endif()

    set(view ${CMAKE_BINARY_DIR}/include/${name})
    cmake_path(GET arg_FOLDER PARENT_PATH parent)
    file(MAKE_DIRECTORY ${view}/${parent})
    file(RELATIVE_PATH folder ${view}/${parent} ${PROJECT_SOURCE_DIR}/src/${arg_FOLDER})
    file(CREATE_LINK ${folder} ${view}/${arg_FOLDER} SYMBOLIC)

    add_library(${name} STATIC ${sources})
    target_include_directories(${name} PUBLIC ${view})
    target_link_libraries(${name} PUBLIC ${arg_USES} PRIVATE ${arg_HIDES})
    zolvan_precompile(${name} ${arg_UNOPTIMISED})
endfunction()

function(zolvan_executable name)
    cmake_parse_arguments(arg UNOPTIMISED "" "SOURCES;USES" ${ARGN})
    add_executable(${name} ${arg_SOURCES})
    target_link_libraries(${name} PRIVATE ${arg_USES})
    zolvan_precompile(${name} ${arg_UNOPTIMISED})
endfunction()

# Builds every file under shaders/ into the target: see engine/render/ShaderSources.h.
function(zolvan_embed_shaders target)
    file(GLOB_RECURSE shaders CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/shaders/*)
    set(output ${CMAKE_BINARY_DIR}/generated/ShaderSources.cpp)
    set(script ${PROJECT_SOURCE_DIR}/cmake/EmbedShaders.cmake)
    add_custom_command(OUTPUT ${output}
        COMMAND ${CMAKE_COMMAND} -DFOLDER=${PROJECT_SOURCE_DIR}/shaders -DOUTPUT=${output} -P ${script}
        DEPENDS ${shaders} ${script}
        COMMENT "Embedding shaders")
    target_sources(${target} PRIVATE ${output})
endfunction()
