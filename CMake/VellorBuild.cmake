# Compiler settings, and one function for each kind of target: library, plug-in, program.

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)

# Several plug-ins compile classes of the same name; whatever is not exported stays inside its library.
set(CMAKE_CXX_VISIBILITY_PRESET hidden)
set(CMAKE_VISIBILITY_INLINES_HIDDEN ON)

set(CMAKE_RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/bin)
set(CMAKE_LIBRARY_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/lib)
set(CMAKE_ARCHIVE_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/archive)
set(VELLOR_APPLICATIONS ${CMAKE_BINARY_DIR}/applications)  # where the host program looks for them

# -fPIC everywhere, programs included, so that one precompiled header serves all targets.
add_compile_options(-fPIC -fno-gnu-unique -Wall -Wextra -Wnon-virtual-dtor -Wsuggest-override)
# GCC 12 reports these inside std::string, and when it optimises also inside vectors and Boost, without cause.
add_compile_options(-Wno-restrict -Wno-stringop-overread
                    "$<$<NOT:$<CONFIG:Debug>>:-Wno-array-bounds;-Wno-stringop-overflow;-Wno-maybe-uninitialized>")
# GCC 14 does so for guards on the stack that are known elsewhere while they live, and for functions that take a
# temporary and return a reference to something else.
add_compile_options(-Wno-dangling-pointer -Wno-dangling-reference)

option(VELLOR_SANITIZE "Build with the address and undefined-behaviour sanitizers" OFF)
if(VELLOR_SANITIZE)
  add_compile_options(-fsanitize=address,undefined -fno-sanitize-recover=undefined -fno-omit-frame-pointer
                      -Wno-maybe-uninitialized)
  add_link_options(-fsanitize=address,undefined)
endif()

find_program(ccache ccache)
if(ccache)
  # The inode cache spares hashing the precompiled header, 65 MB, again for each source.
  set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime
      CCACHE_NOHASHDIR=1 CCACHE_INODECACHE=1 CCACHE_BASEDIR=${PROJECT_SOURCE_DIR} ${ccache})
endif()
find_program(mold mold)
if(mold)
  add_link_options(-fuse-ld=mold)
endif()

find_package(GTest REQUIRED)
find_package(Threads REQUIRED)

add_library(Precompiled STATIC ${CMAKE_CURRENT_LIST_DIR}/Precompiled.cpp)
target_precompile_headers(Precompiled PRIVATE
  <algorithm> <array> <cmath> <cstdint> <functional> <map> <memory> <optional> <sstream> <string> <string_view>
  <unordered_map> <utility> <vector>)

