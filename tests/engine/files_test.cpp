/*
 * Checks how Files looks up, writes and removes by name, on real folders on the disk. Each case
 * starts with a package in content, holding one file, and a folder own for what the program
 * writes; both lie in one root that is deleted afterwards. Reading looks at downloads under
 * own/upd first and then at the package.
 */
#include "files.h"

#include <fstream>
#include <gmock/gmock.h>
#include <sys/stat.h>

#include "fixtures.h"

namespace fs = std::filesystem;

class FilesTest : public testing::Test {
 protected:
  FilesTest() {
    fs::create_directories(root / "content/art");
    put("content/art/a.txt", "packed");
    files.init(root / "content", root / "own");
  }
  ~FilesTest() override { fs::remove_all(root); }
  void put(const std::string& name, const std::string& text) { std::ofstream(root / name) << text; }

  const fs::path root = freshFolder();
  Files files;
};

TEST_F(FilesTest, NamesFromOutsideStayInTheirFolders) {
  // Lies beside both folders, so a name that climbs out of either would find it.
  put("secret", "no");
  const char* bad[] = {"",     "/etc/passwd", "../secret", "art/../../secret", "art//a.txt", "./art/a.txt",
                       "art/", "..",          ".",         "art\\a.txt"};
  for (const std::string name : bad) {
    EXPECT_FALSE(files.exists(name)) << name;
    EXPECT_FALSE(files.write(name, "x")) << name;
    EXPECT_FALSE(files.makeFolder(name)) << name;
    EXPECT_FALSE(files.remove(name)) << name;
    EXPECT_FALSE(files.rename("a", name)) << name;
    EXPECT_FALSE(files.readWritable(name)) << name;
  }
  // As a C string this would end at the zero byte and name a file that exists.
  EXPECT_FALSE(files.exists(std::string("art/a.txt\0.png", 14)));
  EXPECT_TRUE(files.exists("art/a.txt"));
  // Removing an empty name or a dot must not have taken the folder itself.
  EXPECT_TRUE(fs::exists(root / "own"));
}

TEST_F(FilesTest, DownloadsComeBeforeThePackageUntilRemoved) {
  // Making a folder that is already there counts as success.
  ASSERT_TRUE(files.makeFolder("upd") && files.makeFolder("upd/art") && files.makeFolder("upd/art"));
  ASSERT_TRUE(files.write("upd/art/a.txt", "newer"));
  EXPECT_EQ(files.read("art/a.txt"), "newer");
  EXPECT_TRUE(files.remove("upd"));
  EXPECT_EQ(files.read("art/a.txt"), "packed");
}

TEST_F(FilesTest, WritingIsWholeOrLeavesTheOldFile) {
  const std::string bytes("\0\xff\r\n", 4);
  ASSERT_TRUE(files.write("save", bytes, 0600));
  EXPECT_EQ(files.readWritable("save"), bytes);
  struct stat info {};
  stat((root / "own/save").c_str(), &info);
  EXPECT_EQ(info.st_mode & 0777, 0600u);

  // The program ends between the bytes and the rename.
  files.beforeChange = [](const char* operation, const std::string&) {
    // The operation is a plain char pointer; the string makes this compare the text, not the
    // address.
    if (operation == std::string("replace")) throw std::runtime_error("stopped");
  };
  EXPECT_THROW(files.write("save", "half"), std::runtime_error);
  EXPECT_EQ(files.readWritable("save"), bytes);
  files.beforeChange = nullptr;
  EXPECT_TRUE(files.write("save", "whole"));
  EXPECT_EQ(files.readWritable("save"), "whole");

  // A missing folder isn't made along the way.
  EXPECT_FALSE(files.write("nowhere/save", "x"));
  fs::create_directory(root / "own/folder");
  EXPECT_FALSE(files.write("folder", "x"));
  // Only save and folder may be there; a half-written file from the stopped write would be a
  // third.
  EXPECT_EQ(std::distance(fs::directory_iterator(root / "own"), {}), 2) << "left something behind";
}

TEST(Md5, KnownDigest) { EXPECT_EQ(md5Hex("616263"), "0e04049912772820000827e2da893ae2"); }
