# The rooms from the ground up: each uses only those of the rows above its own here, so no two need each other. What it
# calls of a later one is a way (ui/ways.h), or an interface or a key that stands with the caller.
set(rows
  "lineup gear chat login"
  "shop draws friends"
  "arena player bag"
  "stages explore escort"
  "heroes protect tower guild_dungeon"
  "raise events guild tournament"
  "hub tasks mail rob war"
  "guide")

# A file finds its own room beside it, and the others by what its row may see: a folder of links for each row.
file(REMOVE_RECURSE ${CMAKE_BINARY_DIR}/rooms)
file(GLOB unplaced RELATIVE ${CMAKE_CURRENT_LIST_DIR} CONFIGURE_DEPENDS ${CMAKE_CURRENT_LIST_DIR}/*/)
list(REMOVE_ITEM unplaced rooms.cmake)
set(seen "")
foreach(row ${rows})
  string(REPLACE " " ";" rooms ${row})
  list(GET rooms 0 name)
  set(links ${CMAKE_BINARY_DIR}/rooms/${name})
  file(MAKE_DIRECTORY ${links})
  foreach(room ${rooms})
    file(GLOB_RECURSE files ${CMAKE_CURRENT_LIST_DIR}/${room}/*.cpp)
    set_source_files_properties(${files} PROPERTIES COMPILE_OPTIONS "${seen}")
    file(CREATE_LINK ${CMAKE_CURRENT_LIST_DIR}/${room} ${links}/${room} SYMBOLIC)
  endforeach()
  list(REMOVE_ITEM unplaced ${rooms})
  list(APPEND seen -iquote ${links})
endforeach()
if(unplaced)
  message(FATAL_ERROR "in no row of src/features/rooms.cmake: ${unplaced}")
endif()
