# A layer is one folder of src/ and one static library. Its include root holds nothing but itself, so that
# "#include "client/..." in the simulation ends in "No such file" instead of in a review.

set(PRECOMPILED_HEADERS
    <algorithm> <array> <cmath> <cstdint> <functional> <map> <memory> <optional> <string> <string_view>
    <unordered_map> <utility> <variant> <vector>)

file(WRITE ${CMAKE_BINARY_DIR}/precompiled.cpp "")
add_library(precompiled STATIC ${CMAKE_BINARY_DIR}/precompiled.cpp)
target_link_libraries(precompiled PRIVATE own_code)
target_precompile_headers(precompiled PRIVATE ${PRECOMPILED_HEADERS})

function(UseOwnCodeOptions target)
  target_link_libraries(${target} PRIVATE own_code)
  target_precompile_headers(${target} REUSE_FROM precompiled)
endfunction()

function(AddLayer name)
  cmake_parse_arguments(LAYER "" "" "NEEDS" ${ARGN})
  file(GLOB_RECURSE files CONFIGURE_DEPENDS
       ${CMAKE_SOURCE_DIR}/src/${name}/*.cpp ${CMAKE_SOURCE_DIR}/src/${name}/*.h)
  set(root ${CMAKE_BINARY_DIR}/include/${name})
  file(MAKE_DIRECTORY ${root})
  file(CREATE_LINK ${CMAKE_SOURCE_DIR}/src/${name} ${root}/${name} SYMBOLIC)
  if(NOT files)
    add_library(${name} INTERFACE)
    return()
  endif()
  add_library(${name} STATIC ${files})
  set_target_properties(${name} PROPERTIES LINKER_LANGUAGE CXX)
  target_include_directories(${name} PUBLIC ${root})
  target_link_libraries(${name} PUBLIC ${LAYER_NEEDS})
  UseOwnCodeOptions(${name})
endfunction()

# A program is one folder of programs/, kept thin: what deserves a test lives in a layer.
function(AddProgram name)
  cmake_parse_arguments(PROGRAM "" "" "NEEDS" ${ARGN})
  file(GLOB_RECURSE files CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/programs/${name}/*.cpp)
  if(NOT files)
    return()
  endif()
  add_executable(${name} ${files})
  target_link_libraries(${name} PRIVATE ${PROGRAM_NEEDS})
  set_target_properties(${name} PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/bin)
  UseOwnCodeOptions(${name})
endfunction()

# The tests of a layer live in tests/<layer> and form one program, since linking is dear.
function(AddTests layer)
  cmake_parse_arguments(TESTS "" "" "NEEDS" ${ARGN})
  file(GLOB_RECURSE files CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/${layer}/*.cpp)
  if(NOT files)
    return()
  endif()
  set(name ${layer}-tests)
  add_executable(${name} ${files})
  target_include_directories(${name} PRIVATE ${CMAKE_SOURCE_DIR}/tests)
  target_compile_definitions(${name} PRIVATE SOURCE_FOLDER="${CMAKE_SOURCE_DIR}" BUILD_FOLDER="${CMAKE_BINARY_DIR}")
  target_link_libraries(${name} PRIVATE ${TESTS_NEEDS} GTest::gmock GTest::gtest_main)
  set_target_properties(${name} PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/bin)
  UseOwnCodeOptions(${name})
  include(GoogleTest)
  gtest_discover_tests(${name} DISCOVERY_MODE PRE_TEST TEST_PREFIX ${layer}. PROPERTIES TIMEOUT 120)
endfunction()

# A benchmark program is built from one folder of benchmarks/.
function(AddBenchmark name)
  cmake_parse_arguments(BENCH "" "FILES" "NEEDS" ${ARGN})
  file(GLOB_RECURSE files CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/benchmarks/${BENCH_FILES}/*.cpp)
  if(NOT files)
    return()
  endif()
  add_executable(${name} ${files})
  target_link_libraries(${name} PRIVATE ${BENCH_NEEDS} benchmark::benchmark benchmark::benchmark_main)
  set_target_properties(${name} PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/bin)
  UseOwnCodeOptions(${name})
endfunction()
