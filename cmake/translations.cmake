# Compiles all catalogs in resources/i18n into one file, :/i18n/quorin_en.qm, which `installTranslations` loads.
file(GLOB catalogues CONFIGURE_DEPENDS "${PROJECT_SOURCE_DIR}/resources/i18n/*_en.ts")
set(compiled "${CMAKE_CURRENT_BINARY_DIR}/quorin_en.qm")
if(Qt6_VERSION VERSION_LESS 6.11) # later versions recognize IDs automatically
  set(by_id -idbased)
endif()
add_custom_command(OUTPUT "${compiled}" DEPENDS ${catalogues} VERBATIM
  COMMAND "${QT6_INSTALL_PREFIX}/${QT6_INSTALL_BINS}/lrelease" -silent ${by_id} ${catalogues} -qm "${compiled}")
set_source_files_properties("${compiled}" PROPERTIES QT_RESOURCE_ALIAS quorin_en.qm)
qt_add_resources(base translations PREFIX /i18n FILES "${compiled}")
