# `cmake --install` installs the program, its menu entry, its icon, and what it adds to KWin. The target `package` builds a .deb with the same
# files.
include(GNUInstallDirs)
install(TARGETS quorin)
install(FILES resources/desktop/com.quorin.Quorin.desktop DESTINATION ${CMAKE_INSTALL_DATADIR}/applications)
install(FILES resources/icons/quorin.svg DESTINATION ${CMAKE_INSTALL_DATADIR}/icons/hicolor/scalable/apps)
install(DIRECTORY resources/platform/kwin/effects DESTINATION ${CMAKE_INSTALL_DATADIR}/kwin)

# dpkg-shlibdeps finds the linked libraries. Plug-ins, fonts, and programs are in the middle section of packages.txt.
# Entries like COMMAND?PACKAGE are only suggested, because Quorin also works without them.
set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS scripts/packages.txt)
file(READ scripts/packages.txt packages)
string(REGEX REPLACE ".*# --- to run[^\n]*(.*)# --- only for tests.*" "\\1" packages "${packages}")
string(REGEX REPLACE "#[^\n]*" "" packages "${packages}")
string(REGEX MATCHALL "[^\n]+" needed "${packages}")
set(suggested ${needed})
list(FILTER needed EXCLUDE REGEX "[?]")
list(FILTER suggested INCLUDE REGEX "[?]")
list(TRANSFORM suggested REPLACE ".*[?]" "")
list(APPEND needed "libc6 (>= 2.36)") # for packed relocations, which dpkg-shlibdeps doesn't notice
list(JOIN needed ", " CPACK_DEBIAN_PACKAGE_DEPENDS)
list(JOIN suggested ", " CPACK_DEBIAN_PACKAGE_SUGGESTS)

set(CPACK_GENERATOR DEB)
set(CPACK_PACKAGE_CONTACT "The Quorin developers <hello@quorin.example>" CACHE STRING "Who answers for the package")
set(CPACK_PACKAGE_DESCRIPTION_SUMMARY "AI writing assistant for every app")
set(CPACK_PACKAGE_DESCRIPTION "An assistant in the tray that turns speech into finished text and answers questions.")
set(CPACK_STRIP_FILES ON)
set(CPACK_PACKAGE_VERSION ${version})
set(CPACK_DEBIAN_FILE_NAME quorin.deb) # without the version, so that it replaces an older one
set(CPACK_DEBIAN_PACKAGE_SECTION utils)
set(CPACK_DEBIAN_PACKAGE_SHLIBDEPS ON)
include(CPack)
