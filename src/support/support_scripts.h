#pragma once

#include <QUrl>

struct SupportProfile;

// The scripts that the program runs in the chat's page. They do nothing in any other page, nor in the chat of another
// token. Each gives scriptSuccess, or what went wrong.
inline constexpr char scriptSuccess[] = "done";

// Waits for the chat, and tells "ready" once the conversation is known.
QString buildSupportBootstrapScript(const QUrl &embedAddress, const QString &sessionToken);
// Hands over who writes. After his first own message the chat gets the summary, once in a conversation.
QString buildSupportProfileScript(const QUrl &embedAddress, const QString &sessionToken, const SupportProfile &profile);

// The page talks to the program by lines of its console that begin with this.
inline constexpr char readyChannelName[] = "TarsilSupportReady:";
// With it each new page begins.
QString supportReadyChannelScript();
