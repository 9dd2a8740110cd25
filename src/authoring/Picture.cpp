/*
 * Draws shapes and text with cairo on an image in memory and gives it out as PNG. A shape is first
 * described as a path in the context that all methods share, then filled or stroked, which uses
 * the path up. Line joins, line ends and the font are set once in the constructor; colour, line
 * width and font size are set by each call that needs them.
 */
#include "authoring/Picture.h"

#include <numbers>
#include <stdexcept>

namespace zandrel {
namespace {

// Cairo takes each part of a colour from 0 to 1, so 255 becomes 1.0; the opacity already has that
// range.
void SetColour(cairo_t* context, Colour colour) {
    cairo_set_source_rgba(context, colour.red / 255.0, colour.green / 255.0, colour.blue / 255.0, colour.opacity);
}

}  // namespace

Picture::Picture(int width, int height, Colour background)
    : surface(cairo_image_surface_create(CAIRO_FORMAT_RGB24, width, height), &cairo_surface_destroy),
      context(cairo_create(surface.get()), &cairo_destroy) {
    cairo_set_line_join(context.get(), CAIRO_LINE_JOIN_ROUND);
    cairo_set_line_cap(context.get(), CAIRO_LINE_CAP_ROUND);
    cairo_select_font_face(context.get(), "sans-serif", CAIRO_FONT_SLANT_NORMAL, CAIRO_FONT_WEIGHT_NORMAL);
    // A new surface of this format starts out black, so the background is painted over it like any
    // other shape.
    Rectangle(0, 0, width, height, background);
}

// cairo_fill closes an open outline by itself and then clears the path, so a filled shape leaves
// nothing behind for the next.
void Picture::Fill(Colour colour) {
    SetColour(context.get(), colour);
    cairo_fill(context.get());
}

void Picture::Rectangle(double left, double top, double width, double height, Colour colour) {
    cairo_rectangle(context.get(), left, top, width, height);
    Fill(colour);
}

void Picture::Disc(Point centre, double radius, Colour colour) {
    cairo_arc(context.get(), centre.x, centre.y, radius, 0, 2 * std::numbers::pi);
    Fill(colour);
}

// The radius is half a diagonal, not half a side. Three lines are enough, as filling closes the
// fourth side.
void Picture::Diamond(Point centre, double radius, Colour colour) {
    cairo_move_to(context.get(), centre.x - radius, centre.y);
    cairo_line_to(context.get(), centre.x, centre.y - radius);
    cairo_line_to(context.get(), centre.x + radius, centre.y);
    cairo_line_to(context.get(), centre.x, centre.y + radius);
    Fill(colour);
}

void Picture::Line(const std::vector<Point>& points, double width, Colour colour) {
    for (const Point& point : points)
        cairo_line_to(context.get(), point.x, point.y);
    SetColour(context.get(), colour);
    cairo_set_line_width(context.get(), width);
    cairo_stroke(context.get());
}

void Picture::Text(Point place, const std::string& text, double size, Colour colour, Align align) {
    // The size has to be set before anything is measured.
    cairo_set_font_size(context.get(), size);
    cairo_text_extents_t capital;
    // The height of an 'H' stands for all texts, so those at the same y share a baseline whatever
    // their letters. With capitals 10 high and y = 50 the baseline lies at 55, and they reach from
    // 45 to 55.
    cairo_text_extents(context.get(), "H", &capital);
    cairo_text_extents_t whole;
    cairo_text_extents(context.get(), text.c_str(), &whole);
    // For a text 40 wide at x = 100, LEFT starts at 100, CENTRE at 80 and RIGHT at 60.
    const double before = align == Align::LEFT ? 0 : align == Align::RIGHT ? whole.x_advance : whole.x_advance / 2;
    cairo_move_to(context.get(), place.x - before, place.y + capital.height / 2);
    SetColour(context.get(), colour);
    cairo_show_text(context.get(), text.c_str());
}

std::string Picture::ToPng() const {
    // Cairo hands over the file in pieces. The lambda captures nothing, so that it can be passed
    // as a C function, and finds its string through the pointer.
    const auto append = [](void* png, const unsigned char* bytes, unsigned int count) {
        static_cast<std::string*>(png)->append(reinterpret_cast<const char*>(bytes), count);
        return CAIRO_STATUS_SUCCESS;
    };
    std::string png;
    const cairo_status_t status = cairo_surface_write_to_png_stream(surface.get(), append, &png);
    // Cairo keeps a failure as a status instead of throwing, so a surface that could not be
    // created in the constructor shows up here.
    if (status != CAIRO_STATUS_SUCCESS)
        throw std::runtime_error(std::string("The picture cannot be drawn: ") + cairo_status_to_string(status));
    return png;
}

}  // namespace zandrel
