#pragma once

class AppController;
struct AppState;
class Dialogs;
class ForegroundActionQueue;
class LocalSecretStore;
class Preferences;
class ToastHost;
class WebLinks;
class WindowActivity;

// What nearly every folder needs of the program. An object keeps of it what it uses.
struct Services {
  AppState &state;
  AppController &app;
  Preferences &preferences;
  LocalSecretStore &secrets;
  ForegroundActionQueue &foreground;
  WindowActivity &window;
  Dialogs &dialogs;
  ToastHost &toasts;
  WebLinks &links;
};
