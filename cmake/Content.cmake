# Turns the readable sources under content/ into the files that the game reads, next to the programs.
