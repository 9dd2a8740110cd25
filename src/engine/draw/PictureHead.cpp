#include "engine/draw/PictureHead.h"

#include <algorithm>
#include <cstddef>

namespace zandrel {

namespace {

constexpr std::string_view PNG_BEGINNING = "\x89PNG\r\n\x1a\n";
constexpr std::string_view JPEG_BEGINNING = "\xFF\xD8";

/// The highest byte comes first; 0 beyond the end.
std::size_t NumberAt(std::string_view bytes, std::size_t at, std::size_t numBytes) {
    std::size_t number = 0;
    for (const char byte : bytes.substr(std::min(at, bytes.size()), numBytes))
        number = number << 8U | static_cast<unsigned char>(byte);
    return number;
}

/// Parts with a small first letter can be left out, and all but one of them are.
PictureHead ReadPng(std::string_view bytes) {
    constexpr std::size_t AROUND = 12;  // its size, its name and a checksum
    PictureHead head{.type = "PNG", .bytes = std::string(PNG_BEGINNING)};
    for (bytes.remove_prefix(PNG_BEGINNING.size()); bytes.size() >= AROUND;) {
        const std::string_view part = bytes.substr(0, NumberAt(bytes, 0, 4) + AROUND);
        const std::string_view name = part.substr(4, 4);
        if (name == "IHDR" && head.bytes == PNG_BEGINNING) {  // only the first one counts
            head.width = static_cast<int>(NumberAt(part, 8, 4));
            head.height = static_cast<int>(NumberAt(part, 12, 4));
        }
        if ((name[0] >= 'A' && name[0] <= 'Z') || name == "tRNS") head.bytes += part;
        bytes.remove_prefix(part.size());
    }
    return head;
}

/// Each of the rounds in which it is drawn takes as long as all of it, and as little as ten bytes.
bool HasTooManyRounds(std::string_view bytes) {
    constexpr int MOST = 50;
    int numRounds = 0;
    for (std::size_t at = 0; (at = bytes.find("\xFF\xDA", at)) != std::string_view::npos; ++at)
        ++numRounds;
    return numRounds > MOST;
}

PictureHead ReadJpeg(std::string_view bytes) {
    if (HasTooManyRounds(bytes)) return {};
    for (std::size_t at = JPEG_BEGINNING.size(); NumberAt(bytes, at, 1) == 0xFF;) {
        const std::size_t mark = NumberAt(bytes, at + 1, 1);
        const bool isFrame = mark >= 0xC0 && mark <= 0xCF && mark != 0xC4 && mark != 0xC8 && mark != 0xCC;
        if (isFrame) {
            return {.type = "JPG",
                    .width = static_cast<int>(NumberAt(bytes, at + 7, 2)),
                    .height = static_cast<int>(NumberAt(bytes, at + 5, 2)),
                    .bytes = std::string(bytes)};
        }
        at += mark == 0xFF ? 1 : 2 + NumberAt(bytes, at + 2, 2);
    }
    return {};
}

}  // namespace

PictureHead PictureHead::Read(std::string_view bytes) {
    if (bytes.starts_with(PNG_BEGINNING)) return ReadPng(bytes);
    return bytes.starts_with(JPEG_BEGINNING) ? ReadJpeg(bytes) : PictureHead();
}

}  // namespace zandrel
