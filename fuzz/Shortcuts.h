#pragma once

// Every input gets a new engine. The libraries below it would take most of the time to follow, so they stay as they
// are.

// From now on the graphics driver with its compiled shaders, and the pads' drivers, outlive the engine.
void KeepLibraries();

// Without workers an input does the same in every run, but there is no loading screen, and no sector is read beside the
// play.
void DoWithoutWorkers();

// Several times as many runs. The engine does all that it does otherwise, but the graphics driver is given nothing to
// draw, the sound library keeps its context, and a file gets a few hundred objects of a class at the most.
void Hurry();
