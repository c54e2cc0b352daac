#include "log.h"

#include <gmock/gmock.h>
#include <unistd.h>

#include <fstream>

#include "trace.h"

using namespace testing;

namespace {
[[gnu::noinline]] int sinkTheShip() { return std::vector<int>().at(3); }  // thrown in the standard library
}  // namespace

TEST(Log, AFailureSaysWhereItCameFrom) {
  guarded("voyage", [] { sinkTheShip(); });
  EXPECT_THAT(logging::recent().back(), StartsWith("voyage: vector"));
  EXPECT_THAT(thrownFrom(), Contains(HasSubstr("sinkTheShip")));
}

TEST(Log, AFileMayTakeAllOfIt) {
  const auto file = std::filesystem::temp_directory_path() / fmt::format("seacards-log-{}", getpid());
  logging::openFile(file);
  printFlog("unheard");
  logging::setSwitch(true);
  printFlog("heard");
  warn("ship ahoy");
  logging::setSwitch(false);
  std::ifstream in(file);
  const std::string log(std::istreambuf_iterator<char>(in), {});
  EXPECT_THAT(log, AllOf(HasSubstr("I [FLOG]heard\n"), HasSubstr("W ship ahoy\n"), Not(HasSubstr("unheard"))));
  std::filesystem::remove(file);
}
