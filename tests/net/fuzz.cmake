# The fuzzer, with the decoder and all message classes built for it by clang. A short run belongs to the tests;
# by hand, for as long as you like, remembering what it found:  cd BUILD/tests && ./fuzz_net fuzz_corpus
if(NOT CMAKE_CXX_COMPILER_ID STREQUAL Clang)   # tests/net/fuzz_test.cpp does without
  return()
endif()
get_target_property(sources messages SOURCES)
set(net ${CMAKE_SOURCE_DIR}/src/net)
add_executable(fuzz_net net/fuzz.cpp ${net}/frame.cpp ${net}/messages.cpp ${sources})
add_dependencies(fuzz_net messages)
headers(fuzz_net PRIVATE ${net} ${CMAKE_SOURCE_DIR}/src/engine)
target_include_directories(fuzz_net SYSTEM PRIVATE $<TARGET_PROPERTY:messages,INTERFACE_INCLUDE_DIRECTORIES>)
target_compile_options(fuzz_net PRIVATE -O0 -w -fsanitize=fuzzer-no-link)
target_link_options(fuzz_net PRIVATE -fsanitize=fuzzer)
target_link_libraries(fuzz_net PRIVATE protobuf::libprotobuf fmt::fmt)
file(MAKE_DIRECTORY ${CMAKE_CURRENT_BINARY_DIR}/fuzz_corpus)
add_test(NAME net.fuzz COMMAND fuzz_net -max_total_time=5 -max_len=4096)
