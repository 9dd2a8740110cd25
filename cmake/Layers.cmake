# A layer is one folder of src/ and one static library. Its include root holds nothing but itself, so that
# "#include "engine/…"" in the simulation ends in "No such file" instead of in a review.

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

# Where the preset sets ZANDREL_UNITY, up to eight files of a folder are compiled as one: most of a file's time goes into
# headers that its neighbours include as well. Names in their unnamed namespaces must differ for that.
function(CompileFoldersAsOne target files)
  set_target_properties(${target} PROPERTIES UNITY_BUILD "${ZANDREL_UNITY}" UNITY_BUILD_MODE GROUP)
  foreach(file ${files})
    cmake_path(GET file PARENT_PATH folder)
    list(LENGTH "of_${folder}" position)
    list(APPEND "of_${folder}" ${file})
    math(EXPR number "${position} / 8")
    string(MAKE_C_IDENTIFIER "${folder}_${number}" group)
    set_source_files_properties(${file} PROPERTIES UNITY_GROUP ${group})
  endforeach()
endfunction()

# What a layer only needs INSIDE, those who link to it do not see.
function(AddLayer name)
  cmake_parse_arguments(LAYER "" "" "NEEDS;INSIDE" ${ARGN})
  file(GLOB_RECURSE files CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/${name}/*.cpp)
  file(GLOB_RECURSE headers CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/${name}/*.h)
  set(root ${CMAKE_BINARY_DIR}/include/${name})
  file(MAKE_DIRECTORY ${root})
  file(CREATE_LINK ${CMAKE_SOURCE_DIR}/src/${name} ${root}/${name} SYMBOLIC)
  if(NOT files)
    add_library(${name} INTERFACE)
    return()
  endif()
  add_library(${name} STATIC ${files} ${headers})
  set_target_properties(${name} PROPERTIES LINKER_LANGUAGE CXX)
  target_include_directories(${name} PUBLIC ${root})
  target_link_libraries(${name} PUBLIC ${LAYER_NEEDS} PRIVATE ${LAYER_INSIDE})
  CompileFoldersAsOne(${name} "${files}")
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

# Tests run in the project's folder and name files from there: with a folder of their own in each command, a second copy
# of the project could not use what the compiler did for the first.
file(RELATIVE_PATH build_folder ${CMAKE_SOURCE_DIR} ${CMAKE_BINARY_DIR})
set(TEST_FOLDERS SOURCE_FOLDER="." BUILD_FOLDER="${build_folder}")
set(WORKING_FOLDER ${CMAKE_SOURCE_DIR}/tests/support/programs/WorkingFolder.cpp)
set_source_files_properties(${WORKING_FOLDER} PROPERTIES COMPILE_DEFINITIONS PROJECT_FOLDER="${CMAKE_SOURCE_DIR}")

# What several test programs share lies in tests/support. Its headers serve all of them; what is compiled there serves
# those that are linked to test_support.
function(AddTestSupport)
  cmake_parse_arguments(SUPPORT "" "" "NEEDS" ${ARGN})
  file(GLOB files CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/support/*.cpp)
  add_library(test_support STATIC ${files})
  target_include_directories(test_support PRIVATE ${CMAKE_SOURCE_DIR}/tests/support)
  target_compile_definitions(test_support PRIVATE ${TEST_FOLDERS})
  target_link_libraries(test_support PUBLIC ${SUPPORT_NEEDS})
  UseOwnCodeOptions(test_support)
endfunction()

# The tests of a layer live in tests/<layer> and form one program, since linking is dear. Those of a PROGRAM are built
# together with all of its files but main.cpp.
function(AddTests layer)
  cmake_parse_arguments(TESTS "" "PROGRAM" "NEEDS" ${ARGN})
  file(GLOB_RECURSE files CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/${layer}/*.cpp)
  if(TESTS_PROGRAM)
    file(GLOB_RECURSE tested CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/programs/${TESTS_PROGRAM}/*.cpp)
    list(FILTER tested EXCLUDE REGEX "/main.cpp$")
    list(APPEND files ${tested})
  endif()
  if(NOT files)
    return()
  endif()
  set(name ${layer}-tests)
  add_executable(${name} ${files} ${WORKING_FOLDER})
  target_include_directories(${name} PRIVATE
    ${CMAKE_SOURCE_DIR}/tests ${CMAKE_SOURCE_DIR}/tests/support ${CMAKE_SOURCE_DIR}/programs)
  target_compile_definitions(${name} PRIVATE ${TEST_FOLDERS})
  target_link_libraries(${name} PRIVATE ${TESTS_NEEDS} GTest::gmock GTest::gtest_main)
  set_target_properties(${name} PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/bin)
  UseOwnCodeOptions(${name})
  include(GoogleTest)
  gtest_discover_tests(${name} DISCOVERY_MODE PRE_TEST TEST_PREFIX ${layer}. PROPERTIES TIMEOUT 120)
endfunction()

# A benchmark program is built from one folder of benchmarks/, and from what all of them share.
function(AddBenchmark name)
  cmake_parse_arguments(BENCH "" "FILES" "NEEDS" ${ARGN})
  file(GLOB_RECURSE files CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/benchmarks/${BENCH_FILES}/*.cpp)
  if(NOT files)
    return()
  endif()
  file(GLOB shared CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/benchmarks/*.cpp)
  add_executable(${name} ${files} ${shared})
  target_include_directories(${name} PRIVATE 
    ${CMAKE_SOURCE_DIR}/benchmarks ${CMAKE_SOURCE_DIR}/tests ${CMAKE_SOURCE_DIR}/tests/support)
  target_compile_definitions(${name} PRIVATE BUILD_FOLDER="${CMAKE_BINARY_DIR}")
  target_link_libraries(${name} PRIVATE ${BENCH_NEEDS} benchmark::benchmark benchmark::benchmark_main)
  set_target_properties(${name} PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/bin)
  UseOwnCodeOptions(${name})
endfunction()

# Each tests/fuzz/<name>Fuzz.cpp is a program, fuzz-<name>. The fuzz preset makes it one of libFuzzer's, to run for long
# by hand; otherwise our own driver gives it a short run among the tests.
function(AddFuzzTargets)
  cmake_parse_arguments(FUZZ "" "" "NEEDS" ${ARGN})
  file(GLOB files CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/fuzz/*Fuzz.cpp)
  if(NOT ZANDREL_LIBFUZZER)
    add_library(fuzz_driver STATIC ${CMAKE_SOURCE_DIR}/tests/fuzz/FuzzDriver.cpp)
    target_link_libraries(fuzz_driver PUBLIC core)
    UseOwnCodeOptions(fuzz_driver)
  endif()
  foreach(file ${files})
    get_filename_component(name ${file} NAME_WE)
    string(REGEX REPLACE "Fuzz$" "" name ${name})
    set(target fuzz-${name})
    add_executable(${target} ${file})
    target_include_directories(${target} PRIVATE ${CMAKE_SOURCE_DIR}/tests)
    target_link_libraries(${target} PRIVATE ${FUZZ_NEEDS})
    set_target_properties(${target} PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/bin)
    UseOwnCodeOptions(${target})
    if(ZANDREL_LIBFUZZER)
      target_link_options(${target} PRIVATE -fsanitize=fuzzer)
    else()
      target_link_libraries(${target} PRIVATE fuzz_driver)
      add_test(NAME fuzz.${name} COMMAND ${target})
      set_tests_properties(fuzz.${name} PROPERTIES TIMEOUT 60)
    endif()
  endforeach()
endfunction()
