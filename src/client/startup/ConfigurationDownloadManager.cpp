/*
 * Fetches the rules over HTTP into memory and tells whether there are rules that a client can be
 * made with. Download sends the request and returns a Pending; the reply handler settles it, and
 * either stores the bytes or leaves the earlier ones in place. CanPlay relies on this: stored
 * bytes have passed the check already, so only the game's own file is tested there.
 */
#include "client/startup/ConfigurationDownloadManager.h"

#include "client/account/ProgramNews.h"
#include "client/app/ClientServices.h"
#include "core/Clock.h"
#include "core/Format.h"
#include "core/LoggerBase.h"
#include "engine/scene/Scene.h"
#include "hosting/ResourceFolder.h"
#include "hosting/RulesCheck.h"
#include "system/net/HttpClient.h"

namespace zandrel {

namespace {

constexpr double LONGEST_SECONDS = 30;

}  // namespace

Pending<bool> ConfigurationDownloadManager::Download(const ClientServices& services) {
    const Promise<bool> promise(scene.arrivals);
    // Set before anything is sent, so Source tells what was asked for and not what arrived.
    source = ConfigurationSource::DOWNLOAD;
    const bool isTest = scene.System<ProgramNews>().links.Parameters().contains("release-test");
    const std::string url =
        Format("{0}/{1}/configuration.bytes", services.addresses.content, isTest ? "release-test" : "release");
    scene.logger.Info("Loading configuration from {0}", url);
    HttpRequest request;
    // No cache knows that one.
    request.url = url + (url.find('?') == std::string::npos ? "?time=" : "&time=") +
                  std::to_string(scene.clock.UtcMilliseconds());
    request.timeLimitSeconds = LONGEST_SECONDS;
    // The url and the promise are copied into the handler because the reply may come after this
    // method has returned. This object and the resources are held by pointer and must still exist
    // then.
    services.http.Send(
        std::move(request), [this, promise, url, resources = &services.resources](const HttpReply& reply) {
            const std::string fault = reply.Succeeded() ? FindFaultOfRules(reply.body, *resources) : reply.error;
            // True only for a body that arrived and has a fault other than NO_CONFIGURATION. A
            // failed request or a reply without a configuration gives false and
            // "Loading/ConfigurationFailed", while rules with another fault give
            // "Loading/OtherVersion".
            wereRefused = reply.Succeeded() && !fault.empty() && fault != NO_CONFIGURATION;
            if (!reply.Succeeded() || !fault.empty()) {
                scene.logger.Error("Error requesting: {0} : {1} {2}", url, reply.status, fault);
                return promise.Fail(wereRefused ? "Loading/OtherVersion" : "Loading/ConfigurationFailed");
            }
            configurationBytes = reply.body;
            promise.Succeed(true);
        });
    return promise.Ask();
}

bool ConfigurationDownloadManager::CanPlay(const ClientServices& services) const {
    if (configurationBytes) return true;  // checked when it came
    const std::string fault = FindFaultOfRules(services.resources.ReadConfiguration().value_or(""), services.resources);
    if (!fault.empty()) scene.logger.Error("The rules of the game's own files cannot be used: {0}", fault);
    return fault.empty();
}

}  // namespace zandrel
