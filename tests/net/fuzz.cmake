# The fuzzer, with the decoder and all message classes built for it by clang. A short run belongs to the tests;
# by hand, for as long as you like, remembering what it found:  cd BUILD/tests && ./fuzz_net fuzz_corpus
find_program(CLANG NAMES clang++-16 clang++)
if(CLANG)
  execute_process(COMMAND ${CLANG} -print-runtime-dir OUTPUT_VARIABLE runtime OUTPUT_STRIP_TRAILING_WHITESPACE)
  file(GLOB runtime ${runtime}/libclang_rt.fuzzer-*.a)
endif()
if(NOT runtime)   # tests/net/fuzz_test.cpp does without
  return()
endif()
set(flags -std=c++20 -O0 -g1 -w -fsanitize=fuzzer-no-link,address)
set(net ${CMAKE_SOURCE_DIR}/src/net)
list(APPEND flags -I${net} -I${net}/../engine -I${CMAKE_SOURCE_DIR}/proto -I${CMAKE_BINARY_DIR}/messages)
get_target_property(sources messages SOURCES)
list(APPEND sources ${CMAKE_CURRENT_LIST_DIR}/fuzz.cpp ${net}/frame.cpp ${net}/messages.cpp)
set(objects)
foreach(source ${sources})
  get_filename_component(name ${source} NAME)
  set(object ${CMAKE_CURRENT_BINARY_DIR}/fuzz/${name}.o)
  add_custom_command(OUTPUT ${object}
    COMMAND ${CCACHE} ${CLANG} ${flags} -MD -MF ${object}.d -c ${source} -o ${object}
    DEPENDS ${source} messages DEPFILE ${object}.d COMMENT "Building ${name} for the fuzzer" VERBATIM)
  list(APPEND objects ${object})
endforeach()
file(MAKE_DIRECTORY ${CMAKE_CURRENT_BINARY_DIR}/fuzz ${CMAKE_CURRENT_BINARY_DIR}/fuzz_corpus)
add_custom_command(OUTPUT fuzz_net
  COMMAND ${CLANG} -fsanitize=fuzzer,address ${objects} -lprotobuf -lfmt -o fuzz_net DEPENDS ${objects} VERBATIM)
add_custom_target(fuzz ALL DEPENDS fuzz_net)
add_test(NAME fuzz_net COMMAND fuzz_net -max_total_time=5 -max_len=4096)
