# "cmake --install build/release --prefix ~/zandrel" makes a folder to hand on: the game, its content, its fonts, the
# libraries that another machine may lack, and the licences of what is not ours. Only what belongs to the desktop there
# stays out, such as drivers and what talks to them.

set_target_properties(zandrel zandrel-backend PROPERTIES INSTALL_RPATH "$ORIGIN/../lib")
# The older kind of path also leads libraries to each other.
target_link_options(zandrel PRIVATE -Wl,--disable-new-dtags)
target_link_options(zandrel-backend PRIVATE -Wl,--disable-new-dtags)

install(CODE "set(CMAKE_INSTALL_DO_STRIP TRUE)")
install(TARGETS zandrel zandrel-backend DESTINATION bin)
install(DIRECTORY ${GAME_RESOURCES} DESTINATION data)
install(PROGRAMS ${CMAKE_SOURCE_DIR}/cmake/add-to-menu DESTINATION .)
install(FILES ${CMAKE_SOURCE_DIR}/content/icon.svg DESTINATION data)

# The fonts are those that the engine asks for.
file(STRINGS ${CMAKE_SOURCE_DIR}/src/engine/text/Fonts.cpp font_lines REGEX "\\.(ttf|otf|ttc)\"")
string(REGEX MATCHALL "[A-Za-z0-9-]+\\.(ttf|otf|ttc)" font_names "${font_lines}")
install(CODE "set(font_names \"${font_names}\")")
install(SCRIPT ${CMAKE_SOURCE_DIR}/cmake/InstallForeign.cmake)
