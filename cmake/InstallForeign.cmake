# Copies what is not ours into the installed folder, each file with the licence that its Debian package names.

set(folder $ENV{DESTDIR}${CMAKE_INSTALL_PREFIX})

function(CopyLicence file)
  file(REAL_PATH ${file} real)
  # Packages may know the file by the name that it had before /lib became a part of /usr.
  string(REGEX REPLACE "^/usr/lib/" "/lib/" older ${real})
  foreach(name ${real} ${older})
    execute_process(COMMAND dpkg-query --search ${name} OUTPUT_VARIABLE found ERROR_QUIET)
    if(found MATCHES "^([^:, ]+)")
      set(package ${CMAKE_MATCH_1})
      configure_file(/usr/share/doc/${package}/copyright ${folder}/licences/${package}.txt COPYONLY)
      return()
    endif()
  endforeach()
  message(WARNING "Nobody knows the licence of ${file}: add it to ${folder}/licences before you hand the folder on")
endfunction()

function(CopyWithLicence file destination)
  file(INSTALL ${file} DESTINATION ${folder}/${destination} FOLLOW_SYMLINK_CHAIN)
  CopyLicence(${file})
endfunction()

foreach(name ${font_names})
  file(GLOB_RECURSE found /usr/share/fonts/${name})
  if(NOT found)
    message(FATAL_ERROR "The font ${name} is not installed")
  endif()
  list(GET found 0 font)
  CopyWithLicence(${font} data/Fonts)
endforeach()

# What every desktop has, in the version that its drivers and sound servers want.
set(of_desktop
  "/ld-linux" "/lib(c|m|dl|rt|pthread|resolv|stdc\\+\\+|gcc_s)\\."
  "/lib(X[^s]|xcb|xkb|wayland|drm|gbm|GL|EGL|asound|pulse|dbus|systemd)"
  "/lib(asyncns|z|zstd|lzma|expat|ffi|cap|bsd|md)\\.")
file(GET_RUNTIME_DEPENDENCIES
  EXECUTABLES ${folder}/bin/zandrel ${folder}/bin/zandrel-backend
  RESOLVED_DEPENDENCIES_VAR libraries
  POST_EXCLUDE_REGEXES ${of_desktop})
foreach(library ${libraries})
  CopyWithLicence(${library} lib)
endforeach()
# Compiled into the programs.
CopyLicence(/usr/include/nlohmann/json.hpp)
