#pragma once

#include <deque>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "client/app/ClientManager.h"
#include "client/app/FrameOrder.h"
#include "client/developer/CommandTable.h"
#include "client/developer/DeveloperMode.h"
#include "engine/draw/Color.h"

namespace zandrel {

class Image;
class Text;
class TextField;
enum class Key : int;

/// Where developers type commands, over the upper half of the screen or into their terminal, and read the log. The key
/// left of "1" opens and closes it.
class DeveloperConsole final : public ClientManagerBehaviour {
public:
    /// After all that also listens to the Escape key.
    static constexpr int PRIORITY = frame_order::SCREENS;

    explicit DeveloperConsole(DeveloperMode& developerMode);

    CommandTable commands;

    /// Whatever goes wrong is told in the log. A line that begins with "?" tells about all commands with that part.
    void Execute(const std::string& line);

    bool IsShown() const;
    void SetShown(bool shown);

    void OnCreated() override;
    void OnFrame() override;

private:
    static constexpr std::size_t NUM_ROWS = 8;
    static constexpr std::size_t NUM_CARDS = 4;
    static constexpr std::size_t MOST_LINES = 1000;

    struct Line {
        std::string time;
        std::string source;
        std::string text;
        Color color;
    };
    struct Row {
        Text* time;
        Text* source;
        Text* text;
    };
    struct Card {
        Image* back;
        Text* word;
        Text* detail;
    };

    void Build();
    void BuildRows();
    void BuildCards();

    void HearLog();
    void Add(std::string_view message, const Color& color);
    void ShowLines();
    void Explain(std::string_view part);

    void TakeKeys();
    void TakeKey(Key key);
    void Submit(const std::string& line);
    void Recall(int step);
    void Complete();
    void Suggest(const std::string& typed);
    void ShowCards();
    void Write(const std::string& line);

    DeveloperMode& mode;
    std::shared_ptr<void> logHearing;
    Subscription typedLines;

    std::deque<Line> lines;
    std::size_t linesBelow = 0;  // so many newer ones are not seen
    std::size_t recalled = 0;    // counted back from the newest line of the history; 0 for none
    std::vector<CommandTable::Suggestion> suggestions;
    std::size_t chosen = 0;
    bool isCompleting = false;  // what changes the field is not the developer

    SceneObject* panel = nullptr;
    TextField* field = nullptr;
    std::vector<Row> rows;
    std::vector<Card> cards;
};

}  // namespace zandrel
