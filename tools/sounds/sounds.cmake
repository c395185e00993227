# The sounds, made from their scores. A recorded one beside the scores, click.ogg, wins over click.wav.
pkg_check_modules(VORBIS REQUIRED IMPORTED_TARGET vorbisenc vorbis ogg)
file(GLOB sound_maker CONFIGURE_DEPENDS tools/sounds/*.cpp)
add_executable(sound_maker ${sound_maker} engine/json.cpp)
target_link_libraries(sound_maker PRIVATE kelvora_base PkgConfig::VORBIS)
target_compile_options(sound_maker PRIVATE -O2 -fno-sanitize=all)   # a tool, quick in every build
target_link_options(sound_maker PRIVATE -fno-sanitize=all)

file(GLOB recorded CONFIGURE_DEPENDS res/sounds/*.ogg res/sounds/*.mp3)
if(recorded)
  set(copy COMMAND ${CMAKE_COMMAND} -E copy ${recorded} ${PACKAGE}/res/sound)
endif()
file(GLOB SCORES CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/res/sounds/*.json)
add_custom_command(OUTPUT ${CMAKE_BINARY_DIR}/sounds.made
  COMMAND ${CMAKE_COMMAND} -E rm -rf ${PACKAGE}/res/sound
  COMMAND sound_maker ${PACKAGE}/res/sound ${SCORES}
  ${copy}
  COMMAND ${CMAKE_COMMAND} -E touch ${CMAKE_BINARY_DIR}/sounds.made
  DEPENDS sound_maker ${SCORES} ${recorded} COMMENT "Making the sounds" VERBATIM)
add_custom_target(sounds DEPENDS ${CMAKE_BINARY_DIR}/sounds.made)
add_dependencies(resources sounds)
