import QtQuick.Templates as T

// Its content is set from C++.
T.ApplicationWindow {}
