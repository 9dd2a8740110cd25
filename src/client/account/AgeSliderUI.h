#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "client/ui/DialogContent.h"
#include "core/Signal.h"

namespace zandrel {

class BasicButton;
class FigureImage;
class Slider;
class Text;

/// Asks how old the player is, since some of the game is not for children. Whoever closes it in another way than by its
/// button has not said.
class AgeSliderUI final : public DialogContent {
public:
    static const Template LOOK;
    /// Among the settings, in years. It belongs to the account at this backend: what another host says changes nothing
    /// at home.
    static std::string KeyOfAge(const GameManager& hub);
    static constexpr int AGE_OF_CONSENT = 13;
    /// Whenever a player has said it, with what they said.
    static Signal<int>& AgeSet();

    void OnSliderValueChanged();
    void OnAcceptButtonClicked();
    void OnClose(bool isCancel) override;

    std::function<void(std::optional<int> age)> ageSet;

    /// Who looks like a player up to that age.
    struct CharacterAgeSprite {
        int age = 0;
        std::string sprite;
    };
    std::vector<CharacterAgeSprite> CharacterSprites;  // by age

    // Laid out by the template.

    Slider* ageSlider = nullptr;
    Text* ageLabel = nullptr;
    FigureImage* characterImage = nullptr;
    Text* errorLabel = nullptr;
    BasicButton* acceptButton = nullptr;

private:
    int Age() const;
};

/// `ageSet` comes when the dialog closes, without an age when the player has not said any. Where they are being asked
/// already, it comes at once without one.
void ShowAgeDialog(GameManager& hub, std::function<void(std::optional<int> age)> ageSet);

/// Also who has not said how old they are.
bool IsUnder13(GameManager& hub);

}  // namespace zandrel
