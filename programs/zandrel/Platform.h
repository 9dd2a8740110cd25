/*
 * Makes the machine-side objects of the game, from the resource folder to HTTP and content, and
 * bundles them for the client in one ClientServices. Members are made in the order in which they
 * are declared and destroyed in reverse, so each has to stand below those it is built from.
 */
#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <utility>

#include "client/app/ClientServices.h"
#include "core/Arrivals.h"
#include "engine/content/Content.h"
#include "engine/platform/Application.h"
#include "engine/platform/Device.h"
#include "engine/platform/ProgramLog.h"
#include "hosting/ResourceFolder.h"
#include "system/Settings.h"
#include "system/net/HttpClient.h"

namespace zandrel {

/// What this machine gives the game for as long as it runs.
struct Platform {
    Platform(ProgramLog& logger, const std::filesystem::path& profile, const std::filesystem::path& contentFolder,
             std::function<std::uint64_t()> matchSeed, Content::Loading loading = Content::Loading::IN_BACKGROUND)
        : arrivals(logger),
          settings(logger, profile / "settings"),
          content(arrivals, http, logger, resourcePath, contentFolder, loading),
          services{content, http, settings, device, resources, std::move(matchSeed), profile} {}

    const std::filesystem::path resourcePath = ResourceFolder::BesideProgram();
    const ResourceFolder resources{resourcePath};
    Arrivals arrivals;
    HttpClient http{arrivals};
    Settings settings;
    Device device;
    Application application;
    Content content;
    // Last, because it is put together from content, http, settings, device and resources.
    ClientServices services;
};

}  // namespace zandrel
