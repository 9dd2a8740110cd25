#pragma once

#include <cstddef>
#include <string>
#include <vector>

namespace zandrel {

/// What happens to a sound after it was played. Samples run from -1 to 1.
namespace sound_master {

/// What is longer than this is heard at the beginning: of a sound that is repeated without a seam.
void FoldOver(std::vector<double>& samples, std::size_t length);

/// Lets it sound as if there were walls around, which still echo so many seconds later.
void AddRoom(std::vector<double>& samples, double seconds, double share, bool loops);

/// Makes all sounds equally loud to the ear, whatever they consist of, and none too loud for a loudspeaker.
void EvenOut(std::vector<double>& samples);

/// Of the loudest fifth of a second, as a share of the loudest that there can be.
double LoudnessOf(const std::vector<double>& samples);

/// Ready to be played at once.
std::string ToWav(const std::vector<double>& samples);
/// Much smaller, for what is unpacked while it plays.
std::string ToOgg(const std::vector<double>& samples);

}  // namespace sound_master
}  // namespace zandrel
