# The configuration database, made from res/db.
pkg_check_modules(DATABASE REQUIRED IMPORTED_TARGET sqlite3 fmt)
add_executable(database tools/database/main.cpp)
target_link_libraries(database PRIVATE PkgConfig::DATABASE)
target_compile_options(database PRIVATE -fno-sanitize=all)      # a tool, quick in every build
target_link_options(database PRIVATE -fno-sanitize=all)

file(GLOB tables CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/res/db/*.sql)
file(MAKE_DIRECTORY ${PACKAGE}/res/db)
set(GAME_DB ${PACKAGE}/res/db/game.db)
add_custom_command(OUTPUT ${GAME_DB} COMMAND database ${GAME_DB} ${tables} DEPENDS database ${tables}
  COMMENT "Making the configuration database" VERBATIM)
add_custom_target(configuration DEPENDS ${GAME_DB})
add_dependencies(resources configuration)
