/*
 * Draws the views of a frame with OpenGL ES 2. Draw first has missing pictures read; then each
 * view uploads its quads once, gathers their runs into batches and makes one draw call per batch.
 * DrawView sets the projection and pixelsPerUnit, and MakeBatches fills the batches that
 * DrawBatches and Prepare read, so these calls depend on their order. A texture gets its copy on
 * the graphics card at its first use; stored ones are sent in parts, ahead of time through
 * PreparePart or all at once when drawn. ForgetUnseen relies on the frame number that Find leaves
 * in each picture.
 */
#include "engine/draw/GlRenderer.h"

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <numbers>
#include <stdexcept>
#include <string>
#include <utility>

#include "engine/draw/PictureReader.h"
#include "engine/draw/Texture.h"
#include "engine/draw/View.h"

namespace zandrel {
namespace {

// MakeProgram binds both programs to these numbers, so DrawBatches can set up the attributes once
// and then switch programs between batches.
constexpr GLuint POSITION = 0;
constexpr GLuint TEXTURE = 1;
constexpr GLuint TINT = 2;
constexpr GLuint FLASH = 3;

// Textures have their first row at the top, while their coordinates count from the bottom.
constexpr const char* VERTEX_SHADER = R"(
uniform vec4 view;
attribute vec2 position;
attribute vec2 texture;
attribute vec4 tint;
attribute vec4 flash;
varying vec2 place;
varying vec4 mixed;
#ifdef COLORING
varying vec3 added;
#endif
void main() {
    gl_Position = vec4(position * view.xy + view.zw, 0.0, 1.0);
    place = vec2(texture.x, 1.0 - texture.y);
    mixed = tint;
#ifdef COLORING
    added = flash.rgb;
#endif
}
)";

// Colours are already multiplied by their opacity, so none may exceed shown.a; the clamp restores
// that after the matrix. The flash is multiplied by shown.a, too, which keeps transparent parts of
// a picture transparent.
constexpr const char* FRAGMENT_SHADER = R"(
precision mediump float;
uniform sampler2D picture;
varying vec2 place;
varying vec4 mixed;
#ifdef COLORING
varying vec3 added;
uniform mat3 colors;
uniform float opacity;
void main() {
    vec4 shown = texture2D(picture, place);
    shown = vec4(clamp(colors * shown.rgb, 0.0, shown.a), shown.a) * opacity;
    gl_FragColor = vec4(shown.rgb * mixed.rgb + shown.a * added, shown.a * mixed.a);
}
#else
void main() {
    gl_FragColor = texture2D(picture, place) * mixed;
}
#endif
)";

using Matrix = std::array<float, 9>;

// Both are stored row by row. The product applies b to a colour first, then a.
Matrix operator*(const Matrix& a, const Matrix& b) {
    Matrix product{};
    for (std::size_t row = 0; row < 3; ++row) {
        for (std::size_t column = 0; column < 3; ++column) {
            for (std::size_t step = 0; step < 3; ++step) {
                product[row * 3 + column] += a[row * 3 + step] * b[step * 3 + column];
            }
        }
    }
    return product;
}

/// Turns the colours about the axis of the greys, then moves them away from grey, then makes them brighter.
Matrix MatrixOf(const ColorAdjustment& adjustment) {
    // The hue counts in whole turns. At 0.5, along is -1/3 and across 2/3, with turn at 0, so red
    // (1, 0, 0) becomes (-1/3, 2/3, 2/3). Each row adds up to 1, which leaves greys as they are.
    const float angle = adjustment.hue * 2 * std::numbers::pi_v<float>;
    const float along = std::cos(angle) + (1 - std::cos(angle)) / 3;
    const float across = (1 - std::cos(angle)) / 3;
    const float turn = std::sin(angle) / std::numbers::sqrt3_v<float>;
    const Matrix hue{along,         across - turn, across + turn, across + turn, along,
                     across - turn, across - turn, across + turn, along};
    // Adjustments are offsets, so 0 changes nothing. A saturation of -1 makes colour 0, and each
    // row becomes the LUMA weights: a grey of the same brightness. A value of -1 gives black.
    const float colour = 1 + adjustment.saturation;
    const float bright = 1 + adjustment.value;
    constexpr float LUMA[] = {0.299F, 0.587F, 0.114F};
    Matrix saturation{};
    for (std::size_t row = 0; row < 3; ++row) {
        for (std::size_t column = 0; column < 3; ++column) {
            saturation[row * 3 + column] = bright * ((1 - colour) * LUMA[column] + (row == column ? colour : 0));
        }
    }
    return saturation * hue;
}

}  // namespace

