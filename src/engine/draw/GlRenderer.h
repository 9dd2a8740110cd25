#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/draw/Gl.h"
#include "engine/draw/QuadList.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Texture.h"

namespace zandrel {

class PictureReader;

/// Draws with OpenGL ES 2: on a desktop, a phone or off screen. Belongs to the context that is current when it is made.
class GlRenderer final : public Renderer {
public:
    /// Draws into a window of the screen's size. The reader has what was read ahead.
    GlRenderer(const Screen& windowScreen, PictureReader& pictureReader);
    ~GlRenderer() override;

    void Draw(const std::vector<View>& views) override;
    /// Sends a part of a stored texture that will be drawn later to the graphics card, which takes about a millisecond.
    /// False when nothing of it is left.
    bool PreparePart(const Texture& texture);
    bool IsKnown(const Texture& texture) const { return pictures.contains(&texture); }
    /// What is not needed leaves the card's memory as soon as no frame shows it.
    void SetNeeded(const Texture& texture, bool isNeeded);
    void ForgetUnseen();
    /// Of all textures together, in bytes, as graphics cards store them.
    std::size_t TextureMemory() const;

    /// The window as it was drawn, from its top row down. To be asked for before the frame is presented.
    std::vector<Pigment> ReadWindow() const;

    /// Waits until everything is drawn.
    void Finish() const { gl.Finish(); }

    /// Of the last frame.
    int NumDrawCalls() const { return drawCalls; }

private:
    struct Program {
        GLuint name = 0;
        GLint view = 0;
        GLint colors = 0;
        GLint opacity = 0;
    };
    struct Picture {
        GLuint name = 0;
        GLuint framebuffer = 0;  // of a texture that cameras draw into
        std::weak_ptr<const Texture> texture;
        bool shrinks = true;  // uses its smaller copies, if it has any
        bool isNeeded = true;
        int lastFrame = -1;  // that has shown it
        // Of a stored texture, as far as the card lacks them; `row` of the copy `level` comes next.
        std::vector<Pigment> stored;
        std::size_t numSent = 0;
        int level = 0;
        int row = 0;
    };
    /// Runs that one call draws.
    struct Batch {
        const Texture* texture;
        ColorAdjustment adjustment;
        bool flashes;
        std::vector<const QuadList::Run*> runs;

        bool Takes(const QuadList::Run& run) const {
            return texture == run.texture && flashes == run.flashes && adjustment == run.adjustment;
        }
        bool Covers(const Rectangle& area) const;
    };

    Program MakeProgram(const char* options) const;
    GLuint Compile(GLenum kind, const std::string& source) const;

    void DrawView(const View& view, bool first);
    void Clear(const View& view, const Rectangle& pixels, bool first) const;
    /// Spreads the runs over as few calls as their overlaps allow, and gives back the first run that was not taken.
    std::size_t MakeBatches(const QuadList& quads, std::size_t firstRun);
    void DrawBatches(const QuadList& quads, std::size_t firstQuad);
    void Prepare(const QuadList& quads, const Batch& batch);
    bool Shrinks(const QuadList& quads, const Batch& batch) const;

    Picture& Find(const Texture& texture);
    Picture& FindOrMake(const Texture& texture);
    void ReadMissing(const std::vector<View>& views);
    void SendPart(const Texture& texture, Picture& picture) const;
    void BindTarget(const Texture& texture);
    void Upload(const Texture& texture, const Texture::Box& change) const;
    void Delete(const Picture& picture) const;

    const Screen& screen;
    PictureReader& reader;
    Gl gl;
    Program plain;
    Program coloring;                   // for flashes and adjustments, which most quads do without
    std::array<float, 4> projection{};  // from the world to the view: scale and offset
    float pixelsPerUnit = 1;            // of the world
    GLuint vertexBuffer = 0;
    GLuint indexBuffer = 0;
    GLuint white = 0;
    std::unordered_map<const Texture*, Picture> pictures;

    std::vector<Batch> batches;
    std::size_t numBatches = 0;
    std::vector<std::uint16_t> indices;
    int drawCalls = 0;
    int numFrames = 0;
    GLenum lastError = GL_NO_ERROR;
};

}  // namespace zandrel
