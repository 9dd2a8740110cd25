/*
 * Shows 21 figures on one stage and lets a row of buttons and toggles act on all of them at once.
 * AddGuardians creates them and returns a list of pointers, which AddMoves and AddViews copy into
 * their handlers. The stage owns the figures, and the list only refers to them, so it is of use
 * only as long as the page exists. It has to be complete before the controls are made, as later
 * additions would not reach the copies.
 */
#include <array>
#include <vector>

#include "Cards.h"
#include "Pages.h"
#include "engine/animation/Animator.h"
#include "engine/animation/Tweens.h"
#include "engine/figures/Figure.h"
#include "engine/figures/FigureMoves.h"
#include "engine/ui/Button.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Toggle.h"

namespace zandrel {
namespace {

// The name of a drawing, and the way of fighting from which its moves are made.
struct Guardian {
    const char* drawing;
    Fighting fighting;
};

// The number 21 fills three rows of seven. With fewer entries than the type says, the rest would
// have a null drawing, and with more a fourth row would begin below the others.
constexpr std::array<Guardian, 21> GUARDIANS{{
    {"warrior", Fighting::SLASH},      {"warrior-1", Fighting::SLASH},   {"wizard", Fighting::CAST},
    {"archer", Fighting::SHOOT},       {"ice-princess", Fighting::CAST}, {"ninja", Fighting::SHOOT},
    {"rogue", Fighting::SLASH},        {"aztec", Fighting::SLASH},       {"mechanic", Fighting::SLASH},
    {"shaman", Fighting::CAST},        {"falconer", Fighting::SHOOT},    {"alchemist", Fighting::SHOOT},
    {"reaper", Fighting::SLASH},       {"digger", Fighting::SLASH},      {"shield-maiden", Fighting::SLASH},
    {"rock-thrower", Fighting::SHOOT}, {"durga", Fighting::SLASH},       {"rammer", Fighting::SLASH},
    {"hookshot", Fighting::SHOOT},     {"smiter", Fighting::CAST},       {"spinner", Fighting::SLASH},
}};

using Figures = std::vector<Figure*>;

Figures AddGuardians(SceneObject& stage) {
    constexpr int COLUMNS = 7;
    constexpr Vector2 GAP{2.6F, 2.35F};
    Figures figures;
    for (std::size_t number = 0; number < GUARDIANS.size(); ++number) {
        const Guardian& guardian = GUARDIANS[number];
        const auto place = static_cast<int>(number);
        SceneObject& object = stage.Child(guardian.drawing);
        // Whole-number division gives column and row. Number 0 is in column 0 - 3 = -3 and row 1,
        // at (-7.8, 1.6), and number 20 is at (7.8, -3.1). The 0.75 moves all rows down.
        object.transform.SetLocalPosition({GAP.x * static_cast<float>(place % COLUMNS - COLUMNS / 2),
                                           GAP.y * static_cast<float>(1 - place / COLUMNS) - 0.75F});
        object.transform.SetLocalScale(1.5F);
        auto& figure = object.Add<Figure>(std::string("guardians/") + guardian.drawing);
        figure.SetLayer("Exhibits");
        // Each figure has an animator of its own with moves for its way of fighting, so the same
        // name can look different from one to the next.
        object.Add<Animator>(FigureMoves(guardian.fighting)).Play("Walk");
        figures.push_back(&figure);
    }
    return figures;
}

void AddMoves(SceneObject& row, const Figures& figures) {
    for (const char* move : {"Idle", "Walk", "Attack", "Build", "Collect", "Win", "Death"}) {
        Button& button = AddButton(row, move);
        button.object.Add<LayoutSize>(120, 52);
        // The list is copied, since the one of the page function is gone when the button is
        // pressed. The move is a pointer to a string literal, which lasts as long as the program.
        button.Clicked.Add([figures, move] {
            for (Figure* figure : figures)
                figure->object.Get<Animator>().Play(move);
        });
    }
    // Not a move but a flash of colour, so the handler leaves the animators alone and the current
    // move goes on.
    Button& hit = AddButton(row, "Hit", Hsv(style::RED, 0.8, 0.8));
    hit.object.Add<LayoutSize>(110, 52);
    hit.Clicked.Add([figures] {
        for (Figure* figure : figures)
            Flash(*figure, WHITE, 0.2F);
    });
}

void AddViews(SceneObject& row, const Figures& figures) {
    // Takes a pointer to a member, so one piece of code serves both directions. The toggles share
    // no group and can be on together.
    const auto add = [&](const char* label, bool Figure::*facing) {
        Toggle& toggle = AddToggle(row, label);
        toggle.object.Add<LayoutSize>(110, 44);
        toggle.Changed.Add([figures, facing](bool isOn) {
            for (Figure* figure : figures)
                figure->*facing = isOn;
        });
    };
    add("Left", &Figure::facesLeft);
    add("Away", &Figure::facesAway);
}

}  // namespace

const Template FIGURES_PAGE("Figures", [](SceneObject& page) {
    SceneObject& card = AddCard(AddCards(page, {1232, 608}), "All guardians, one of them in another skin");
    SceneObject& ground = card.Child("Ground");
    // Leaves 68 free at the bottom: 52 for the row of buttons and 16 between it and the stage.
    ground.Rect().Stretch(0, 68, 0, 0);
    const Figures figures = AddGuardians(AddStage(ground));
    RowLayout& row = AddRow(card);
    // The row keeps to the bottom edge and is as wide as the card, with only its height fixed.
    row.rect.SetAnchors({0, 0}, {1, 0});
    row.rect.SetPivot({0.5F, 0});
    row.rect.SetSizeDelta({0, 52});
    row.rect.SetAnchoredPosition({0, 0});
    row.spread = LayoutAlign::MIDDLE;
    row.spacing = 8;
    AddMoves(row.object, figures);
    AddViews(row.object, figures);
});

}  // namespace zandrel
