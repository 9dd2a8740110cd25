/*
 * Writes small SVG drawings, has them cut into one file for each group with a joint, and compares
 * the resulting text. Cut reuses one drawing and one output folder, so a test must read the parts
 * it wants to keep before it cuts again. The cases cover equal results for differently written
 * drawings, what a part takes over from its surroundings, and the complaints about drawings that
 * cannot be cut.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "TemporaryFolder.h"
#include "art-packer/FigureCutter.h"
#include "core/Files.h"

namespace zandrel {
namespace {

/// Draws a creature with a body and a head, and cuts it.
struct FigureCutterTest : testing::Test {
    // The attributes follow the namespace directly, so they must begin with a blank. The parts
    // land in a folder named after the drawing: group "body" of imp.svg becomes
    // parts/imp/body.svg.
    void Cut(const std::string& groups, const std::string& attributes = "") const {
        WriteFile(drawing, "<svg xmlns=\"http://www.w3.org/2000/svg\"" + attributes + " viewBox=\"0 0 64 72\">" +
                               groups + "</svg>");
        CutFigure(folder.Path(), drawing, folder.Path() / "parts");
    }
    std::string Part(const std::string& name) const { return ReadFile(folder.Path() / "parts/imp" / (name + ".svg")); }

    const TemporaryFolder folder;
    // Built from the folder and hence declared after it.
    const std::filesystem::path drawing = folder.Path() / "imp.svg";
};

constexpr const char* BODY = "<g id=\"body\" data-joint=\"32 57\"><path d=\"M1 1\"/></g>";

TEST_F(FigureCutterTest, WhatADrawingProgramHasSavedIsCutLikeWhatItRead) {
    Cut(std::string(BODY) + "<g id=\"head\" data-joint=\"32 40\"><g><path d=\"M2 2\"/></g><path d=\"M3 3\"/></g>");
    const std::string body = Part("body");
    const std::string head = Part("head");
    // The inner group has no joint and stays in its part, while the tag of the head's own group is
    // gone.
    EXPECT_THAT(head, testing::EndsWith("><g><path d=\"M2 2\"/></g><path d=\"M3 3\"/></svg>\n"));
    // The same figure as a drawing program may write it: within a layer, with other quotes, line
    // breaks and order of attributes, and with an empty group. The data-name must not be taken for
    // the id. The parts have to come out the same to the byte.
    Cut("<g id=\"layer1\">\n<g\n   data-joint='32 57'\n   id='body'><path d=\"M1 1\"/></g>"
        "<g id=\"empty\" />\n<g data-name=\"h\" data-joint=\"32 40\" id=\"head\">"
        "<g><path d=\"M2 2\"/></g><path d=\"M3 3\"/></g></g>");
    EXPECT_EQ(Part("body"), body);
    EXPECT_EQ(Part("head"), head);
}

TEST_F(FigureCutterTest, PartsKeepTheLookOfTheirGroupsAndTheNamesOfTheProgram) {
    // The colour stands on a group around the body, so the part would lose it if only the body's
    // own content were copied. The namespace is needed for names that use its prefix.
    Cut(std::string("<g fill=\"#ff0000\">") + BODY + "</g>", " xmlns:ink=\"http://ink.example\"");
    EXPECT_THAT(Part("body"), testing::HasSubstr("<g fill=\"#ff0000\"><path d=\"M1 1\"/></g>"));
    EXPECT_THAT(Part("body"), testing::HasSubstr(" xmlns:ink=\"http://ink.example\""));
}

TEST_F(FigureCutterTest, WhatCannotBeReadIsNamedWithItsFile) {
    for (const auto& [groups, complaint] : {
             // The first entry names std::pair, from which the type of the bare ones follows.
             std::pair{"<g data-joint=\"1 1\"></g>", "needs an id"},
             {"<g id=\"head\" data-joint=\"middle\"></g>", "two numbers"},
             {"<g id=\"head\" data-joint=\"1 1\">", "not closed"},
             {"<g id=\"head\" data-joint=\"1 1\"></g></g>", "closes nothing"},
             {"<g id=\"head\" data-joint=\"1 1\"><g id=\"eye\" data-joint=\"1 1\"></g></g>", "\"eye\" lies in another"},
             {"<g id=\"head\" data-joint=\"1 1\" style=\"display:none\"></g>", "\"head\" cannot be cut out"},
             {"<g id=\"head\" data-joint=\"1 1\"><path fill=\"url(#a)\"/></g>", "\"head\" cannot be cut out"},
         }) {
        try {
            Cut(groups);
            // Reached only if Cut has not thrown, so a drawing that is wrongly accepted fails the
            // test with its text.
            ADD_FAILURE() << groups;
        } catch (const std::exception& error) {
            EXPECT_THAT(error.what(),
                        testing::AllOf(testing::StartsWith(drawing.string() + ": "), testing::HasSubstr(complaint)));
        }
    }
}

}  // namespace
}  // namespace zandrel
