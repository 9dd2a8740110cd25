# Draws the pictures under content/art and packs them into the pages that the game reads.

set(art ${CMAKE_SOURCE_DIR}/content/art)

# The emotes of guardians are composed before anybody looks for drawings, so that they are found like all others.
find_package(Python3 REQUIRED COMPONENTS Interpreter)
set(emotes ${CMAKE_SOURCE_DIR}/scripts/emotes)
file(GLOB emote_sources CONFIGURE_DEPENDS ${emotes}/*.py ${emotes}/heads/*.svg ${art}/guardians/*.skin)
set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${emote_sources})
execute_process(COMMAND ${Python3_EXECUTABLE} -B ${emotes}/compose.py COMMAND_ERROR_IS_FATAL ANY)

file(GLOB_RECURSE art_sources CONFIGURE_DEPENDS ${art}/*.svg ${art}/*.skin)
# A drawing that is taken away changes nothing but this list.
set(art_list ${CMAKE_BINARY_DIR}/data/art.list)
file(GENERATE OUTPUT ${art_list} CONTENT "${art_sources}")
set(art_stamp ${CMAKE_BINARY_DIR}/data/art.stamp)

# Most changes of the engine leave this program as it was, and then nothing is drawn again.
set(art_packer ${CMAKE_BINARY_DIR}/art/art-packer)
add_custom_command(
  OUTPUT ${art_packer}
  COMMAND ${CMAKE_COMMAND} -E copy_if_different $<TARGET_FILE:art-packer> ${art_packer}
  DEPENDS art-packer
  VERBATIM)

add_custom_command(
  OUTPUT ${art_stamp}
  COMMAND ${art_packer} ${art} ${CMAKE_BINARY_DIR}/art ${GAME_RESOURCES}/Art
  COMMAND ${CMAKE_COMMAND} -E touch ${art_stamp}
  DEPENDS ${art_packer} ${art_sources} ${art_list}
  COMMENT "Drawing the pictures"
  VERBATIM)
add_custom_target(art ALL DEPENDS ${art_stamp})

# They show what was drawn.
add_dependencies(zandrel art content)
add_dependencies(engine-gallery art content)
if(BUILD_TESTING)
  add_dependencies(engine-tests art)
  add_dependencies(client-tests art content)
  add_dependencies(journeys-tests art content)
  # Its tests run the program.
  add_dependencies(gallery-tests engine-gallery)
endif()
