/*
 * Runs the whole way from drawings to packed pages: ReadAll lists the drawings and cuts the
 * figures, RenderAll brings their pictures up to date, and AtlasBuilder gets each source with its
 * pixels and writes the pages. With --sheet a contact sheet is written instead. Rendering must
 * come before both, since they read the PNG files from disk.
 */
#include "ContactSheet.h"
#include "SvgFile.h"
#include "core/CommandLine.h"
#include "core/Files.h"

namespace {

void Pack(const std::filesystem::path& drawings, const std::filesystem::path& pictures,
          const std::filesystem::path& output, const std::string& sheet, const std::string& family) {
    const auto files = zandrel::SvgFile::ReadAll(drawings, pictures / "parts");
    zandrel::RenderAll(files, pictures);
    // Leaves before anything is packed, so the output folder is not touched. Without --family the
    // empty beginning fits each name.
    if (!sheet.empty()) return zandrel::WriteContactSheet(files, pictures, family, sheet);
    zandrel::AtlasBuilder builder;
    for (const zandrel::SvgFile& file : files) {
        // The parts are packed instead, and the whole would take up space for nothing.
        if (file.isWholeFigure) continue;
        zandrel::AtlasBuilder::Source source = file.source;
        source.picture = zandrel::ReadPicture(zandrel::ReadFile(zandrel::PictureOf(file, pictures)));
        builder.Add(std::move(source));
    }
    builder.Write(output);
}

}  // namespace

int main(int count, char** words) {
    std::string drawings;
    std::string pictures;
    std::string output;
    std::string sheet;
    std::string family;
    zandrel::CommandLine line("art-packer",
                              "Draws the pictures of the game and packs them into the pages that it reads.");
    line.Argument("DRAWINGS", drawings, "folder of .svg files");
    line.Argument("PICTURES", pictures, "folder that keeps the drawn pictures for the next time");
    line.Argument("OUTPUT", output, "folder that the pages are written to");
    line.Text("--sheet", "FILE", sheet, "puts the pictures side by side into this PNG file, and packs nothing");
    line.Text("--family", "NAME", family, "how the names of those on the sheet begin, such as \"icons/abilities\"");
    return line.Run(count, words, [&] { Pack(drawings, pictures, output, sheet, family); });
}
