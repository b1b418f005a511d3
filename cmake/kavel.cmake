# How every library, program and test of this tree is compiled.

# A test build has no build type: it sets its own optimisation levels and keeps assertions on.
if(NOT CMAKE_BUILD_TYPE AND NOT KAVEL_SANITIZE)
  set(CMAKE_BUILD_TYPE Release CACHE STRING "" FORCE)
endif()
if(CMAKE_CXX_COMPILER_ID STREQUAL Clang AND (KAVEL_SANITIZE OR CMAKE_BUILD_TYPE STREQUAL Release))
  set(KAVEL_PRECOMPILE ON)
endif()
set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)

find_program(KAVEL_CCACHE ccache)
# In a path with a blank, ccache would note the headers of this checkout for all others, too.
if(KAVEL_CCACHE AND NOT CMAKE_SOURCE_DIR MATCHES " ")
  # Checkouts in other folders share the cache: paths are hashed relative to this one, and a
  # precompiled header, which contains absolute paths, is represented by its .sum file.
  set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1)
  if(KAVEL_PRECOMPILE)
    list(APPEND CMAKE_CXX_COMPILER_LAUNCHER CCACHE_DEPEND=1 CCACHE_PCH_EXTSUM=1
         CCACHE_SLOPPINESS=pch_defines,time_macros)
  endif()
  list(APPEND CMAKE_CXX_COMPILER_LAUNCHER ${KAVEL_CCACHE})
endif()

# Results are compared to the bit, so the compiler may not fuse or reorder arithmetic. Programs are
# compiled with -fPIC like libraries, so that both can use one precompiled header. File names in
# messages are relative to the checkout, since an object from the compiler cache may be another's.
add_compile_options(-Wall -Wextra -Wshadow -Wno-missing-field-initializers
                    -ffp-contract=off -fno-omit-frame-pointer -fPIC
                    -ffile-prefix-map=${CMAKE_SOURCE_DIR}/=)
if(CMAKE_CXX_COMPILER_ID STREQUAL Clang)
  add_compile_options(-Werror)
else()
  # Each version of GCC takes other valid code for a fault. These are the usual ones.
  add_compile_options(-Wno-restrict -Wno-maybe-uninitialized)
endif()
if(KAVEL_SANITIZE)
  add_compile_options(-fsanitize=${KAVEL_SANITIZE} -fno-sanitize-recover=all -D_GLIBCXX_ASSERTIONS
                      -gline-tables-only -fdebug-compilation-dir=.)
  add_link_options(-fsanitize=${KAVEL_SANITIZE})
endif()
find_program(KAVEL_MOLD mold)
if(KAVEL_MOLD)
  add_link_options(-fuse-ld=mold)
endif()

find_package(Threads REQUIRED)
find_package(nlohmann_json REQUIRED)
find_package(OpenSSL REQUIRED)
find_package(Freetype REQUIRED)
find_package(PkgConfig REQUIRED)
pkg_check_modules(CAIRO REQUIRED IMPORTED_TARGET cairo)

# Restricts each library to the headers that it may use: NAME's sources are included as "NAME/...",
# through an include directory that contains nothing else.
function(kavel_include_root name)
  set(root ${CMAKE_BINARY_DIR}/include/${name})
  file(MAKE_DIRECTORY ${root})
  file(CREATE_LINK ${CMAKE_SOURCE_DIR}/${name} ${root}/${name} SYMBOLIC)
endfunction()

# kavel_precompile(HEADER FLAGS FOLDER...) compiles every target of the folders with FLAGS, which
# override those of the build type, and with HEADER precompiled. CMake's own precompiled headers
# would defeat the compiler cache between checkouts; this one has a checksum that does not depend on
# where the checkout is.
function(kavel_precompile header flags)
  cmake_path(GET header STEM name)
  set(source ${CMAKE_SOURCE_DIR}/${header})
  set(pch ${CMAKE_BINARY_DIR}/${name}.pch)
  get_directory_property(options COMPILE_OPTIONS)
  set(compile ${CMAKE_CXX_COMPILER} -std=c++${CMAKE_CXX_STANDARD} ${options} ${flags} -x c++-header)
  add_custom_command(
    OUTPUT ${pch} ${pch}.sum
    COMMAND ${compile} -E -P ${source} | sha256sum > ${pch}.sum
    COMMAND ${compile} -fpch-instantiate-templates -Xclang -fno-pch-timestamp
            -MD -MF ${pch}.d ${source} -o ${pch}
    DEPFILE ${pch}.d
    VERBATIM)
  add_custom_target(${name}_pch DEPENDS ${pch})

  foreach(folder ${ARGN})
    get_directory_property(targets DIRECTORY ${folder} BUILDSYSTEM_TARGETS)
    foreach(target ${targets})
      get_target_property(type ${target} TYPE)
      if(NOT type MATCHES "INTERFACE_LIBRARY|UTILITY")
        target_compile_options(${target} PRIVATE ${flags} "SHELL:-include-pch ${name}.pch")
        add_dependencies(${target} ${name}_pch)
      endif()
    endforeach()
  endforeach()
endfunction()
