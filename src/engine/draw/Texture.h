#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "engine/draw/Color.h"
#include "engine/scene/Rectangle.h"

namespace zandrel {

/// Pixels that quads show, or that a camera draws into. Whatever shows one holds it; the renderer follows its changes.
/// Texture coordinates run from the lower left corner (0, 0) to the upper right one (1, 1).
class Texture : public std::enable_shared_from_this<Texture> {
public:
    struct Options {
        bool smooth = true;  // otherwise every pixel stays a sharp square
        // These two need a width and a height that are powers of two.
        bool repeats = false;
        bool mipmaps = false;  // for pictures that are also shown much smaller
        // A stored one that is not seen until it was read. No frame waits for it.
        bool isLate = false;
    };
    /// Pixels by their distance from the left and from the top.
    struct Box {
        int left = 0;
        int top = 0;
        int width = 0;
        int height = 0;
    };

    /// Starts out transparent.
    static std::shared_ptr<Texture> Make(int width, int height, Options options);
    static std::shared_ptr<Texture> Make(int width, int height) { return Make(width, height, {}); }
    /// Its pixels are read when it is first drawn and not kept here; until then it costs nothing. `read` gives all of
    /// them, or throws.
    static std::shared_ptr<Texture> MakeStored(int width, int height, Options options,
                                               std::function<std::vector<Pigment>()> read);
    /// For cameras to draw into. Starts out transparent, too.
    static std::shared_ptr<Texture> MakeTarget(int width, int height);

    int Width() const { return width; }
    int Height() const { return height; }
    const Options& GetOptions() const { return options; }
    bool IsTarget() const { return target; }

    /// Row by row from the top, without gaps. Colours are multiplied by their opacity (`Pigment`).
    void Write(const Box& box, std::span<const Pigment> source);
    /// Empty when they are stored elsewhere.
    std::span<const Pigment> Pixels() const { return pixels; }
    std::vector<Pigment> ReadStored() const;
    bool IsStored() const { return read != nullptr; }

    /// The texture coordinates of some pixels.
    Rectangle PartOf(const Box& box) const;

    /// What was written since this was last asked; for the renderer.
    std::optional<Box> TakeChange() const;

private:
    Texture(int ownWidth, int ownHeight, Options ownOptions);

    int width;
    int height;
    Options options;
    bool target = false;
    std::function<std::vector<Pigment>()> read;
    std::vector<Pigment> pixels;
    mutable std::optional<Box> change;
};

}  // namespace zandrel
