#pragma once

#include <string>

#include "engine/figures/Figure.h"
#include "engine/ui/Graphic.h"

namespace zandrel {

/// Somebody within an interface: as high as its rectangle if that is wide enough, or the head alone. An `Animator` with
/// `FigureMoves` on the same object moves the figure.
class FigureImage final : public Graphic {
public:
    enum class Part { WHOLE, HEAD };

    explicit FigureImage(const std::string& drawing = {}, Part shownPart = Part::WHOLE);

    /// Its skin, its side and how it stands.
    Figure& GetFigure() const { return figure; }
    void SetDrawing(const std::string& drawing) { figure.SetDrawing(drawing); }

    /// What a cell of the world is here, for somebody shown whole.
    float Scale() const;

    void Draw(QuadList& quads, float alpha) const override;

private:
    Part part;
    Figure& figure;  // itself not shown
};

}  // namespace zandrel