bool GlRenderer::Batch::Covers(const Rectangle& area) const {
    return std::any_of(runs.begin(), runs.end(), [&](const auto* run) { return run->bounds.Overlaps(area); });
}

// Needs a current context, as do the destructor and the other methods that call OpenGL.
GlRenderer::GlRenderer(const Screen& windowScreen, PictureReader& pictureReader)
    : screen(windowScreen), reader(pictureReader) {
    plain = MakeProgram("");
    coloring = MakeProgram("#define COLORING\n");
    gl.GenBuffers(1, &vertexBuffer);
    gl.GenBuffers(1, &indexBuffer);
    gl.GenTextures(1, &white);
    gl.BindTexture(GL_TEXTURE_2D, white);
    constexpr std::uint32_t PIXEL = 0xFFFFFFFF;
    gl.TexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, &PIXEL);
    // The default filter expects smaller copies. Without them this texture would count as
    // incomplete, and quads without a picture would come out black instead of in their tint.
    gl.TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    gl.Enable(GL_BLEND);
    // Fits colours that are already multiplied by their opacity; the usual GL_SRC_ALPHA would
    // multiply them twice and darken soft edges.
    gl.BlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
}

GlRenderer::~GlRenderer() {
    for (const auto& [texture, picture] : pictures) {
        gl.DeleteTextures(1, &picture.name);
        if (picture.framebuffer) gl.DeleteFramebuffers(1, &picture.framebuffer);
    }
    gl.DeleteTextures(1, &white);
    gl.DeleteBuffers(1, &vertexBuffer);
    gl.DeleteBuffers(1, &indexBuffer);
    gl.DeleteProgram(plain.name);
    gl.DeleteProgram(coloring.name);
}

// The caller has to delete the shader that this returns.
GLuint GlRenderer::Compile(GLenum kind, const std::string& source) const {
    const GLuint shader = gl.CreateShader(kind);
    const char* text = source.c_str();
    gl.ShaderSource(shader, 1, &text, nullptr);
    gl.CompileShader(shader);
    GLint worked = 0;
    gl.GetShaderiv(shader, GL_COMPILE_STATUS, &worked);
    if (!worked) {
        char reason[512] = "";
        gl.GetShaderInfoLog(shader, sizeof reason, nullptr, reason);
        throw std::runtime_error(std::string("The graphics driver refuses a shader: ") + reason);
    }
    return shader;
}

GlRenderer::Program GlRenderer::MakeProgram(const char* options) const {
    // The options stand before the source, so that a #define among them takes effect in its #ifdef
    // parts.
    const GLuint vertex = Compile(GL_VERTEX_SHADER, std::string(options) + VERTEX_SHADER);
    const GLuint fragment = Compile(GL_FRAGMENT_SHADER, std::string(options) + FRAGMENT_SHADER);
    Program program;
    program.name = gl.CreateProgram();
    gl.AttachShader(program.name, vertex);
    gl.AttachShader(program.name, fragment);
    // Locations count only from the next linking on, so they have to be bound before LinkProgram.
    gl.BindAttribLocation(program.name, POSITION, "position");
    gl.BindAttribLocation(program.name, TEXTURE, "texture");
    gl.BindAttribLocation(program.name, TINT, "tint");
    gl.BindAttribLocation(program.name, FLASH, "flash");
    gl.LinkProgram(program.name);
    // The program still holds the shaders, so they are only marked here and vanish together with
    // it.
    gl.DeleteShader(vertex);
    gl.DeleteShader(fragment);
    GLint worked = 0;
    gl.GetProgramiv(program.name, GL_LINK_STATUS, &worked);
    if (!worked) throw std::runtime_error("The graphics driver cannot link the shaders");
    // The plain program has neither colors nor opacity and gets -1 for them; Prepare sets those
    // two only for the coloring one.
    program.view = gl.GetUniformLocation(program.name, "view");
    program.colors = gl.GetUniformLocation(program.name, "colors");
    program.opacity = gl.GetUniformLocation(program.name, "opacity");
    return program;
}

