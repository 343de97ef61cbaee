# Sets `version` to the project's, followed by a number that grows with each commit: the seconds from 2026 to the commit.
# This is how package managers and the update check recognize a newer build. Unlike a count of commits, the time is also
# known in a shallow clone and in an archive.
if(NOT PROJECT_VERSION MATCHES "^[0-9]+[.][0-9]+[.][0-9]+$")
  message(FATAL_ERROR "The project's version must have three numbers, or the time would count as the third")
endif()
set(committed "$Format:%ct$") # `git archive` fills this in, as do sites that offer the source code as an archive
find_program(GIT git)
if(GIT AND NOT committed MATCHES "^[0-9]+$")
  execute_process(COMMAND ${GIT} log -99 --format=%ct WORKING_DIRECTORY "${PROJECT_SOURCE_DIR}"
    OUTPUT_VARIABLE times OUTPUT_STRIP_TRAILING_WHITESPACE ERROR_QUIET)
  if(times)
    string(REGEX MATCH "^[0-9]+" committed "${times}")
    string(REGEX MATCHALL "${committed}" sameSecond "${times}") # a rebase makes several commits within a second
  endif()
  # This file changes with each commit.
  execute_process(COMMAND ${GIT} rev-parse --path-format=absolute --git-path logs/HEAD
    WORKING_DIRECTORY "${PROJECT_SOURCE_DIR}" OUTPUT_VARIABLE log OUTPUT_STRIP_TRAILING_WHITESPACE ERROR_QUIET)
  if(EXISTS "${log}")
    set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS "${log}")
  endif()
endif()
if(NOT committed MATCHES "^[0-9]+$")
  string(TIMESTAMP committed "%s" UTC) # the time of the build
endif()
math(EXPR seconds "${committed} - 1767225600")
set(version ${PROJECT_VERSION}.${seconds})
list(LENGTH sameSecond position)
if(position GREATER 1)
  string(APPEND version .${position})
endif()
