# Puts the package together: what the client reads while it runs.
set(PACKAGE ${CMAKE_BINARY_DIR}/package)
add_custom_target(resources ALL)