# Everything below Texts/ and Resources/ of a folder is found by the running program in <build>/resources.
function(vellor_resources)
  foreach(kind Texts Resources)
    if(EXISTS ${CMAKE_CURRENT_SOURCE_DIR}/${kind})
      file(GLOB_RECURSE files CONFIGURE_DEPENDS RELATIVE ${CMAKE_CURRENT_SOURCE_DIR}/${kind}
           ${CMAKE_CURRENT_SOURCE_DIR}/${kind}/*)
      string(TOLOWER ${kind} target)
      foreach(file IN LISTS files)
        configure_file(${kind}/${file} ${CMAKE_BINARY_DIR}/resources/${target}/${file} COPYONLY)
      endforeach()
    endif()
  endforeach()
endfunction()

# File names are unique, so each folder with headers below Hdr/, Src/ and Tests/ is searched: a source moves between
# them without a change to any #include.
function(vellor_include target visibility folder)
  file(GLOB_RECURSE folders ${folder}/*.h)
  list(TRANSFORM folders REPLACE "/[^/]*$" "")
  list(REMOVE_DUPLICATES folders)
  target_include_directories(${target} ${visibility} ${folder} ${folders})
endfunction()

function(vellor_tests name)
  file(GLOB_RECURSE tests CONFIGURE_DEPENDS Tests/*.cpp Tests/*.h)
  if(tests MATCHES "\\.cpp")  # headers alone serve the tests of other libraries
    add_executable(${name}Tests ${tests})
    vellor_include(${name}Tests PRIVATE Src)
    vellor_include(${name}Tests PRIVATE Tests)
    # Only where it is used: ccache serves all other tests to each clone, wherever it lies.
    foreach(test IN LISTS tests)
      file(STRINGS ${test} uses REGEX TEST_DATA LIMIT_COUNT 1)
      if(uses)
        set_property(SOURCE ${test} APPEND PROPERTY COMPILE_DEFINITIONS TEST_DATA="${CMAKE_CURRENT_SOURCE_DIR}/Tests/Data")
      endif()
    endforeach()
    target_link_libraries(${name}Tests PRIVATE ${name} VellorTesting ${ARGN})
    target_precompile_headers(${name}Tests REUSE_FROM Precompiled)
    add_test(NAME ${name} COMMAND ${name}Tests)
    set_tests_properties(${name} PROPERTIES TIMEOUT 900)
  endif()
endfunction()

# vellor_library(NAME [STATIC] [DEPENDS libraries of ours] [PACKAGES foreign libraries, not passed on])
#   Hdr/ is for everybody, Src/ for the library itself, Tests/ becomes one test program NAMETests.
function(vellor_library name)
  cmake_parse_arguments(ARG "STATIC" "" "DEPENDS;PACKAGES" ${ARGN})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS Src/*.cpp Src/*.h Hdr/*.h)
  if(NOT sources MATCHES "\\.cpp")
    list(APPEND sources ${PROJECT_SOURCE_DIR}/CMake/Precompiled.cpp)  # headers alone give no library
  endif()
  if(ARG_STATIC)
    add_library(${name} STATIC ${sources})
  else()
    add_library(${name} SHARED ${sources})
  endif()
  set_target_properties(${name} PROPERTIES LINKER_LANGUAGE CXX)
  vellor_include(${name} PUBLIC Hdr)
  vellor_include(${name} PRIVATE Src)
  target_link_libraries(${name} PUBLIC ${ARG_DEPENDS} PRIVATE ${ARG_PACKAGES} Threads::Threads)
  target_precompile_headers(${name} REUSE_FROM Precompiled)
  vellor_resources()
  vellor_tests(${name})
endfunction()

# vellor_plugin(NAME APPLICATION id "what it does" [GROUP group] [SENSORS plug-ins loaded with it] [DEPENDS ...]
#               [PACKAGES ...])
#   The list of applications has the groups Measure (unless given), "Set out", Watch and "Give out".
#   An application that the host program finds, loads and starts through its export Start<id>. Its classes are hidden
#   in the plug-in, so tests use the static library NAMEParts that it is made of.
function(vellor_plugin name)
  cmake_parse_arguments(ARG "" "GROUP" "APPLICATION;SENSORS;DEPENDS;PACKAGES" ${ARGN})
  if(NOT ARG_GROUP)
    set(ARG_GROUP Measure)
  endif()
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS Src/*.cpp)
  if(NOT sources)
    return()  # nothing to offer yet
  endif()
  list(GET ARG_APPLICATION 0 id)
  get_property(owner GLOBAL PROPERTY VELLOR_APPLICATION_${id})
  if(owner)
    message(FATAL_ERROR "${name} needs a number of its own: ${id} is ${owner}")
  endif()
  set_property(GLOBAL PROPERTY VELLOR_APPLICATION_${id} ${name})
  vellor_library(${name}Parts STATIC DEPENDS ${ARG_DEPENDS} PACKAGES ${ARG_PACKAGES})
  add_library(${name} SHARED ${PROJECT_SOURCE_DIR}/CMake/Precompiled.cpp)
  target_link_libraries(${name} PRIVATE $<LINK_LIBRARY:WHOLE_ARCHIVE,${name}Parts>)
  # Libraries that only register what they offer are never called by name.
  target_link_options(${name} PRIVATE LINKER:--no-as-needed)
  set_target_properties(${name} PROPERTIES LIBRARY_OUTPUT_DIRECTORY ${VELLOR_APPLICATIONS})
  set_property(GLOBAL APPEND PROPERTY VELLOR_PLUGINS ${name})
  list(JOIN ARG_APPLICATION "\n" description)
  list(JOIN ARG_SENSORS "\n" sensors)
  file(CONFIGURE OUTPUT ${VELLOR_APPLICATIONS}/${name}.application
       CONTENT "${description}\n${ARG_GROUP}\n${sensors}\n")
endfunction()

# The list may still have one that was renamed or removed.
function(vellor_forget_former_plugins)
  get_property(plugins GLOBAL PROPERTY VELLOR_PLUGINS)
  file(GLOB listed ${VELLOR_APPLICATIONS}/*.application)
  foreach(file IN LISTS listed)
    cmake_path(GET file STEM name)
    if(NOT name IN_LIST plugins)
      file(REMOVE ${file})
    endif()
  endforeach()
endfunction()
cmake_language(DEFER CALL vellor_forget_former_plugins)

# vellor_sensor(NAME application [DEPENDS libraries of the host])
#   A plug-in for one kind of instrument, loaded behind the application that names it among its SENSORS. It uses the
#   application's classes, those marked VELLOR_EXPORT, and never a copy of them: so DEPENDS names none of the static
#   libraries that the application is made of. Such a library keeps what only sensors call with one line behind its
#   vellor_plugin: set_target_properties(APPLICATION PROPERTIES LINK_LIBRARY_OVERRIDE "WHOLE_ARCHIVE,LIBRARY,LIBRARY")
function(vellor_sensor name application)
  cmake_parse_arguments(ARG "" "" "DEPENDS" ${ARGN})
  vellor_library(${name}Parts STATIC DEPENDS ${application}Parts ${ARG_DEPENDS})
  add_library(${name} SHARED ${PROJECT_SOURCE_DIR}/CMake/Precompiled.cpp)
  add_dependencies(${name} ${name}Parts)
  # By its file: as a target it would bring the application's static libraries along.
  target_link_libraries(${name} PRIVATE -Wl,--whole-archive $<TARGET_FILE:${name}Parts> -Wl,--no-whole-archive
                                        ${application} ${ARG_DEPENDS})
  set_target_properties(${name} PROPERTIES LIBRARY_OUTPUT_DIRECTORY ${VELLOR_APPLICATIONS}
                                           LINK_DEPENDS $<TARGET_FILE:${name}Parts>)
  set_property(GLOBAL APPEND PROPERTY VELLOR_PLUGINS ${name})
endfunction()
