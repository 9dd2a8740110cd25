#pragma once

#include <string>

#include "engine/figures/Figure.h"
#include "engine/ui/Graphic.h"

namespace zandrel {

/// Somebody within an interface: as high as its rectangle, or the head alone. An `Animator` with `FigureMoves` on the
/// same object moves the figure.
class FigureImage final : public Graphic {
public:
    enum class Part { WHOLE, HEAD };

    explicit FigureImage(std::string drawingName = {}, Part shownPart = Part::WHOLE)
        : drawing(std::move(drawingName)), part(shownPart) {}

    /// Its skin, its side and how it stands.
    Figure& GetFigure() const { return *figure; }
    void SetDrawing(const std::string& name) { figure->SetDrawing(name); }

    void OnCreated() override;
    void Draw(QuadList& quads, float alpha) const override;

private:
    std::string drawing;
    Part part;
    Figure* figure = nullptr;  // itself not shown
};

}  // namespace zandrel
