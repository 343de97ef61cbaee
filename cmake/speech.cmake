# The program looks for speech recognition in ../lib/quorin. That's true in the build folder, where `run` and `test`
# download it to, and in an installation.
set(beside "${PROJECT_BINARY_DIR}/lib/quorin")
foreach(file fetch-speech speech/files.txt speech/LICENSES.txt)
  configure_file("${PROJECT_SOURCE_DIR}/scripts/${file}" "${beside}/${file}" COPYONLY)
endforeach()
qt_add_resources(platform speech_files PREFIX /platform BASE "${PROJECT_SOURCE_DIR}/scripts"
  FILES "${PROJECT_SOURCE_DIR}/scripts/speech/files.txt")

install(CODE "execute_process(COMMAND \"${beside}/fetch-speech\" --into \"${beside}/speech\" COMMAND_ERROR_IS_FATAL ANY)")
install(PROGRAMS "${beside}/fetch-speech" DESTINATION lib/quorin)
install(DIRECTORY "${beside}/speech" DESTINATION lib/quorin PATTERN .checked EXCLUDE)
