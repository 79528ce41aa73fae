#pragma once

class QWindow;

// On a Mac the view reaches to the upper edge, below the three buttons. Other systems keep their title bar.
void hideMacTitleBar(QWindow &window);
