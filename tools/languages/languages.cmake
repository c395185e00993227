# The languages. English is a table kept by hand, of which tools/texts says what it lacks; traditional Chinese is made here, of all texts.
file(GLOB collector CONFIGURE_DEPENDS tools/languages/*.cpp)
add_executable(texts ${collector} engine/json.cpp)
target_link_libraries(texts PRIVATE kelvora_base)
target_compile_options(texts PRIVATE -O2 -fno-sanitize=all)     # a tool, quick in every build
target_link_options(texts PRIVATE -fno-sanitize=all)

file(GLOB_RECURSE written CONFIGURE_DEPENDS game/*.cpp game/*.h server/*.cpp server/*.h server/*.json res/layouts/*.json)
set(ENGLISH ${CMAKE_SOURCE_DIR}/res/lang/en_us/Lang.json)
set(TRADITIONAL ${PACKAGE}/res/lang/zh_tw/Lang.json)
set(lines ${CMAKE_BINARY_DIR}/texts)
file(MAKE_DIRECTORY ${PACKAGE}/res/lang/zh_tw)
set(MARKED ${PACKAGE}/res/lang/marked.json)                      # the keys with a mark that is never shown
add_custom_command(OUTPUT ${TRADITIONAL} ${MARKED}
  COMMAND texts list ${CMAKE_SOURCE_DIR} ${GAME_DB} ${ENGLISH} > ${lines}.simplified
  COMMAND tools/traditional < ${lines}.simplified > ${lines}.traditional
  COMMAND ${CMAKE_COMMAND} -E rm -f ${TRADITIONAL}         # it was a link once
  COMMAND paste -d : ${lines}.simplified ${lines}.traditional | sed "1s/^/{/;$!s/$/,/;$s/$/}/" > ${TRADITIONAL}
  COMMAND sed -n "/〔[a-z, ]*〕\"$/p" ${lines}.simplified | paste -s -d , | sed "s/.*/[&]/" > ${MARKED}
  DEPENDS texts tools/traditional tools/traditional.sed ${written} ${GAME_DB} ${ENGLISH} WORKING_DIRECTORY ${CMAKE_SOURCE_DIR}
  COMMENT "Writing the texts in traditional Chinese" VERBATIM)
add_custom_target(languages DEPENDS ${TRADITIONAL} ${MARKED})
add_dependencies(resources languages)