void GlRenderer::Draw(const std::vector<View>& views) {
    // Counted before anything is drawn, since Find stamps pictures with this number and
    // ForgetUnseen compares it afterwards.
    ++numFrames;
    drawCalls = 0;
    ReadMissing(views);
    // Stays true until a view has drawn into the window. Views into textures do not count, as the
    // window still has to be cleared after them.
    bool first = true;
    for (const View& view : views) {
        if (view.pixels.Empty() || view.world.Empty()) continue;
        DrawView(view, first);
        if (!view.target) first = false;
    }
    // No view has reached the window, which would otherwise keep undefined contents.
    if (first) {
        gl.BindFramebuffer(GL_FRAMEBUFFER, 0);
        gl.ClearColor(0, 0, 0, 1);
        gl.Clear(GL_COLOR_BUFFER_BIT);
    }
    // One that lasts is told once, not in every frame.
    const GLenum error = gl.GetError();
    // A frame without an error resets lastError, so the same error is told again when it comes
    // back later.
    if (std::exchange(lastError, error) != error && error != GL_NO_ERROR) {
        throw std::runtime_error("The graphics driver reports the error " + std::to_string(error));
    }
}

void GlRenderer::DrawView(const View& view, bool first) {
    Rectangle pixels = view.pixels;
    // Maps the world's area to -1 to 1 as the vertex shader needs it: scale first, then shift. For
    // x from 0 to 20 the scale is 0.1 and the shift -1, so 0 lands on -1 and 20 on 1.
    projection = {2 / view.world.width, 2 / view.world.height, -2 * view.world.Centre().x / view.world.width,
                  -2 * view.world.Centre().y / view.world.height};
    pixelsPerUnit = pixels.height / view.world.height;
    if (view.target) {
        BindTarget(*view.target);
        // Drawn upside down, so that its first row is the top one, as in every texture.
        projection[1] = -projection[1];
        projection[3] = -projection[3];
        // The area has to be flipped along with the picture: in a target 100 pixels high, an area
        // of height 25 at the bottom starts at 75 instead of 0.
        pixels.y = static_cast<float>(view.target->Height()) - pixels.y - pixels.height;
    } else {
        gl.BindFramebuffer(GL_FRAMEBUFFER, 0);
    }
    Clear(view, pixels, first);

    const auto& quads = view.quads.Quads();
    // Only after clearing, since a view without quads still shows its background.
    if (quads.empty()) return;
    gl.BindBuffer(GL_ARRAY_BUFFER, vertexBuffer);
    gl.BufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(quads.size() * sizeof(Quad)), quads.data(), GL_STREAM_DRAW);
    // Each round draws the runs of one chunk, because indices have only 16 bits. MakeBatches takes
    // at least the run it starts with, so the loop moves on even if nothing of the chunk can be
    // drawn.
    for (std::size_t run = 0; run < view.quads.Runs().size();) {
        const std::size_t firstQuad = view.quads.Runs()[run].first;
        run = MakeBatches(view.quads, run);
        DrawBatches(view.quads, firstQuad);
    }
}

void GlRenderer::Clear(const View& view, const Rectangle& pixels, bool first) const {
    // Both edges are rounded, not the size, so that neighbours meet without a gap or overlap.
    // Areas from 0 to 100.5 and from 100.5 to 201 become 0 to 101 and 101 to 201.
    const auto x = static_cast<GLint>(std::lround(pixels.x));
    const auto y = static_cast<GLint>(std::lround(pixels.y));
    const auto width = static_cast<GLsizei>(std::lround(pixels.x + pixels.width)) - x;
    const auto height = static_cast<GLsizei>(std::lround(pixels.y + pixels.height)) - y;
    const bool fillsWindow = x <= 0 && y <= 0 && width >= screen.width && height >= screen.height;
    // The first view of the window blackens all of it if it leaves a border, which no later view
    // might cover. This needs the scissor test to be off.
    if (!view.target && first && !fillsWindow) {
        gl.ClearColor(0, 0, 0, 1);
        gl.Clear(GL_COLOR_BUFFER_BIT);
    }
    gl.Viewport(x, y, width, height);
    // A later view with a wholly transparent background lies over what earlier ones have drawn.
    // The viewport is set before, as the quads need it either way.
    if (!view.target && !first && view.background.a == 0) return;
    const Color& colour = view.background;
    // Clearing ignores the viewport and heeds only the scissor, which has to be off again
    // afterwards for clearing whole surfaces and for quads of other views.
    gl.Enable(GL_SCISSOR_TEST);
    gl.Scissor(x, y, width, height);
    // The window gets an opacity of 1, so that the desktop cannot shine through. A target keeps
    // the opacity of the background.
    gl.ClearColor(colour.r * colour.a, colour.g * colour.a, colour.b * colour.a, view.target ? colour.a : 1);
    gl.Clear(GL_COLOR_BUFFER_BIT);
    gl.Disable(GL_SCISSOR_TEST);
}

