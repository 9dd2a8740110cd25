/*
 * Shows the program's log, runs typed commands and helps to complete them. Log entries arrive from
 * any thread as steps of the scene, and Add breaks them into lines that ShowLines lays on a fixed
 * set of rows. Keys go from OnFrame to history, scrolling and completion, while finished lines go
 * through Execute to the command table. The results of a command come back by way of the log. The
 * history belongs to DeveloperMode, not to the console.
 */
#include "client/developer/DeveloperConsole.h"

#include <algorithm>
#include <cctype>

#include "client/app/GameManager.h"
#include "client/app/PerformanceManager.h"
#include "client/developer/ClientDebugManager.h"
#include "client/developer/ReadingColor.h"
#include "client/ui/ExitGamePanelManager.h"
#include "core/Arrivals.h"
#include "core/Clock.h"
#include "core/Format.h"
#include "engine/input/Input.h"
#include "engine/platform/Device.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Image.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"

namespace zandrel {

namespace {

constexpr Color TYPED = Color::Hex(0x7BF0F5);

Color ColorOf(LogLevel level) {
    if (level == LogLevel::ERROR) return BAD_READING;
    if (level == LogLevel::WARN) return POOR_READING;
    return level == LogLevel::DEBUG ? style::FAINT_TEXT : style::TEXT;
}

/// The name of the class with which a message begins; empty for any other beginning.
std::string_view SourceOf(std::string_view message) {
    // A name has at least two capitals, nothing but letters and digits, and a blank after it.
    // "DeveloperConsole failed" gives "DeveloperConsole", while "Configuration Version" has one
    // capital in its first word and gives nothing. The letters are taken as unsigned char because
    // std::isupper and std::isalnum are undefined for negative values.
    const std::string_view word = message.substr(0, message.find(' '));
    const auto isCapital = [](unsigned char letter) { return std::isupper(letter) != 0; };
    const bool isName = std::ranges::all_of(word, [](unsigned char letter) { return std::isalnum(letter) != 0; });
    return isName && word.size() < message.size() && std::ranges::count_if(word, isCapital) > 1 ? word : "";
}

std::string ClockTime(const Device& device, std::int64_t utcMilliseconds) {
    // The remainder leaves the time of day: 3725000 local milliseconds are 3725 seconds, shown as
    // 01:02:05.
    const std::int64_t seconds = device.LocalTime(utcMilliseconds) / 1000 % 86400;
    return Format("{0:02}:{1:02}:{2:02}", seconds / 3600, seconds / 60 % 60, seconds % 60);
}

}  // namespace

DeveloperConsole::DeveloperConsole(DeveloperMode& developerMode) : mode(developerMode) {}

void DeveloperConsole::OnCreated() {
    // Build has to come first: the panel is used in the next line, and Add asks whether it is
    // shown.
    Build();
    panel->SetActive(false);
    HearLog();
    // These lines go straight to Execute, so they neither enter the history nor clear the field.
    typedLines = mode.LineTyped.Subscribe([this](const std::string& line) { Execute(line); });
}

// --- What was said ---------------------------------------------------------------------------------------------------

void DeveloperConsole::HearLog() {
    // Without a source nothing is subscribed; the lines that Execute adds still appear.
    if (!mode.hearLog) return;
    // Any thread writes to the log, and may copy only what it shares with this one safely.
    const auto self = std::make_shared<const Ref<DeveloperConsole>>(this);
    logHearing = mode.hearLog([steps = scene.arrivals.Steps(), self](const ProgramLog::Entry& entry) {
        // The message is copied because the step may run after the writer has gone on. Whether the
        // console still exists is asked inside the step, since it may be gone by then.
        steps->Add([self, message = std::string(entry.message), level = entry.level] {
            if (DeveloperConsole* console = self->Get()) console->Add(message, ColorOf(level));
        });
    });
}

void DeveloperConsole::Add(std::string_view message, const Color& color) {
    const std::string_view source = SourceOf(message);
    std::string time = ClockTime(scene.System<Interface>().GetDevice(), scene.clock.UtcMilliseconds());
    if (!source.empty()) message.remove_prefix(source.size() + 1);
    for (const std::string_view each : Split(message, '\n')) {
        if (each.empty()) continue;
        // The exchange empties `time`, so only the first line of a message bears it: "a\n\nb"
        // gives two lines, of which just "a" has a time.
        lines.push_back({std::exchange(time, {}), std::string(source), RepairText(each), color});
        // Whoever has scrolled up keeps seeing the same lines while new ones come in. At 0 the
        // view follows the end.
        if (linesBelow > 0) ++linesBelow;
    }
    while (lines.size() > MOST_LINES)
        lines.pop_front();
    if (IsShown()) ShowLines();
}

void DeveloperConsole::ShowLines() {
    linesBelow = std::min(linesBelow, lines.size() - std::min(lines.size(), NUM_ROWS));
    const std::size_t end = lines.size() - linesBelow;
    const std::size_t begin = end - std::min(end, NUM_ROWS);
    for (std::size_t place = 0; place < rows.size(); ++place) {
        // Rows past the last line get an empty one, which wipes what they showed before.
        const Line line = begin + place < end ? lines[begin + place] : Line{};
        rows[place].time->SetText(line.time);
        rows[place].source->SetText(line.source);
        rows[place].text->SetText(line.text);
        rows[place].text->color = line.color;
    }
}

// --- Commands --------------------------------------------------------------------------------------------------------

void DeveloperConsole::Execute(const std::string& line) {
    const std::string_view typed = Trim(line);
    if (typed.empty()) return;
    Add(Format("> {0}", typed), TYPED);
    if (typed.front() == '?') return Explain(typed.substr(1));
    // No standard exception of a command gets out into the frame. Both messages begin with the
    // class name, which SourceOf then moves into the column of sources.
    try {
        commands.Run(typed);
    } catch (const Misuse& misuse) {
        Log().Warn("DeveloperConsole {0}", misuse.what());
    } catch (const std::exception& error) {
        Log().Error("DeveloperConsole {0} failed: {1}", typed, error.what());
    }
}

void DeveloperConsole::Explain(std::string_view part) {
    for (const CommandTable::Suggestion& each : commands.Suggest(Trim(part))) {
        const CommandTable::Command& command = *commands.Find(each.word);
        Log().Info("{0}: {1}", command.Usage(), command.help);
    }
}

// --- The line that is being typed ------------------------------------------------------------------------------------

void DeveloperConsole::TakeKeys() {
    // Tab and the arrows would move the focus.
    scene.System<Interface>().navigates = false;
    // Goes by the events, so several presses within one frame all count, in their order.
    for (const InputEvent& event : scene.input.Events()) {
        if (event.kind == InputEvent::Kind::KEY_DOWN) TakeKey(event.key);
    }
}

void DeveloperConsole::TakeKey(Key key) {
    switch (key) {
        case Key::TAB:
            return Complete();
        case Key::UP:
            return Recall(1);
        case Key::DOWN:
            return Recall(-1);
        case Key::PAGE_UP:
            linesBelow += NUM_ROWS / 2;
            return ShowLines();
        case Key::PAGE_DOWN:
            // The minimum stops at the newest line; an unsigned number would wrap below 0.
            linesBelow -= std::min(linesBelow, NUM_ROWS / 2);
            return ShowLines();
        default:
            return;
    }
}

void DeveloperConsole::Submit(const std::string& line) {
    if (Trim(line).empty()) return;
    // The same line twice in a row is kept once, so that Up does not have to pass it again.
    if (mode.history.empty() || mode.history.back() != line) mode.history.push_back(line);
    // Back to the newest lines, where the answer will appear.
    recalled = linesBelow = 0;
    field->SetText("");
    Execute(line);
}

void DeveloperConsole::Recall(int step) {
    // `recalled` counts from the end: 0 is the empty field, 1 the newest line. With a, b, c in the
    // history, Up gives c, b, a and then stays at a. The signed type lets Down at 0 reach -1
    // before it is clamped.
    const auto wanted = static_cast<std::ptrdiff_t>(recalled) + step;
    recalled = static_cast<std::size_t>(std::clamp(wanted, std::ptrdiff_t{0}, std::ssize(mode.history)));
    field->SetText(recalled == 0 ? "" : mode.history[mode.history.size() - recalled]);
}

/// Another press takes the next one.
void DeveloperConsole::Complete() {
    if (suggestions.empty()) return;
    // If the field already holds the chosen line, the press before has put it there. With
    // suggestions A and B, Tab gives A, then B, then A again.
    if (field->GetText() == suggestions[chosen].line) chosen = (chosen + 1) % suggestions.size();
    // While this is set, Suggest returns at once. Otherwise a change of the text that leads there
    // would replace the list out of which the text is just being taken.
    isCompleting = true;
    field->SetText(suggestions[chosen].line);
    isCompleting = false;
    // A single one leaves nothing to choose: what comes next is of more use.
    suggestions.size() == 1 ? Suggest(field->GetText()) : ShowCards();
}

void DeveloperConsole::Suggest(const std::string& typed) {
    if (isCompleting) return;
    suggestions = commands.Suggest(typed);
    chosen = 0;
    ShowCards();
}

void DeveloperConsole::ShowCards() {
    constexpr Color CHOSEN = Color::Hex(0x22485A);
    // The division drops the rest, so the cards turn by whole pages: with 8 cards and `chosen` at
    // 10, `first` is 8 and the third card is marked.
    const std::size_t first = chosen / NUM_CARDS * NUM_CARDS;
    for (std::size_t place = 0; place < cards.size(); ++place) {
        const bool isUsed = first + place < suggestions.size();
        cards[place].back->object.SetActive(isUsed);
        if (!isUsed) continue;
        const bool isChosen = first + place == chosen;
        cards[place].back->color = isChosen ? CHOSEN : style::WELL;
        cards[place].word->color = isChosen ? POOR_READING : style::TEXT;
        cards[place].word->SetText(suggestions[first + place].word);
        cards[place].detail->SetText(suggestions[first + place].detail);
    }
}

// --- Keys ------------------------------------------------------------------------------------------------------------

bool DeveloperConsole::IsShown() const {
    return panel->IsActive();
}

void DeveloperConsole::SetShown(bool shown) {
    panel->SetActive(shown);
    // The Escape key closes the console and nothing else.
    if (gameManager.exitGamePanelManager) gameManager.exitGamePanelManager->SetEnabled(!shown);
    field->SetText("");
    // The next Up starts again with the newest line.
    recalled = 0;
    scene.System<Interface>().SetFocus(shown ? field : nullptr);
    if (!shown) return;
    // An empty text matches every name, so the console opens with the list of all commands.
    Suggest("");
    // Add leaves the rows alone while the console is hidden, so they have to catch up now.
    ShowLines();
}

void DeveloperConsole::OnFrame() {
    const auto* writing = dynamic_cast<const TextField*>(scene.System<Interface>().Focus());
    // A back quote typed into another text field belongs to that field. In the console's own field
    // it still closes the console.
    const bool writesElsewhere = writing && writing != field;
    if (scene.input.WentDown(Key::BACK_QUOTE) && !writesElsewhere) {
        SetShown(!IsShown());
    } else if (scene.input.WentDown(Key::ESCAPE) && IsShown()) {
        SetShown(false);
    }
    // Comes after the toggling, so a console that was just closed takes no more keys.
    if (IsShown()) TakeKeys();
    // These two keys work whether or not the console is shown.
    if (scene.input.WentDown(Key::F9)) gameManager.performanceManager->ToggleQualitySetting();
    if (scene.input.WentDown(Key::F10)) gameManager.clientDebugManager->PerfToggleFPSCanvas();
}

}  // namespace zandrel
