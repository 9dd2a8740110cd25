#pragma once

#include <array>

#include "client/app/ClientManager.h"
#include "client/controls/KeyBindings.h"
#include "core/Signal.h"

namespace zandrel {

class Button;
class Image;
class Text;

/// Which key does what: a press on a key waits for another one.
class OptionsUI final : public ClientManagerBehaviour {
public:
    void OnCreated() override;
    void OnFrame() override { Refresh(); }
    void OnDisabled() override;

private:
    struct Row {
        Image* cap = nullptr;
        Text* key = nullptr;
    };
    static constexpr std::size_t NUM_ROWS = KeyBindings::INPUTS.size();

    void Build();
    void AddRow(SceneObject& grid, std::size_t index);
    void Refresh();

    std::array<Row, NUM_ROWS> rows;
    Text* warning = nullptr;
};

}  // namespace zandrel