// Moves runs forward into earlier batches to save draw calls, as long as nobody can see the
// difference. Of the runs A, B, A the last joins the first if it does not overlap B, which makes
// two batches; if it does, there are three. Returns the first run of the next chunk, or the number
// of runs at the end.
std::size_t GlRenderer::MakeBatches(const QuadList& quads, std::size_t firstRun) {
    constexpr std::size_t FARTHEST = 12;  // how many batches a run may be drawn ahead of
    const auto& runs = quads.Runs();
    const std::size_t chunk = runs[firstRun].first / QuadList::CHUNK;
    numBatches = 0;
    std::size_t place = firstRun;
    for (; place < runs.size() && runs[place].first / QuadList::CHUNK == chunk; ++place) {
        const QuadList::Run& run = runs[place];
        // Left out of this frame instead of holding it up; ReadMissing has already asked for it.
        if (run.texture && run.texture->GetOptions().isLate && !IsKnown(*run.texture)) continue;
        std::size_t chosen = numBatches;
        for (std::size_t back = numBatches; back > 0 && numBatches - back < FARTHEST; --back) {
            // Asked before Covers, because an overlap with the batch it joins does no harm: runs
            // within a batch keep their order.
            if (batches[back - 1].Takes(run)) {
                chosen = back - 1;
                break;
            }
            // Whatever this batch shows there must stay behind the run, so the run cannot go any
            // farther forward.
            if (batches[back - 1].Covers(run.bounds)) break;
        }
        if (chosen == numBatches) {
            // Batches beyond numBatches are left from earlier calls and used again, so each field
            // has to be set anew.
            if (batches.size() == numBatches) batches.emplace_back();
            Batch& fresh = batches[numBatches++];
            fresh.texture = run.texture;
            fresh.adjustment = run.adjustment;
            fresh.flashes = run.flashes;
            fresh.runs.clear();
        }
        // Points into the list of runs, which therefore must not change until DrawBatches is done.
        batches[chosen].runs.push_back(&run);
    }
    return place;
}

void GlRenderer::DrawBatches(const QuadList& quads, std::size_t firstQuad) {
    // Vertices stay where they were uploaded; only the indices follow the order of the batches.
    indices.clear();
    for (std::size_t batch = 0; batch < numBatches; ++batch) {
        for (const QuadList::Run* run : batches[batch].runs) {
            for (std::size_t quad = run->first; quad < run->first + run->count; ++quad) {
                // Counts from the first quad of the chunk. The third quad has the corners 8 to 11
                // and the triangles 8, 9, 10 and 8, 10, 11. More than 16384 quads in one round
                // would overflow 16 bits.
                const auto corner = static_cast<std::uint16_t>((quad - firstQuad) * 4);
                for (const int step : {0, 1, 2, 0, 2, 3})
                    indices.push_back(static_cast<std::uint16_t>(corner + step));
            }
        }
    }
    gl.BindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer);
    gl.BufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size() * sizeof(std::uint16_t)),
                  indices.data(), GL_STREAM_DRAW);
    const auto point = [&](GLuint attribute, GLint size, GLenum type, std::size_t offset) {
        gl.EnableVertexAttribArray(attribute);
        // OpenGL ES 2 cannot add a base to indices, so the attributes themselves start at
        // firstQuad. Bytes are scaled from 0 to 255 down to 0 to 1; floats are taken as they are.
        gl.VertexAttribPointer(attribute, size, type, type != GL_FLOAT, sizeof(Vertex),
                               reinterpret_cast<const void*>(firstQuad * sizeof(Quad) + offset));
    };
    point(POSITION, 2, GL_FLOAT, offsetof(Vertex, position));
    point(TEXTURE, 2, GL_FLOAT, offsetof(Vertex, texture));
    point(TINT, 4, GL_UNSIGNED_BYTE, offsetof(Vertex, tint));
    point(FLASH, 4, GL_UNSIGNED_BYTE, offsetof(Vertex, flash));

    // Counts indices, while DrawElements wants bytes: after a batch of 3 quads the next one starts
    // at index 18, which is byte 36.
    std::size_t first = 0;
    for (std::size_t place = 0; place < numBatches; ++place) {
        const Batch& batch = batches[place];
        Prepare(quads, batch);
        std::size_t count = 0;
        for (const QuadList::Run* run : batch.runs)
            count += run->count * 6;
        gl.DrawElements(GL_TRIANGLES, static_cast<GLsizei>(count), GL_UNSIGNED_SHORT,
                        reinterpret_cast<const void*>(first * sizeof(std::uint16_t)));
        first += count;
        ++drawCalls;
    }
}

