/*
 * Checks that a resource folder gives out only files below itself, and that maps are found by
 * name. Each test gets a temporary folder with one file inside the resources and one beside them.
 */
#include <filesystem>
#include <gtest/gtest.h>

#include "TemporaryFolder.h"
#include "hosting/ResourceFolder.h"
#include "protocol/ByteBuffer.h"

namespace zandrel {
namespace {

class ResourceFolderTest : public testing::Test {
protected:
    void SetUp() override {
        std::filesystem::create_directories(root / "Resources/CastleTemplates");
        root.Write("secret", "outside");
        root.Write("Resources/text", "inside");
    }

    // Must stand before resources, which is built from its path. The folder named there is created
    // only later, in SetUp.
    const TemporaryFolder root;
    const ResourceFolder resources{root / "Resources"};
};

TEST_F(ResourceFolderTest, PathsStayInside) {
    EXPECT_EQ(resources.Read("text"), "inside");
    // Going up is allowed as long as the path ends inside.
    EXPECT_EQ(resources.Read("CastleTemplates/../text"), "inside");
    // Joining an absolute path to a folder yields the absolute path alone, so it needs a refusal
    // of its own.
    const std::string absolute = (root / "secret").string();
    for (const std::string& path : {std::string("../secret"), std::string("CastleTemplates/../../secret"), absolute,
                                    std::string(), std::string("missing"), std::string("CastleTemplates")}) {
        EXPECT_FALSE(resources.Read(path)) << path;
    }
}

TEST_F(ResourceFolderTest, AMapIsFoundWithAndWithoutItsEnding) {
    CastleTemplate map;
    map.width = 21;
    map.height = 11;
    ByteBuffer buffer = ByteBuffer::Allocate(1000);
    map.WriteTo(buffer, 0);
    const auto bytes = buffer.Written();
    // The length is given along, since the bytes of a map may contain zeros.
    root.Write("Resources/CastleTemplates/Hall.bytes", {reinterpret_cast<const char*>(bytes.data()), bytes.size()});
    root.Write("Resources/CastleTemplates/Empty.bytes", "");
    for (const char* name : {"Hall", "Hall.bytes"}) {
        const auto read = resources.ReadMap(name);
        ASSERT_TRUE(read) << name;
        EXPECT_EQ(read->width, 21);
    }
    EXPECT_FALSE(resources.ReadMap("Empty"));
    EXPECT_FALSE(resources.ReadMap("Unknown"));
}

}  // namespace
}  // namespace zandrel
