#pragma once

#include <string>

#include "client/ui/DialogContent.h"
#include "schema/Types.h"

namespace zandrel {

class BasicButton;

/// Shows something that the player cannot take yet, and says why.
class MetaItemDialogContent final : public DialogContent {
public:
    static const Template LOOK;

    void Initialize(MetaID item, const std::string& bodyText, const std::string& buttonText) const;

    // Laid out by the template.

    SceneObject* place = nullptr;
    Text* body = nullptr;
    BasicButton* button = nullptr;
};

}  // namespace zandrel