void GlRenderer::Prepare(const QuadList& quads, const Batch& batch) {
    const bool colors = batch.flashes || batch.adjustment != ColorAdjustment{};
    const Program& program = colors ? coloring : plain;
    gl.UseProgram(program.name);
    // Uniforms belong to a program, so the one now in use may still have those of another view.
    gl.Uniform4f(program.view, projection[0], projection[1], projection[2], projection[3]);
    if (colors) {
        const Matrix rows = MatrixOf(batch.adjustment);
        // OpenGL wants columns one after the other, and ES 2 does not allow it to transpose them
        // itself.
        const Matrix columns{rows[0], rows[3], rows[6], rows[1], rows[4], rows[7], rows[2], rows[5], rows[8]};
        gl.UniformMatrix3fv(program.colors, 1, GL_FALSE, columns.data());
        // Also an offset: 0 leaves the opacity, -1 hides the picture, and more than 0 changes
        // nothing.
        gl.Uniform1f(program.opacity, std::clamp(1 + batch.adjustment.alpha, 0.0F, 1.0F));
    }
    if (!batch.texture) return gl.BindTexture(GL_TEXTURE_2D, white);
    Picture& picture = Find(*batch.texture);
    gl.BindTexture(GL_TEXTURE_2D, picture.name);
    if (!batch.texture->GetOptions().mipmaps) return;
    const bool shrinks = Shrinks(quads, batch);
    // The filter is part of the texture and outlasts the frame, so picture.shrinks has to match
    // what was set last. It is set again only when it changes.
    if (picture.shrinks == shrinks) return;
    picture.shrinks = shrinks;
    gl.TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, shrinks ? GL_LINEAR_MIPMAP_NEAREST : GL_LINEAR);
}

// Up to half the size the texture itself looks as good as its smaller copies, and takes a processor less time.
bool GlRenderer::Shrinks(const QuadList& quads, const Batch& batch) const {
    constexpr float MOST = 2.1F;
    const Vector2 texels{static_cast<float>(batch.texture->Width()), static_cast<float>(batch.texture->Height())};
    // Compares the edge from corner 0 to corner 3, squared to save the roots. 100 texels on 50
    // pixels give 10000 against 11025, so the texture itself is used; on 40 pixels it is 10000
    // against 7056, and a smaller copy is.
    const auto shrinks = [&](const Quad& quad) {
        const float shown = (quad[3].position - quad[0].position).SquaredLength() * pixelsPerUnit * pixelsPerUnit;
        return ((quad[3].texture - quad[0].texture) * texels).SquaredLength() > MOST * MOST * shown;
    };
    return std::any_of(batch.runs.begin(), batch.runs.end(), [&](const QuadList::Run* run) {
        const auto first = quads.Quads().begin() + static_cast<std::ptrdiff_t>(run->first);
        return std::any_of(first, first + static_cast<std::ptrdiff_t>(run->count), shrinks);
    });
}

GlRenderer::Picture& GlRenderer::Find(const Texture& texture) {
    Picture& picture = FindOrMake(texture);
    picture.lastFrame = numFrames;
    // It is drawn right now, so whatever PreparePart has not sent yet goes in one go.
    while (!picture.stored.empty())
        SendPart(texture, picture);
    if (texture.IsStored()) return picture;
    if (const auto change = texture.TakeChange()) {
        gl.BindTexture(GL_TEXTURE_2D, picture.name);
        Upload(texture, *change);
    }
    return picture;
}

