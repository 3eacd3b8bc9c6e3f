// "korahost.application": a CAD application for scripts to bind, in the place of a CAD interface's own.
//
//     local cad = create "korahost.application"
//     cad:Bind("DemoCAD", "7.1")     -- cad.Signals now lists the four signals of a start-up
//     cad:Terminate()                -- and now the fifth
#pragma once

// Hands the bound application back, if there is one.
void terminateApplication();
