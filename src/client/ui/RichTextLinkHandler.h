#pragma once

#include "client/app/ClientManager.h"

namespace zandrel {

/// Opens the links of the text on its object in the player's browser. What is no web address is left alone.
class RichTextLinkHandler final : public ClientManagerBehaviour {
public:
    void OnCreated() override;
};

}  // namespace zandrel
