#pragma once

#include <string>
#include <string_view>

#include "engine/draw/Color.h"
#include "engine/draw/Sprite.h"
#include "engine/scene/Component.h"

namespace zandrel {

class ElementGroup;
class Image;
class Text;

/// One line of the list of kills: two names with a weapon between them, or a sentence.
class KillMessageUINew final : public Component {
public:
    static KillMessageUINew& Add(SceneObject& parent);

    struct Name {
        std::string text;
        Color color;
    };
    void ShowNames(const Name& killer, const SpritePtr& weapon, const Name& victim);
    void ShowSentence(std::string_view sentence);
    void Hide();

    ElementGroup* group = nullptr;
    Text* name1Text = nullptr;
    Text* name2Text = nullptr;
    Text* fullText = nullptr;
    Image* killImage = nullptr;
    double end = 0;  // scene time

private:
    void ShowIndividualTextObjects(bool isActive);
};

}  // namespace zandrel
