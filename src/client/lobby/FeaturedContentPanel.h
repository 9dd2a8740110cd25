#pragma once

#include <array>
#include <string>
#include <vector>

#include "client/app/ClientManager.h"
#include "core/Signal.h"

namespace zandrel {

class DataWrapper;
class GridLayout;
class Image;
class Text;

/// What goes on around the game: videos that the backend recommends and who plays before an audience just now, each in
/// a list, and the pages where players meet. What is switched off, or has no page to be seen on, is not there.
class FeaturedContentPanel final : public ClientManagerBehaviour {
public:
    FeaturedContentPanel();

    void OnCreated() override;
    void OnFrame() override;

private:
    enum Kind { VIDEOS, STREAMS };
    struct List {
        bool isEnabled = false;
        std::string page;  // that has them all
        SceneObject* button = nullptr;
        Image* ground = nullptr;  // of the button
        Text* badge = nullptr;
        SceneObject* panel = nullptr;
        SceneObject* items = nullptr;
        int unseen = 0;
    };

    /// A button that leads out of the game.
    struct Page {
        const char* name = nullptr;  // by which the host gives its address
        SceneObject* button = nullptr;
    };

    void AddList(Kind kind, const char* icon, const char* title);
    void AddPage(const char* icon, const char* name);
    void AddItem(Kind kind, const std::string& name, const std::string& picture, const std::string& line);

    void FitScreen();
    void Initialize();
    void UpdateYoutubeVideos();
    void UpdateTwitchStreams();
    void UpdateButtonBadges();
    void Toggle(Kind kind);
    void OnItemClicked(Kind kind, const std::string& id) const;

    GridLayout& grid;
    std::array<List, 2> lists;
    std::vector<Page> pages;
    Text* noStreamsText = nullptr;
    std::vector<std::string> featuredVideos;
    std::size_t numStreams = 0;
    double nextRefresh = 0;
    Subscription accounts;
    Subscription hosts;
    Subscription sizes;
};

}  // namespace zandrel
