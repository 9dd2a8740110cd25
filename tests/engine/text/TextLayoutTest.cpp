/*
 * Lays out texts with the fonts of a test scene and checks lines, glyphs, carets and the atlas
 * their pictures are kept in. A source text is first read into plain text and formats, then
 * shaped, then laid out in a room of a given size. Places are indexes into the UTF-16 text without
 * its marks, and lines, glyphs, stops and formats all refer to them. The last tests draw glyphs
 * into atlases of their own, to fill a page or to look at its pixels.
 */
#include <cmath>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/Random.h"
#include "engine/TestScene.h"
#include "engine/text/Fonts.h"
#include "engine/text/TextLayout.h"
#include "engine/text/Utf16.h"

namespace zandrel {
namespace {

using testing::ElementsAre;

struct TextLayoutTest : testing::Test, TestScene {
    Fonts& fonts = scene.System<Fonts>();

    // The default room is so large that short texts break only at their own line ends and keep
    // their size. Text that is already marked skips the reading of marks, which lets a test pass
    // in raw UTF-16.
    TextLayout Lay(MarkedText text, Vector2 room = {1000, 1000}, TextStyle style = {.size = 20}) {
        auto shaped = fonts.shaper.Shape(std::move(text), *fonts.text);
        return {std::make_shared<const ShapedText>(std::move(shaped)), style, room, fonts.shaper};
    }
    TextLayout Lay(std::string_view text, Vector2 room = {1000, 1000}, TextStyle style = {.size = 20}) {
        return Lay(MarkedText::Read(text), room, style);
    }
    // The end of a line is exclusive, and the space or line feed at which it broke still belongs
    // to it.
    static std::vector<std::string> LinesOf(const TextLayout& layout) {
        std::vector<std::string> lines;
        for (const TextLayout::Line& line : layout.Lines())
            lines.push_back(ToUtf8(layout.Text().marked.text.substr(line.begin, line.end - line.begin)));
        return lines;
    }
    /// The letters in the order in which they are seen.
    static std::string Seen(const TextLayout& layout) {
        // Takes one UTF-16 unit per glyph, so it suits texts in which each glyph stands for one
        // such letter.
        std::u16string seen;
        for (const TextLayout::Glyph& glyph : layout.Glyphs())
            seen += layout.Text().marked.text[glyph.place];
        return ToUtf8(seen);
    }
};

TEST_F(TextLayoutTest, EveryLanguageOfTheGameHasItsLettersAndBreaksItsLines) {
    // A line feed at the end opens an empty last line. A word too wide for the room is broken
    // between letters, and a zero width space allows a break between two unbreakable pieces.
    const struct {
        const char* text;
        float width;
        std::vector<std::string> lines;
    } cases[] = {
        {"Hello, brave world", 80, {"Hello, ", "brave ", "world"}},
        {"one\ntwo\n", 80, {"one\n", "two\n", ""}},
        {"Unbreakable", 60, {"Unbre", "akabl", "e"}},
        {"a <nobr>very long</nobr> line", 100, {"a ", "very long ", "line"}},
        {"<nobr>up and</nobr>\u200B<nobr>down again</nobr>", 120, {"up and\u200B", "down again"}},
        {"Καλημέρα κόσμε", 120, {"Καλημέρα ", "κόσμε"}},
        {"Привет, мир", 90, {"Привет, ", "мир"}},
        {"مرحبا بالعالم", 70, {"مرحبا ", "بالعالم"}},
        {"שלום עולם", 60, {"שלום ", "עולם"}},
        {"สวัสดีชาวโลก", 70, {"สวัสดี", "ชาวโลก"}},
        {"नमस्ते दुनिया", 70, {"नमस्ते ", "दुनिया"}},
        // No line begins with a full stop.
        {"日本語です。はい", 100, {"日本語で", "す。はい"}},
        {"한국어 텍스트", 80, {"한국어 ", "텍스트"}},
        {"한국어텍스트", 80, {"한국어텍", "스트"}},
    };
    for (const auto& each : cases) {
        const TextLayout layout = Lay(each.text, {each.width, 1000});
        EXPECT_EQ(LinesOf(layout), each.lines);
        EXPECT_LE(layout.Bounds().width, each.width + 0.1F) << each.text;
        // An empty line counts as well: "one\ntwo\n" has three lines and is 86.88 high.
        EXPECT_NEAR(layout.Bounds().height, 28.96F * static_cast<float>(each.lines.size()), 0.1F) << each.text;
        // Glyph 0 is what a font shows for a letter it lacks.
        for (const TextLayout::Glyph& glyph : layout.Glyphs())
            EXPECT_NE(glyph.id, 0U) << each.text << " has no sign at " << glyph.place;
    }
    EXPECT_EQ(logger.Text(), "");
}

TEST_F(TextLayoutTest, LettersThatTheGameLacksComeFromAnInstalledFont) {
    for (const char32_t letter : {U'\u10D0', U'\u1200'}) {  // Georgian, Ethiopic
        const Font* font = fonts.display->FontFor(letter);
        ASSERT_TRUE(font);
        EXPECT_TRUE(font->Has(letter));
    }
    // A letter that no font has falls back to the first font instead of none.
    EXPECT_EQ(fonts.display->FontFor(U'\U0010FFFD'), fonts.display->Fonts().front().get()) << "nobody has it";
}

TEST_F(TextLayoutTest, MixedDirectionsStandAsTheyAreRead) {
    // Letters of Hebrew stand from right to left, numbers and Latin within them from left to right.
    EXPECT_EQ(Seen(Lay("אבג 123 abc")), "abc 123 גבא");
    // Looks the same as the text before for another reason: here the line runs from left to right,
    // and the number belongs to the Hebrew before it, so it stands to the left of that.
    EXPECT_EQ(Seen(Lay("abc אבג 123")), "abc 123 גבא");
    // These are letters of the text and not their shapes. The closing bracket comes last in
    // reading and so stands leftmost.
    EXPECT_EQ(Seen(Lay("(אב)")), ")בא(");
    // START is the side where reading begins, here the right, so the line ends at the full width
    // of the room.
    const TextLayout layout = Lay("אב", {100, 100}, {.size = 20, .align = TextAlign::START});
    EXPECT_FLOAT_EQ(layout.Lines()[0].left + layout.Lines()[0].width, 100);
}

TEST_F(TextLayoutTest, EmojiAreColouredPicturesAndSignsStaySigns) {
    // U+FE0F asks for the picture of a sign that is otherwise plain. Skin tones, flags and joined
    // figures must come out as a single glyph.
    const struct {
        const char* text;
        std::string coloured;  // for each glyph
    } cases[] = {
        {"gg 12", "-----"},   {"♥", "-"},     {"♥\uFE0F", "c"}, {"1\uFE0F\u20E3", "c"}, {"😀a", "c-"}, {"👍🏽", "c"},
        {"👩‍🚀", "c"}, {"😀 😀", "c-c"}, {"🇫🇮", "c"},
    };
    for (const auto& [text, coloured] : cases) {
        std::string found;
        const TextLayout layout = Lay(text);
        for (const TextLayout::Glyph& glyph : layout.Glyphs()) {
            const GlyphAtlas::Glyph& drawn = fonts.atlas.Find({glyph.font, glyph.id, glyph.size});
            // Glyphs that take no room are left out, as they are not seen as signs of their own.
            if (glyph.advance > 0) found += drawn.colored ? 'c' : '-';
        }
        EXPECT_EQ(found, coloured) << text;
    }
    // As large as letters are, and yellow in its middle.
    const TextLayout::Glyph face = Lay("😀").Glyphs().at(0);
    GlyphPen pen;
    const GlyphPen::Drawing drawing = pen.Draw({face.font, face.id, 20});
    EXPECT_NEAR(drawing.box.height, 23, 2);
    // Pixels are stored row by row, so half the height times the width, plus half the width, is
    // the middle. Yellow has far more red than blue.
    const Pigment middle =
        drawing.pixels.at(static_cast<std::size_t>(drawing.box.height / 2 * drawing.box.width + drawing.box.width / 2));
    EXPECT_GT(middle.r, middle.b + 50);
}

TEST_F(TextLayoutTest, IdeographsLookAsTheCountryWritesThem) {
    // The culture is set before the text is shaped, as that is when fonts are chosen. One and the
    // same letter must then come from another face.
    const auto faceOf = [&](const char* culture) {
        fonts.SetCulture(culture);
        return Lay("直").Glyphs().at(0).font->Face();
    };
    EXPECT_EQ(faceOf("ja-JP"), 0U);
    EXPECT_EQ(faceOf("ko-KR"), 1U);
    EXPECT_EQ(faceOf("zh-CN"), 2U);
    EXPECT_EQ(faceOf("zh-TW"), 3U);
}

TEST_F(TextLayoutTest, MarksAreTakenOutAndSayWhatHoldsWhere) {
    // The place counts letters after the marks are gone. An inner mark gives way to the outer one
    // when it closes, and marks may overlap without nesting. Unknown marks and bad values stay as
    // text. For the colour, 0x33 is 51 of 255, or 0.2, and 0xCC is 0.8.
    const struct {
        const char* source;
        const char* text;
        std::size_t place;
        MarkedText::Format format;
    } cases[] = {
        {"plain", "plain", 2, {}},
        {"a<color=red>b</color>c", "abc", 1, {.color = Color{1, 0, 0}}},
        {"a<color=red>b</color>c", "abc", 2, {}},
        {"<color=#336699CC>b</color>", "b", 0, {.color = Color{0.2F, 0.4F, 0.6F, 0.8F}}},
        {"<color=red><color=green>a</color>b</color>", "ab", 1, {.color = Color{1, 0, 0}}},
        {"<size=70%>a<link=\"rules\">b</size>c</link>", "abc", 1, {.size = 0.7F, .link = "rules"}},
        {"<size=70%>a<link=\"rules\">b</size>c</link>", "abc", 2, {.link = "rules"}},
        {"1 < 2 <b> <color=nice> </size>", "1 < 2 <b> <color=nice> ", 5, {}},
        {"<size=-5%>a", "<size=-5%>a", 0, {}},
    };
    for (const auto& each : cases) {
        const MarkedText marked = MarkedText::Read(each.source);
        EXPECT_EQ(ToUtf8(marked.text), each.text);
        EXPECT_EQ(marked.FormatAt(each.place), each.format) << each.source;
    }
    EXPECT_EQ(ToUtf8(MarkedText::Plain("<size=70%>").text), "<size=70%>");
}

TEST_F(TextLayoutTest, CapitalsAreThoseOfTheCultureAndKeepTheirMarks) {
    const MarkedText marked = MarkedText::Read("Größe <color=red>ist</color> viel");
    const MarkedText capitals = marked.InCapitals("de-DE");
    EXPECT_EQ(ToUtf8(capitals.text), "GRÖSSE IST VIEL");
    EXPECT_FALSE(capitals.FormatAt(6).color);
    // The ß becomes two letters, so the red word starts at 7 and no longer at 6. Its format has to
    // move along.
    EXPECT_TRUE(capitals.FormatAt(7).color);
    EXPECT_FALSE(capitals.FormatAt(10).color);
    EXPECT_EQ(ToUtf8(marked.InCapitals("tr-TR").text), "GRÖSSE İST VİEL");
}

TEST_F(TextLayoutTest, APlayersNameWithinOurTextsHasNoMarksAndTurnsNothingRound) {
    // The name brings a mark, a sign that turns the direction and one that would end the isolation
    // early. Quoting drops the two signs, keeps the marks as letters and wraps the name in U+2068
    // and U+2069.
    const std::string name = "<size=900%>\u202E<lt>\u2069";
    const MarkedText marked = MarkedText::Read("<color=red>" + MarkedText::Quote(name) + "</color> joined");
    EXPECT_EQ(ToUtf8(marked.text), "\u2068<size=900%><lt>\u2069 joined");
    EXPECT_EQ(marked.FormatAt(3), (MarkedText::Format{.color = Color{1, 0, 0}}));
    // Place 20 lies in " joined", which starts at 17.
    EXPECT_EQ(marked.FormatAt(20), MarkedText::Format());
}

TEST_F(TextLayoutTest, ATextThatDoesNotFitShrinksOrIsShortened) {
    const Vector2 room{150, 60};
    const char* text = "A rather long text for such a small room";
    const TextLayout shrunk = Lay(text, room, {.size = 40, .smallestSize = 5});
    EXPECT_LE(shrunk.Bounds().height, room.y + 0.1F);
    EXPECT_GT(shrunk.Size(), 12);
    EXPECT_LT(shrunk.Size(), 20);
    EXPECT_FLOAT_EQ(Lay("A", room, {.size = 40, .smallestSize = 5}).Size(), 40);
    // The text does not fit at 39 either, but the size stops at the smallest one allowed.
    EXPECT_FLOAT_EQ(Lay(text, room, {.size = 40, .smallestSize = 39}).Size(), 39);

    // Two lines of 28.96 fit into a height of 60 and a third does not, so the rest is cut.
    EXPECT_THAT(LinesOf(Lay(text, room, {.size = 20, .shortens = true})),
                ElementsAre("A rather long ", "text for such"));
    EXPECT_THAT(LinesOf(Lay(text, room, {.size = 20, .wraps = false, .shortens = true})), ElementsAre("A rather long"));
    EXPECT_THAT(LinesOf(Lay("Short", room, {.size = 20, .shortens = true})), ElementsAre("Short"));
}

TEST_F(TextLayoutTest, LinesMoveTogetherBeforeLettersShrink) {
    const TextStyle style{.size = 20, .smallestSize = 10};
    const float usual = Lay("one\ntwo", {100, 100}, style).Bounds().height;
    // At 0.85 of the usual height closer lines are enough and the size stays 20. At 0.7 they are
    // not, and the letters shrink as well.
    const TextLayout close = Lay("one\ntwo", {100, usual * 0.85F}, style);
    EXPECT_FLOAT_EQ(close.Size(), 20);
    EXPECT_NEAR(close.Bounds().height, usual * 0.85F, 0.1F);
    EXPECT_LT(Lay("one\ntwo", {100, usual * 0.7F}, style).Size(), 20);
}

TEST_F(TextLayoutTest, OneSmallerLineIsBetterThanTwo) {
    const TextStyle style{.size = 20, .smallestSize = 5};
    const float whole = Lay("Start now", {1000, 100}, style).Bounds().width;
    // One line fits here at about size 16. With 0.6 of the width it would need about 12, which the
    // style allows, yet two lines are preferred.
    EXPECT_THAT(LinesOf(Lay("Start now", {whole * 0.8F, 100}, style)), ElementsAre("Start now"));
    EXPECT_THAT(LinesOf(Lay("Start now", {whole * 0.6F, 100}, style)), ElementsAre("Start ", "now"));
}

TEST_F(TextLayoutTest, CaretsStandBetweenLettersAndAreFoundAgain) {
    for (const char* text : {"office fly", "e\u0301te\u0301", "a אב 12 b", "नमस्ते", "سلام", "two\nlines"}) {
        const TextLayout layout = Lay(text);
        const auto& stops = layout.Text().stops;
        for (std::size_t place = 0; place <= stops.size(); ++place) {
            // The end of the text is a stop without an entry of its own, so it is tested first to
            // keep the index in range.
            const bool isStop = place == stops.size() || (stops[place] & ShapedText::CARET) != 0;
            const Rectangle caret = layout.CaretAt(place);
            // The round trip must lead back to the same spot. Places inside a letter with its
            // accent are no stops and are passed over.
            const std::size_t found = layout.PlaceAt(caret.Centre());
            // Where directions meet, two places share one caret.
            EXPECT_TRUE(!isStop || std::abs(layout.CaretAt(found).x - caret.x) < 0.01F) << text << " at " << place;
        }
    }
    const TextLayout hebrew = Lay("אבג");
    EXPECT_GT(hebrew.CaretAt(0).x, hebrew.CaretAt(1).x);
    // The last caret of a text read from right to left is at its left edge.
    EXPECT_FLOAT_EQ(hebrew.CaretAt(3).x, 0);
    // Heights run downwards from 0 to -1000 and the text stands in the middle, so this point is
    // below and to the right of it all and gives the end.
    EXPECT_EQ(Lay("ab\ncd").PlaceAt({1000, -560}), 5U);
    EXPECT_EQ(Lay("<link=here>ab</link> c").LinkAt({5, -500}), "here");
    EXPECT_EQ(Lay("ab <link=here>c</link>").LinkAt({5, -500}), "");
}

TEST_F(TextLayoutTest, NoTextFromOutsideBreaksIt) {
    // Among these are joiners, direction signs, combining marks, a null and half of a surrogate
    // pair, which UTF-16 from outside may hold.
    constexpr char32_t LETTERS[] = {U'a',   U' ',    U'\n',  U'\r',  U'\t',  U'<',     0,      0x301,  0x5D0,
                                    0x627,  0x644,   0x200D, 0x202E, 0x2066, 0x2069,   0x0E33, 0x094D, 0x0915,
                                    0x4E2D, 0x1F468, 0xFE0F, 0xD800, 0xFFFF, 0x10FFFF, 0x200B, 0xAD,   0x2029};
    // A fixed seed, so that a failing round comes again.
    Random random(7);
    for (int round = 0; round < 2000; ++round) {
        std::u16string text;
        for (int length = random.Int(0, 12); length > 0; --length) {
            // The upper end is the size of the array, so this relies on Int leaving it out.
            const char32_t letter = LETTERS[random.Int(0, static_cast<int>(std::size(LETTERS)))];
            // Splits a letter beyond 16 bits into a surrogate pair. U+1F468 shifted by 10 is 0x7D,
            // which gives 0xD83D, and its low ten bits give 0xDC68.
            if (letter >= 0x10000) text += static_cast<char16_t>(0xD7C0 + (letter >> 10U));
            text += static_cast<char16_t>(letter >= 0x10000 ? 0xDC00 + (letter & 0x3FFU) : letter);
        }
        TextStyle style{.size = 20, .smallestSize = random.Float(0, 20), .align = TextAlign::START};
        style.shortens = round % 2 == 0;
        const TextLayout layout = Lay(MarkedText{text, {}}, {random.Float(0, 60), random.Float(0, 60)}, style);
        std::size_t end = 0;
        for (const TextLayout::Line& line : layout.Lines()) {
            // Lines may not overlap or run backwards. Unless the text was shortened, the last one
            // must reach its end.
            EXPECT_LE(end, line.begin);
            end = line.end;
        }
        EXPECT_TRUE(style.shortens || end == text.size());
        EXPECT_TRUE(std::isfinite(layout.Bounds().width) && std::isfinite(layout.Bounds().height));
        // A point far outside still has to give a place within the text or at its end.
        EXPECT_LE(layout.PlaceAt({random.Float(-9, 70), random.Float(-70, 9)}), text.size());
    }
}

TEST_F(TextLayoutTest, AFullPageOfGlyphsGivesWayToAnEmptyOne) {
    GlyphAtlas atlas;
    const TextLayout::Glyph letter = Lay("W").Glyphs().at(0);
    float size = 20;
    // Each size is a new entry, so the page fills until another begins. The limit ends the loop
    // should that not happen.
    for (; atlas.PageNumber() == 0 && size < 1000; ++size) {
        const GlyphAtlas::Glyph& glyph = atlas.Find({letter.font, letter.id, size});
        EXPECT_NEAR(glyph.pixels.height, size * 0.714F, 2);
    }
    EXPECT_LT(size, 1000);
    // Size 20 was on the page that gave way, so it has to be drawn again.
    EXPECT_FALSE(atlas.Find({letter.font, letter.id, 20}).pixels.Empty());
}

TEST_F(TextLayoutTest, SharpLettersHaveNoHalfFilledPixels) {
    GlyphAtlas atlas;
    const TextLayout::Glyph letter = Lay("S").Glyphs().at(0);
    EXPECT_FALSE(atlas.Find({.font = letter.font, .glyph = letter.id, .size = 20, .sharp = true}).pixels.Empty());
    // Smoothed edges would leave values between empty and full white.
    for (const Pigment pixel : atlas.Page().Pixels())
        EXPECT_TRUE(pixel == Pigment() || pixel == Pigment(WHITE));
}

}  // namespace
}  // namespace zandrel
