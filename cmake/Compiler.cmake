# One set of options for all of our own code, so that a single precompiled header serves every library.

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
# Editors and clang-tidy learn from it how each file is compiled.
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)

if(NOT CMAKE_BUILD_TYPE)
  set(CMAKE_BUILD_TYPE Release)
endif()

# Client and server must compute equal floats: no fused multiply-add, never fast-math.
add_compile_options(-ffp-contract=off)

find_program(MOLD mold)
if(MOLD)
  add_link_options(-fuse-ld=mold)
endif()
# A program needs at run time only the libraries that it calls.
add_link_options(-Wl,--as-needed)

find_program(CCACHE ccache)
if(CCACHE)
  # The base folder lets a second checkout reuse what the first one compiled.
  set(CMAKE_CXX_COMPILER_LAUNCHER
      ${CMAKE_COMMAND} -E env
      CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1
      CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime
      ${CCACHE})
endif()

# Linking is what takes memory.
set_property(GLOBAL PROPERTY JOB_POOLS link=2)
set(CMAKE_JOB_POOL_LINK link)

find_package(Threads REQUIRED)
find_package(fmt REQUIRED)
find_package(Protobuf REQUIRED)
find_package(nlohmann_json REQUIRED)
find_package(ZLIB REQUIRED)
find_package(PkgConfig REQUIRED)
pkg_check_modules(CAIRO REQUIRED IMPORTED_TARGET cairo)
pkg_check_modules(VORBIS REQUIRED IMPORTED_TARGET vorbisenc vorbis ogg)
pkg_check_modules(PCRE2 REQUIRED IMPORTED_TARGET libpcre2-8)

# What the engine calls on.
find_package(SDL2 REQUIRED)
find_package(SDL2_image REQUIRED)
find_package(SDL2_mixer REQUIRED)
pkg_check_modules(SNDFILE REQUIRED IMPORTED_TARGET sndfile)
pkg_check_modules(ENET REQUIRED IMPORTED_TARGET libenet)
pkg_check_modules(WEBSOCKETS REQUIRED IMPORTED_TARGET libwebsockets)
pkg_check_modules(HTTPLIB REQUIRED IMPORTED_TARGET cpp-httplib)
find_package(CURL REQUIRED)
find_package(ICU REQUIRED COMPONENTS uc i18n)
find_package(Freetype REQUIRED)
pkg_check_modules(HARFBUZZ REQUIRED IMPORTED_TARGET harfbuzz)
find_package(Fontconfig REQUIRED)
find_package(OpenSSL REQUIRED)
find_package(SQLite3 REQUIRED)

if(BUILD_TESTING)
  find_package(GTest REQUIRED)
  find_package(benchmark REQUIRED)
  # Only measured against.
  find_package(box2d REQUIRED)
endif()

add_library(own_code INTERFACE)
# Some libraries want it for whoever uses them, and a precompiled header serves only files that are compiled alike.
target_compile_definitions(own_code INTERFACE _REENTRANT)
target_compile_options(own_code INTERFACE
  # What newer compilers warn of must not stop somebody who only wants to play.
  -Wall -Wextra $<$<VERSION_LESS:$<CXX_COMPILER_VERSION>,13>:-Werror> -Wnon-virtual-dtor -Woverloaded-virtual
  -Wenum-compare -Wdeprecated-enum-enum-conversion
  # It counts fields that have a default, too.
  -Wno-missing-field-initializers
  # g++ 12 reports these for correct code, of its own standard library or where folders are compiled as one.
  $<$<CXX_COMPILER_ID:GNU>:-Wno-restrict -Wno-maybe-uninitialized -Wno-stringop-overflow -Wno-array-bounds -Wno-free-nonheap-object
                             -Wno-use-after-free -Wno-subobject-linkage>)
