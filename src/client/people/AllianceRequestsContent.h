#pragma once

#include "client/app/AllianceType.h"
#include "client/ui/DialogContent.h"
#include "core/Signal.h"

namespace zandrel {

class ScrollView;
class Text;
struct AllianceDoc;

/// Who would like to belong to a group, for its owner to decide.
class AllianceRequestsContent final : public DialogContent {
public:
    static const Template LOOK;

    void SetupDialogForRequests(AllianceType type);
    void OnClose(bool isCancel) override;

    // Laid out by the template.

    ScrollView* allianceMembersHolder = nullptr;
    Text* emptyContentText = nullptr;

private:
    void Show(const AllianceDoc* doc);

    AllianceType allianceType = AllianceType::NUM_TYPES;
    Subscription updates;
};

}  // namespace zandrel
