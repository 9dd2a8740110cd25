#include "client/hud/InstructionPanelManager.h"

#include <algorithm>

#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/player/PlayerNews.h"
#include "engine/scene/Scene.h"
#include "engine/ui/ElementGroup.h"
#include "engine/ui/Text.h"

namespace zandrel {

bool InstructionPanelManager::IsShownIn(UIState state) const {
    return state == UIState::PLAYING;
}

void InstructionPanelManager::OnCreated() {
    Build();
    instructions = gameManager.playerNews->InstructionShown.Subscribe(
        [this](const char* titleId, const char* subtitleId, bool isShort) {
            auto& texts = scene.System<LumoLocalization>();
            Show(texts.GetTranslationText(titleId), *subtitleId ? texts.GetTranslationText(subtitleId) : "", isShort);
        });
}

void InstructionPanelManager::Show(const std::string& newTitle, const std::string& newSubtitle, bool isShortPause) {
    constexpr double SECONDS = 4;
    constexpr double SHORT_SECONDS = 2;
    title->SetText(newTitle);
    subtitle->SetText(newSubtitle);
    subtitle->object.SetActive(!newSubtitle.empty());
    begin = scene.time.now;
    end = begin + (isShortPause ? SHORT_SECONDS : SECONDS);
    group->alpha = 0;
    panel->SetActive(true);
}

void InstructionPanelManager::ResetState() {
    panel->SetActive(false);
}

void InstructionPanelManager::OnFrame() {
    constexpr double FADING_SECONDS = 0.2;
    if (!panel->IsActive()) return;
    const double share = std::min(scene.time.now - begin, end - scene.time.now) / FADING_SECONDS;
    group->alpha = static_cast<float>(std::clamp(share, 0.0, 1.0));
    if (scene.time.now >= end) ResetState();
}

}  // namespace zandrel
