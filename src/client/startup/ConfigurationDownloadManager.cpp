#include "client/startup/ConfigurationDownloadManager.h"

#include <algorithm>

#include "Configuration.pb.h"

#include "client/account/ProgramNews.h"
#include "client/app/ClientServices.h"
#include "core/Clock.h"
#include "core/Format.h"
#include "core/LoggerBase.h"
#include "engine/scene/Scene.h"
#include "system/net/HttpClient.h"

namespace zandrel {

namespace {

constexpr double LONGEST_SECONDS = 30;

/// A network that asks for a sign-in answers everything, with a page of its own. And there is no game without a
/// guardian.
bool IsConfiguration(const std::string& bytes) {
    ::Configuration::Configuration configuration;
    return configuration.ParseFromString(bytes) &&
           std::ranges::any_of(configuration.configdatas(),
                               [](const auto& item) { return item.objectdata().isplayer(); });
}

}  // namespace

Pending<bool> ConfigurationDownloadManager::Download(const ClientServices& services) {
    const Promise<bool> promise(scene.arrivals);
    const bool isTest = scene.System<ProgramNews>().links.Parameters().contains("release-test");
    const std::string url =
        Format("{0}/{1}/configuration.bytes", services.addresses.content, isTest ? "release-test" : "release");
    scene.logger.Info("Loading configuration from {0}", url);
    HttpRequest request;
    // No cache knows that one.
    request.url = url + (url.find('?') == std::string::npos ? "?time=" : "&time=") +
                  std::to_string(scene.clock.UtcMilliseconds());
    request.timeLimitSeconds = LONGEST_SECONDS;
    services.http.Send(std::move(request), [this, promise, url](const HttpReply& reply) {
        if (!reply.Succeeded() || !IsConfiguration(reply.body)) {
            const std::string reason = reply.Succeeded() ? "that is no configuration" : reply.error;
            scene.logger.Error("Error requesting: {0} : {1} {2}", url, reply.status, reason);
            return promise.Fail(reason);
        }
        configurationBytes = reply.body;
        promise.Succeed(true);
    });
    return promise.Ask();
}

}  // namespace zandrel
