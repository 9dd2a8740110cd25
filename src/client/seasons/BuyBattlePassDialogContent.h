#pragma once

#include <functional>
#include <string>

#include "client/ui/DialogContent.h"
#include "schema/Messages.h"

namespace zandrel {

/// Says what the second track of a season holds, and sells it: first alone, then, for who is still near the start, with
/// some tiers.
class BuyBattlePassDialogContent final : public DialogContent {
public:
    static const Template LOOK;
    static const Template UPSELL;

    void Initialize(const ::EventData::EventData& event);
    void OnClose(bool isCancel) override;

    bool isUpsell = false;
    SceneObject* highlights = nullptr;

private:
    void AddButtons();
    void Buy(const char* offer, const char* source);
    void ShowUpsellDialog();

    const ::EventData::EventData* eventData = nullptr;
};

/// `source` says for the statistics what has opened it.
void ShowBattlePassMarketingDialog(GameManager& hub, const ::EventData::EventData& event, const std::string& source,
                                   std::function<void()> closed = {});

}  // namespace zandrel
