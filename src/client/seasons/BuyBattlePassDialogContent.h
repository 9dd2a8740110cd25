#pragma once

#include <functional>
#include <string>

#include "client/ui/DialogContent.h"
#include "schema/Messages.h"

namespace zandrel {

class BasicButton;

/// Says what the second track of a season holds, and sells it. Who is still near the start then chooses between the
/// track alone and some tiers along with it.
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
    /// Such as a price, which buys it.
    void SetOffer(BasicButton& button, const char* id);
    void Buy(const char* offer, const char* source);
    void ShowUpsellDialog();
    void OnPaidTrackInfoButtonClicked();

    const ::EventData::EventData* eventData = nullptr;
};

/// `source` says for the statistics what has opened it.
void ShowBattlePassMarketingDialog(GameManager& hub, const ::EventData::EventData& event, const std::string& source,
                                   std::function<void()> closed = {});

}  // namespace zandrel
