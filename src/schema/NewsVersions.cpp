/*
 * Works out the range of news pages for a client, falling back to the built-in defaults without
 * news data.
 */
#include "schema/NewsVersions.h"

#include <algorithm>

#include "Configuration.pb.h"

namespace zandrel {

NewsVersions NewsVersions::For(int gameVersion, const ::Configuration::Configuration& configuration) {
    if (!configuration.has_newsdata()) return {};
    const auto& news = configuration.newsdata();
    NewsVersions versions{news.latestnewsversion(), news.oldestnewsversion()};
    if (news.has_conditional() && gameVersion >= news.conditional().gameversion()) {
        // The condition can only raise the newest page, never lower it.
        versions.latest = std::max(versions.latest, news.conditional().newsversion());
    }
    return versions;
}

}  // namespace zandrel
