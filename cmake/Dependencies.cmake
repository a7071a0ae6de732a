# Everything here comes from the Debian packages in packages.txt.
find_package(PkgConfig REQUIRED)
find_package(Boost 1.81 REQUIRED CONFIG)
find_package(fmt REQUIRED)
find_package(glm REQUIRED)
find_package(GTest REQUIRED CONFIG)
find_package(nlohmann_json REQUIRED)

pkg_check_modules(Utf8proc REQUIRED IMPORTED_TARGET libutf8proc)
pkg_check_modules(Engine REQUIRED IMPORTED_TARGET
    bullet-float64 fontconfig freetype2 glesv2 libcurl libenet libpulse-simple openal sdl2 stb
    wayland-client)
pkg_check_modules(Backend REQUIRED IMPORTED_TARGET libsodium openssl sqlite3)

# Third-party compile flags would invalidate the one precompiled header, so only their include
# paths and definitions are passed on.
set_target_properties(PkgConfig::Engine PkgConfig::Backend PROPERTIES INTERFACE_COMPILE_OPTIONS
    "$<FILTER:${Engine_CFLAGS_OTHER};${Backend_CFLAGS_OTHER},INCLUDE,^-D>")

add_library(EngineLibraries INTERFACE)
target_link_libraries(EngineLibraries INTERFACE
    PkgConfig::Engine PkgConfig::Utf8proc glm::glm)

add_library(BackendLibraries INTERFACE)
target_link_libraries(BackendLibraries INTERFACE PkgConfig::Backend nlohmann_json::nlohmann_json)
