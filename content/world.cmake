# The tables, config/*.json, written from the world's sources.
find_package(Python3 3.11 REQUIRED COMPONENTS Interpreter)   # reads TOML by itself from 3.11 on
file(GLOB_RECURSE world CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/content/world/*.toml)
file(GLOB writer ${CMAKE_SOURCE_DIR}/tools/world/*.py)
add_custom_command(OUTPUT ${pack}/config.written
  COMMAND Python3::Interpreter -B ${CMAKE_SOURCE_DIR}/tools/world/world.py ${CMAKE_SOURCE_DIR}/content/world ${pack}/config
  COMMAND ${CMAKE_COMMAND} -E touch ${pack}/config.written
  DEPENDS ${world} ${writer} ${CMAKE_SOURCE_DIR}/src/net/thing_ids.h
  COMMENT "Tables of the world" VERBATIM)
add_custom_target(world ALL DEPENDS ${pack}/config.written)

enable_testing()   # the house enables it later, for the folders that come after this one
add_test(NAME content.check
  COMMAND Python3::Interpreter -B ${CMAKE_SOURCE_DIR}/tests/content/check_test.py ${pack} ${CMAKE_SOURCE_DIR}/src ${CMAKE_SOURCE_DIR}/server)
