/*
 * Builds the console's scene objects: a panel hung from the top edge, with log rows, an input line
 * and suggestion cards placed by fixed distances from its upper edge. Build has to make the panel
 * first, since BuildRows and BuildCards hang their stripes on it. Those two leave pointers to
 * their texts in rows and cards, through which the console can fill them later without searching
 * the scene. What is typed leaves through two handlers on the field, to Suggest on each change and
 * to Submit when a line is sent.
 */
#include "client/developer/CodeFont.h"
#include "client/developer/DeveloperConsole.h"
#include "client/developer/ReadingColor.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"

namespace zandrel {

namespace {

// These distances depend on each other. Eight rows of 26 from 12 end at 220, above the divider at
// 236; the input line takes 239 to 287, the cards 288 to 334, and the lower edge 345 to 348.
// Whoever makes one part taller has to move those below it.
constexpr float HEIGHT = 348;
constexpr float ROW_HEIGHT = 26;
constexpr float FIRST_ROW = 12;
constexpr float DIVIDER = 236;
constexpr float INPUT_HEIGHT = 48;
constexpr float CARDS_TOP = 288;
constexpr float CARD_HEIGHT = 46;
constexpr float CODE_SIZE = 16;

/// Across the panel, so far below its upper edge.
SceneObject& AddStripe(SceneObject& panel, const char* name, float top, float height) {
    // Both anchors lie on the panel's upper edge and y grows upwards, so distances down are
    // negative: top 12 and height 26 give offsets of -38 and -12.
    SceneObject& stripe = panel.Child(name);
    stripe.Rect().SetAnchors({0, 1}, {1, 1});
    stripe.Rect().SetOffsetMin({style::MARGIN, -top - height});
    stripe.Rect().SetOffsetMax({-style::MARGIN, -top});
    return stripe;
}

SceneObject& AddEdge(SceneObject& panel, float top, const Color& color) {
    constexpr float THICKNESS = 3;
    SceneObject& edge = AddStripe(panel, "Edge", top, THICKNESS);
    // Replaces the offsets from AddStripe, whose side margins would keep the edge from reaching
    // across the whole panel.
    edge.Rect().SetOffsetMin({0, -top - THICKNESS});
    edge.Rect().SetOffsetMax({0, -top});
    edge.Add<Image>().color = color;
    return edge;
}

}  // namespace

void DeveloperConsole::Build() {
    panel = &object.Child("Console");
    panel->Rect().SetAnchors({0, 1}, {1, 1});
    panel->Rect().SetPivot({0.5F, 1});
    panel->Rect().SetSizeDelta({0, HEIGHT});
    panel->Rect().SetAnchoredPosition({});
    panel->Add<Image>().color = style::EDGE.WithAlpha(0.93F);
    BuildRows();
    AddEdge(*panel, DIVIDER, Color::Hex(0x22485A));
    SceneObject& line = AddStripe(*panel, "Line", DIVIDER + 3, INPUT_HEIGHT);
    AddCode(line, ">", 20);
    SceneObject& typed = line.Child("Typed");
    typed.Rect().Stretch(8, 0, 0, 0);
    field = &typed.Add<TextField>();
    for (Text* text : {&field->GetLabel(), &field->GetPlaceholder()}) {
        text->fonts = CodeFont(scene);
        text->style.size = 20;
    }
    // Both handlers hold a bare this, so the console must live as long as the field can still call
    // them.
    field->Changed.Add([this](const std::string& text) { Suggest(text); });
    field->Submitted.Add([this](const std::string& text) { Submit(text); });
    BuildCards();
    AddEdge(*panel, HEIGHT - 3, Color::Hex(0x7BF0F5));
}

void DeveloperConsole::BuildRows() {
    constexpr float TIME_WIDTH = 92;
    constexpr float SOURCE_WIDTH = 190;
    for (std::size_t number = 0; number < NUM_ROWS; ++number) {
        SceneObject& stripe = AddStripe(*panel, "Row", FIRST_ROW + static_cast<float>(number) * ROW_HEIGHT, ROW_HEIGHT);
        const Row row{&AddCode(stripe, "", CODE_SIZE), &AddCode(stripe, "", CODE_SIZE),
                      &AddCode(stripe, "", CODE_SIZE)};
        for (Text* text : {row.time, row.source}) {
            text->color = Color::Hex(0x86A9B8);
            // Time and source are tied to the left side with fixed widths: time takes 0 to 92,
            // source 92 to 282 less the gap. The message starts at 282 and gets the rest of the
            // row.
            text->rect.SetAnchors({0, 0}, {0, 1});
        }
        row.time->rect.SetOffsetMax({TIME_WIDTH, 0});
        row.source->rect.SetOffsetMin({TIME_WIDTH, 0});
        row.source->rect.SetOffsetMax({TIME_WIDTH + SOURCE_WIDTH - style::GAP, 0});
        row.text->rect.SetOffsetMin({TIME_WIDTH + SOURCE_WIDTH, 0});
        rows.push_back(row);
    }
}

void DeveloperConsole::BuildCards() {
    SceneObject& stripe = AddStripe(*panel, "Cards", CARDS_TOP, CARD_HEIGHT);
    for (std::size_t number = 0; number < NUM_CARDS; ++number) {
        constexpr float WIDTH = 1.0F / NUM_CARDS;
        SceneObject& card = stripe.Child("Card");
        card.Rect().SetAnchors({WIDTH * static_cast<float>(number), 0}, {WIDTH * static_cast<float>(number + 1), 1});
        card.Rect().SetOffsetMin({});
        // Anchors give each card a quarter of the stripe, the second from 0.25 to 0.5. The gap is
        // cut from the right of each card but the last, which ends flush with the stripe.
        card.Rect().SetOffsetMax({number + 1 == NUM_CARDS ? 0 : -style::GAP, 0});
        const Card made{&card.Add<Image>(), &AddCode(card, "", CODE_SIZE), &AddCode(card, "", 14)};
        made.word->rect.Stretch(10, CARD_HEIGHT / 2 - 4, 10, 2);
        made.detail->rect.Stretch(10, 2, 10, CARD_HEIGHT / 2 - 2);
        made.detail->color = style::FAINT_TEXT;
        cards.push_back(made);
    }
}

}  // namespace zandrel
