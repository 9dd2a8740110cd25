#pragma once

#include <filesystem>

#include "client/app/ClientServices.h"
#include "engine/TestScene.h"
#include "engine/content/Content.h"
#include "engine/platform/Device.h"
#include "hosting/ResourceFolder.h"
#include "system/Settings.h"
#include "system/net/HttpClient.h"

namespace zandrel {

/// All that a client needs from its surroundings, with the game's own content. No client has begun.
struct TestMachine : TestScene {
    TestMachine() = default;
    /// With other rules, such as those of `ChangedContent`.
    explicit TestMachine(const std::filesystem::path& otherResources) : resources(otherResources) {}

    HttpClient http{arrivals};
    Settings settings{logger};
    Device device;
    Content content{arrivals,
                    http,
                    logger,
                    BUILD_FOLDER "/data/Resources",
                    BUILD_FOLDER "/downloads-of-tests",
                    Content::Loading::AT_ONCE};
    ResourceFolder resources{BUILD_FOLDER "/data/Resources"};
    ClientServices services{content, http, settings, device, resources, [] { return std::uint64_t{7}; }};
};

}  // namespace zandrel
