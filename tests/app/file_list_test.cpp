#include "file_list.h"

#include <gmock/gmock.h>

#include "channel.h"

namespace {

std::string listWith(const std::string& dirs, const std::string& files) {
  return "return { version = \"2\", appVersion = 1, dirPaths = {" + dirs + "}, fileInfoList = {" + files + "} }";
}

TEST(FileList, ReadsDataInAnyOfItsForms) {
  const auto record = parseRecord(R"(-- made by a tool
    return {
      ["name"] = "a \"b\"\\ \065\n", n = -2.5; list = { 1, 2, [3] = 'x', }, empty = {},
    };)");
  ASSERT_TRUE(record);
  EXPECT_EQ(record->dump(), R"({"name":"a \"b\"\\ A\u000a","n":-2.5,"list":[1,2,"x"],"empty":[]})");
}

TEST(FileList, RefusesWhateverIsMoreThanData) {
  for (std::string text : {"", "return", "return 1", "return {}", "{ a = 1 }", "return { a = 1 } os.exit()",
                           "os.exit() return { a = 1 }", "return { a = os.time() }", "return { a = b }",
                           "return { a = 1 + 1 }", "return { a = true }", "return { a = \"x }", "return { a = 1",
                           "return { a = { 1, b = 2 } }", "return { [2] = 1 }", "return { a = \"\\999\" }",
                           "return { a = 1e99 }", "--[[ ]] return { a = 1 }", "return { a = (function() end)() }"})
    EXPECT_FALSE(parseRecord(text)) << text;
  std::string deep = "return { a = ";
  deep.append(1'000'000, '{');
  EXPECT_FALSE(parseRecord(deep));
}

TEST(FileList, RefusesNamesThatLeaveTheFolderOrMeanTheUpdatesOwnFiles) {
  EXPECT_TRUE(FileList::parse(listWith(R"({ name = "a" })", R"({ name = "a/b.updated", code = "x", size = 1 })")));
  EXPECT_FALSE(FileList::parse(listWith(R"({ name = "a" })", R"({ name = "a", code = "x", size = 1 })")));
  for (std::string name : {"", "/etc/passwd", "../x", "a/../../x", "a//b", "a/", "./a", "a\\\\b", "a\\000b", "flist",
                           "flist.upd", "a.upd", "a.upd/b"}) {
    EXPECT_FALSE(FileList::parse(listWith("", "{ name = \"" + name + "\", code = \"x\", size = 1 }"))) << name;
    EXPECT_FALSE(FileList::parse(listWith("{ name = \"" + name + "\" }", ""))) << name;
  }
  EXPECT_FALSE(FileList::parse("return { version = \"2\", dirPaths = {} }")) << "would delete all";
}

TEST(FileList, CodeIsTheDigestOfHexadecimalText) { EXPECT_EQ(fileCode("abc"), "0e04049912772820000827e2da893ae2"); }

TEST(FileList, AppStoreFilesTakeThePlaceOfTheCommonOnes) {
  const auto text = listWith(
      R"({ name = "res/scripts_appstore" })",
      R"({ name = "res/scripts/a", code = "1", size = 1 }, { name = "res/scripts_appstore/a", code = "2", size = 1 },
                                { name = "res/scripts_appstored", code = "3", size = 1 })");
  EXPECT_EQ(FileList::parse(text)->fileInfoList.size(), 3);
  channel().AppstoreCodeFlag = true;
  const auto list = FileList::parse(text);
  channel() = Channel(build());
  EXPECT_EQ(list->dirPaths, std::vector<std::string>{"res/scripts"});
  ASSERT_EQ(list->fileInfoList.size(), 2);
  EXPECT_EQ(list->fileInfoList[0].place, "res/scripts/a");
  EXPECT_EQ(list->fileInfoList[0].name, "res/scripts_appstore/a");
  EXPECT_EQ(list->fileInfoList[1].place, "res/scripts_appstored");
}

}  // namespace