// A name of 0 marks an entry that the lookup has just made. The weak reference leaves the
// texture's lifetime to its owners and lets ForgetUnseen notice its end.
GlRenderer::Picture& GlRenderer::FindOrMake(const Texture& texture) {
    Picture& picture = pictures[&texture];
    if (picture.name != 0) return picture;
    picture.texture = texture.weak_from_this();
    if (texture.IsStored()) picture.stored = reader.Take(texture);
    gl.GenTextures(1, &picture.name);
    gl.BindTexture(GL_TEXTURE_2D, picture.name);
    const Texture::Options& options = texture.GetOptions();
    const GLint nearby = options.smooth ? GL_LINEAR : GL_NEAREST;
    // Pages of pictures do not care, since each has a margin, and drivers translate the shaders once less.
    const GLint edge = options.repeats || options.mipmaps ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    gl.TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, nearby);
    // Known before there is any pixel, it tells drivers how much memory they need.
    gl.TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, options.mipmaps ? GL_LINEAR_MIPMAP_NEAREST : nearby);
    gl.TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, edge);
    gl.TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, edge);
    int width = texture.Width();
    int height = texture.Height();
    // Stored textures bring their smaller copies along, so there is room for each down to 1 by 1:
    // 8 by 2 is followed by 4 by 1, 2 by 1 and 1 by 1. SendPart has to arrive at the same sizes.
    for (int level = 0;; ++level) {
        gl.TexImage2D(GL_TEXTURE_2D, level, GL_RGBA, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
        if (!texture.IsStored() || !options.mipmaps || (width == 1 && height == 1)) break;
        width = std::max(1, width / 2);
        height = std::max(1, height / 2);
    }
    // SendPart fills stored textures later, and targets are drawn into.
    if (texture.IsStored() || texture.IsTarget()) return picture;
    // All of it is uploaded next, so changes noted until now are dropped; otherwise Find would
    // send them a second time.
    texture.TakeChange();
    Upload(texture, {0, 0, texture.Width(), texture.Height()});
    return picture;
}

/// A frame that shows several pictures which nobody has read ahead waits for all of them together.
void GlRenderer::ReadMissing(const std::vector<View>& views) {
    std::vector<std::shared_ptr<const Texture>> missing;
    const Texture* last = nullptr;
    for (const View& view : views) {
        for (const QuadList::Run& run : view.quads.Runs()) {
            // Skips neighbouring runs with the same texture. One that returns after another
            // texture can be listed twice.
            if (!run.texture || run.texture == std::exchange(last, run.texture)) continue;
            if (!run.texture->IsStored() || IsKnown(*run.texture)) continue;
            if (run.texture->GetOptions().isLate) {
                reader.ReadSoon(run.texture->shared_from_this());
            } else {
                missing.push_back(run.texture->shared_from_this());
            }
        }
    }
    if (!missing.empty()) reader.ReadNow(missing);
}

// Does one step of work and tells whether to call again. A new texture always answers true, even
// if the next call finds nothing left to send.
bool GlRenderer::PreparePart(const Texture& texture) {
    if (!IsKnown(texture)) {  // to make room for it is work enough
        FindOrMake(texture);
        return true;
    }
    Picture& picture = pictures.at(&texture);
    if (!picture.stored.empty()) SendPart(texture, picture);
    return !picture.stored.empty();
}

/// Row by row: a large page as a whole takes longer than a frame may.
void GlRenderer::SendPart(const Texture& texture, Picture& picture) const {
    constexpr int MOST_TEXELS = 1 << 18;
    const int width = std::max(1, texture.Width() >> picture.level);
    const int height = std::max(1, texture.Height() >> picture.level);
    // At least one row, so that very wide textures get on, and no more than the level has left. A
    // page 2048 texels wide goes in parts of 128 rows.
    const int numRows = std::clamp(MOST_TEXELS / width, 1, height - picture.row);
    gl.BindTexture(GL_TEXTURE_2D, picture.name);
    gl.TexSubImage2D(GL_TEXTURE_2D, picture.level, 0, picture.row, width, numRows, GL_RGBA, GL_UNSIGNED_BYTE,
                     picture.stored.data() + picture.numSent);
    // The levels lie one after the other in stored, the largest first, so this count is also where
    // the next part begins.
    picture.numSent += static_cast<std::size_t>(width) * static_cast<std::size_t>(numRows);
    picture.row += numRows;
    if (picture.row == height) {
        picture.row = 0;
        ++picture.level;
    }
    // Being empty is the sign for Find and PreparePart that nothing is left to send.
    if (picture.numSent == picture.stored.size()) picture.stored = {};
}

