# Puts the package together: what the client reads while it runs.
set(PACKAGE ${CMAKE_BINARY_DIR}/package)
add_custom_target(resources ALL)

# Plain sources are links, so that a changed layout or text needs no build. What is made from its source has its own section below.
set(MADE art db lang sounds)
file(GLOB sources CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR}/res res/*)
list(REMOVE_ITEM sources ${MADE})
file(MAKE_DIRECTORY ${PACKAGE}/res)
foreach(source ${sources})
  file(CREATE_LINK ${CMAKE_SOURCE_DIR}/res/${source} ${PACKAGE}/res/${source} SYMBOLIC)
endforeach()

# The folders of the languages hold plain files beside what is made for them.
if(IS_SYMLINK ${PACKAGE}/res/lang)
  file(REMOVE ${PACKAGE}/res/lang)
endif()
file(GLOB texts CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR}/res res/lang/*/Lang.json res/lang/*/fonts.json)
foreach(text ${texts})
  get_filename_component(folder ${PACKAGE}/res/${text} DIRECTORY)
  file(MAKE_DIRECTORY ${folder})
  file(CREATE_LINK ${CMAKE_SOURCE_DIR}/res/${text} ${PACKAGE}/res/${text} SYMBOLIC)
endforeach()

file(CREATE_LINK ${CMAKE_SOURCE_DIR}/server ${PACKAGE}/server SYMBOLIC)   # what the local game answers

include(tools/database/database.cmake)
include(tools/sounds/sounds.cmake)
include(tools/languages/languages.cmake)

# The pictures. `ninja contact` draws all of them with their names into one file, to look at them.
pkg_check_modules(ART REQUIRED IMPORTED_TARGET librsvg-2.0 cairo gdk-pixbuf-2.0 fontconfig libzstd sqlite3 fmt)
file(GLOB painter CONFIGURE_DEPENDS tools/painter/*.cpp)
add_executable(painter ${painter})
target_include_directories(painter PRIVATE ${CMAKE_SOURCE_DIR})
target_link_libraries(painter PRIVATE PkgConfig::ART Threads::Threads)
target_compile_options(painter PRIVATE -O2 -fno-sanitize=all)   # a tool, quick in every build
target_link_options(painter PRIVATE -fno-sanitize=all)

# Drawn pictures are kept for all folders, as long as what draws them stays the same.
set(paint ${CMAKE_SOURCE_DIR}/tools/painter/paint.cpp)
set(numbers ${CMAKE_SOURCE_DIR}/engine/draw/numbered.h)
set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${paint} ${numbers})
file(SHA256 ${paint} painting)
file(SHA256 ${numbers} numbering)
set_source_files_properties(${paint} PROPERTIES COMPILE_DEFINITIONS PAINTING="${painting}${numbering}")

file(GLOB_RECURSE art CONFIGURE_DEPENDS res/art/templates/* res/art/finished/*)
set(PICTURES ${CMAKE_SOURCE_DIR}/res/art/pictures.json)
add_custom_command(OUTPUT ${PACKAGE}/res/art/pages.json
  COMMAND painter ${PICTURES} ${PACKAGE}/res/art ${GAME_DB}
  DEPENDS painter ${PICTURES} ${art} ${GAME_DB} COMMENT "Painting the pictures" VERBATIM)
set(pages ${PACKAGE}/res/art/pages.json)
add_custom_target(contact COMMAND painter --contact ${PICTURES} ${CMAKE_BINARY_DIR}/contact.png ${GAME_DB}
  DEPENDS ${GAME_DB} COMMENT "Drawing ${CMAKE_BINARY_DIR}/contact.png" VERBATIM)

# Those with words are drawn again for the other languages. `ninja contact-en_us` draws these into one file.
set(SIGNS ${CMAKE_SOURCE_DIR}/res/lang/en_us/signs.json)
set(traditional ${CMAKE_BINARY_DIR}/signs-zh_tw.json)
add_custom_command(OUTPUT ${traditional} COMMAND ${CMAKE_SOURCE_DIR}/tools/traditional < ${SIGNS} > ${traditional}
  DEPENDS ${SIGNS} tools/traditional tools/traditional.sed VERBATIM)
function(paint_signs language)
  set(folder ${PACKAGE}/res/lang/${language}/res/art)
  set(sheet ${CMAKE_BINARY_DIR}/contact-${language}.png)
  file(MAKE_DIRECTORY ${PACKAGE}/res/lang/${language}/res)
  add_custom_command(OUTPUT ${folder}/pages.json
    COMMAND painter ${ARGN} ${PICTURES} ${folder} ${GAME_DB}
    DEPENDS painter ${PICTURES} ${art} ${GAME_DB} ${SIGNS} ${traditional} COMMENT "Painting the signs of ${language}" VERBATIM)
  add_custom_target(contact-${language} COMMAND painter ${ARGN} --contact ${PICTURES} ${sheet} ${GAME_DB}
    DEPENDS ${GAME_DB} ${traditional} COMMENT "Drawing ${sheet}" VERBATIM)
  set(pages ${pages} ${folder}/pages.json PARENT_SCOPE)
endfunction()
paint_signs(en_us --signs ${SIGNS})
paint_signs(zh_tw --signs ${SIGNS} --as ${traditional})

add_custom_target(pictures DEPENDS ${pages})
add_dependencies(resources pictures)
