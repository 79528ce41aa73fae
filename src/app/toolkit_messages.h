#pragma once

// Warnings and errors of Qt go to the program's log from here on.
void followToolkitMessages();
