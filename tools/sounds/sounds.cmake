# The sounds, made from their scores. A recorded one beside the scores, click.ogg, wins over click.wav.
add_executable(sound_maker tools/sounds/maker.cpp tools/sounds/instruments.cpp engine/json.cpp)
target_link_libraries(sound_maker PRIVATE kelvora_base)
target_compile_options(sound_maker PRIVATE -O2 -fno-sanitize=all)   # a tool, quick in every build
target_link_options(sound_maker PRIVATE -fno-sanitize=all)

file(GLOB recorded CONFIGURE_DEPENDS res/sounds/*.ogg res/sounds/*.mp3)
if(recorded)
  set(copy COMMAND ${CMAKE_COMMAND} -E copy ${recorded} ${PACKAGE}/res/sound)
endif()
set(SCORES ${CMAKE_SOURCE_DIR}/res/sounds/sounds.json)
add_custom_command(OUTPUT ${CMAKE_BINARY_DIR}/sounds.made
  COMMAND ${CMAKE_COMMAND} -E rm -rf ${PACKAGE}/res/sound
  COMMAND sound_maker ${SCORES} ${PACKAGE}/res/sound
  ${copy}
  COMMAND ${CMAKE_COMMAND} -E touch ${CMAKE_BINARY_DIR}/sounds.made
  DEPENDS sound_maker ${SCORES} ${recorded} COMMENT "Making the sounds" VERBATIM)
add_custom_target(sounds DEPENDS ${CMAKE_BINARY_DIR}/sounds.made)
add_dependencies(resources sounds)
