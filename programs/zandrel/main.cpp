/*
 * Binds the words of the command line to the options of the game and of the play-through, then
 * picks one of three ways: a play-through, handing a link to a game that is already open, or
 * opening the game here. The options are locals of main, so they outlive the Game that refers to
 * them.
 */
#include <string>

#include "Game.h"
#include "PlayThrough.h"
#include "core/CommandLine.h"

int main(int count, char** words) {
    zandrel::GameOptions options;
    zandrel::CommandLine line("zandrel", "Opens the game.");
    line.Text("--backend", "ADDRESS", options.backend,
              "of the server where friends play, such as http://192.168.1.2:5001");
    line.Text("--profile", "NAME", options.profile, "plays with settings and an account of its own");
    line.Argument("[LINK]", options.link, "that a friend has sent, such as zandrel://play?room=us004711");
    line.Flag("--websocket", options.useWebSocket, "plays with others where the network lets no datagrams through");
    constexpr int WIDEST_EDGE = 1000;
    const char* covered = "pixels there that a camera or round corners of the screen cover";
    line.Number("--covered-left", options.covered.left, 0, WIDEST_EDGE, covered);
    line.Number("--covered-right", options.covered.right, 0, WIDEST_EDGE, covered);
    line.Number("--covered-top", options.covered.top, 0, WIDEST_EDGE, covered);
    line.Number("--covered-bottom", options.covered.bottom, 0, WIDEST_EDGE, covered);
    line.Flag("--developer", options.isForDevelopers, "for who builds the game: a console, and every right");
    line.Flag("--functions", options.showsFunctions, "shows all that can be asked of the backend instead of the game");
    zandrel::PlayThroughOptions playThrough;
    bool isUnseen = false;
    // 0 lies outside the accepted range, so the callback can take any number above 0 as the wish
    // for a play-through.
    line.OptionalNumber("--play-through", playThrough.times, 1, 100'000, "lets the game play itself so many times");
    line.Flag("--no-window", isUnseen, "plays through without one");
    line.Flag("--whole-matches", playThrough.playsToTheEnd, "plays through matches to their end");
    line.Number("--wander", playThrough.secondsOfWandering, 0, 100'000,
                "seconds of touching whatever there is before each match of a play-through");
    return line.Run(count, words, [&] {
        // The address is bound only once, to the options of the game, and copied for the
        // play-through.
        playThrough.backend = options.backend;
        playThrough.isSeen = !isUnseen;
        if (playThrough.times > 0) return zandrel::PlayThrough(playThrough);
        // Slashes and dots are refused, so "../other" fails while "second" passes. A play-through
        // has returned before this check.
        if (options.profile.find_first_of("/.") != std::string::npos)
            throw zandrel::Misuse("--profile takes a plain name");
        // The temporary Game lives until RunUntilQuit has returned.
        if (!zandrel::Game::HandOverLink(options)) zandrel::Game(options).RunUntilQuit();
    });
}
