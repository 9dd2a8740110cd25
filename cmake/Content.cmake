# Turns the readable sources under content/ into the files that the game reads, next to the programs.

set(GAME_RESOURCES ${CMAKE_BINARY_DIR}/data/Resources)

set(content ${CMAKE_SOURCE_DIR}/content)
file(GLOB_RECURSE content_sources CONFIGURE_DEPENDS
     ${content}/*.txt ${content}/configuration/*.textproto ${content}/maps/*.map ${content}/sounds/*.tune
     ${content}/backend/*.json)
# A source that is taken away changes nothing but this list.
set(content_list ${CMAKE_BINARY_DIR}/data/content.list)
file(GENERATE OUTPUT ${content_list} CONTENT "${content_sources}")
set(content_stamp ${CMAKE_BINARY_DIR}/data/content.stamp)
add_custom_command(
  OUTPUT ${content_stamp}
  COMMAND content-compiler --output ${GAME_RESOURCES} ${content}
  COMMAND ${CMAKE_COMMAND} -E touch ${content_stamp}
  DEPENDS content-compiler ${content_sources} ${content_list}
  COMMENT "Compiling the content"
  VERBATIM)

# Asked at every build, written only when another commit is checked out.
add_custom_target(build-version ALL
  COMMAND ${CMAKE_COMMAND} -D SOURCE=${CMAKE_SOURCE_DIR} -D FILE=${GAME_RESOURCES}/GameData/BuildVersion.txt
          -P ${CMAKE_SOURCE_DIR}/cmake/BuildVersion.cmake
  VERBATIM)

add_custom_target(content ALL DEPENDS ${content_stamp})
add_dependencies(content build-version)
add_dependencies(zandrel-server content)
add_dependencies(zandrel-backend content)
if(BUILD_TESTING)
  add_dependencies(hosting-tests content)
  add_dependencies(backend-tests content)
  add_dependencies(simulation-tests content)
  add_dependencies(simulation-bench content)
  add_dependencies(backend-bench content)
  # Its tests run the program.
  add_dependencies(authoring-tests content-compiler)
endif()