void GlRenderer::BindTarget(const Texture& texture) {
    Picture& picture = Find(texture);
    if (picture.framebuffer != 0) return gl.BindFramebuffer(GL_FRAMEBUFFER, picture.framebuffer);
    gl.GenFramebuffers(1, &picture.framebuffer);
    gl.BindFramebuffer(GL_FRAMEBUFFER, picture.framebuffer);
    gl.FramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, picture.name, 0);
    if (gl.CheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE) {
        throw std::runtime_error("The graphics driver cannot draw into a texture");
    }
    // The texture was made without pixels, so parts that no camera fills would show whatever lay
    // in that memory.
    gl.ClearColor(0, 0, 0, 0);  // cameras may fill it part by part
    gl.Clear(GL_COLOR_BUFFER_BIT);
}

/// Into the texture that is bound.
void GlRenderer::Upload(const Texture& texture, const Texture::Box& change) const {
    // Whole rows lie one after the other in memory; parts of rows do not.
    const Pigment* rows = texture.Pixels().data() + static_cast<std::ptrdiff_t>(change.top) * texture.Width();
    gl.TexSubImage2D(GL_TEXTURE_2D, 0, 0, change.top, texture.Width(), change.height, GL_RGBA, GL_UNSIGNED_BYTE, rows);
    // Stored textures never come here, as they bring their own copies; those of the others have to
    // be made again after each change.
    if (texture.GetOptions().mipmaps) gl.GenerateMipmap(GL_TEXTURE_2D);
}

// Has no effect on a texture without an entry yet, so it has to be prepared or drawn before.
void GlRenderer::SetNeeded(const Texture& texture, bool isNeeded) {
    const auto place = pictures.find(&texture);
    if (place != pictures.end()) place->second.isNeeded = isNeeded;
}

std::size_t GlRenderer::TextureMemory() const {
    constexpr std::size_t BYTES_PER_TEXEL = 4;
    std::size_t sum = 0;
    for (const auto& [texture, picture] : pictures) {
        const auto shared = picture.texture.lock();
        if (!shared) continue;
        const std::size_t whole =
            BYTES_PER_TEXEL * static_cast<std::size_t>(shared->Width()) * static_cast<std::size_t>(shared->Height());
        // Each smaller copy has a quarter of the texels of the one before, which adds up to a
        // third more: 4 MiB become about 5.3.
        sum += shared->GetOptions().mipmaps ? whole * 4 / 3 : whole;
    }
    return sum;
}

void GlRenderer::Delete(const Picture& picture) const {
    gl.DeleteTextures(1, &picture.name);
    if (picture.framebuffer) gl.DeleteFramebuffers(1, &picture.framebuffer);
}

void GlRenderer::ForgetUnseen() {
    std::erase_if(pictures, [this](const auto& entry) {
        const Picture& picture = entry.second;
        const bool isShown = picture.lastFrame == numFrames;
        // Once its texture is gone, a picture goes even if it is marked as needed. PreparePart
        // does not count as showing, so what it has made ahead should be marked with SetNeeded to
        // outlast this call.
        if (!picture.texture.expired() && (picture.isNeeded || isShown)) return false;
        Delete(picture);
        return true;
    });
}

// Has to be called before the window's buffers are swapped, since the contents are undefined
// afterwards. OpenGL delivers the bottom row first, so rows are exchanged in pairs: of 5 rows, 0
// with 4 and 1 with 3, while the middle one stays.
std::vector<Pigment> GlRenderer::ReadWindow() const {
    const auto width = static_cast<std::size_t>(screen.width);
    const auto height = static_cast<std::size_t>(screen.height);
    std::vector<Pigment> pixels(width * height);
    gl.BindFramebuffer(GL_FRAMEBUFFER, 0);
    gl.ReadPixels(0, 0, screen.width, screen.height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    for (std::size_t row = 0; row < height / 2; ++row) {
        std::swap_ranges(pixels.begin() + static_cast<std::ptrdiff_t>(row * width),
                         pixels.begin() + static_cast<std::ptrdiff_t>((row + 1) * width),
                         pixels.begin() + static_cast<std::ptrdiff_t>((height - 1 - row) * width));
    }
    return pixels;
}

}  // namespace zandrel
